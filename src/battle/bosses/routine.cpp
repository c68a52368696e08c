#include "battle/bosses/routine.h"

#include "battle/actions/action_events.h"
#include "battle/bosses/normal_attack.h"
#include "battle/core/battle_helper.h"
#include "battle/core/battle_object_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/state_walk.h"

namespace battle {

void BossRoutine::Exit() {
  UnitAction::Exit();
  mBoss.ReleaseAttackTarget();
}

void BossRoutine::Fight(BattleObject& target) {
  mBoss.ChooseAttackTarget(target);
  ChangeAction(Make<BossAttackEnemyAction>(mBoss, target, this));
}

bool BossRoutine::TurnToNearestGroup() {
  BattleGroup* const nearest = BattleHelper::FindNearestGroup(*mBoss.UnitGroup());
  if (nearest) mBoss.Group->ChangeAttackTarget(*nearest);
  return nearest != nullptr;
}

std::vector<Unit*> BossRoutine::EnemiesNearby() const {
  return BattleObjectManager::RetriveUnit(mBoss.MapPos(), 0, 50, mBoss.EnemySide, EUnitFlag::All);
}

std::vector<Unit*> BossRoutine::EnemyHeroesNearby() const {
  std::vector<Unit*> units = EnemiesNearby();
  std::erase_if(units, [](const Unit* unit) { return !unit->IsHero(); });
  return units;
}

void BossRotaRoutine::Enter() {
  BossRoutine::Enter();
  OnStart();
  DrawSwings();
}

void BossRotaRoutine::DrawSwings() { mSwingsToSkill = core::SyncRandom::Sync.Range(2, 4); }

// The opening needs a target in the group that the troop already attacks.
void BossRotaRoutine::ChooseAndAttackTarget() {
  mAttackTarget = BattleHelper::FindBestBattleTarget(mBoss);
  if (mAttackTarget && !HasUsedSkill()) return ChangeAction(OpeningSkill(*mAttackTarget));
  if (!mAttackTarget && TurnToNearestGroup()) mAttackTarget = BattleHelper::FindBestBattleTarget(mBoss);
  if (mAttackTarget) Fight(*mAttackTarget);
}

void BossRotaRoutine::HandleActionEvent(ActionEvent& event) {
  if (event.Is<UEAttackAnimationEnd>()) {
    OnSwingEnd();
  } else if (event.Is<UECrowd>()) {
    OnStuck();
  } else if (event.Is<UEWedged>()) {
    OnWedged();
  } else if (event.Is<UEActionComplete>() && event.IsFrom<BossSkillAction>()) {
    mLastSkillAction = event.sourceAction;
    ChooseAndAttackTarget();
    DrawSwings();
  }
}

void BossRotaRoutine::OnSwingEnd() {
  if (BossSkillAction* const skill = --mSwingsToSkill <= 0 ? NextSkill() : nullptr)
    ChangeAction(skill);
  else if (!mAttackTarget || mAttackTarget->IsDead())
    ChooseAndAttackTarget();
}

// The boss has run to where his target died, but a blast has thrown the body out of reach: no swing would ever end.
void BossRotaRoutine::OnStuck() {
  if (!mAttackTarget || !mAttackTarget->IsDead() || mBoss.IsInAttackRange(*mAttackTarget)) return;
  mBoss.ChangeAttackRangeRadius(mBoss.AttackRadius);
  ChooseAndAttackTarget();
}

// A crowd can push a boss back as fast as he runs. His skills follow his swings, so he would do nothing at all.
void BossRotaRoutine::OnWedged() {
  if (!TurnToNearestGroup()) return;
  mAttackTarget = BattleHelper::FindNearestBattleTarget(mBoss);
  if (mAttackTarget) Fight(*mAttackTarget);
}

void BossRotaRoutine::Walk(StateWalk& walk) const { walk("swingsToSkill", mSwingsToSkill); }

}  // namespace battle
