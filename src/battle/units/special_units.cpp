/*
 * Adds effects, and for Illusion a splash, to what the Character hooks do. Each override calls the
 * Character version first and then adds its own part. The effects are placed relative to the
 * unit's position, mostly along its facing.
 */
#include "battle/units/special_units.h"

#include "battle/core/battle_object_manager.h"
#include "data/tables/Effects.h"

namespace battle {
namespace {

// A negative distance gives a point behind the unit. With a Direction of (0, 1) and a distance of
// -8, the point lies 8 below it on the map.
FVector2 AheadOf(const Unit& unit, FInt distance) { return unit.MapPos() + unit.Direction * distance; }

}  // namespace

void SteamTank::OnFireProjectile(int attackIndex, BattleObject& target, FVector2 attackPosition) {
  Character::OnFireProjectile(attackIndex, target, attackPosition);
  PlayEffect(
      {.rid = data::ERId::EFFECT_STEAM_TANK_FIRE, .mapPos = AheadOf(*this, 1), .height = 6, .direction = Direction});
}

void Illusion::OnDoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition, int damagePoint,
                          int realDamage) {
  constexpr FInt SplashRadius = 3;
  Character::OnDoAttack(attackIndex, target, attackPosition, damagePoint, realDamage);
  const auto splash = [&](BattleObject& victim) {
    // The target is left out, so that the splash does not strike it on top of the blow itself. The
    // others get the same damagePoint, not the realDamage dealt to the target.
    if (&victim != &target) victim.MadeDamage(*this, damagePoint, false, true);
  };
  BattleObjectManager::FindAllBattleObjectUsingCollider(attackPosition, 0, SplashRadius, EnemySide, splash);
}

void Illusion::OnDead(IDamageSource& source) {
  Character::OnDead(source);
  PlayEffect({.rid = data::ERId::EFFECT_ILLUSION_DEATH, .mapPos = AheadOf(*this, -8), .height = 3, .delay = 2.2f});
}

void Necromance::OnStartCastSkill() {
  Character::OnStartCastSkill();
  PlayEffect({.rid = data::ERId::EFFECT_NECROMANCE_NEXUS, .mapPos = MapPos()});
}

void HugeStone::OnDoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition, int damagePoint,
                           int realDamage) {
  Character::OnDoAttack(attackIndex, target, attackPosition, damagePoint, realDamage);
  // The index of the swing selects the effect. Any index other than 0 and 1 shows none.
  if (attackIndex == 0)
    PlayEffect({.rid = data::ERId::EFFECT_HUGE_STONE_ATTACK1,
                .mapPos = AheadOf(*this, 25),
                .height = Height / 2,
                .direction = Direction});
  if (attackIndex == 1) PlayEffect({.rid = data::ERId::EFFECT_HUGE_STONE_ATTACK2, .mapPos = AheadOf(*this, 10)});
}

void SoulHunter::OnDoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition, int damagePoint,
                            int realDamage) {
  Character::OnDoAttack(attackIndex, target, attackPosition, damagePoint, realDamage);
  if (attackIndex == 0)
    PlayEffect({.rid = data::ERId::EFFECT_SOUL_HUNTER_NORMAL_ATTACK1, .mapPos = AheadOf(*this, 15), .height = Height});
  // Unlike the first swing's effect, this one is given no height.
  if (attackIndex == 1)
    PlayEffect({.rid = data::ERId::EFFECT_SOUL_HUNTER_NORMAL_ATTACK2, .mapPos = AheadOf(*this, 15)});
}

}  // namespace battle
