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

void BossRoutine::HandleActionEvent(ActionEvent& event) {
  if (event.Is<UECrowd>()) OnStuck();
  if (event.Is<UEWedged>()) OnWedged();
}

// The boss has run to where his target died, but a blast has thrown the body out of reach: no swing would ever end.
void BossRoutine::OnStuck() {
  const BattleObject* const target = mBoss.AttackTarget;
  if (!target || !target->IsDead() || mBoss.IsInAttackRange(*target)) return;
  mBoss.ChangeAttackRangeRadius(mBoss.AttackRadius);
  ChooseAndAttackTarget();
}

// A crowd can push a boss back as fast as he runs. His skills follow his swings, so he would do nothing at all.
void BossRoutine::OnWedged() {
  if (!TurnToNearestGroup()) return;
  BattleObject* const nearest = BattleHelper::FindNearestBattleTarget(mBoss);
  if (nearest && nearest != mBoss.AttackTarget) Fight(*nearest);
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
  BattleObject* target = BattleHelper::FindBestBattleTarget(mBoss);
  if (target && !HasUsedSkill()) return ChangeAction(OpeningSkill(*target));
  if (!target && TurnToNearestGroup()) target = BattleHelper::FindBestBattleTarget(mBoss);
  if (target) Fight(*target);
}

void BossRotaRoutine::HandleActionEvent(ActionEvent& event) {
  if (event.Is<UEAttackAnimationEnd>()) {
    OnSwingEnd();
  } else if (event.Is<UEActionComplete>() && event.IsFrom<BossSkillAction>()) {
    mLastSkillAction = event.sourceAction;
    ChooseAndAttackTarget();
    DrawSwings();
  } else {
    BossRoutine::HandleActionEvent(event);
  }
}

void BossRotaRoutine::OnSwingEnd() {
  if (BossSkillAction* const skill = --mSwingsToSkill <= 0 ? NextSkill() : nullptr)
    ChangeAction(skill);
  else if (!mBoss.AttackTarget || mBoss.AttackTarget->IsDead())
    ChooseAndAttackTarget();
}

void BossRotaRoutine::Walk(StateWalk& walk) const { walk("swingsToSkill", mSwingsToSkill); }

}  // namespace battle
