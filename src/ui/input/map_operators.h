// The gestures that move CameraHandler::Current over the ground: resting, panning and pinching. MapInputHandler
// switches between them. Momentum is map units a frame, at 60 frames a second.
#pragma once
#include "ui/input/player_input_handler.h"

namespace ui {

// When a resting camera eases back into its resting range (DistanceLimits).
enum class SpringBack { Always, WhileRestricted };

// No finger moves the map. The camera glides on with the momentum of the last pan, until a finger comes down.
class EmptyOperator : public IInputOperator {
 public:
  EmptyOperator(SpringBack springBack, engine::Vec2 momentum) : mSpringBack(springBack), mMomentum(momentum) {}

  void OnPressDown(int /*fingerId*/) override { mMomentum = engine::Vec2(0); }
  void Update() override;

 private:
  SpringBack mSpringBack;
  engine::Vec2 mMomentum;
};

struct BattleEmptyOperator : EmptyOperator {
  explicit BattleEmptyOperator(engine::Vec2 momentum = {0, 0}) : EmptyOperator(SpringBack::Always, momentum) {}
};

// One finger pans: the ground stays under it.
class MapMoveOperator : public IInputOperator {
 public:
  MapMoveOperator(int fingerId, engine::Vec2 screenPos);

  const int operatorFingerId;
  engine::Vec2 Momentum() const { return mMomentum; }  // zero once the camera has stood still for 0.1 s

  void OnDrag(int fingerId, engine::Vec2 deltaPos) override;
  void Update() override;

 private:
  engine::Vec2 mLastScreenPosition;
  engine::Vec2 mMomentum{0};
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

// Friction: takes from `momentum` what `seconds` of real time cost, and returns the way that it went meanwhile.
engine::Vec2 SpringDampen(engine::Vec2& momentum, float strength, float seconds);

// Zooms about the mouse, by a tenth at most.
void ScrollZoom(float delta);

}  // namespace ui
