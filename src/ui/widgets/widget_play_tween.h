// Base of the panels inside a view that come and go with tweens: rules, details, results. Such a panel is hidden at
// first.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/play_tween.h"

namespace ui {

class WidgetPlayTween : public engine::Component {
 public:
  using Callback = engine::Callback<>;

  int FIELD(startAni, 100), FIELD(closeAni, 200);
  PART(engine::PlayTween, playTween);            // "." in the template when it is on the same object
  OPTIONAL_PART(engine::Button, buttonConfirm);  // closes the panel
  Callback OnClose;                              // runs after the closing tweens, just before the panel is hidden

  // Shows the panel, also one that is closing; `opened` runs when its tweens have ended. Subclasses have forms of their
  // own that fill the panel and call this one.
  virtual void SetInfo(Callback opened);
  void OnTapConfirm() { Close(); }
  void Close();

  // Plays a group with input locked.
  void PlayWidgetTween(int group, Callback finished);

 private:
  engine::Routine<> PlayLocked(int group, Callback finished);
  void Hide();

  engine::RoutineRef mClosing;
};

}  // namespace ui
