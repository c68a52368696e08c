// The rain of arrows and the meteor of the first battle. They follow a fixed script, so that it always looks the same.
#include "battle/hero_skills/hero_skills.h"
#include "battle/hero_skills/strikes/strike.h"
#include "battle/projectiles/projectile_emitter.h"
#include "battle/skills/skill_helper.h"
#include "battle/state_walk.h"
#include "battle/units/hero.h"
#include "data/tables/Effects.h"
#include "data/tables/Projectiles.h"
#include "data/tables/Skill.h"
#include "engine/base/random.h"

namespace battle {
namespace {

using namespace data::ERId;

// Its arrows are only for the eye. The damage comes later, to the whole of the nearest troop.
class RainOfArrowsTutorial final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  int CalculateSkillDamagePoint() const override { return TutorialDamagePoint; }
  bool IsFinished() const override { return IsActionFired && (!mTarget || mStep >= DamageStep); }

  void Walk(StateWalk& walk) const override {
    BaseSkill::Walk(walk);
    walk("step", mStep);
  }

 private:
  // Steps after the action.
  static constexpr int DropStep = 28;
  static constexpr int ArrowStep = 38;
  static constexpr int DamageStep = 68;

  void OnAction() override {
    mTarget = SkillHelper::FindNearestUnitGroup(*this, Caller.MapPos());
    if (mTarget) mTextPos = mTarget->Center;
  }

  void OnUpdate() override {
    if (!mTarget) return;
    ++mStep;
    if (mStep == DropStep) PlayEffect({.rid = EFFECT_ULTRA_RAIN_OF_ARROW_DROP, .mapPos = mTarget->Center});
    if (mStep == ArrowStep) DropArrows();
    if (mStep == DamageStep) StrikeTarget();
  }

  void DropArrows() {
    constexpr int Arrows = 16;
    PlayEffect({.rid = EFFECT_ULTRA_RAIN_OF_ARROW_EXPLOSION, .mapPos = mTarget->Center});
    Show(cue::Camera{cue::CameraJolt::PunchAnew});
    for (int i = 0; i < Arrows; ++i) {
      const FVector2 start = mTarget->Center + UnitGroupFormation::DrawPointInDisc(20);
      const FVector2 end = mTarget->Center + UnitGroupFormation::DrawPointInDisc(12);
      ProjectileEmitter::LinearEmit(PROJ_ULTRA_SKY_ARROW, Caller, nullptr, start, end, this);
    }
  }

  void StrikeTarget() {
    for (Unit* const unit : std::vector(mTarget->UnitList())) Hit(*unit, CalculateSkillDamagePoint());
    // The number is for show and is not the damage, so it does not come from the battle's generator.
    ShowTotalAlways(engine::Random::Int(100'000, 110'000), mTextPos, 0);
  }

  const UnitGroup* mTarget = nullptr;
  FVector2 mTextPos;
  int mStep = 0;
};

// A phoenix flies between the first two troops of shooters of the computer's side, or else its first two troops. It
// sets out in the skill's first step, whatever the delay.
class FireMetoerTutorial final : public BaseSkill {
 public:
  using BaseSkill::BaseSkill;
  int CalculateSkillDamagePoint() const override { return TutorialDamagePoint; }
  bool IsFinished() const override { return true; }

 private:
  void OnCreate() override {
    mTargets = BattleGroupManager::FindUnitGroup(Side::Ai);
    if (std::ranges::any_of(mTargets, &UnitGroup::IsLongRange))
      std::erase_if(mTargets, [](const UnitGroup* troop) { return !troop->IsLongRange; });
  }

  void OnUpdate() override {
    if (mTargets.empty() || mTargets[0]->IsDead()) return;
    const UnitGroup& first = *mTargets[0];
    const FVector2 aim = mTargets.size() > 1 ? (first.Center + mTargets[1]->Center) / 2 : first.Center;
    Unit* const aimedAt = first.Hero ? first.Hero : first.UnitList().front();
    ProjectileEmitter::LinearEmit(PROJ_PHONIX, Caller, aimedAt, aim + FVector2{100, 0}, aim - FVector2{10, 0}, this);
  }

  void OnAction() override {}

  std::vector<UnitGroup*> mTargets;
};

}  // namespace

void AddTutorialStrikes(SkillTable& table) {
  table.Add<RainOfArrowsTutorial>(SKILL_RAIN_OF_ARROWS_TUTORIAL);
  table.Add<FireMetoerTutorial>(SKILL_FIRE_METEOR_TUTORIAL);
}

}  // namespace battle
