// Skills that weaken the troop that is nearest to the caster at the moment of the action.
#include "battle/hero_skills/hero_skills.h"
#include "battle/hero_skills/lasting_skill.h"
#include "battle/skills/skill_helper.h"
#include "data/tables/Effects.h"
#include "data/tables/Skill.h"

namespace battle {
namespace {

using namespace data::ERId;

// Poisons the members, and slows both them and the march of their troop.
class Poison final : public LastingSkill {
 public:
  using LastingSkill::LastingSkill;

 private:
  void OnAction() override {
    using enum EAttributeType;
    UnitGroup* const troop = SkillHelper::FindNearestUnitGroup(*this, Caller.MapPos());
    if (!troop) return;
    PlayEffect({.rid = EFFECT_POISON, .mapPos = troop->Center});
    const FInt slow = -Share(mSlowPercent);
    for (Unit* const unit : troop->UnitList()) {
      AddPercentage(*unit, MoveSpeed, slow);
      AddState(*unit, EUnitStateModiferType::Poision);
    }
    troop->AddAttributeModifier(MoveSpeed, slow, mDuration, this, EAttriubteModifierType::Percentage);
    ShowChange(Change::Debuff, {.first = Percent(MoveSpeed, -mSlowPercent), .mapPos = troop->Center});
  }

  const int mSlowPercent = Parameter1();
};

// The members attack more slowly and for less.
class Weakness final : public LastingSkill {
 public:
  using LastingSkill::LastingSkill;

 private:
  void OnAction() override {
    using enum EAttributeType;
    const UnitGroup* const troop = SkillHelper::FindNearestUnitGroup(*this, Caller.MapPos());
    if (!troop) return;
    for (Unit* const unit : troop->UnitList()) {
      AddPercentage(*unit, AttackSpeed, Share(mSlowPercent));
      AddPercentage(*unit, Damage, -Share(mDamagePercent));
    }
    ShowChange(Change::Debuff, {.first = Percent(Damage, -mDamagePercent),
                                .second = Percent(AttackSpeed, -mSlowPercent),
                                .mapPos = troop->Center,
                                .delay = 0.8f});
  }

  const int mDamagePercent = Config.Int("DecreaseDamagePercentage");
  const int mSlowPercent = Config.Int("DecreaseAttackSpeedPercentage");
};

}  // namespace

void AddDebuffs(SkillTable& table) {
  table.Add<Poison>(SKILL_POISON);
  table.Add<Weakness>(SKILL_WEAKNESS);
}

}  // namespace battle
