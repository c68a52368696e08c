// The crusade's road: a landscape wider than the screen, with a node, a chest and a dotted line for each level. Its
// template is Map/Portage, which generators/worldmap makes from View/Challenges/CrusadeMap.
#pragma once
#include "engine/scene/routine.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/interface_tween.h"
#include "engine/widgets/label.h"
#include "features/worldmap/map/diorama.h"
#include "state/levels/crusade.h"

namespace features {

// How far the player has come with a level.
enum class CrusadeStage { Hidden, Next, ToFight, Won, Done };  // Won: its chest is still closed
CrusadeStage StageOf(const state::CursadeChallengeData& crusade, int level);

std::string CrusadeChestSprite(int level, bool open);  // empty outside 1 to 12

class WidgetCrusadeLevelNode : public engine::Component {
 public:
  PART(engine::Label, labelIndex, labelName);
  PART(engine::Button, button, buttonTreasure);
  PART(engine::Sprite, sprite, spriteTreasure, spritePlayerHead);
  PART(engine::Object, point, checkL, treasureNew, tweenAlphaLignt, namePlate);
  PART(engine::TweenPosition, chestHop);  // while the chest can be opened

  void SetInfo(int level, CrusadeStage stage);
};

class CrusadeMap : public engine::Component {
 public:
  PART(Diorama, diorama);
  // The template gives the positions of nodes and dots in the land's units; PlaceOnLand() moves them to where the
  // camera shows these places. The dots of "Line03" lead from the second node to the third.
  PART(engine::Object, PointParent, LineParent);
  engine::Colour FIELD(red), FIELD(green);  // colours of the line: to the level to fight, and to won levels

  void PlaceOnLand();  // once, before anything is shown
  int LevelCount() const { return int(PointParent->Children().size()); }
  WidgetCrusadeLevelNode& Node(int level) const;
  void ShowLevel(int level, CrusadeStage stage);
  engine::Routine<> DrawLine(int level, bool won);  // dot after dot

 private:
  engine::Object& Line(int level) const { return *LineParent->Children()[level - 1]; }
};

}  // namespace features
