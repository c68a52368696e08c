// Shakes and punches of a camera. Each is a function of its own age, and the camera shows their sum, so none can leave
// an offset behind, however they overlap.
#pragma once
#include <functional>
#include <vector>

#include "engine/base/maths.h"
#include "engine/scene/ease.h"

namespace ui {

// How something trembles.
struct Tremor {
  float strength = 1;     // the widest swing: world units or degrees
  int vibrato = 10;       // swings a second
  float randomness = 90;  // degrees by which the direction changes between swings
  engine::Ease ease = engine::Ease::Linear;
};

// The random course of one tremor: it swings to and fro, dies away and ends at zero.
class Swings {
 public:
  Swings(float seconds, Tremor tremor);
  engine::Vec3 At(float share) const;  // `share` of the tremor's time, 0 to 1

 private:
  engine::Easing mEase;
  std::vector<engine::Vec3> mTurningPoints;
};

struct JoltOffset {
  float distance = 0;        // towards the target
  engine::Vec2 position{0};  // along world x and z
  engine::Vec3 rotation{0};  // degrees, after the view's own rotation
};

class Jolts {
 public:
  using Course = std::function<JoltOffset(float age)>;

  void Start(float seconds, Course course);
  bool LatestRuns() const { return mLatestRuns; }
  void RestartLatest();
  void Advance(float seconds);
  JoltOffset Sum() const;

 private:
  struct Jolt {
    float seconds;
    Course course;
    float age = 0;
  };
  std::vector<Jolt> mRunning;
  bool mLatestRuns = false;  // the latest jolt still runs: it is the last of mRunning
};

}  // namespace ui
