#include "ui/effects/rolling_effect.h"

#include "engine/base/clock.h"

namespace ui {

using engine::Vec3;

COMPONENT(ui::RollingEffect, engine::Component)

static Vec3 DirectionOf(Vec3 way) { return way == Vec3(0) ? way : glm::normalize(way); }

void RollingEffect::Started() {
  if (localPath.empty()) return SetEnabled(false);
  mParticles = Get<engine::Particles>();
  GetObject().SetPosition(localPath.front());
  mParticles->Play();
  StartLeg();
}

// A leg starts where the object stands, a little before the corner, so the error of a frame does not add up.
void RollingEffect::StartLeg() {
  const Vec3 from = localPath[mCurrent];
  mCurrent = (mCurrent + 1) % localPath.size();
  const Vec3 way = localPath[mCurrent] - GetObject().Position();
  mSecondsLeft = glm::length(way) / speed;
  mVelocity = DirectionOf(way) * speed;
  const Vec3 along = DirectionOf(localPath[mCurrent] - from);
  mParticles->drift = Vec3(-along.x, -along.y, 0) * tailSpeed;
}

void RollingEffect::Update() {
  mSecondsLeft -= engine::Time::delta;
  if (mSecondsLeft <= 0)
    StartLeg();
  else
    GetObject().SetPosition(GetObject().Position() + mVelocity * engine::Time::delta);
}

}  // namespace ui
