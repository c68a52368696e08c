// Escape does what a click on the way out of the uppermost screen does, and pauses a battle. It presses only a button
// that the mouse could reach, so popups, tutorials and locks hold it back as they do a click. In a text field it only
// ends the typing. A phone's back key does nothing.
#include <ranges>

#include "engine/device/input.h"
#include "engine/run/places.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "engine/widgets/interface.h"

namespace ui {
namespace {

constexpr std::string_view RedCross = "PartCloseBase";  // the sprite of Parts/CloseButton, whatever its button's name

// Names of buttons in templates. A step back within a screen comes before closing all of it.
constexpr std::string_view WaysOut[] = {"buttonBack",    "buttonNo",     RedCross,      "buttonClose",
                                        "buttonDismiss", "buttonReturn", "cacheButton", "ButtonPause"};

bool IsWayOut(engine::Object& button, std::string_view way) {
  const auto* sprite = button.Get<engine::Sprite>();
  return (button.name == way || (sprite && sprite->name == way)) && engine::Places::Touchable(button);
}

void PressWayOut(engine::Key key) {
  if (key != engine::Key::Escape || !engine::Input::WentDown(key)) return;  // a held key closes one screen
  engine::InterfaceRoot* root = engine::Interface::Root();
  if (!root || engine::Input::IsTyping()) return;
  const auto buttons = root->GetObject().AllBelow<engine::Button>();
  for (const std::string_view way : WaysOut)
    for (engine::Button* button : buttons | std::views::reverse)  // later ones lie above
      if (IsWayOut(button->GetObject(), way)) return button->Click();
}

[[maybe_unused]] const bool escapeHeard = [] {
  engine::Input::keyPressed.Add(&PressWayOut);
  return true;
}();

}  // namespace
}  // namespace ui
