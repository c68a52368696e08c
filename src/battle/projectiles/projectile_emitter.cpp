/*
 * Turns a record id into a flying projectile. Emit reads from the record which way to shoot, and
 * the chosen function fills a ProjectileLaunch with the start, the velocity and the aim.
 * ProjectileManager then creates the projectile from it. The class table in the middle links each
 * record to its C++ class, and CreateInstance and NeedsTarget both look there.
 */
#include "battle/projectiles/projectile_emitter.h"

#include <algorithm>

#include "battle/battle_memory.h"
#include "battle/map/map_settings.h"
#include "battle/projectiles/arrows.h"
#include "battle/projectiles/balls.h"
#include "battle/projectiles/bombs.h"
#include "battle/projectiles/projectile_manager.h"
#include "battle/projectiles/skill_bombs.h"
#include "battle/skills/table_words.h"
#include "battle/towers/tower_arrow.h"
#include "battle/units/unit.h"
#include "data/tables/Projectiles.h"
#include "engine/base/log.h"

namespace battle {

// Boost.Describe knows only the names listed here, so a new enumerator has to be added to this
// list as well as to the enum.
BOOST_DESCRIBE_ENUM(ProjectileEmitterType, None, Linear, Throw, AirDrop, Blast)

namespace {

struct ProjectileClass {
  int rid;
  BaseProjectile* (*make)(int rid);
  bool needsTarget;
};

// The lambda captures nothing, so it converts to a plain function pointer and the table can be
// constexpr. NeedsTarget is looked up in Kind and then in its bases: SteamTankBomber gets true
// from BunkerBomber, and BowArrow gets false from BaseProjectile.
template <class Kind>
constexpr ProjectileClass Flies(int rid) {
  return {rid, [](int itsRid) -> BaseProjectile* { return Make<Kind>(itsRid); }, Kind::NeedsTarget};
}

// Several records may share a class, but a record needs a single row, since the search stops at
// the first match.
constexpr ProjectileClass ProjectileClasses[] = {
    Flies<FireBallProjectile>(data::ERId::PROJ_FIRE_BALL),
    Flies<BowArrow>(data::ERId::PROJ_BOW_ARROW),
    Flies<CrossbowArrow>(data::ERId::PROJ_CROSSBOW_ARROW),
    Flies<SkyArrow>(data::ERId::PROJ_SKY_ARROW),
    Flies<Meteorite>(data::ERId::PROJ_METEORITE),
    Flies<BulletBall>(data::ERId::PROJ_BULLET_BALL),
    Flies<HeroArrow>(data::ERId::PROJ_HERO_ARROW),
    Flies<TowerArrow>(data::ERId::PROJ_TOWER_ARROW),
    Flies<CannonBall>(data::ERId::PROJ_CANNON_BALL),
    Flies<BunkerBomber>(data::ERId::PROJ_BUNKER_BOMBER),
    Flies<SnowBallProjectile>(data::ERId::PROJ_SNOW_BALL),
    Flies<HeroArrow>(data::ERId::PROJ_BLADE_ARROW),
    Flies<SuperBombProjectile>(data::ERId::PROJ_SUPER_BOMB),
    Flies<BallistaArrow>(data::ERId::PROJ_BALISTA_ARROW),
    Flies<SteamTankBomber>(data::ERId::PROJ_STEAM_TANK_BOMBER),
    Flies<CannonBall>(data::ERId::PROJ_SUICIDE_BOMB),
    Flies<PoisonBall>(data::ERId::PROJ_POISON_BALL),
    Flies<NecromanceBallProjectile>(data::ERId::PROJ_NECROMANCE_BALL),
    Flies<CannonBall>(data::ERId::PROJ_BIG_SUICIDE_BOMB),
    Flies<FireBallProjectile>(data::ERId::PROJ_ANGELA_BALL),
    Flies<PhonixTutorial>(data::ERId::PROJ_PHONIX),
    Flies<UltraSkyArrow>(data::ERId::PROJ_ULTRA_SKY_ARROW),
};

const ProjectileClass& ClassOf(int rid) {
  const auto found = std::ranges::find(ProjectileClasses, rid, &ProjectileClass::rid);
  if (found == std::end(ProjectileClasses))
    throw std::runtime_error(fmt::format("Can not find projectile with type id {}", rid));
  return *found;
}

constexpr FInt MuzzleOffset = 0.2_fi;  // from the caller's middle

FVector2 AtRecordSpeed(int rid, FVector2 direction) {
  // Only the way of the direction counts, not its length: (3, 4) at speed 10 becomes (6, 8).
  return direction.Normalize(data::ProjectilesCsvData::Speed(rid));
}

FInt AirHeightOf(const BattleObject& object) {
  // The cast is valid only for units, so anything else counts as standing on the ground.
  return object.IsUnit() ? static_cast<const Unit&>(object).AirHeight : FInt();
}

}  // namespace

BaseProjectile& ProjectileHelper::CreateInstance(int rid) { return *ClassOf(rid).make(rid); }
bool ProjectileHelper::NeedsTarget(int rid) { return ClassOf(rid).needsTarget; }

ProjectileEmitterType ProjectileHelper::EmitterType(int rid) {
  return ParseWord<ProjectileEmitterType>(data::ProjectilesCsvData::EmiiterType(rid));
}

BaseProjectile& ProjectileEmitter::Emit(int rid, BattleObject& caller, BattleObject* target, FVector2 targetPosition,
                                        BaseSkill* source) {
  switch (ProjectileHelper::EmitterType(rid)) {
    case ProjectileEmitterType::Linear:
      return LinearEmit(rid, caller, target, targetPosition, source);
    case ProjectileEmitterType::Throw:
      return ThrowUpEmit(rid, caller, target, targetPosition, source);
    case ProjectileEmitterType::AirDrop:
      return AirDropEmit(rid, caller, target, source);
    // None and Blast end here too, as they have no way of shooting.
    default:
      throw std::runtime_error(fmt::format("Can not find projectile emitter type with id {}", rid));
  }
}

BaseProjectile& ProjectileEmitter::Emit(int rid, BattleObject& caller, BattleObject& target, BaseSkill* source) {
  return Emit(rid, caller, &target, target.MapPos(), source);
}

BaseProjectile& ProjectileEmitter::LinearEmit(int rid, BattleObject& caller, BattleObject* target, FVector2 endPosition,
                                              BaseSkill* source) {
  // A unit shoots from half its height plus its air height: 2 and 3 give 4. Other callers shoot
  // from their full height. No vertical speed is set, so the shot starts level.
  const ProjectileLaunch launch = {
      .startPos = caller.MapPos() + caller.Direction * MuzzleOffset,
      .startHeight = caller.IsUnit() ? caller.Height * 0.5_fi + AirHeightOf(caller) : caller.Height,
      .startVelocity = AtRecordSpeed(rid, endPosition - caller.MapPos()),
      .caller = &caller,
      .source = source,
      .target = target,
      .endPosition = endPosition,
  };
  return ProjectileManager::CreateProjectile(rid, launch);
}

BaseProjectile& ProjectileEmitter::LinearEmit(int rid, BattleObject& caller, BattleObject* target,
                                              FVector2 startPosition, FVector2 endPosition, BaseSkill* source) {
  const ProjectileLaunch launch = {
      .startPos = startPosition,
      .startVelocity = AtRecordSpeed(rid, endPosition - startPosition),
      .caller = &caller,
      .source = source,
      .target = target,
      .endPosition = endPosition,
  };
  return ProjectileManager::CreateProjectile(rid, launch);
}

BaseProjectile& ProjectileEmitter::ThrowUpEmit(int rid, BattleObject& caller, BattleObject* target,
                                               FVector2 endPosition, BaseSkill* source) {
  // The trace must be worked out from the same place and height that the launch uses below, or the
  // throw would miss its end position.
  const core::FVector3 trace = CalcuateThrowTrace(caller.MapPos(), endPosition, caller.Height);
  const ProjectileLaunch launch = {
      .startPos = caller.MapPos(),
      .startHeight = caller.Height,
      .startVelocity = trace.ToFVector2(),
      .startSpeedZ = trace.Z,
      .caller = &caller,
      .source = source,
      .target = target,
      .endPosition = endPosition,
  };
  return ProjectileManager::CreateProjectile(rid, launch);
}

BaseProjectile& ProjectileEmitter::AirDropEmit(int rid, BattleObject& caller, BattleObject* target, BaseSkill* source) {
  // No end position is set, so a kind dropped this way must not rely on EndPosition.
  // GyrocopterBomber takes its time from the height and blasts where it is.
  const ProjectileLaunch launch = {
      .startPos = caller.MapPos() - caller.Direction * MuzzleOffset,
      .startHeight = AirHeightOf(caller),
      .startVelocity = AtRecordSpeed(rid, caller.Direction),
      .caller = &caller,
      .source = source,
      .target = target,
  };
  return ProjectileManager::CreateProjectile(rid, launch);
}

core::FVector3 ProjectileEmitter::CalcuateThrowTrace(FVector2 firePos, FVector2 targetPos, FInt startHeight) {
  constexpr FInt Gravity = MapSettings::IntenseGravity;
  const FVector2 way = targetPos - firePos;
  const FInt distance = way.Magnitude();
  // The upward speed grows with the distance, so a longer throw also flies higher.
  const FInt upSpeed = distance / 1.4_fi;
  // This is the later root of startHeight + upSpeed * t - Gravity * t * t / 2 = 0, the moment of
  // landing. From the ground it is 2 * upSpeed / Gravity, and the distance cancels out of the
  // ground speed, leaving 0.7 * Gravity. A higher start lengthens the time and so slows the throw
  // over the ground.
  const FInt time = (upSpeed + FInt::Sqrt(upSpeed * upSpeed + 2 * Gravity * startHeight)) / Gravity;
  // The time is 0 for a throw from the ground at the thrower's own feet, where the division would
  // fail.
  const FVector2 velocity = time.IsZero() ? FVector2() : way.Normalize(distance / time);
  return {velocity.X, velocity.Y, upSpeed};
}

}  // namespace battle
