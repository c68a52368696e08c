// Escape does what a click on the way out of the uppermost screen does, and pauses a battle. Buttons say in their
// template where they lead (Button::Leads). It presses only one that the mouse could reach, so popups, tutorials and
// locks hold it back as they do a click. A tooltip, which any press closes, goes first. In a text field it only ends
// the typing. A phone's back key does nothing.
#include "engine/device/input.h"
#include "engine/run/places.h"
#include "engine/scene/scenes.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/interface.h"
#include "ui/boxes/tooltip.h"

namespace ui {
namespace {

using engine::Button, engine::Interface, engine::Scenes;

// Orders the buttons that lead out: the last one is pressed. That is the one of the upper view, in one view the step
// back, then the one that lies above.
auto Precedence(const Button& button) {
  const engine::Object& object = button.GetObject();
  return std::tuple(Interface::PlaceOf(Interface::ViewOf(object)).order, button.leads,
                    Interface::PlaceOf(object).order);
}

void PressWayOut(engine::Key key) {
  if (key != engine::Key::Escape || !engine::Input::WentDown(key)) return;  // a held key closes one screen
  if (engine::Input::IsTyping()) return;
  for (Tooltip* tip : Scenes::FindAll<Tooltip>())
    if (engine::Places::Touchable(tip->GetObject())) return tip->Close();
  auto ways = Scenes::FindAll<Button>();
  std::erase_if(ways, [](const Button* button) {
    return button->leads == Button::Leads::Onward || !engine::Places::Touchable(button->GetObject());
  });
  if (!ways.empty()) (*std::ranges::max_element(ways, {}, [](const Button* way) { return Precedence(*way); }))->Click();
}

[[maybe_unused]] const bool escapeHeard = [] {
  engine::Input::keyPressed.Add(&PressWayOut);
  return true;
}();

}  // namespace
}  // namespace ui
