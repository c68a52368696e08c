/*
 * Shows one projectile at a time, from Init() to Deinit(), and can then be used for another.
 * Init() places and turns the view and starts its tail effect, Update() follows the flight, and
 * Blast() ends the tail and may leave the view stuck in the ground. The projectile must stay alive
 * in between, since Update() and Blast() read it through a plain pointer.
 */
#include "battlefield/projectiles/vis_projectile.h"

#include "battle/map/map_helper.h"
#include "battlefield/effects/effects_manager.h"
#include "data/tables/Projectiles.h"
#include "engine/base/random.h"
#include "ui/camera/camera_handler.h"

COMPONENT(battlefield::VisProjectile, engine::Component)

namespace battlefield {

using data::ProjectilesCsvData;
using engine::Vec3;

void VisProjectile::OnCreateObject() {
  mPainter = Get<EffectPainter>();
  if (!mPainter) throw std::runtime_error(GetObject().name + " has no EffectPainter");
  Show(false);
}

void VisProjectile::Init(const battle::BaseProjectile& data) {
  mData = &data;
  mRid = data.RId;
  // The view is reused, so the flags of its last flight must go.
  mIsStuck = false;
  mIsPaused = false;
  GetObject().name = ProjectilesCsvData::Name(mRid);
  GetObject().SetPosition(Place());
  GetObject().SetRotation({1, 0, 0, 0});
  mGlide.Jump(Place());
  if (ProjectilesCsvData::HasDirection(mRid)) PointAlong(battle::MapHelper::MapToWorld(data.Velocity));
  Aim();
  mPainter->Play();
  const BaseEffect* const tail = EffectsManager::Instance().Play(ProjectilesCsvData::TailEffect(mRid), GetObject());
  mTailEffect = tail ? tail->id : 0;
}

Vec3 VisProjectile::Place() const { return battle::MapHelper::MapToWorld(mData->MapPos, mData->Height); }

void VisProjectile::PointAlong(Vec3 way) {
  // A zero way has no direction; its angles of 0 would turn the view, so the old rotation stays.
  if (way == Vec3(0)) return;
  const float climb = std::atan2(way.y, std::hypot(way.x, way.z));
  GetObject().SetRotation(engine::FromEuler({0, -glm::degrees(std::atan2(way.z, way.x)), glm::degrees(climb)}));
}

void VisProjectile::Aim() {
  if (ProjectilesCsvData::IsFacingCamera(mRid)) return ui::CameraHandler::FacingCamera(GetObject());
  if (aim == ProjectileAim::Launch) return;
  // Level passes no vertical speed, so the climb is 0.
  PointAlong(battle::MapHelper::MapToWorld(mData->Velocity, aim == ProjectileAim::Flight ? mData->ZSpeed : 0));
}

void VisProjectile::Update() {
  if (mIsStuck) return;
  GetObject().SetPosition(mGlide.Follow(Place()));
  Aim();
  // A pause stops the painter alone; the position still follows the projectile.
  if (!mIsPaused) mPainter->Advance(engine::Time::delta);
}

void VisProjectile::Blast() {
  EffectsManager& effects = EffectsManager::Instance();
  if (engine::Random::Float() <= ProjectilesCsvData::BlastEffectRate(mRid).ToFloat())
    effects.Play({.rid = ProjectilesCsvData::BlastEffect(mRid), .mapPos = mData->MapPos});
  // The id is given up here, so Deinit() will not cut off a tail that is already ending.
  if (BaseEffect* const tail = effects.Effect(std::exchange(mTailEffect, 0))) {
    tail->DetachTarget();
    tail->Stop();
  }
  if (!sticks) return;
  mIsStuck = true;
  GetObject().SetPosition(battle::MapHelper::MapToWorld(mData->MapPos));
  const Vec3 ahead = GetObject().Rotation() * Vec3(1, 0, 0);
  // From a level flight along x the way is (1, -1, 0), 45 degrees down, before the random tilt.
  PointAlong(Vec3(ahead.x, -1, ahead.z) + engine::Random::InSphere() * 0.35f);
}

// mRid stays set, because the pool asks for it after this call.
void VisProjectile::Deinit() {
  if (BaseEffect* const tail = EffectsManager::Instance().Effect(std::exchange(mTailEffect, 0))) tail->StopImmediate();
  mPainter->Clear();
  mData = nullptr;
}

}  // namespace battlefield
