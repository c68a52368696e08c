// Skills that strike everybody in a circle or a box once.
#include "battle/core/battle_helper.h"
#include "battle/hero_skills/hero_skills.h"
#include "battle/hero_skills/lasting_skill.h"
#include "battle/hero_skills/strikes/strike.h"
#include "battle/skills/skill_helper.h"
#include "battle/state_walk.h"
#include "battle/states/knockback.h"
#include "core/time_clock.h"
#include "data/tables/Effects.h"
#include "data/tables/Skill.h"

namespace battle {
namespace {

using namespace data::ERId;

// Hits the enemies in the circle and passes each unit that survives to `afterHit`. Returns the damage that was dealt.
int StrikeCircle(BaseSkill& skill, FVector2 center, FInt radius, auto&& afterHit) {
  const int points = skill.CalculateSkillDamagePoint();
  int total = 0;
  ForEnemiesAround(skill.Caller, center, radius, [&](BattleObject& victim) {
    total += skill.Hit(victim, points);
    if (Unit* const unit = SurvivingUnit(victim)) afterHit(*unit);
  });
  return total;
}

// Visits the enemies in the circle through the corners of the box, and tells of each whether it touches the box.
void ForEnemiesAroundBox(const Unit& caster, const core::Box2D& box, auto&& visit) {
  ForEnemiesAround(caster, box.Center, (box.D1() - box.Center).Magnitude(), [&](BattleObject& enemy) {
    const bool isOnCenter = (enemy.MapPos() - box.Center).SqrMagnitude() < FInt::_0_0_1;
    visit(enemy, isOnCenter || box.IsIntersect(core::Circle{enemy.MapPos(), enemy.ColliderRadius()}));
  });
}

// Knocks the enemies around the caster away from him.
class Earthquake final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;

 private:
  void OnAction() override {
    PlayEffect({.rid = EFFECT_EARTHQUAKE, .mapPos = Caller.MapPos()});
    Show(cue::Camera{cue::CameraJolt::ShakeStrong});
    const int total = StrikeCircle(*this, Caller.MapPos(), mRadius, [&](Unit& unit) {
      const FVector2 velocity = (unit.MapPos() - Caller.MapPos()).Normalize(mKnockbackForce);
      unit.AddAbnormalState(Make<SBUnitStateKnockback>(unit, mKnockbackSeconds, velocity));
    });
    ShowCastTotal(Caller, total, Caller.MapPos());
  }

  const FInt mRadius = Config.Number("DamageRadius");
  const FInt mKnockbackSeconds = Config.Number("KnockbackDuration") / core::TimeClock::Framerate;  // given in steps
  const FInt mKnockbackForce = Config.Number("KnockbackForce");
};

// Slows the attacks and the steps of the enemies around the caster.
class IceBlast final : public LastingSkill {
 public:
  using LastingSkill::LastingSkill;

 private:
  void OnAction() override {
    using enum EAttributeType;
    const int total = StrikeCircle(*this, Caller.MapPos(), mRadius, [&](Unit& unit) {
      AddPercentage(unit, AttackSpeed, Share(mSlowPercent));
      AddPercentage(unit, MoveSpeed, -Share(mSlowPercent));
    });
    PlayEffect({.rid = EFFECT_ICE_BLAST, .mapPos = Caller.MapPos()});
    ShowChange(Change::Debuff, {.first = Percent(AttackSpeed, -mSlowPercent),
                                .second = Percent(MoveSpeed, -mSlowPercent),
                                .mapPos = Caller.MapPos(),
                                .height = 18,
                                .delay = 0.8f});
    ShowCastTotal(Caller, total, Caller.MapPos());
  }

  const FInt mRadius = Config.Number("DamageRadius");
  const int mSlowPercent = Parameter1();
};

// Takes armour from the enemies around the caster.
class BladeSpin final : public LastingSkill {
 public:
  using LastingSkill::LastingSkill;

 private:
  void OnAction() override {
    using enum EAttributeType;
    const int total =
        StrikeCircle(*this, Caller.MapPos(), mRadius, [&](Unit& unit) { AddConstant(unit, Armor, -mArmorLoss); });
    PlayEffect({.rid = EFFECT_BLADE_SPIN, .mapPos = Caller.MapPos()});
    PlayEffect({.rid = EFFECT_BLADE_SPIN_AXE, .mapPos = Caller.MapPos(), .direction = Caller.Direction});
    ShowChange(Change::Debuff,
               {.first = Points(Armor, -mArmorLoss), .mapPos = Caller.MapPos(), .height = 16, .delay = 0.8f});
    ShowCastTotal(Caller, total, Caller.MapPos());
  }

  const FInt mRadius = Config.Number("DamageRadius");
  const int mArmorLoss = Parameter1();
};

// A whirlwind rises in the middle of the nearest troop.
class UltraCyclone final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  FVector2 SpecPos() const override { return mSkillPos; }

