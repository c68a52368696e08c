/*
 * Counts the running pieces of work of one service and ties an input lock and, after a delay, the
 * busy indicator to that count. The first BeginWork() takes the lock, and the last Work to end
 * gives it back through Rest(). A second, global count lets several services share one indicator
 * object.
 */
#include "ui/boxes/workable.h"

#include "engine/scene/templates.h"
#include "engine/scene/type.h"
#include "ui/roots.h"

namespace ui {

COMPONENT(ui::Workable, engine::Component)

Work& Work::operator=(Work&& other) noexcept {
  EndWork();
  mWorkable = std::move(other.mWorkable);
  return *this;
}

void Work::EndWork() {
  const engine::Ref<Workable> workable = std::move(mWorkable);
  if (workable && --workable->mWorks == 0) workable->Rest();
}

Work Workable::BeginWork(float indicatorDelay) {
  if (++mWorks == 1) mLock.emplace();
  After(indicatorDelay, {this, &Workable::ShowIndicator});
  return Work(this);
}

// Delays of overlapping work may each fire; the flag lets one Show() through, to match the one
// Hide() in Rest().
void Workable::ShowIndicator() {
  if (!std::exchange(mIndicating, true)) SystemIndicator::Show();
}

void Workable::Rest() {
  mLock.reset();
  Cancel({this, &Workable::ShowIndicator});
  if (std::exchange(mIndicating, false)) SystemIndicator::Hide();
}

static int sWanted = 0;
static engine::Ref<engine::Object> sIndicator;

void SystemIndicator::Show() {
  ++sWanted;
  if (!sIndicator) sIndicator = &engine::Templates::Make("UI/SystemIndicator", &Roots::Overlay());
}

void SystemIndicator::Hide() {
  if (--sWanted == 0 && sIndicator) sIndicator->DestroyNow();
}

bool SystemIndicator::IsShown() { return bool(sIndicator); }

}  // namespace ui
