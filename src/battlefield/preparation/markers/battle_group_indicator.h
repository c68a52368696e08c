// A marker on a group during the preparation that shows its army type and level. While one of the player's groups is
// selected, the indicators of its enemies show who counters whom. BattlePrepareManager makes and destroys them.
#pragma once
#include <optional>

#include "battle/run/prepare_group.h"
#include "battlefield/preparation/markers/attack_area_circle.h"
#include "battlefield/preparation/markers/restriction_hint.h"

namespace battlefield {

class BattleGroupIndicator : public engine::Component {
 public:
  enum class State { None, Normal, Enemy, Selected, SelectedMove };

  PART(engine::Object, groupInfoNode);
  PART(engine::Sprite2D, armyTypeSprite, plate, bossMarkSprite);
  PART(engine::Sprite2D, footprint);  // the frame on the ground around an enemy
  PART(engine::TextMesh, GroupLevelText, BossLevelText);
  PART(RestrictionHint, resistanceRoot);
  PART(RangedUnitsAttackAreaCircle, AttackRange);
  engine::Colour FIELD(White), FIELD(Green), FIELD(Red);  // footprint colours: even, countered by us, counters us

  void Init(battle::BattleGroup& target);
  battle::BattleGroup& Target() const { return mPlacement.value().Group(); }

  // A change from None to Selected shows the hints over the enemies and a shooter's range; the change back hides them.
  void ChangeState(State newState);
  State GetState() const { return mState; }
  void ResetSelected() { mState = State::Selected; }  // sets the state without showing or hiding hints

  void ShowArmyTypeSprite();  // the icon bounces
  void ShowRestrictionHint() const { HintEnemies(Target().ArmyType); }
  void HideRestrictionHint() const { HintEnemies(battle::EArmyType::None); }

  void LateUpdate() override;

 private:
  void InitGroupInfo();
  void HintEnemies(battle::EArmyType selected) const;
  void ShowMatchup(Matchup matchup);

  std::optional<battle::PrepareGroup> mPlacement;
  State mState = State::None;
  engine::Tween mBounce;
};

}  // namespace battlefield
