// The overlay of tutorials in a battle: it also points at places of the map and at heroes. Its full-screen button is
// hidden at first, so taps reach the battle until a step shows it.
#pragma once
#include "core/fvector.h"
#include "tutorial/overlay/tutorial.h"

namespace battle {
class BattleObject;
}

namespace tutorial {

class TutorialBattleGuide : public Tutorial {
 public:
  PART(engine::Widget, spriteChatCharacter);  // the guide of the floating pad, with her shadow

  // A new one above the panels of the running battle; story dialogues and boxes lie above it.
  static TutorialBattleGuide& Make();

  // The places in the interface that lie over a point of the map, and over a hero's chest.
  static Vec3 PointOf(core::FVector2 mapPos, float height = 0);
  static Vec3 PointOf(const battle::BattleObject& hero);

  // On which side of her bubble the guide of the floating pad stands.
  void SetChatPadLeft();
  void SetChatPadRight();

  using Tutorial::Focus;
  using Tutorial::ShowArrow;
  using Tutorial::ShowHand;
  void Focus(const battle::BattleObject& hero) { Focus(PointOf(hero)); }
  void ShowHand(core::FVector2 mapPos) { ShowHand(PointOf(mapPos)); }
  void ShowHandOnHero(const battle::BattleObject& hero) { ShowHand(PointOf(hero)); }
  void UpdateHandPosition(const battle::BattleObject& hero);
  // Degrees counter-clockwise; at 0 the arrow stands below the place and points up.
  void ShowArrow(Vec3 position, float rotation) { TurnArrow(position, rotation); }
  void ShowArrow(core::FVector2 mapPos, float rotation) { TurnArrow(PointOf(mapPos), rotation); }
};

}  // namespace tutorial
