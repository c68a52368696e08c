#include "engine/scene/route.h"

#include "engine/scene/type.h"

namespace engine {

COMPONENT(Route, Component, (points, time, speed, delay, ease, passes, turn, autoStart))

Tween Route::Restart() {
  mTween.Kill();
  GetObject().SetPosition(mStart);
  mTween = FollowPath(GetObject(), points, time, turn).BySpeed(speed).Delay(delay).Eased(ease).Loop(passes);
  return mTween.OnDone({this, [this] { finished.Raise(); }});
}

void Route::Started() {
  if (autoStart && !mTween) Restart();
}

}  // namespace engine
