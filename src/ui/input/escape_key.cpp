// Escape does what a click on the way out of the uppermost screen does, and pauses a battle. It presses only a button
// that the mouse could reach, so popups, tutorials and locks hold it back as they do a click. A phone's back key does
// nothing.
#include "engine/device/input.h"
#include "engine/run/places.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/interface.h"

namespace ui {
namespace {

// Names in templates. A step back within a screen comes before closing all of it.
constexpr std::string_view WaysOut[] = {"buttonBack",      "buttonNo",         "buttonPopupClose", "buttonClose",
                                        "buttonFullClose", "buttonRightClose", "buttonDismiss",    "buttonReturn",
                                        "cacheButton",     "ButtonPause"};

void PressWayOut(engine::Key key) {
  engine::InterfaceRoot* root = engine::Interface::Root();
  if (key != engine::Key::Escape || !engine::Input::WentDown(key) || !root) return;  // a held key closes one screen
  const auto buttons = root->GetObject().AllBelow<engine::Button>();
  for (const std::string_view name : WaysOut)
    for (engine::Button* button : buttons)
      if (button->GetObject().name == name && engine::Places::Touchable(button->GetObject())) return button->Click();
}

[[maybe_unused]] const bool escapeHeard = [] {
  engine::Input::keyPressed.Add(&PressWayOut);
  return true;
}();

}  // namespace
}  // namespace ui
