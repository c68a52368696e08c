// Two fish leap on two enemies, one after the other, and strike the ground where they land.
#include <optional>

#include "battle/core/hero_soul.h"
#include "battle/hero_skills/hero_skills.h"
#include "battle/hero_skills/strikes/strike.h"
#include "battle/state_walk.h"
#include "data/tables/Effects.h"
#include "data/tables/Skill.h"

namespace battle {
namespace {

using namespace data::ERId;

// A fish is no battle object: nothing can hit it, and its skill steps it.
class SummonFish {
 public:
  SummonFish(const Unit& caster, const BattleObject& target) : mTarget(target) {
    const FVector2 direction = (target.MapPos() - caster.MapPos()).Normalize();
    mStart = target.MapPos() - direction * LeapLength;
    mPosition = mStart;
    mModel = ShowModel({.path = "Prefab/Characters/Model/fishman",
                        .clip = "SkillShadow",
                        .mapPos = mStart,
                        .height = 8,
                        .direction = direction});
    PlayEffect({.rid = EFFECT_OCEAN_RUSH_SUMMON, .mapPos = mStart});
  }

  // True in the step of its strike. The leap follows a target that moves.
  bool Step() {
    ++mAge;
    if (mAge <= LandingStep) {
      const FInt progress = 1 - FInt(LandingStep - mAge) / LandingStep;
      mPosition = mStart + (mTarget.MapPos() - mStart) * progress;
      Show(cue::MoveModel{mModel, mPosition});
    }
    if (mAge == LastStep) Vanish();
    return mAge == StrikeStep;
  }

  void Vanish() {
    if (mModel != ModelId::None) Show(cue::RemoveModel{std::exchange(mModel, ModelId::None)});
  }
  bool IsGone() const { return mAge >= LastStep; }
  FVector2 Position() const { return mPosition; }

 private:
  static constexpr FInt LeapLength = 6;
  static constexpr int LandingStep = 13;
  static constexpr int StrikeStep = 16;
  static constexpr int LastStep = 26;

  const BattleObject& mTarget;
  FVector2 mStart;
  FVector2 mPosition;
  ModelId mModel;
  int mAge = 0;  // steps
};

// The first fish comes with the action, the second at a fixed step, which the table must not put before it.
class OceanRush final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;

  bool IsFinished() const override {
    if (!mFirstTarget) return true;
    if (mSecondFish) return mSecondFish->IsGone();
    return mStep >= SecondFishStep && mFirstFish && mFirstFish->IsGone();
  }

  FVector2 SpecPos() const override {
    if (!mFirstFish) return Caller.MapPos();
    return mSecondFish ? mSecondFish->Position() : mFirstFish->Position();
  }

  void Deinit() override {
    if (mFirstFish) mFirstFish->Vanish();
    if (mSecondFish) mSecondFish->Vanish();
  }

  void Walk(StateWalk& walk) const override {
    BaseSkill::Walk(walk);
    walk("step", mStep);
    walk("fish", SpecPos());
  }

 private:
  static constexpr int SecondFishStep = 8;
  static constexpr FInt WholeMap = 10'000;

  void OnCreate() override { mFirstTarget = FindTarget(WholeMap); }

  void OnAction() override {
    if (mFirstTarget) mFirstFish.emplace(Caller, *mFirstTarget);
  }

  void OnUpdate() override {
    if (mFirstFish && mFirstFish->Step()) Strike(mFirstFish->Position());
    if (mSecondFish && mSecondFish->Step()) Strike(mSecondFish->Position());
    if (++mStep != SecondFishStep) return;
    if (const BattleObject* const target = FindTarget(mSecondSearchRadius)) mSecondFish.emplace(Caller, *target);
  }

  // The nearest hero but the first fish's, or else the farthest enemy of any kind, which may be that one.
  const BattleObject* FindTarget(FInt radius) const {
    const auto sqrDistance = [&](const BattleObject& enemy) { return SqrDistance(enemy, Caller.MapPos()); };
    const BattleObject* hero = nullptr;
    const BattleObject* farthest = nullptr;
    ForEnemiesAround(Caller, Caller.MapPos(), radius, [&](const BattleObject& enemy) {
      if (!farthest || sqrDistance(enemy) > sqrDistance(*farthest)) farthest = &enemy;
      if (!enemy.IsHero() || &enemy == mFirstTarget) return;
      if (!hero || sqrDistance(enemy) < sqrDistance(*hero)) hero = &enemy;
    });
    return hero ? hero : farthest;
  }

  // A hero of the computer that it kills gives a soul, beside the one that the battle gives for him.
  void Strike(FVector2 center) {
    PlayEffect({.rid = EFFECT_OCEAN_RUSH_HIT, .mapPos = center});
    const int points = CalculateSkillDamagePoint();
    int total = 0;
    ForEnemiesAround(Caller, center, mRadius, [&](BattleObject& victim) {
      total += Hit(victim, ScaledForHero(victim, points, mHeroFactor));
      if (victim.IsHero() && victim.IsDead() && victim.Side == Side::Ai) HeroSoulManager::Create(victim.MapPos());
    });
    ShowTotalAlways(total, center, 0.4f);
  }

  const FInt mHeroFactor = Config.Percent("HeroDamageFactor");
  const FInt mRadius = Config.Number("DamageRadius");
  const FInt mSecondSearchRadius = Config.Number("SecondTargetMaxFindDistance");
  const BattleObject* mFirstTarget = nullptr;
  std::optional<SummonFish> mFirstFish;
  std::optional<SummonFish> mSecondFish;
  int mStep = 0;
};

}  // namespace

void AddOceanRush(SkillTable& table) { table.Add<OceanRush>(SKILL_OCEAN_RUSH); }

}  // namespace battle
