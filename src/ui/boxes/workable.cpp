#include "ui/boxes/workable.h"

#include "engine/scene/templates.h"
#include "engine/scene/type.h"
#include "engine/widgets/input_lock.h"
#include "ui/roots.h"

namespace ui {

COMPONENT(ui::Workable, engine::Component)

void Workable::BeginWork(float indicatorDelay) {
  mWorking = true;
  engine::InputLock::Hold(*this);
  After(indicatorDelay, {this, &Workable::ShowIndicator});
}

void Workable::ShowIndicator() {
  if (!mWorking || mIndicating) return;
  mIndicating = true;
  SystemIndicator::Show();
}

void Workable::EndWork() {
  mWorking = false;
  engine::InputLock::Release(*this);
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
