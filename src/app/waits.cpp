/*
 * Routines for the title screen that end on a click, on the closing of a view or on the closing of
 * a system box.
 */
#include "app/waits.h"

#include "data/localisation.h"
#include "ui/boxes/system_msg_box.h"

namespace app {

using engine::Routine;
using engine::Until;

Routine Click(engine::Button& button) {
  const auto clicked = std::make_shared<bool>(false);  // the button may outlive this routine
  button.click.Set([clicked] { *clicked = true; });
  co_await Until([&] { return *clicked; });
  button.click.Clear();
}

Routine Closing(ui::View& view) {
  // A view that is destroyed during the wait leaves this Ref null, which counts as closed.
  const engine::Ref<ui::View> open(&view);
  co_await Until([&] { return !open || open->IsClosing(); });
}

static Routine ShowBox(std::function<void()> show) {
  co_await Until([] { return !ui::SystemMsgBox::IsExist(); });
  show();
  co_await Until([] { return !ui::SystemMsgBox::IsExist(); });
}

Routine Tell(std::string text, int button) {
  return ShowBox([=] { ui::SystemMsgBox::Show(text, data::Loc::Str(button)); });
}

Routine TellServerError(std::shared_ptr<QuillornSprotoType::Error> error) {
  // The lambda holds its own share of the error, which must last until an earlier box has gone.
  return ShowBox([=] { ui::SystemMsgBox::ShowServerError(*error); });
}

}  // namespace app
