// Moves the particle emitter on its object round a closed path, for instance the frame of a reward that can be claimed.
#pragma once
#include "engine/draw/particles.h"
#include "engine/scene/type.h"

namespace ui {

class RollingEffect : public engine::Component {
 public:
  std::vector<engine::Vec3> FIELD(localPath);  // relative to the parent; the last point leads back to the first
  float FIELD(speed, 40);                      // units per second
  float FIELD(tailSpeed, 0.1f);                // how fast the particles drift against the direction of travel

  void Started() override;
  void Update() override;

 private:
  void StartLeg();

  engine::Ref<engine::Particles> mParticles;
  size_t mCurrent = 0;     // the point that it approaches
  float mSecondsLeft = 0;  // on this leg
  engine::Vec3 mVelocity{0};
};

}  // namespace ui
