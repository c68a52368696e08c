/*
 * Runs the script of the prologue's boss as a countdown. When it reaches zero he strikes, or after
 * two strikes casts the skill; the end of a strike sets the next countdown, while the end of the
 * skill sets none, so he goes on resting. Strikes and skill pick their victims by nearness to a
 * point ahead, not by whether a weapon reaches them. The skill is written for four particular
 * heroes of the player and passes over those he lacks.
 */
#include "battle/bosses/kinds/astaroth.h"

#include <span>

#include "battle/actions/action_events.h"
#include "battle/core/battle_helper.h"
#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/state_walk.h"
#include "battle/steering/steps.h"
#include "battle/units/hero.h"
#include "battle/units/idle_actions.h"
#include "data/tables/Effects.h"
#include "data/tables/Heroes.h"

namespace battle {

using namespace data::ERId;

namespace {

constexpr int StepsBetweenDeeds = 25;

// The steps of his skill: he waits with his weapon raised, strikes to either side, and then twice ahead.
constexpr int StartOfWait = 2, EndOfWait = 17;
constexpr int StrikeUpMap = 30, StrikeDownMap = 54;
constexpr int FirstStrikeAhead = 93, SecondStrikeAhead = 107;

void FellNearest(Boss& boss, FVector2 point, const std::vector<Unit*>& units, int count) {
  constexpr int Deadly = 9999;
  for (Unit* victim : BattleHelper::FindNearestN(point, units, count))
    victim->MadeDamage(BossBlastDamageSource(boss), Deadly, false, true);
}

// Returns the player's hero, dead or alive, or null when he has no such hero.
Hero* PlayersHero(int rid) {
  for (Hero* hero : BattleObjectManager::FindHero(Side::Player))
    if (hero->RID == rid) return hero;
  return nullptr;
}

std::vector<Unit*> SoldiersOf(std::initializer_list<int> heroRids) {
  std::vector<Unit*> soldiers;
  for (const int rid : heroRids) {
    const Hero* const hero = PlayersHero(rid);
    // A hero the player doesn't have, or one without a group, adds no soldiers; the strike then
    // has fewer to choose from.
    if (!hero || !hero->Group) continue;
    const std::vector<Unit*>& troop = hero->UnitGroup()->CharacterList();
    soldiers.insert(soldiers.end(), troop.begin(), troop.end());
  }
  return soldiers;
}

}  // namespace

void AstarothBattleAction::Enter() {
  UnitGroupAction::Enter();
  // The cast to a reference throws std::bad_cast if a member is not a Boss.
  for (Unit* unit : mGroup.UnitList()) unit->ChangeAction(Make<AstarothAttackAction>(dynamic_cast<Boss&>(*unit)));
}

void AstarothAttackAction::Enter() {
  BossRoutine::Enter();
  // Range() excludes its upper end, so he waits 20 to 24 steps.
  mWaitFrame = core::SyncRandom::Sync.Range(20, 25);
  Rest();
}

void AstarothAttackAction::Rest() { ChangeAction(Make<UnitIdleAction>(mBoss, 0, this)); }

void AstarothAttackAction::ActionUpdate() {
  BossRoutine::ActionUpdate();
  // Only the step that reaches exactly 0 acts. Below 0 the count runs on without effect until it
  // is set again.
  if (--mWaitFrame != 0) return;
  if (mStrikes == 2)
    ChangeAction(New<AstarothAttackSkillAttackAction>());
  else
    ChooseAndAttackTarget();
}

void AstarothAttackAction::HandleActionEvent(ActionEvent& event) {
  if (!event.Is<UEActionComplete>()) return;
  Rest();
  // Rest() has already replaced the sender, but battle memory keeps it until Release(), so it can
  // still be identified.
  mIsCastSkill = event.IsFrom<AstarothAttackSkillAttackAction>();
  if (mIsCastSkill) return;
  ++mStrikes;
  mWaitFrame = StepsBetweenDeeds;
}

void AstarothAttackAction::ChooseAndAttackTarget() {
  Unit* const target = FindNearestCharacter();
  // Without a target in reach nothing is counted as a strike; he looks again 25 steps later.
  if (!target || !mBoss.IsInAttackRange(*target)) {
    mWaitFrame = StepsBetweenDeeds;
    return;
  }
  mBoss.ChooseAttackTarget(*target);
  ChangeAction(New<AstarothAttackNormalAttackAction>(mStrikes));
}

// Searches the troop that his own troop attacks, or else those that attack it.
Unit* AstarothAttackAction::FindNearestCharacter() const {
  const BattleGroup& own = *mBoss.Group;
  const bool hasTarget = own.AttackTarget && own.AttackTarget->AsUnitGroup() && !own.AttackTarget->IsDead();
  Nearest<Unit> nearest;
  // Both choices are viewed as a span, the single target as a list of one. Tower groups must be
  // skipped before AsUnitGroup() is used; `hasTarget` has made that check for the single target.
  for (const BattleGroup* group : hasTarget ? std::span(&own.AttackTarget, 1) : std::span(own.Attackers)) {
    if (group->IsTowerGroup()) continue;
    for (Unit* unit : group->AsUnitGroup()->CharacterList()) nearest.Offer(*unit, SqrDistance(*unit, mBoss.MapPos()));
  }
  return nearest.found;
}

void AstarothAttackAction::Walk(StateWalk& walk) const { walk("nextDeed", mWaitFrame); }

AstarothAttackNormalAttackAction::AstarothAttackNormalAttackAction(Boss& boss, int attackIndex, UnitAction* parent)
    : BossSkillAction(boss, parent, {.blow = boss.GetAttackFrame(attackIndex), .end = StepsIn(boss.AttackSpeed())}),
      mAttackIndex(attackIndex) {}

void AstarothAttackNormalAttackAction::DoDamage() {
  const FVector2 position = mBoss.MapPos();
  const FVector2 ahead = mBoss.Direction;
  Show(cue::Camera{cue::CameraJolt::PunchAnew});
  if (mAttackIndex == 0)
    PlayEffect({.rid = EFFECT_ASTAROTH_ATTACK1, .mapPos = position + (ahead + FVector2{0, 0.1_fi}).Normalize() * 38});
  else
    PlayEffect({.rid = EFFECT_ASTAROTH_ATTACK2, .mapPos = position + ahead * 30});

  // Ranged and melee enemies are each gathered from all troops before the nearest are picked, so a
  // pass strikes at most 5 in total, not 5 per troop.
  for (const bool isLongRange : {true, false}) {
    std::vector<Unit*> units;
    for (const UnitGroup* troop : BattleGroupManager::FindUnitGroup(mBoss.EnemySide))
      if (troop->IsLongRange == isLongRange)
        units.insert(units.end(), troop->UnitList().begin(), troop->UnitList().end());
    FellNearest(mBoss, position + ahead * 38, units, 5);
  }
}

// Over the four strikes at most 3 + 3 + 10 + 10 = 26 ranged and 6 + 6 + 15 + 15 = 42 melee
// soldiers are chosen.
void AstarothAttackSkillAttackAction::OnStep(int step) {
  switch (step) {
    case StartOfWait:
      mBoss.PauseAnimation();
      PlayEffect({.rid = EFFECT_CAST_SKILL_RING, .mapPos = mBoss.MapPos(), .height = 10});
      return;
    case EndOfWait:
      return mBoss.UnpauseAnimation();
    case StrikeUpMap:
      return StrikeAside(1, HERO_SEVEN_DRAGON);
    case StrikeDownMap:
      return StrikeAside(-1, HERO_SEVEN_SERPENT);
    case FirstStrikeAhead:
    case SecondStrikeAhead:
      return StrikeAhead();
  }
}

// `side` is 1 for a strike that slants up the map, and -1 for one that slants down.
void AstarothAttackSkillAttackAction::StrikeAside(int side, int heroRid) {
  CutThrough(mBoss.Direction + FVector2{0, side * 0.8_fi}, 3, 6);
  const FVector2 aside = (mBoss.Direction + FVector2{0, side * 0.1_fi}).Normalize();
  PlayEffect({.rid = EFFECT_ASTAROTH_ATTACK1, .mapPos = mBoss.MapPos() + aside * 30});
  TakeShareOf(heroRid);
}

void AstarothAttackSkillAttackAction::StrikeAhead() {
  CutThrough(mBoss.Direction, 10, 15);
  PlayEffect({.rid = EFFECT_ASTAROTH_ATTACK2, .mapPos = mBoss.MapPos() + mBoss.Direction * 35});
  TakeShareOf(HERO_SEVEN_SERPENT);
  TakeShareOf(HERO_SEVEN_DRAGON);
}

void AstarothAttackSkillAttackAction::CutThrough(FVector2 direction, int maxNumLongUnit, int maxNumMelee) {
  Show(cue::Camera{cue::CameraJolt::PunchAnew});
  // The box serves only for its middle; soldiers are ranked by their distance from it, and those
  // outside the box can be chosen too.
  const FVector2 middle = core::Box2D(mBoss.MapPos(), direction, 35, 15).Center;
  FellNearest(mBoss, middle, SoldiersOf({HERO_SEVEN_SERPENT, HERO_SEVEN_DRAGON}), maxNumMelee);
  FellNearest(mBoss, middle, SoldiersOf({HERO_SEVEN_FOX, HERO_SEVEN_GOAT}), maxNumLongUnit);
}

// Single precision is part of the rule.
void AstarothAttackSkillAttackAction::TakeShareOf(int heroRid) {
  // The share is taken from the present hit points and truncated: 1000 gives 300, 700 gives 210, 3
  // gives none. The three shares that one skill takes from a hero thus shrink as he weakens.
  if (Hero* const hero = PlayersHero(heroRid))
    hero->MadeDamage(mBoss, static_cast<int>(static_cast<float>(hero->CurHitPoint) * 0.3f), false, true);
}

}  // namespace battle
