// Shoots: works out where a projectile starts and how fast, and hands it to the manager.
//
//   auto& ball = ProjectileEmitter::Emit(PROJ_BULLET_BALL, Caller, nullptr, aim, this).As<BulletBall>();
//   ball.DamageRadius = 5;
//
// `rid` is a record of the Projectiles table, and `source` the skill that shoots, if any. A record without a class or
// an emitter, and a kind that needs a target and gets none, throw std::runtime_error and leave the battle as it was.
#pragma once
#include "battle/projectiles/base_projectile.h"

namespace battle {

enum class ProjectileEmitterType { None, Linear, Throw, AirDrop, Blast };

struct ProjectileHelper {
  static BaseProjectile& CreateInstance(int rid);  // makes it without launching it
  static bool NeedsTarget(int rid);                // true if a point is not enough as a target
  static ProjectileEmitterType EmitterType(int rid);
};

struct ProjectileEmitter {
  // Shoots in the way that the record names: one of the three below.
  static BaseProjectile& Emit(int rid, BattleObject& caller, BattleObject* target, FVector2 targetPosition,
                              BaseSkill* source);
  static BaseProjectile& Emit(int rid, BattleObject& caller, BattleObject& target, BaseSkill* source);

  // Shoots straight at the record's speed, from just before the caller or from `startPosition` on the ground.
  static BaseProjectile& LinearEmit(int rid, BattleObject& caller, BattleObject* target, FVector2 endPosition,
                                    BaseSkill* source);
  static BaseProjectile& LinearEmit(int rid, BattleObject& caller, BattleObject* target, FVector2 startPosition,
                                    FVector2 endPosition, BaseSkill* source);
  // Throws on an arc from the caller's height. The record's speed plays no part.
  static BaseProjectile& ThrowUpEmit(int rid, BattleObject& caller, BattleObject* target, FVector2 endPosition,
                                     BaseSkill* source);
  // Drops the projectile just behind the caller. It flies on in the caller's direction.
  static BaseProjectile& AirDropEmit(int rid, BattleObject& caller, BattleObject* target, BaseSkill* source);

  // Returns the velocity (Z upwards) of a throw that lands on the target. From the ground its speed is always 33.6.
  static core::FVector3 CalcuateThrowTrace(FVector2 firePos, FVector2 targetPos, FInt startHeight);
};

}  // namespace battle
