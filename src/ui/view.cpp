#include "ui/view.h"

#include "engine/base/reach.h"
#include "engine/widgets/input_lock.h"

namespace ui {

using engine::InputLock;

COMPONENT(ui::View, engine::Component, (), (Close, UpdateInfo))

void View::Created() {
  if (!playTween) playTween = engine::PartRef<engine::PlayTween>(Get<engine::PlayTween>());
  OnCreate();
}

void View::Started() {
  if (mClosing) return;  // closed by its creator: it never opens
  engine::Reach::Note("view", engine::ClassName(typeid(*this)));
  if (buttonClose) buttonClose->click.Once(this, &View::Close);
  OnStart();
  afterStart.Raise();
  if (playTween && showAnim != 0 && !mClosing) Play(showAnim, &View::StartTweenFinished);
}

// The handler keeps the lock: when the view or its handler goes in the middle of the tween, input is free again.
void View::Play(int group, void (View::*finished)()) {
  playTween->Play(group);
  playTween->finished.Once(this, [this, finished, lock = InputLock()]() mutable {
    lock.Release();
    (this->*finished)();
  });
}

void View::StartTweenFinished() {
  OnStartTweenFinished();
  afterStartTween.Raise();
}

void View::Close() {
  if (std::exchange(mClosing, true)) return;
  OnClose();
  afterClose.Raise();
  if (playTween)
    Play(hideAnim, &View::CloseTweenFinished);
  else
    GetObject().Destroy();
}

bool View::LosesCover(View* above) {
  const engine::Ref<View> before = std::exchange(mAbove, above);
  return std::exchange(mCovered, above != nullptr) && (!before || before->IsClosing());
}

void View::CloseTweenFinished() {
  afterCloseTween.Raise();
  OnCloseTweenFinished();
  GetObject().Destroy();
}

}  // namespace ui
