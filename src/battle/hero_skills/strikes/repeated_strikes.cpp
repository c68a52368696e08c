// Skills that strike again and again, a fixed number of steps apart.
#include "battle/hero_skills/group_choice.h"
#include "battle/hero_skills/hero_skills.h"
#include "battle/hero_skills/strikes/strike.h"
#include "battle/map/debug_draw.h"
#include "battle/projectiles/projectile_emitter.h"
#include "battle/projectiles/skill_bombs.h"
#include "battle/skills/generic_skills.h"
#include "battle/state_walk.h"
#include "battle/states/blow_off.h"
#include "core/random.h"
#include "core/time_clock.h"
#include "data/tables/Effects.h"
#include "data/tables/Projectiles.h"
#include "data/tables/Skill.h"

namespace battle {
namespace {

using namespace data::ERId;

// A disc about the nearest enemy grows with each strike. It throws heroes up and all others outwards, each of them
// once.
class RageOfEarth final : public RepeateDamageSkill {
 public:
  using RepeateDamageSkill::RepeateDamageSkill;
  FVector2 SpecPos() const override { return mHitPos.value_or(FVector2()); }

 private:
  // Gives up the strikes that are left. An interrupt before the last strike also leaves out the
  // total, which only the strike at count 1 shows.
  void OnInterrupt() override { mRepeatCount = 0; }

  void OnRepeat() override {
    const bool isFirst = !mHitPos;
    // The first strike fixes the point for the whole cast, so the disc grows in place even if the
    // enemy it was taken from walks away or dies.
    if (isFirst) mHitPos = FindHitPoint(*this);
    const int points = CalculateSkillDamagePoint();
    // The count falls from strike to strike and still includes the present one, so the last strike
    // divides by 1. With a radius of 12 and three strikes the disc reaches 4, then 6, then the
    // full 12.
    ForEnemiesAround(Caller, *mHitPos, mRadius / mRepeatCount, [&](BattleObject& victim) {
      // Each wider disc covers the narrower ones again. Without this check, enemies near the
      // middle would be hit and thrown by every strike.
      if (!mStruck.Insert(victim)) return;
      mTotalDamage += Hit(victim, victim.ArmyType == EArmyType::Rider ? ScaledPoints(points, mRiderFactor) : points);
      if (victim.IsHero())
        ThrowUpSurvivor(victim, mBlowOffDuration, mBlowOffDuration);
      else if (Unit* const unit = SurvivingUnit(victim))
        PushBack(*unit);
    });
    if (isFirst) {
      PlayEffect({.rid = EFFECT_RAGE_OF_EARTH, .mapPos = *mHitPos});
      Show(cue::Camera{cue::CameraJolt::ShakeStrong});
    }
    if (mRepeatCount == 1) ShowCastTotal(Caller, mTotalDamage, *mHitPos);
  }

  void PushBack(Unit& unit) const {
    FVector2 away = unit.MapPos() - *mHitPos;
    // A unit on the hit point itself, such as the one the point was taken from, has no direction
    // away from it. It is pushed along X instead.
    if (away.SqrMagnitude() < FInt::_0_0_0_1) away = {1, 0};
    // The duration changes the battle, so it comes from the synchronised generator. Each pushed
    // unit costs one draw; an extra or a missing draw would shift the results of all later ones.
    const FInt seconds = core::SyncRandom::Sync.Range(0.5_fi, 1.5_fi);
    unit.AddAbnormalState(Make<SBUnitStateBlowOffAndStepBack>(unit, away.Normalize() * mPushBackForce, seconds));
  }

  const FInt mRadius = Config.Number("DamageRadius");
  const FInt mBlowOffDuration = Config.Number("BlowOffDuration");
  const FInt mPushBackForce = Config.Number("PushBackForce");
  const FInt mRiderFactor = Config.Percent("RiderDamageFactor");
  std::optional<FVector2> mHitPos;  // from the first strike on
  StruckObjects mStruck;
  int mTotalDamage = 0;
};

// Volleys into the sector before the caster. They share the skill's damage among them.
class BulletBarrage final : public RepeateDamageSkill {
 public:
  using RepeateDamageSkill::RepeateDamageSkill;

 private:
  void OnInterrupt() override { mRepeatCount = 0; }

