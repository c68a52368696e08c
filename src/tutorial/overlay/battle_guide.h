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

  // The place in the interface that lies over a point of the map now.
  static Vec3 PointOf(core::FVector2 mapPos, float height = 0);
  // A point of the map, and the chest of a hero who stands still.
  static Spot SpotOf(core::FVector2 mapPos, float height = 0);
  static Spot SpotOf(const battle::BattleObject& hero);

  // On which side of her bubble the guide of the floating pad stands.
  void SetChatPadLeft();
  void SetChatPadRight();

  using Tutorial::ShowArrow;
  void UpdateHandPosition(const battle::BattleObject& hero);
  // Degrees counter-clockwise; at 0 the arrow stands below the spot and points up.
  void ShowArrow(Spot spot, float rotation) { TurnArrow(std::move(spot), rotation); }
};

}  // namespace tutorial
