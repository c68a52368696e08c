// The values that tune the camera of the home base. Distances are world units, the pitch is in degrees.
#pragma once
#include "engine/base/maths.h"

namespace features {

struct HomeConfig {
  // From the resource "-HomeConfig", which has the same names as keys. Without it the values stay as they are.
  static void Init();

  static inline float MinCameraDistance, MaxCameraDistance;
  static inline float CameraSpringDistance;  // share of each limit
  // Where the opening move begins.
  static inline float DefaultCameraDistance, InitCameraPitch;
  static inline engine::Vec3 InitCameraTargetPosition;
};

}  // namespace features
