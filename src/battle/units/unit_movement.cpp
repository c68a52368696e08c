// How a Unit moves. The order of the sums and of the assignments is part of a battle's result.
#include "battle/core/battle_object_manager.h"
#include "battle/map/map_helper.h"
#include "battle/units/unit.h"
#include "core/time_clock.h"

namespace battle {

void Unit::SetMapPos(FVector2 mapPos) {
  if (mapPos.X <= 0 || mapPos.X >= MapHelper::MapWidth() || mapPos.Y <= 0 || mapPos.Y >= MapHelper::MapHeight()) return;
  mMapPos = mapPos;
  if (IsDead()) return;
  mCircle.Center = mapPos;
  mEncircle.Center = mapPos;
  const CellCoord coord = MapHelper::MapToCellCoord(mapPos);
  if (coord == Coord) return;
  BattleObjectManager::UpdateCoord(Coord, coord, Side, *this);
  Coord = coord;
}

void Unit::ChangeDirection(FVector2 direction) {
  if (direction.SqrMagnitude() > FInt::_0_0_0_0_1) Direction = direction.Normalize();
}

void Unit::ChangeDirectionAndVelocity(FVector2 direction, FInt speed) {
  Velocity = direction.SqrMagnitude() > 0 ? direction.Normalize(speed) : FVector2();
  if (!Velocity.IsZero()) Direction = Velocity / speed;
}

void Unit::LaterGameUpdate() {
  if (Status == EBattleObjStatus::Normal && !IsRooted()) {
    if (!AiMovment && !Velocity.IsZero()) Move();
    if (MovingState != EUnitMovingState::Static) {
      const bool isMoving = Velocity.SqrMagnitude() > 0;
      if (isMoving && AnimationType != EAnimationType::Run) PlayRunAnimation();
      if (!isMoving && AnimationType != EAnimationType::Idle) PlayIdleAnimation();
    }
  }
  Forces.Hero = {};
  Forces.Tower = {};
}

// The forces count twice: they bend the unit's own step, and then each shifts it once more. Every shift is an
// assignment of its own, since the map may refuse one of them and each can change the unit's place in its cell. Whoever
// steps aside slips through the crowd, which would push him back to where he was.
void Unit::Move() {
  constexpr FInt Step = core::TimeClock::DeltaTime;
  if (Headway.StepsAside > 0) {
    --Headway.StepsAside;
    Forces.Group = {};
    Forces.Hero = {};
  }
  const auto shift = [&](FVector2 velocity) {
    if (!velocity.IsZero()) SetMapPos(mMapPos + velocity * Step);
  };
  const bool isPushed = !Forces.Group.IsZero() || !Forces.Hero.IsZero() || !Forces.Tower.IsZero();
  if (!isPushed || Velocity.SqrMagnitude() <= 0) return shift(Velocity);

  const FVector2 push = (Forces.Group + Forces.Hero + Forces.Tower) * Step;
  const FInt speed = MoveSpeed();
  const bool isTooFast = (Velocity + Forces.Group).SqrMagnitude() > speed * speed;
  if (isTooFast)
    shift((Velocity + push).Normalize(speed));
  else
    SetMapPos(mMapPos + (Velocity * Step + push));
  shift(Forces.Hero);
  shift(Forces.Group);
  if (isTooFast) shift(Forces.Tower);
}

}  // namespace battle