  // Each volley aims anew from where the caster stands and looks. No list of victims is kept, so
  // an enemy who stays in the sector is hit by every volley.
  void OnRepeat() override {
    // Divides by the configured number, which must not be 0, and not by `mRepeatCount`, which
    // falls during the cast. Integer division drops the remainder: 1000 points in 3 volleys give
    // 333 each, 999 together.
    const int points = CalculateSkillDamagePoint() / mVolleys;
    const core::Sector sector(Caller.MapPos(), mRadius, mTheta, Caller.Direction);
    DebugDraw::DrawSector(sector, {1, 0, 0}, 0.1f);
    // The circle only narrows the search. The sector test then decides, with the victim's collider
    // radius and not just his middle.
    ForEnemiesAround(Caller, sector.Center, sector.Radius, [&](BattleObject& victim) {
      if (sector.IsInSector(core::Circle{victim.MapPos(), victim.ColliderRadius()}))
        mTotalDamage += Hit(victim, points);
    });
    // The sum runs on from volley to volley, so each text shows the damage of the cast so far:
    // 300, then 600, if each volley deals 300.
    ShowCastTotal(Caller, mTotalDamage, Caller.MapPos(), TotalText::Blast);
    PlayEffect({.rid = EFFECT_BULLET_BARRAGE_TRACE, .mapPos = Caller.MapPos(), .direction = Caller.Direction});
    Show(cue::Camera{cue::CameraJolt::Punch});
  }

  const int mVolleys = Config.Count("RepeatCount");
  const FInt mRadius = Config.Number("DamageRadius");
  const FInt mTheta = Config.Degrees("DamageTheta");
  int mTotalDamage = 0;
};

// A circle that travels straight ahead and strikes everybody it passes once. It sets out when the skill is made, so a
// delay before the action is a stretch of the way without damage.
class TravellingStrike : public RepeateDamageSkill {
 public:
  TravellingStrike(int rid, Unit& caller, int effectRid) : RepeateDamageSkill(rid, caller), mEffectRid(effectRid) {
    // Replaces the repeat count with as many repeats as fit into the flight. A way of 20 at speed
    // 10 takes 2 seconds; at 30 steps a second and an interval of 3 steps that makes 20 repeats.
    mRepeatCount = (mTimeLeft * core::TimeClock::Framerate / mRepeatInterval).ToInt();
  }

  void Walk(StateWalk& walk) const override {
    RepeateDamageSkill::Walk(walk);
    walk("position", mSkillPos);
  }

 protected:
  // Returns the damage that was dealt. `afterHit` gets each victim, dead or alive.
  int StrikeNewcomers(auto&& afterHit) {
    int damage = 0;
    ForEnemiesAround(Caller, mSkillPos, mRadius, [&](BattleObject& victim) {
      // The circles of successive repeats overlap, so a victim still inside is skipped, and
      // `afterHit` is not called for him again.
      if (!mStruck.Insert(victim)) return;
      damage += Hit(victim, mDamagePoint);
      afterHit(victim);
    });
    return damage;
  }

  // Must stay declared before `mTimeLeft` and `mVelocity`: members are initialised in the order of
  // declaration, and both use it. It must not be 0, since the time is divided by it.
  const FInt mSpeed = Config.Count("MoveSpeed");
  FInt mTimeLeft = Config.Number("Distance") / mSpeed;  // seconds
  FVector2 mSkillPos = Caller.MapPos();

 private:
  void OnCreate() override {
    // The damage is settled when the skill is made, so every victim on the way is dealt the same
    // points.
    mDamagePoint = CalculateSkillDamagePoint();
    mEffect = PlayEffect({.rid = mEffectRid, .mapPos = mSkillPos, .direction = mVelocity});
  }

  void OnUpdate() override {
    // The base takes its step before the circle moves, so a repeat that falls into this step
    // strikes at the position the previous step left.
    RepeateDamageSkill::OnUpdate();
    mTimeLeft -= core::TimeClock::DeltaTime;
    mSkillPos += mVelocity * core::TimeClock::DeltaTime;
    Show(cue::MoveEffect{mEffect, mSkillPos});
  }

  const FInt mRadius = Config.Number("DamageRadius");
  // Fixed when the skill is made: a caster who turns or walks later does not bend the path.
  const FVector2 mVelocity = Caller.Direction.Normalize(mSpeed);
  const int mEffectRid;
  EffectId mEffect = EffectId::None;
  int mDamagePoint = 0;
  StruckObjects mStruck;
};

class CrossSlash final : public TravellingStrike {
 public:
  CrossSlash(int rid, Unit& caller) : TravellingStrike(rid, caller, EFFECT_CROSS_SLASH) {}
  void Deinit() override { mTotal.Close(); }

 private:
  void OnRepeat() override {
    const int damage = StrikeNewcomers([](BattleObject&) {});
    // `RunningTotal` does not look at the side, so the check for the player is made here. A repeat
    // without damage sends nothing to the text.
    if (damage > 0 && Caller.Side == Side::Player) mTotal.Add(damage, Caller.MapPos());
  }

  RunningTotal mTotal;
};

// The tornado ends with its way, whatever repeats are left.
class Tornado final : public TravellingStrike {
 public:
  Tornado(int rid, Unit& caller) : TravellingStrike(rid, caller, EFFECT_TORNADO) {}
  bool IsFinished() const override { return mTimeLeft <= 0; }
  FVector2 SpecPos() const override { return mSkillPos; }

