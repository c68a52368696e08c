/*
 * Binds OnClick() to the button at start; with no button found, nothing is bound.
 */
#include "ui/widgets/enable_object.h"

namespace ui {

COMPONENT(ui::EnableObject, engine::Component, (), (OnClick))

void EnableObject::Started() {
  if (!button) button = engine::PartRef<engine::Button>(Get<engine::Button>());
  if (button) button->click.Set(this, &EnableObject::OnClick);
}

}  // namespace ui
