#include "ui/widgets/widget_play_tween.h"

#include "engine/widgets/input_lock.h"

namespace ui {

COMPONENT(ui::WidgetPlayTween, engine::Component, (), (Close, OnTapConfirm))

void WidgetPlayTween::SetInfo(Callback opened) {
  mClosing.Stop();
  if (buttonConfirm) buttonConfirm->click.Set(this, &WidgetPlayTween::Close);
  GetObject().SetActive(true);
  PlayWidgetTween(startAni, std::move(opened));
}

void WidgetPlayTween::Close() {
  if (!mClosing.Running()) mClosing = Run(PlayLocked(closeAni, {this, &WidgetPlayTween::Hide}));
}

void WidgetPlayTween::Hide() {
  OnClose();
  GetObject().SetActive(false);
}

void WidgetPlayTween::PlayWidgetTween(int group, Callback finished) { Run(PlayLocked(group, std::move(finished))); }

engine::Routine<> WidgetPlayTween::PlayLocked(int group, Callback finished) {
  engine::InputLock lock;
  playTween->Play(group);
  co_await engine::Until([this] { return !playTween->Playing(); });
  lock.Release();
  finished();
}

}  // namespace ui
