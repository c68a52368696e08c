// Skills that come down on a chosen enemy from the sky.
#include "battle/core/battle_helper.h"
#include "battle/hero_skills/group_choice.h"
#include "battle/hero_skills/hero_skills.h"
#include "battle/hero_skills/strikes/strike.h"
#include "battle/projectiles/arrows.h"
#include "battle/projectiles/projectile_emitter.h"
#include "battle/projectiles/skill_bombs.h"
#include "battle/state_walk.h"
#include "data/tables/Effects.h"
#include "data/tables/Projectiles.h"
#include "data/tables/Skill.h"

namespace battle {
namespace {

using namespace data::ERId;

// Burns the ground about the nearest enemy, a hero if there is one.
class Firestorm final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;

 private:
  void OnAction() override {
    // Nothing here tests for a missing enemy: damage, effect and shake all use whatever point
    // FindHitPoint returns.
    const FVector2 hitPos = FindHitPoint(*this);
    // Worked out once for the whole circle; ScaledForHero then adjusts this base for each victim.
    const int points = CalculateSkillDamagePoint();
    int total = 0;
    ForEnemiesAround(Caller, hitPos, mRadius,
                     [&](BattleObject& victim) { total += Hit(victim, ScaledForHero(victim, points, mHeroFactor)); });
    PlayEffect({.rid = EFFECT_FIRE_STORM, .mapPos = hitPos});
    ShowCastTotal(Caller, total, hitPos, TotalText::Blast);
    Show(cue::Camera{cue::CameraJolt::ShakeWeak});
  }

  const FInt mRadius = Config.Number("DamageRadius");
  const FInt mHeroFactor = Config.Percent("HeroDamageFactor");
};

// A sword hangs over the nearest hero, and falls where he stands when the delay is over.
class PowerOfSolemn final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  // Follows the hero as he moves, unlike mSwordPos, and falls back to the caster when no hero was
  // found.
  FVector2 SpecPos() const override { return mTarget ? mTarget->MapPos() : Caller.MapPos(); }

 private:
  // The hero is chosen here and kept until the action, even if another comes nearer during the
  // delay.
  void OnCreate() override {
    mTarget = BattleHelper::FirstFindNearestHero(Caller.MapPos(), Caller.EnemySide);
    if (!mTarget) return;
    mSwordPos = mTarget->MapPos();
    PlayEffect({.rid = EFFECT_POWER_SOLEMN_SWORD, .mapPos = mSwordPos});
  }

  void OnAction() override {
    // Stands before the test for a target, so the camera shakes even when no hero was found.
    Show(cue::Camera{cue::CameraJolt::ShakeStrong});
    // Tests only for null: a hero who died during the delay still marks the place where the sword
    // falls.
    if (!mTarget) return;
    const int points = CalculateSkillDamagePoint();
    int total = 0;
    ForEnemiesAround(Caller, mTarget->MapPos(), mRadius, [&](BattleObject& victim) {
      total += Hit(victim, ScaledForHero(victim, points, mHeroFactor));
      // Has to follow the hit, since only then is it known who survived.
      StunSurvivor(victim, mStunDuration);
    });
    PlayEffect({.rid = EFFECT_POWER_SOLEMN_GROUND, .mapPos = mTarget->MapPos()});
    ShowCastTotal(Caller, total, mSwordPos);
  }

  const FInt mRadius = Config.Number("DamageAreaRadius");
  const FInt mStunDuration = Config.Number("StunDuration");
  const FInt mHeroFactor = Config.Percent("HeroDamageFactor");
  const BattleObject* mTarget = nullptr;
  // Where the sword appeared. It stays fixed while the hero walks on, and the damage total is
  // shown here.
  FVector2 mSwordPos;
};

