// Skills that strike the sector before the caster once, and stun who survives.
#include "battle/hero_skills/hero_skills.h"
#include "battle/hero_skills/strikes/strike.h"
#include "battle/map/debug_draw.h"
#include "battle/skills/generic_skills.h"
#include "battle/skills/skill_helper.h"
#include "data/tables/Effects.h"
#include "data/tables/Skill.h"
#include "engine/base/random.h"

namespace battle {
namespace {

using namespace data::ERId;

class StunningStrike : public OnceSectorDamageSkill {
 public:
  using OnceSectorDamageSkill::OnceSectorDamageSkill;

 protected:
  void Strike(BattleObject& victim) {
    mTotalDamage += Hit(victim, CalculateSkillDamagePoint());
    StunSurvivor(victim, mStunDuration);
  }

  int mTotalDamage = 0;

 private:
  const FInt mStunDuration = Config.Number("StunDuration");
};

// Strikes only units, and only those whose middle lies in the sector.
class ShockWave final : public StunningStrike {
 public:
  using StunningStrike::StunningStrike;

 private:
  void OnAction() override {
    DebugDraw::DrawSector(GeneraterDamageArea(), {1, 0, 0}, 2);
    SkillHelper::FindUnitTargets(*this, GeneraterDamageArea(), [&](Unit& unit) { Strike(unit); });
    ShowCastTotal(Caller, mTotalDamage, Caller.MapPos(), TotalText::Blast);
    PlayEffect({.rid = EFFECT_SHOCK_WAVE, .mapPos = Caller.MapPos(), .direction = Caller.Direction});
    Show(cue::Camera{cue::CameraJolt::Punch});
  }
};

void ShowThunder(const Unit& caster) {
  PlayEffect(
      {.rid = EFFECT_THUNDER_STRIKE, .mapPos = caster.MapPos() + caster.Direction * 5, .direction = caster.Direction});
  Show(cue::Camera{cue::CameraJolt::ShakeStrong});
}

// Strikes units and towers whose body touches the sector.
class ThunderStrike final : public StunningStrike {
 public:
  using StunningStrike::StunningStrike;

 private:
  void OnAction() override {
    const core::Sector sector = GeneraterDamageArea();
    DebugDraw::DrawSector(sector, {0, 1, 0}, 3);
    ShowThunder(Caller);
    SkillHelper::FindObjectsTargets(*this, sector, [&](BattleObject& victim) { Strike(victim); });
    ShowCastTotal(Caller, mTotalDamage, Caller.MapPos());
  }
};

// The tutorial's thunder cannot miss: it strikes the whole of the nearest troop, wherever that stands.
class ThunderStrikeTutorial final : public StunningStrike {
 public:
  using StunningStrike::StunningStrike;
  int CalculateSkillDamagePoint() const override { return TutorialDamagePoint; }

 private:
  void OnAction() override {
    ShowThunder(Caller);
    if (const UnitGroup* const troop = SkillHelper::FindNearestUnitGroup(*this, Caller.MapPos())) {
      for (Unit* const unit : std::vector(troop->UnitList())) Strike(*unit);
    }
    // The number is for show and is not the damage, so it does not come from the battle's generator.
    ShowTotalAlways(engine::Random::Int(180'000, 190'000), Caller.MapPos(), 0.4f);
  }
};

}  // namespace

void AddSectorStrikes(SkillTable& table) {
  table.Add<ShockWave>(SKILL_SHOCK_WAVE);
  table.Add<ThunderStrike>(SKILL_THUNDER_STRIKE, SKILL_SHADOW_WOLF);
  table.Add<ThunderStrikeTutorial>(SKILL_THUNDER_STRIKE_TUTORIAL);
}

}  // namespace battle
