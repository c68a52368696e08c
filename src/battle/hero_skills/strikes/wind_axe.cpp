// Two axes fly out on mirrored arcs and meet straight ahead of the caster. Each hits everybody it passes once.
#include <algorithm>
#include <array>

#include "battle/hero_skills/hero_skills.h"
#include "battle/hero_skills/strikes/strike.h"
#include "battle/state_walk.h"
#include "core/time_clock.h"
#include "data/tables/Effects.h"
#include "data/tables/Skill.h"

namespace battle {
namespace {

using namespace data::ERId;

// The left arc, for a caster at the origin who looks along X and a meeting point at distance 1.
constexpr std::array<FVector2, 7> AxeArc = {{{0.05_fi, 0.18_fi},
                                             {0.19_fi, 0.35_fi},
                                             {0.41_fi, 0.42_fi},
                                             {0.65_fi, 0.41_fi},
                                             {0.83_fi, 0.31_fi},
                                             {0.96_fi, 0.16_fi},
                                             {1, 0}}};
constexpr FInt AxeHeight = 2;

// One axe on its way. It flies from point to point in legs of whole steps, and straight on after the last.
class FlyingAxe {
 public:
  enum class Arc { Left, Right };

  FlyingAxe(const Unit& caster, Arc arc, FInt distance, FInt speed) : Position(caster.MapPos()), mSpeed(speed) {
    const FVector2 ahead = caster.Direction;
    for (std::size_t i = 0; i < AxeArc.size(); ++i) {
      // The products are rounded before they get their sign, so the two arcs mirror each other exactly.
      const FVector2 along = ahead * AxeArc[i].X;
      const FVector2 across{-(AxeArc[i].Y * ahead.Y), AxeArc[i].Y * ahead.X};
      mPath[i] = Position + (arc == Arc::Left ? along + across : along - across) * distance;
    }
  }

  // The first leg heads for the first point but lasts as long as a flight to the second, which widens the arc.
  void Launch() {
    StartLeg();
    mStepsLeft = StepsTo(mPath[mNextPoint]);
  }

  void Move() {
    Position += mVelocity * core::TimeClock::DeltaTime;
    if (--mStepsLeft == 0 && mNextPoint < mPath.size()) StartLeg();
  }
  bool HasArrived() const { return mStepsLeft <= 0; }

  FVector2 Position;
  StruckObjects Struck;
  EffectId Effect = EffectId::None;

 private:
  void StartLeg() {
    const FVector2 goal = mPath[mNextPoint++];
    mVelocity = (goal - Position).Normalize(mSpeed);
    mStepsLeft = StepsTo(goal);
  }
  int StepsTo(FVector2 goal) const {
    return std::max(((goal - Position).Magnitude() / mSpeed / core::TimeClock::DeltaTime).ToInt(), 1);
  }

  std::array<FVector2, AxeArc.size()> mPath;
  std::size_t mNextPoint = 0;
  FInt mSpeed;
  FVector2 mVelocity;
  int mStepsLeft = 1;  // of this leg
};

class WindAxe final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  bool IsFinished() const override { return mAxes[1].HasArrived(); }

  void Walk(StateWalk& walk) const override {
    BaseSkill::Walk(walk);
    for (const FlyingAxe& axe : mAxes) walk("axe", axe.Position);
  }

 private:
  void OnCreate() override {
    for (FlyingAxe& axe : mAxes)
      axe.Effect = PlayEffect({.rid = EFFECT_WIND_AXE, .mapPos = axe.Position, .height = AxeHeight});
  }

  void OnAction() override {
    for (FlyingAxe& axe : mAxes) axe.Launch();
  }

  void OnUpdate() override {
    if (!IsActionFired) return;
    for (FlyingAxe& axe : mAxes) {
      Show(cue::MoveEffect{axe.Effect, axe.Position, AxeHeight});
      axe.Move();
      ForEnemiesAround(Caller, axe.Position, mRadius, [&](BattleObject& victim) {
        if (axe.Struck.Insert(victim))
          mTotalDamage += Hit(victim, ScaledForHero(victim, CalculateSkillDamagePoint(), mHeroFactor));
      });
    }
    if (IsFinished()) ShowMeeting();
  }

  void ShowMeeting() const {
    ShowCastTotal(Caller, mTotalDamage, Caller.MapPos());
    for (const FlyingAxe& axe : mAxes) Show(cue::StopEffect{axe.Effect});
    PlayEffect({.rid = EFFECT_WIND_AXE_EXPLOSION, .mapPos = (mAxes[0].Position + mAxes[1].Position) / 2});
  }

  const FInt mRadius = Config.Number("DamageRadius");
  const FInt mDistance = Config.Number("FlyingDistance");
  const FInt mSpeed = Config.Count("FlyingSpeed");
  const FInt mHeroFactor = Config.Percent("HeroDamageFactor");
  FlyingAxe mAxes[2] = {{Caller, FlyingAxe::Arc::Left, mDistance, mSpeed},
                        {Caller, FlyingAxe::Arc::Right, mDistance, mSpeed}};
  int mTotalDamage = 0;
};

}  // namespace

void AddWindAxe(SkillTable& table) { table.Add<WindAxe>(SKILL_WIND_AXE); }

}  // namespace battle
