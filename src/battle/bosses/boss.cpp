/*
 * Supplies what the bosses have in common: the immunities they start with, the damage lookup by
 * skill and level, and the test that tells a unit's normal attack from other damage.
 */
#include "battle/bosses/boss.h"

#include "battle/projectiles/base_projectile.h"
#include "battle/units/dead_actions.h"
#include "data/tables/Boss.h"
#include "data/tables/BossSkill.h"

namespace battle {

Boss::Boss(int rid)
    : Character(rid), BossType(data::BossCsvData::BossType(rid)), SkillLevel(data::BossCsvData::SkillLevel(rid)) {}

void Boss::OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction) {
  Character::OnInit(side, id, mapPos, direction);
  // A kind that allows something again must do so after this has run, or it is cleared here.
  ActiveModifierType = EUnitStateModiferType::None;
  ActiveAttributeBuffType = EAttributeType::None;
  ActiveAbnormalStateType = EUnitAbnormalStateKind::None;
}

int Boss::SkillDamage(int skillRid) const { return data::BossSkillCsvData::DamageFromArray(skillRid, SkillLevel); }

void Boss::CrossFadePlay(std::string_view clip) const {
  Show(cue::Clip{.object = this, .name = clip, .crossFade = 0.3f});
}

const Unit* Boss::StrikerOf(const IDamageSource& source) {
  // A shot with a `Source` yields null; otherwise its `Caller` counts, if that is a unit.
  if (const auto* shot = dynamic_cast<const BaseProjectile*>(&source))
    return shot->Source ? nullptr : dynamic_cast<const Unit*>(shot->Caller);
  return dynamic_cast<const Unit*>(&source);
}

UnitDeadAction* Boss::CreateDeadAction(IDamageSource&) {
  constexpr FInt RestOfTheBattle = 999;  // seconds
  return Make<UnitDead3dAction>(*this, RestOfTheBattle);
}

}  // namespace battle
