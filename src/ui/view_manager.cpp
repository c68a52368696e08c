/*
 * Makes views, toasts and message boxes under one popup root and finds the open views again among
 * its children, so no list has to be kept in step with them. LateUpdate() derives from their order
 * which view lies above which, tells those that came free, and holds covered objects at alpha 0.
 * Manager and root are made when first needed.
 */
#include "ui/view_manager.h"

#include "engine/widgets/panel.h"
#include "ui/boxes/message_box.h"
#include "ui/roots.h"

namespace ui {

using engine::Callback;
using engine::Object;

COMPONENT(ui::ViewManager, engine::Component)

static ViewManager& ManagerOfScene() {
  return ViewManager::IsExist() ? ViewManager::Instance() : Object::Make("ViewManager").Add<ViewManager>();
}

ViewManager& ViewManager::Current() { return ManagerOfScene(); }
Object& ViewManager::Root() { return Roots::Popups(); }

Object& Roots::Popups() {
  engine::PartRef<Object>& root = ManagerOfScene().popupRoot;
  if (!root) {
    root = engine::PartRef<Object>(&Object::Make("Popups", &Roots::Scene()));
    auto& panel = root->Add<engine::Panel>();
    panel.depth = 100;  // above what else the scene shows
    panel.eachChild = true;
  }
  return *root;
}

void ViewManager::CloseAll() {
  // Root() would make a manager where there is none, just to empty it.
  if (IsExist()) Root().DestroyChildren();
}

void ViewManager::HideBehind(View& view, Object& covered) { Current().mHidden.push_back({&view, &covered}); }

// The alpha is set in every frame, since the tweens of a view that still opens write it too.
void ViewManager::LateUpdate() {
  const auto fade = [](const Hidden& hidden, float alpha) {
    if (hidden.object) hidden.object->Get<engine::Widget>()->alpha = alpha;
  };
  std::erase_if(mHidden, [&](const Hidden& hidden) {
    const bool over = !hidden.behind || hidden.behind->IsClosing();
    if (over) fade(hidden, 1);
    return over;
  });
  // This runs after the pass above, so an object hidden by two views stays at 0 when one closes:
  // it gets 1 there and 0 again here.
  for (const Hidden& hidden : mHidden) fade(hidden, 0);

  std::vector<View*> open = GetAllViews();
  // A closing view counts as gone, so the one below is told while the fade still runs.
  std::erase_if(open, [](const View* view) { return !view->covers || view->IsClosing(); });
  std::vector<engine::Ref<View>> uncovered;
  for (size_t i = 0; i < open.size(); ++i)
    if (open[i]->LosesCover(i + 1 < open.size() ? open[i + 1] : nullptr)) uncovered.emplace_back(open[i]);
  // The hooks may open or destroy views, this one included; hence the collected references, and a
  // test before both calls.
  for (const auto& view : uncovered) {
    if (view) view->OnUncovered();
    if (view) view->afterUncovered.Raise();
  }
}

void ViewManager::ShowMessage(const std::string& text, const char* path) {
  constexpr float Life = 5, Fade = 0.3f;
  engine::Ref<Object>& current = Current().mCurrentMessage;
  if (current) current->DestroyNow();
  current = &engine::Templates::Make(path, &Root());
  current->GetBelow<engine::Label>()->text = text;
  // The fade starts at 4.7 seconds and ends as the toast is destroyed at 5.
  FadeTo(*current->Get<engine::Widget>(), 0, Fade).Delay(Life - Fade);
  current->Destroy(Life);
}

MessageBox& ViewManager::ShowMsgBox(const std::string& text, Callback<> onOk) {
  MessageBox& box = Show<MessageBox>();
  box.SetInfo(text, std::move(onOk));
  return box;
}
MessageBox& ViewManager::ShowMsgBox(const std::string& text, Callback<> onYes, Callback<> onNo) {
  MessageBox& box = Show<MessageBox>();
  box.SetInfo(text, std::move(onYes), std::move(onNo));
  return box;
}

engine::Routine<bool> Confirm(std::string text) {
  const auto show = [&](Callback<bool> answer) {
    ViewManager::ShowMsgBox(text, engine::Unowned([=] { answer(true); }), engine::Unowned([=] { answer(false); }));
  };
  co_return (co_await engine::Await<bool>(show)).value_or(false);
}

}  // namespace ui
