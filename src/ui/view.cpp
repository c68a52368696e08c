#include "ui/view.h"

#include "engine/widgets/input_lock.h"

namespace ui {

using engine::InputLock;

COMPONENT(ui::View, engine::Component, (showAnim, hideAnim, playTween, buttonClose), (Close, UpdateInfo))

void View::Created() {
  if (!playTween) playTween = engine::PartRef<engine::PlayTween>(Get<engine::PlayTween>());
}

void View::Started() {
  if (mClosing) return;  // closed by its creator: it never opens
  if (buttonClose) buttonClose->click.Once({this, &View::Close});
  OnStart();
  afterStart.Raise();
  if (playTween && !mClosing) Play(showAnim, &View::StartTweenFinished);
}

// The lock belongs to the view: when it is destroyed in the middle of its tween, the interface lives on.
void View::Play(int group, void (View::*finished)()) {
  InputLock::Hold(*this);
  playTween->Play(group);
  playTween->finished.Once({this, finished});
}

void View::StartTweenFinished() {
  InputLock::Release(*this);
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

void View::CloseTweenFinished() {
  InputLock::Release(*this);
  afterCloseTween.Raise();
  OnCloseTweenFinished();
  GetObject().Destroy();
}

}  // namespace ui
