// Skills that pick their victims one by one.
#include <climits>

#include "battle/core/battle_data.h"
#include "battle/hero_skills/group_choice.h"
#include "battle/hero_skills/hero_skills.h"
#include "battle/hero_skills/strikes/strike.h"
#include "battle/projectiles/projectile_emitter.h"
#include "battle/projectiles/skill_bombs.h"
#include "battle/state_walk.h"
#include "battle/units/hero.h"
#include "core/random.h"
#include "data/tables/BattleText.h"
#include "data/tables/Effects.h"
#include "data/tables/Projectiles.h"
#include "data/tables/Skill.h"

namespace battle {
namespace {

using namespace data::ERId;

// Strikes and stuns every hero. When none is left it takes the first one to five units, which draws once.
class Lightning final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  int DamageTextRid() const override { return BATTLE_TXT_LIGHNING_DAMAGE; }

 private:
  void OnAction() override {
    Show(cue::Camera{cue::CameraJolt::PunchAnew});
    if (StrikeLiving(BattleObjectManager::FindHero(TargetSide), INT_MAX) == 0) {
      const int bolts = core::SyncRandom::Sync.Range(1, 6);
      StrikeLiving(BattleObjectManager::FindUnit(TargetSide), bolts);
    }
    ShowDamageTotal(Caller, TotalText::Skill, mTotalDamage, Caller.MapPos(), 0.6f, 15);
  }

  // Returns the number of enemies that were struck.
  int StrikeLiving(const auto& units, int most) {
    int struck = 0;
    for (Unit* const unit : std::vector(units)) {
      if (unit->IsDead()) continue;
      PlayEffect({.rid = EFFECT_LIGHTNING, .mapPos = unit->MapPos()});
      mTotalDamage += Hit(*unit, CalculateSkillDamagePoint());
      StunSurvivor(*unit, mStunDuration);
      if (++struck == most) break;
    }
    return struck;
  }

  const FInt mStunDuration = Config.Number("StunDuration");
  int mTotalDamage = 0;
};

// Hits the nearest hero in reach, or else unit, the harder the more hit points he has lost.
class RefinedAxe final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;

 private:
  void OnCreate() override {
    mTarget = BattleObjectManager::FindNearestHero(Caller.MapPos(), mFindRadius, TargetSide, EUnitFlag::All);
    if (!mTarget)
      mTarget = BattleObjectManager::FindNearestUnit(Caller.MapPos(), mFindRadius, TargetSide, EUnitFlag::All);
  }

  void OnAction() override {
    if (!mTarget) return;
    const FInt lostPercent = (1 - mTarget->PercentargetHP()) * 100;
    Hit(*mTarget, ScaledPoints(CalculateSkillDamagePoint(), 1 + lostPercent * mBonusPerMille / 1000));
  }

  const FInt mFindRadius = Config.Number("FindRadius");
  const int mBonusPerMille = Config.Int("DamageFactor");  // for each percent of hit points lost
  Unit* mTarget = nullptr;
};

// Shoots the hero with the lowest share of hit points, at any distance. Killing him earns skill points.
class Snipe final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;

 private:
  void OnCreate() override {
    mTarget = FindWeakestHero();
    if (!mTarget) mTarget = FindSoldier();
  }

  Unit* FindWeakestHero() const {
    Unit* weakest = nullptr;
    for (Hero* const hero : BattleObjectManager::FindHero(TargetSide)) {
      if (!hero->IsDead() && (!weakest || hero->PercentargetHP() < weakest->PercentargetHP())) weakest = hero;
    }
    return weakest;
  }

  // Returns the first unit of the troop that the caster's troop attacks, or else of the last troop that has soldiers.
  Unit* FindSoldier() const {
    const BattleGroup* const attacked = TroopOf(Caller).AttackTarget;
    if (attacked && !attacked->IsTowerGroup())
      return attacked->IsDead() ? nullptr : attacked->AsUnitGroup()->GetUnitByIndex(0);
    Unit* soldier = nullptr;
    for (const UnitGroup* const troop : BattleGroupManager::FindUnitGroup(TargetSide)) {
      if (troop->CharacterNum() > 0) soldier = troop->GetUnitByIndex(0);
    }
    return soldier;
  }

  void OnAction() override {
    if (!mTarget || mTarget->IsDead()) return;
    Hit(*mTarget, CalculateSkillDamagePoint());
    if (mTarget->IsDead() && mTarget->IsHero()) BattleData::GetTeamData(Caller.Side).AddSkillPoint(mSkillPointBonus);
  }

  const int mSkillPointBonus = Config.Int("SkillPointBonus");
  Unit* mTarget = nullptr;
};

// Throws a bomb at the nearest group, and a moment later one at the next, or at the same if there is no other.
class SuperBomb final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  bool IsFinished() const override { return mStepsToSecondBomb == 0; }

  void Walk(StateWalk& walk) const override {
    BaseSkill::Walk(walk);
    walk("stepsToSecondBomb", mStepsToSecondBomb);
  }

 private:
  void OnAction() override { mFirstTarget = ThrowBomb(); }

  void OnUpdate() override {
    if (IsActionFired && --mStepsToSecondBomb == 0) ThrowBomb();
  }

  // Returns the group that was aimed at, or null when no enemy is left.
  const BattleGroup* ThrowBomb() {
    const std::vector<BattleGroup*> groups = GroupsNearestFirst(Caller.EnemySide, Caller.MapPos());
    if (groups.empty()) return nullptr;
    const BattleGroup& target = groups[0] == mFirstTarget && groups.size() > 1 ? *groups[1] : *groups[0];
    BattleObject* const aimedAt = target.MemberList().front();
    auto& bomb =
        ProjectileEmitter::ThrowUpEmit(PROJ_SUPER_BOMB, Caller, aimedAt, target.Center, this).As<SuperBombProjectile>();
    bomb.DamageRadius = mRadius;
    bomb.damageFactorForRanged = mRangedFactor;
    bomb.damageFactorForTower = mTowerFactor;
    return &target;
  }

  const FInt mRadius = Config.Number("DamageRadius");
  const FInt mRangedFactor = Config.Percent("RangedDamageFactor");
  const FInt mTowerFactor = Config.Percent("TowerDamageFactor");
  const BattleGroup* mFirstTarget = nullptr;
  int mStepsToSecondBomb = 8;  // from the action
};

}  // namespace

void AddAimedStrikes(SkillTable& table) {
  table.Add<Lightning>(SKILL_LIGHTNING);
  table.Add<RefinedAxe>(SKILL_REFINED_AXE);
  table.Add<Snipe>(SKILL_SNIPE);
  table.Add<SuperBomb>(SKILL_SUPER_BOMB);
}

}  // namespace battle
