#include "ui/widgets/widget_play_tween.h"

#include "engine/widgets/input_lock.h"

namespace ui {

COMPONENT(ui::WidgetPlayTween, engine::Component, (startAni, closeAni, playTween, buttonConfirm), (Close, OnTapConfirm))

void WidgetPlayTween::SetInfo(Callback opened) {
  if (buttonConfirm) buttonConfirm->click.Set({this, &WidgetPlayTween::Close});
  GetObject().SetActive(true);
  PlayWidgetTween(startAni, std::move(opened));
}

void WidgetPlayTween::Close() { PlayWidgetTween(closeAni, {this, &WidgetPlayTween::Hide}); }

void WidgetPlayTween::Hide() {
  OnClose();
  GetObject().SetActive(false);
}

void WidgetPlayTween::PlayWidgetTween(int group, Callback finished) {
  engine::InputLock::Hold(*this);
  playTween->finished.Once({this, [this, finished] {
                              engine::InputLock::Release(*this);
                              finished();
                            }});
  playTween->Play(group);
}

}  // namespace ui
