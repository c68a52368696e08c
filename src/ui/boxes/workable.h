// The busy state of a long-lived service: while it works, widgets take no touches, and when it takes longer the player
// sees the busy indicator. One sits on the service's object.
//
//   if (workable->Working()) co_return;          // one piece of work at a time
//   const Work work = workable->BeginWork();     // it ends with this value, also when the routine is stopped
#pragma once
#include "engine/scene/component.h"
#include "engine/widgets/input_lock.h"

namespace ui {

class Workable;

class [[nodiscard]] Work {
 public:
  Work() = default;  // none
  Work(Work&&) = default;
  Work& operator=(Work&& other) noexcept;
  ~Work() { EndWork(); }
  void EndWork();  // ends the work early

 private:
  friend class Workable;
  explicit Work(Workable* workable) : mWorkable(workable) {}
  engine::Ref<Workable> mWorkable;
};

class Workable : public engine::Component {
 public:
  static constexpr float DEFAULT_INDICATOR_DELAY = 0.5f;  // seconds

  Work BeginWork(float indicatorDelay = DEFAULT_INDICATOR_DELAY);
  bool Working() const { return mLock.has_value(); }
  bool Indicating() const { return mIndicating; }  // the busy indicator is shown

  void Destroyed() override { Rest(); }

 private:
  friend class Work;
  void ShowIndicator();
  void Rest();

  int mWorks = 0;  // the number of Work values that have not ended
  std::optional<engine::InputLock> mLock;
  bool mIndicating = false;
};

// The busy spinner. It lies above everything and survives scene changes; it stays until each Show() has had its Hide().
struct SystemIndicator {
  static void Show();
  static void Hide();
  static bool IsShown();
};

// Shows the spinner once, and hides it when it is destroyed, also when the routine that waits is stopped.
class BusySign {
 public:
  BusySign() = default;
  BusySign(const BusySign&) = delete;
  ~BusySign() {
    if (mShown) SystemIndicator::Hide();
  }
  void Show() {
    if (!std::exchange(mShown, true)) SystemIndicator::Show();
  }

 private:
  bool mShown = false;
};

}  // namespace ui
