// The busy state of a service that lasts: while it works, widgets take no touches, and when it takes longer the player
// sees the busy indicator. One sits on the service's object.
//
//   if (work->Working()) return;   // one piece of work at a time
//   work->BeginWork();
//   ... work->EndWork();
#pragma once
#include "engine/scene/component.h"

namespace ui {

class Workable : public engine::Component {
 public:
  static constexpr float DEFAULT_INDICATOR_DELAY = 0.5f;  // seconds

  void BeginWork(float indicatorDelay = DEFAULT_INDICATOR_DELAY);
  void EndWork();
  bool Working() const { return mWorking; }
  bool Indicating() const { return mIndicating; }  // it shows the busy indicator

  void Destroyed() override { EndWork(); }

 private:
  void ShowIndicator();
  bool mWorking = false, mIndicating = false;
};

// Turns above everything, also while scenes change, as long as somebody wants it.
struct SystemIndicator {
  static void Show();
  static void Hide();
  static bool IsShown();
};

}  // namespace ui
