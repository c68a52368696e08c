// The values that tune the camera of the home base. Distances are world units, the pitch is in degrees.
#pragma once
#include "battle/setup/files/settings.h"

namespace features {

struct HomeConfig {
  static inline battle::Settings All{"-HomeConfig"};
  static void Init() { All.Read(); }

  static inline float SETTING(MinCameraDistance, 5, {1, 1000});
  static inline float SETTING(MaxCameraDistance, 30, {1, 1000});
  static inline float SETTING(CameraSpringDistance, 0.1f, {0, 0.5f});  // share of each limit
  // Where the opening move begins.
  static inline float SETTING(DefaultCameraDistance, 10, {1, 1000});
  static inline float SETTING(InitCameraPitch, 0, {0, 90});
  static inline engine::Vec3 SETTING(InitCameraTargetPosition, {0, 0, 0});
};

}  // namespace features
