// Base of the panels inside a view that come and go with tweens: rules, details, results. Such a panel is hidden at
// first.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/play_tween.h"

namespace ui {

class WidgetPlayTween : public engine::Component {
 public:
  using Callback = engine::Callback<>;

  int startAni = 100, closeAni = 200;
  engine::Ref<engine::PlayTween> playTween;           // "." in the template when it is on the same object
  engine::OptionalRef<engine::Button> buttonConfirm;  // closes the panel
  Callback OnClose;                                   // closed, about to be hidden

  // Shows the panel; `opened` runs when its tweens have ended. Subclasses have forms of their own that fill the panel
  // and call this one.
  virtual void SetInfo(Callback opened);
  void OnTapConfirm() { Close(); }
  void Close();

  // Plays a group with input locked.
  void PlayWidgetTween(int group, Callback finished);

 private:
  void Hide();
};

}  // namespace ui