// A meteor comes from far behind the caster. Its group, shooters by preference, is chosen before the chant.
class FireMetoer final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;

 private:
  void OnCreate() override {
    mTarget = BattleHelper::FindNearestMovingGroup(TroopOf(Caller), Caller.EnemySide, EArmyType::Ranged);
  }

  void OnAction() override {
    // The group can die out between the choice and the action. Then no meteor is launched and no
    // other group is sought. The test also protects front() below, which needs a member.
    if (!mTarget || mTarget->IsDead()) return;
    // A caster at (200, 0) who faces (1, 0) gets a meteor that starts at (50, 0).
    const FVector2 start = Caller.MapPos() - Caller.Direction * 150;
    BattleObject* const aimedAt = mTarget->MemberList().front();
    auto& meteor =
        ProjectileEmitter::LinearEmit(PROJ_METEORITE, Caller, aimedAt, start, mTarget->Center, this).As<Meteorite>();
    meteor.stunDuration = mStunDuration;
    meteor.targetGroup = mTarget;
  }

  const FInt mStunDuration = Config.Number("StunDuration");
  BattleGroup* mTarget = nullptr;
};

// Draws all landing points about the nearest group at once, and then shoots an arrow a step, the last point first.
class RainOfArrows final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  // The list is empty before the action too, so IsActionFired keeps the skill from ending early.
  // Without a target the list stays empty, and the skill is finished as soon as the action has
  // fired.
  bool IsFinished() const override { return IsActionFired && mLandingPoints.empty(); }
  void Deinit() override { mTotal.Close(); }

  void Walk(StateWalk& walk) const override {
    BaseSkill::Walk(walk);
    // Records how many arrows are left, not where they will land.
    walk("arrows", mLandingPoints.size());
  }

 private:
  void OnAction() override {
    PlayEffect({.rid = EFFECT_RAIN_OF_ARROW_ARROW, .mapPos = Caller.MapPos()});
    PlayEffect({.rid = EFFECT_RAIN_OF_ARROW_LAUNCH, .mapPos = Caller.MapPos()});
    PlayEffect({.rid = EFFECT_RAIN_OF_ARROW_BLINK, .mapPos = Caller.MapPos(), .height = Caller.Height});
    const BattleGroup* const target =
        BattleHelper::FindNearestMovingGroup(TroopOf(Caller), Caller.EnemySide, EArmyType::All);
    if (!target) return;
    // Kept from the action on: the points scatter about it and each arrow reports its damage
    // there, even if the group moves away.
    mCenter = target->Center;
    // Drawing every point in this one step keeps the number of draws independent of what happens
    // while the arrows are being shot.
    for (int i = 0; i < mArrowNumber; ++i)
      mLandingPoints.push_back(mCenter + UnitGroupFormation::DrawPointInDisc(mScatterRadius));
  }

  // Shoots one arrow per call and does nothing while the list is empty, as it is before the
  // action. With points p0, p1 and p2, three calls shoot at p2, p1 and p0.
  void OnUpdate() override {
    if (mLandingPoints.empty()) return;
    auto& arrow = ProjectileEmitter::Emit(PROJ_SKY_ARROW, Caller, nullptr, mLandingPoints.back(), this).As<SkyArrow>();
    // Only after the emit, which still reads back().
    mLandingPoints.pop_back();
    arrow.damageRadius = mDamageRadius;
    // Arrows are hooked to one shared total, so their damage adds up in a single figure instead of
    // one for each arrow.
    mTotal.AddWhenLanded(arrow.OnMadeDamageEvent, mCenter);
  }

  const FInt mScatterRadius = Config.Number("ArrowAreaRadius");
  const int mArrowNumber = Config.Count("ArrowNumber");
  const FInt mDamageRadius = Config.Number("ArrorDamageRadius");
  FVector2 mCenter;
  std::vector<FVector2> mLandingPoints;  // of the arrows still to shoot
  RunningTotal mTotal{0};                // from the first arrow on, even if that misses
};

}  // namespace

void AddFallingStrikes(SkillTable& table) {
  // Two ids share this class, so a change to Firestorm alters both skills.
  table.Add<Firestorm>(SKILL_FIRESTORM, SKILL_DARK_NECROMANCE);
  table.Add<PowerOfSolemn>(SKILL_POWER_OF_SOLEMN);
  table.Add<FireMetoer>(SKILL_FIRE_METEOR);
  table.Add<RainOfArrows>(SKILL_RAIN_OF_ARROWS);
}

}  // namespace battle
