/*
 * Carries out the minotaur's attacks and skills and its effect on the player's skill points. Its
 * DoAttack draws one damage value and deals it either to the target or to all in a sector. The
 * routine opens with a leap at the target's group; the skills then act once at their blow, by a
 * blast, by fire all around or by igniting heroes. Reaches come from BattleConfig, while damage
 * and durations of skills come from the skill tables.
 */
#include "battle/bosses/kinds/minotaur.h"

#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group.h"
#include "battle/rules/battle_config.h"
#include "battle/units/hero.h"
#include "data/tables/BossSkill.h"
#include "data/tables/Effects.h"
#include "data/tables/texts_battle.h"

namespace battle {

using namespace data::ERId;

void Minotaur::OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction) {
  Boss::OnInit(side, id, mapPos, direction);
  ActiveAbnormalStateType = EUnitAbnormalStateKind::All;
}

void Minotaur::GameUpdate() {
  Boss::GameUpdate();
  // Applied once, in the second update; the counter then runs on below 0. It multiplies the
  // present rate, so two minotaurs would bring 1 down to 0.5625.
  if (--mApplyManaEffectDelayTick == 0) BattleData::SkillPointAddRate(battle::Side::Player) *= 0.75_fi;
}

FInt Minotaur::GetDamageBuffer(const IDamageSource& source) const {
  FInt buffer = Boss::GetDamageBuffer(source);
  // Without a striker the base value stands. The changes are added, not multiplied: a base of 0.1
  // becomes -0.6 for ranged troops and 0.5 for riders.
  const Unit* const striker = StrikerOf(source);
  if (striker && striker->ArmyType == EArmyType::Ranged) buffer -= 0.7_fi;
  if (striker && striker->ArmyType == EArmyType::Rider) buffer += 0.4_fi;
  return buffer;
}

void Minotaur::DoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition) {
  const int damagePoint = DrawDamagePoint();
  // Called before any damage is dealt, so the drawn value stands in for the real damage as well.
  OnDoAttack(attackIndex, target, attackPosition, damagePoint, damagePoint);
  // The sweep does not single out the target, which is hit only if it lies in the sector.
  if (attackIndex != 0) return Sweep(damagePoint);
  target.MadeDamage(*this, damagePoint, false, true);
  PlayEffect({.rid = EFFECT_MINOTAUR_ATTACK_1, .mapPos = MapPos() + Direction * 10, .direction = Direction});
}

void Minotaur::Sweep(int damagePoint) {
  const core::Sector sector(MapPos(), BattleConfig::MinotaurAttack2Radius, BattleConfig::MinotaurAttack2Theta,
                            Direction);
  // The search below covers the full circle, and this test then narrows it to the sector. It uses
  // the collider, so a large enemy is hit even if just its edge reaches in.
  const auto strike = [&](BattleObject& victim) {
    if (sector.IsInSector(core::Circle{victim.MapPos(), victim.ColliderRadius()}))
      victim.MadeDamage(*this, damagePoint, false, true);
  };
  BattleObjectManager::FindAllBattleObjectUsingCollider(sector.Center, 0, sector.Radius, EnemySide, strike);
  PlayEffect({.rid = EFFECT_MINOTAUR_ATTACK_2, .mapPos = MapPos(), .direction = Direction});
}

BossSkillAction* MinotaurAttackGroupAction::OpeningSkill(BattleObject& target) {
  // Aims at the middle of the group, so the target must belong to one.
  return New<MinotaurSkillJumpAction>(target.Group->Center);
}

// The shift is a vector of length 40 from the target towards the minotaur. From 0 to a target at
// 100 it leaps to 60; to a target at 10 it leaps back to -30.
MinotaurSkillJumpAction::MinotaurSkillJumpAction(Boss& minotaur, FVector2 targetPosition, UnitAction* parent)
    : BossLeapAction(minotaur, parent, targetPosition + (minotaur.MapPos() - targetPosition).Normalize(40), 13,
                     {.blow = 26, .end = 60}),
      mAttackPos(targetPosition) {}

void MinotaurSkillJumpAction::OnLand() {
  // Strikes the unshifted position, not the place of landing, so the radius is measured from the
  // group's former centre.
  BlastAt(mAttackPos, BattleConfig::MinotaurJumpDamageRadius, mBoss.SkillDamage(BOSS_SKILL_MINOTAUR_JUMP), 30);
  PlayEffect({.rid = EFFECT_MINOTAUR_JUMP_ATTACK, .mapPos = mAttackPos});
}

MinotaurSkillPrairieFireAction::MinotaurSkillPrairieFireAction(Boss& minotaur, UnitAction* parent)
    : BossCastAction(minotaur, parent, {.blow = 41, .end = 76},
                     {.caption = LOC_BOSS_CAST_FIRE,
                      .effect = EFFECT_MINOTAUR_PRAIRIE_FIRE_NEXUS,
                      .clipStep = 1,
                      .clip = "SkillBlaze"}) {}

void MinotaurSkillPrairieFireAction::DoDamage() {
  PlayEffect({.rid = EFFECT_MINOTAUR_PRAIRIE_FIRE, .mapPos = mBoss.MapPos()});
  const int damage = mBoss.SkillDamage(BOSS_SKILL_MINOTAUR_PRAIRIE_FIRE);
  BattleObjectManager::FindAllBattleObjectUsingCollider(
      mBoss.MapPos(), 0, BattleConfig::MinotaurPrairieFireRadius, mBoss.EnemySide,
      [&](BattleObject& victim) { victim.MadeDamage(BossPlainDamageSource(mBoss), damage, false, true); });
}

void MinotaurSkillMagicFireAction::DoDamage() {
  constexpr int Skill = BOSS_SKILL_MINOTAUR_MAGIC_FIRE;
  PlayEffect({.rid = EFFECT_MINOTAUR_MAGIC_FIRE,
              .mapPos = mBoss.MapPos() + mBoss.Direction * 15,
              .height = 18,
              .direction = mBoss.Direction});
  const FInt seconds = data::BossSkillCsvData::ExtraParam1FromArray(Skill, mBoss.SkillLevel);
  // Deals no direct damage here: the burn gets the skill's damage and its duration. The effect
  // above plays even if no hero is found.
  for (Hero* hero : RandomEnemyHeroes(2))
    hero->StateBuff.AddModifier(EUnitStateModiferType::Ignite, seconds, mBoss.SkillDamage(Skill), nullptr);
}

}  // namespace battle