 private:
  void OnRepeat() override {
    // Victims are whirled about the place of the circle at the moment it strikes them, not about
    // the caster.
    mTotalDamage += StrikeNewcomers(
        [&](BattleObject& victim) { WhirlSurvivor(victim, mSkillPos, mBlowOffDuration, mStunDuration); });
    if (mRepeatCount == 1) ShowCastTotal(Caller, mTotalDamage, Caller.MapPos());
  }

  const FInt mBlowOffDuration = Config.Number("BlowOffDuration");
  const FInt mStunDuration = Config.Number("StunDuration");
  int mTotalDamage = 0;
};

// Each turn strikes everybody around the caster anew.
class MechCyclone final : public RepeateDamageSkill {
 public:
  using RepeateDamageSkill::RepeateDamageSkill;
  void Deinit() override { mTotal.Close(); }

 private:
  void OnCreate() override { mEffect = PlayEffect({.rid = EFFECT_MECH_CYCLONE, .mapPos = Caller.MapPos()}); }

  void OnInterrupt() override {
    // Stops the effect only if repeats were left. The count is 0 afterwards, so a second interrupt
    // does not stop it again.
    if (std::exchange(mRepeatCount, 0) > 0) Show(cue::StopEffect{mEffect});
  }

  void OnRepeat() override {
    const int points = CalculateSkillDamagePoint();
    PlayEffect({.rid = EFFECT_MECH_CYCLONE_BRUST, .mapPos = Caller.MapPos(), .height = 4});
    int damage = 0;
    ForEnemiesAround(Caller, Caller.MapPos(), mRadius, [&](BattleObject& victim) {
      damage += Hit(victim, victim.IsTower() ? mTowerMultiple * points : points);
    });
    if (damage > 0 && Caller.Side == Side::Player) mTotal.Add(damage, Caller.MapPos());
  }

  const FInt mRadius = Config.Number("DamageRadius");
  const int mTowerMultiple = Config.Percent("TowerDamageFactor").ToInt();  // only whole hundreds count
  EffectId mEffect = EffectId::None;
  RunningTotal mTotal;
};

// Shells rain on one group: the nearest tower, or else the nearest shooters, or else whoever is nearest.
class SuperPower final : public RepeateDamageSkill {
 public:
  using RepeateDamageSkill::RepeateDamageSkill;
  void Deinit() override { mTotal.Close(); }

 private:
  void OnAction() override {
    RepeateDamageSkill::OnAction();
    // Keeps the centre and not the group, so the shells go on falling on this place when the group
    // moves.
    if (const BattleGroup* const target = FindTarget()) mHitCenter = target->Center;
  }

  const BattleGroup* FindTarget() const {
    const std::vector<BattleGroup*> groups = GroupsNearestFirst(Caller.EnemySide, Caller.MapPos());
    auto found = std::ranges::find_if(groups, &BattleGroup::IsTowerGroup);
    if (found == groups.end()) found = std::ranges::find(groups, EArmyType::Ranged, &BattleGroup::ArmyType);
    // Each search runs from the nearest group outwards, so its first match is the nearest of its
    // kind. With no groups at all, `begin()` equals `end()`, which is why the return tests for an
    // empty list before it dereferences.
    if (found == groups.end()) found = groups.begin();
    return groups.empty() ? nullptr : *found;
  }

  void OnRepeat() override {
    // Every shell draws its own point, which spreads the shells over the disc. `mDamageRadius` is
    // the reach of a single shell about its point.
    const FVector2 point = mHitCenter + UnitGroupFormation::DrawPointInDisc(mScatterRadius);
    auto& shell = ProjectileEmitter::Emit(PROJ_BULLET_BALL, Caller, nullptr, point, this).As<BulletBall>();
    shell.DamageRadius = mDamageRadius;
    shell.DamageFactorForTower = mTowerFactor;
    // The damage is known only when the shell lands, so it is added then. The text stands at the
    // centre of the group, wherever the shell comes down.
    mTotal.AddWhenLanded(shell.OnMadeDamageEvent, mHitCenter);
  }

  const FInt mScatterRadius = Config.Number("BombAreaRadius");
  const FInt mDamageRadius = Config.Number("DamageRadius");
  const FInt mTowerFactor = Config.Percent("TowerDamageFactor");
  FVector2 mHitCenter;
  RunningTotal mTotal;
};

}  // namespace

// `TravellingStrike` has no entry of its own: it is the common base of `CrossSlash` and `Tornado`,
// which pass it their effects.
void AddRepeatedStrikes(SkillTable& table) {
  table.Add<RageOfEarth>(SKILL_RAGE_OF_EARTH);
  table.Add<BulletBarrage>(SKILL_BULLET_BARRAGE);
  table.Add<CrossSlash>(SKILL_CROSS_SLASH);
  table.Add<Tornado>(SKILL_TORNADO);
  table.Add<MechCyclone>(SKILL_MECH_CYCLONE);
  table.Add<SuperPower>(SKILL_SUPER_POWER);
}

}  // namespace battle
