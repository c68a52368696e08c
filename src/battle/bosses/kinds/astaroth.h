// The boss of the prologue follows a script: he stands, strikes twice, casts his one skill and rests. The tutorial
// gives his troop an AstarothBattleAction when the countdown starts, and goes on when IsCastSkill() holds.
#pragma once
#include "battle/bosses/routine.h"

namespace battle {

class AstarothBattleAction final : public UnitGroupAction {
 public:
  using UnitGroupAction::UnitGroupAction;
  void Enter() override;
};

// His routine. He waits a second before each strike and before the skill, and strikes only when a soldier is in reach.
class AstarothAttackAction final : public BossRoutine {
 public:
  using BossRoutine::BossRoutine;

  void Enter() override;
  bool IsCastSkill() const { return mIsCastSkill; }  // true once the skill is over

 private:
  void ActionUpdate() override;
  void HandleActionEvent(ActionEvent& event) override;
  void Walk(StateWalk& walk) const override;
  void ChooseAndAttackTarget() override;
  Unit* FindNearestCharacter() const;
  void Rest();

  int mWaitFrame = 0;  // steps until his next strike, or the skill
  int mStrikes = 0;
  bool mIsCastSkill = false;
};

// Kills the five ranged and the five melee enemies nearest to a point ahead, however far they are from it.
class AstarothAttackNormalAttackAction final : public BossSkillAction {
 public:
  AstarothAttackNormalAttackAction(Boss& boss, int attackIndex, UnitAction* parent = nullptr);

 private:
  void OnStart() override { mBoss.PlayAttackAnimation(mAttackIndex); }
  void DoDamage() override;

  int mAttackIndex;
};

// Four strikes through the troops of the prologue's four heroes. The two heroes in front lose a share of their life.
class AstarothAttackSkillAttackAction final : public BossSkillAction {
 public:
  explicit AstarothAttackSkillAttackAction(Boss& boss, UnitAction* parent = nullptr)
      : BossSkillAction(boss, parent, {.end = 129}) {}

 private:
  void OnStart() override { mBoss.PlaySkillAnimation(); }
  void OnStep(int step) override;
  void StrikeAside(int side, int heroRid);
  void StrikeAhead();
  void CutThrough(FVector2 direction, int maxNumLongUnit, int maxNumMelee);
  void TakeShareOf(int heroRid);
};

}  // namespace battle
