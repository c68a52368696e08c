// The gestures that move CameraHandler::Current over the ground: resting, panning and pinching. MapInputHandler
// switches between them. Speeds are map units a second.
#pragma once
#include "engine/widgets/flick.h"
#include "ui/input/player_input_handler.h"

namespace ui {

// When a resting camera eases back into its resting range (DistanceLimits).
enum class SpringBack { Always, WhileRestricted };

// No finger moves the map. The camera glides on with the throw of the last pan, until a finger comes down.
class EmptyOperator : public IInputOperator {
 public:
  EmptyOperator(SpringBack springBack, engine::Vec2 speed) : mSpringBack(springBack) { mFlick.speed = speed; }

  void OnPressDown(int /*fingerId*/) override { mFlick = {}; }
  void Update() override;

 private:
  SpringBack mSpringBack;
  engine::Flick mFlick;
};

struct BattleEmptyOperator : EmptyOperator {
  explicit BattleEmptyOperator(engine::Vec2 speed = {0, 0}) : EmptyOperator(SpringBack::Always, speed) {}
};

// One finger pans: the ground stays under it.
class MapMoveOperator : public IInputOperator {
 public:
  MapMoveOperator(int fingerId, engine::Vec2 screenPos);

  const int operatorFingerId;
  engine::Vec2 Throw();  // how fast the map glides on when the finger lets go; zero when it had rested for 0.1 s

  void OnDrag(int fingerId, engine::Vec2 deltaPos) override;
  void Update() override;

 private:
  engine::Vec2 mLastScreenPosition;
  engine::Flick mFlick;
  engine::Vec3 mLastCameraPosition;
  std::optional<double> mStationarySince;  // real time
};

// Two fingers pan with their midpoint and zoom about it.
class MapZoomAndMoveOperator : public IInputOperator {
 public:
  MapZoomAndMoveOperator(int fingerId1, int fingerId2);

  const int zoomFinger1, zoomFinger2;

  void OnDrag(int fingerId, engine::Vec2 deltaPos) override;

 private:
  float mLastFingerDistance = 0;  // smoothed, in screen points
  engine::Vec2 mLastMidPoint{0};
};

// Zooms about the mouse: by a tenth for a notch of the wheel or more, and by its share for less.
void ScrollZoom(float notches);

}  // namespace ui
