// A picture wider than the screen that the player drags sideways. It glides on after the release.
#pragma once
#include "engine/widgets/flick.h"
#include "engine/widgets/touchable.h"

namespace ui {

class WidgetDragBG : public engine::Touchable {
 public:
  // Self computes `limit` and starts at the picture's left end. Other moves within the limit that a Self has set.
  enum class TargetType { Unkown, Self, Other };
  BOOST_DESCRIBE_NESTED_ENUM(TargetType, Unkown, Self, Other)

  static constexpr float SPEED = 10;         // the share of its speed that a glide loses per second
  static inline int limit = 0;               // the target's x stays between -limit and limit, in interface units
  static int LimitFor(engine::Vec2 screen);  // 180 at 16:9, 210 at 4:3

  PART(engine::Object, targetTf);  // the object that moves
  TargetType FIELD(targetType, TargetType::Self);

  void ResetTFPosition() { MoveTarget(float(limit)); }

  void Started() override;
  void LateUpdate() override;
  bool TakesDrag(const engine::Press&) override { return true; }
  void OnDragStart(const engine::Press&) override;
  void OnDrag(const engine::Press& press) override;
  void OnDragEnd(const engine::Press&) override;

 private:
  void MoveTarget(float x);

  engine::Flick mFlick;
  bool mDragging = false;
};

}  // namespace ui