 private:
  void OnAction() override {
    const BattleGroup* const target = SkillHelper::FirstFindNearestUnitGroup(*this, Caller.MapPos());
    if (!target) return;
    mSkillPos = target->Center;
    const int total = StrikeCircle(*this, mSkillPos, mRadius, [&](Unit& unit) {
      WhirlSurvivor(unit, mSkillPos, mBlowOffDuration, mStunDuration);
    });
    PlayEffect({.rid = EFFECT_ULTRA_CYCLONE, .mapPos = mSkillPos});
    ShowCastTotal(Caller, total, mSkillPos);
  }

  const FInt mRadius = Config.Number("DamageRadius");
  const FInt mBlowOffDuration = Config.Number("BlowOffDuration");
  const FInt mStunDuration = Config.Number("StunDuration");
  FVector2 mSkillPos;
};

// Stones burst from a box before the caster. Units that stand just beside it are thrown up too, but not hurt.
class StoneBurst final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;

 private:
  void OnAction() override {
    const int points = CalculateSkillDamagePoint();
    const core::Box2D box(Caller.MapPos() + Caller.Direction * mForwardDistance, Caller.Direction, mLength, mBreadth);
    int total = 0;
    ForEnemiesAroundBox(Caller, box, [&](BattleObject& enemy, bool isInside) {
      if (isInside) total += Hit(enemy, points);
      ThrowUpSurvivor(enemy, mBlowOffDuration, mStunDuration);
    });
    ShowCastTotal(Caller, total, box.Center);
    PlayEffect({.rid = EFFECT_STONE_BURST, .mapPos = box.Center, .direction = box.Direction});
    Show(cue::Camera{cue::CameraJolt::ShakeStrong});
  }

  const FInt mLength = Config.Number("DamageAreaWidth");
  const FInt mBreadth = Config.Number("DamageAreaHeight");
  const FInt mForwardDistance = Config.Number("ForwardDistance");
  const FInt mStunDuration = Config.Number("StunDuration");
  const FInt mBlowOffDuration = Config.Number("BlowDuration");
};

// A beam towards the nearest hero. Its line is fixed when it lights up, and it hurts at the action, which the table
// must put after that. The hero in it who is nearest to the caster takes the most, whoever was aimed at.
class BurstLight final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;

  void Walk(StateWalk& walk) const override {
    BaseSkill::Walk(walk);
    if (mBeam) walk("beam", mBeam->Center);
  }

 private:
  static constexpr int BeamStep = 20;
  static constexpr FInt BeamLength = 120;

  void OnCreate() override {
    mTarget = BattleHelper::FirstFindNearestHero(Caller.MapPos(), Caller.EnemySide);
    if (!mTarget) return;
    Caller.ChangeDirection(mTarget->MapPos() - Caller.MapPos());
    PlayEffect({.rid = EFFECT_BUREST_LIGHT_NEXUS,
                .mapPos = Caller.MapPos() + Caller.Direction * 9,
                .height = Caller.Height / 2});
  }

  void OnUpdate() override {
    if (++mStep != BeamStep || !mTarget) return;
    const FVector2 toTarget = mTarget->MapPos() - Caller.MapPos();
    mBeam.emplace(Caller.MapPos(), toTarget.SqrMagnitude() > 0 ? toTarget : Caller.Direction, BeamLength, mBreadth);
    PlayEffect({.rid = EFFECT_BUREST_LIGHT,
                .mapPos = Caller.MapPos(),
                .height = Caller.Height / 2,
                .direction = mBeam->Direction});
  }

  void OnAction() override {
    if (!mBeam) return;
    const int points = CalculateSkillDamagePoint();
    int total = 0;
    std::vector<BattleObject*> heroes;
    ForEnemiesAroundBox(Caller, *mBeam, [&](BattleObject& enemy, bool isInside) {
      if (!isInside) return;
      if (enemy.IsHero())
        heroes.push_back(&enemy);
      else
        total += Hit(enemy, points);
    });
    std::ranges::stable_sort(heroes, {}, [&](const BattleObject* hero) { return SqrDistance(*hero, Caller.MapPos()); });
    for (BattleObject* const hero : heroes)
      total += Hit(*hero, ScaledPoints(points, hero == heroes.front() ? mFirstHeroFactor : mOtherHeroFactor));
    ShowCastTotal(Caller, total, Caller.MapPos());
    Show(cue::Camera{cue::CameraJolt::ShakeStrong});
  }

  const FInt mBreadth = Config.Number("DamageRadius");
  const FInt mFirstHeroFactor = Config.Percent("TargetHeroDamageFactor");
  const FInt mOtherHeroFactor = Config.Percent("OtherHeroDamageFactor");
  const BattleObject* mTarget = nullptr;
  int mStep = 0;
  std::optional<core::Box2D> mBeam;
};

}  // namespace

void AddAreaStrikes(SkillTable& table) {
  table.Add<Earthquake>(SKILL_EARTHQUAKE);
  table.Add<IceBlast>(SKILL_ICE_BLAST);
  table.Add<BladeSpin>(SKILL_BLADE_SPIN);
  table.Add<UltraCyclone>(SKILL_ULTRA_CYCLONE);
  table.Add<StoneBurst>(SKILL_STONE_BURST, SKILL_SOUL_HUNTER);
  table.Add<BurstLight>(SKILL_BURST_LIGHT);
}

}  // namespace battle
