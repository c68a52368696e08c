// Darkens and clears the whole screen, for restarts, replays and cut-scenes. "In" is towards black, "out" towards
// clear. What it hides takes no touches.
//
// One fade at a time: a new one first brings the running one to its end, with the callbacks it still owes. A callback
// may be left empty.
#pragma once
#include "engine/scene/singleton.h"
#include "engine/widgets/images.h"
#include "engine/widgets/touchable.h"

namespace ui {

class ScreenFadeInOut : public engine::SceneSingleton<ScreenFadeInOut> {
 public:
  using Callback = engine::Callback<>;

  // The scene's own; made over its interface when there is none.
  static ScreenFadeInOut& Current();

  // Each frame covers `fadeSpeed` times its seconds of the way that is left: at 3 a fade takes about 1.5 s. The forms
  // below without a speed set it to 3; FadeBackDo and FadeClearDo leave it as it is.
  float FIELD(fadeSpeed, 1.5f);

  void HackBlack();                         // at once, and it stays
  void FadeBackDo(Callback onFadeFinish);   // to black, and it stays
  void FadeClearDo(Callback onFadeFinish);  // from black to clear

  // Fades to black, waits three frames, and clears at once.
  void FadeInDo(Callback onFadeInFinish, Callback onFadeOutFinish) { FadeInDo(3, onFadeInFinish, onFadeOutFinish); }
  void FadeInDo(float speed, Callback onFadeInFinish, Callback onFadeOutFinish);
  // Turns black at once, waits three frames, and fades to clear. The first callback runs inside the call.
  void FadeOutDo(Callback onFadeInFinish, Callback onFadeOutFinish) { FadeOutDo(3, onFadeInFinish, onFadeOutFinish); }
  void FadeOutDo(float speed, Callback onFadeInFinish, Callback onFadeOutFinish);
  // Fades to black, waits three frames, and fades to clear.
  void FadeInOutDo(Callback onFadeInFinish, Callback onFadeOutFinish) {
    FadeInOutDo(3, onFadeInFinish, onFadeOutFinish);
  }
  void FadeInOutDo(float speed, Callback onFadeInFinish, Callback onFadeOutFinish);

  void Created() override;

 private:
  // What a fade does, in this order.
  struct Steps {
    float speed = 0;                                       // 0: as it is
    bool toBlack = false, pause = false, toClear = false;  // in the pause: the first callback, then three frames
    bool EndsBlack() const { return !pause && !toClear; }
  };
  void Start(Steps steps, std::vector<Callback> callbacks);
  engine::Routine<> Fade(Steps steps);
  engine::Routine<> Approach(float alpha);
  void Finish();
  void CallNext();
  void SetDarkness(float alpha);  // 0 is not drawn at all

  engine::Ref<engine::Widget> mOverlay;
  engine::Ref<engine::HitBox> mTouches;  // keeps taps from buttons that cannot be seen
  bool mFading = false;
  Steps mSteps;                 // of the running fade
  std::vector<Callback> mOwed;  // its callbacks that have not run yet
};

}  // namespace ui
