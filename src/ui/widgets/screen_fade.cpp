/*
 * Darkens and clears the screen in steps: to black, pause, to clear. The public calls choose steps
 * and callbacks for Start(), which ends a running fade before the Fade() routine begins. The
 * callbacks wait in mOwed, one for the pause, if there is one, and one for the end, so their
 * number must match the steps.
 */
#include "ui/widgets/screen_fade.h"

#include "engine/base/clock.h"
#include "engine/scene/templates.h"
#include "ui/roots.h"

namespace ui {

COMPONENT(ui::ScreenFadeInOut, engine::Component, (), (HackBlack))

ScreenFadeInOut& ScreenFadeInOut::Current() {
  if (!IsExist()) engine::Templates::Make("UI/ScreenFade", &Roots::Scene());
  return Instance();
}

void ScreenFadeInOut::Created() {
  mOverlay = Get<engine::Widget>();
  mTouches = Get<engine::HitBox>();
  SetDarkness(0);
}

void ScreenFadeInOut::SetDarkness(float alpha) {
  constexpr float LeastCover = 0.4f;  // a clearing screen lighter than this can be read, and lets touches through
  // Compared before the alpha is overwritten, to tell darkening from clearing: 0.1 to 0.2 blocks
  // touches, 0.5 to 0.35 lets them through.
  mTouches->SetEnabled(alpha > mOverlay->alpha || alpha > LeastCover);
  mOverlay->alpha = alpha;
  mOverlay->SetEnabled(alpha > 0);
}

void ScreenFadeInOut::HackBlack() {
  Finish();
  SetDarkness(1);
}

void ScreenFadeInOut::FadeBackDo(Callback onFadeFinish) { Start({.toBlack = true}, {onFadeFinish}); }
void ScreenFadeInOut::FadeClearDo(Callback onFadeFinish) { Start({.toClear = true}, {onFadeFinish}); }

void ScreenFadeInOut::FadeInDo(float speed, Callback onFadeInFinish, Callback onFadeOutFinish) {
  Start({.speed = speed, .toBlack = true, .pause = true}, {onFadeInFinish, onFadeOutFinish});
}
void ScreenFadeInOut::FadeOutDo(float speed, Callback onFadeInFinish, Callback onFadeOutFinish) {
  Start({.speed = speed, .pause = true, .toClear = true}, {onFadeInFinish, onFadeOutFinish});
}
void ScreenFadeInOut::FadeInOutDo(float speed, Callback onFadeInFinish, Callback onFadeOutFinish) {
  Start({.speed = speed, .toBlack = true, .pause = true, .toClear = true}, {onFadeInFinish, onFadeOutFinish});
}

void ScreenFadeInOut::Start(Steps steps, std::vector<Callback> callbacks) {
  Finish();
  // A speed given here stays for later fades that bring none.
  if (steps.speed > 0) fadeSpeed = steps.speed;
  mFading = true;
  mSteps = steps;
  mOwed = std::move(callbacks);
  Run(Fade(steps));
}

engine::Routine<> ScreenFadeInOut::Fade(Steps steps) {
  SetDarkness(steps.toBlack ? 0 : 1);
  if (steps.toBlack) co_await Approach(1);
  if (steps.pause) {
    CallNext();
    co_await engine::EndOfFrame(3);
  }
  if (steps.toClear) co_await Approach(0);
  SetDarkness(steps.EndsBlack() ? 1 : 0);
  // Cleared before the last callback, so that a fade started there finds none to finish.
  mFading = false;
  CallNext();
}

// Each frame covers a share of the remaining distance to `alpha`.
engine::Routine<> ScreenFadeInOut::Approach(float alpha) {
  // Shares alone approach the target without reaching it, hence the threshold. With speed 2 and
  // frames of 0.1 seconds, the way from 0 to 1 goes 0.2, 0.36, 0.488.
  while (std::abs(alpha - mOverlay->alpha) >= 0.01f) {
    SetDarkness(engine::Lerp(mOverlay->alpha, alpha, std::min(fadeSpeed * engine::Time::delta, 1.0f)));
    co_await engine::Frames(1);
  }
  SetDarkness(alpha);
  co_await engine::Frames(1);
}

// Jumps to the end of the running fade. Its callbacks may start another fade; the loop ends that one too.
void ScreenFadeInOut::Finish() {
  while (std::exchange(mFading, false)) {
    StopRoutines();
    SetDarkness(mSteps.EndsBlack() ? 1 : 0);
    // The list is taken out first, because a callback that starts a fade fills mOwed anew.
    for (const Callback& owed : std::exchange(mOwed, {})) engine::Guard("fade callback", owed);
  }
}

void ScreenFadeInOut::CallNext() {
  const Callback next = mOwed.front();
  // Removed before the call: if the callback starts another fade, Finish() would otherwise run it
  // a second time.
  mOwed.erase(mOwed.begin());
  engine::Guard("fade callback", next);
}

}  // namespace ui
