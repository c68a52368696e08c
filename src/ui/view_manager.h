// Opens views, finds open ones, and shows what lies over them: toasts, message boxes, tooltips.
//
//   ViewManager::Show<ViewMail>().SetInfo(mail);
//   ViewManager::RedMessage(Loc::Str(ERId::LOC_NOT_ENOUGH_GOLD));
//   if (co_await Confirm(text)) Delete();
//   if (auto* map = ViewManager::GetView<ViewMap>()) map->UpdateInfo();
//
// There is no stack: opening a view never closes another, and each closes itself (View::Close). They all go with their
// scene. A scene needs nothing to show views; one that carries the component itself names the place of its popups.
#pragma once
#include "engine/scene/singleton.h"
#include "engine/scene/templates.h"
#include "ui/boxes/tooltip.h"
#include "ui/view.h"

namespace ui {

class MessageBox;

class ViewManager : public engine::SceneSingleton<ViewManager> {
 public:
  engine::PartRef<engine::Object> FIELD(
      popupRoot);  // the parent of all views, toasts and tooltips; made when there is none

  // A new one each time. Throws when T has no template (VIEW) or it has faults.
  template <class T>
  static T& Show() {
    return Make<T>(ViewTemplates::Of(typeid(T)));
  }

  // The oldest open one, or null. Subclasses of T count, and so do hidden views and those that close.
  template <class T>
  static T* GetView();
  template <class T>
  static std::vector<T*> GetViews();
  static std::vector<View*> GetAllViews() { return GetViews<View>(); }
  // Destroys views, toasts and tooltips without closing them: no hooks, no events.
  static void CloseAll();
  // Call it for an object that `view` covers completely: until the view closes, the object is neither drawn nor
  // touched, but its components keep running.
  static void HideBehind(View& view, engine::Object& covered);

  // Each shows a line for 5 seconds, in place of the one before: white is neutral, red a refusal or failure, green a
  // success.
  static void WhiteMessage(const std::string& text) { ShowMessage(text, "UI/Toast"); }
  static void RedMessage(const std::string& text) { ShowMessage(text, "UI/ToastBad"); }
  static void GreenMessage(const std::string& text) { ShowMessage(text, "UI/ToastGood"); }

  // Shows a box with one button, or with Yes and No. Any callback may be left empty; the box closes after it.
  static MessageBox& ShowMsgBox(const std::string& text, engine::Callback<> onOk);
  static MessageBox& ShowMsgBox(const std::string& text, engine::Callback<> onYes, engine::Callback<> onNo);

  // A tooltip (tooltip.h) beside a widget, or at an offset from its middle in interface units.
  template <std::derived_from<Tooltip> T>
  static T& ShowTooltip(engine::Object& widget, std::optional<engine::Vec2> offset = {}) {
    T& tooltip = Show<T>();
    tooltip.SetPlace(widget, offset);
    return tooltip;
  }

  void LateUpdate() override;

 private:
  struct Hidden {
    engine::Ref<View> behind;
    engine::Ref<engine::Object> object;
  };

  static void ShowMessage(const std::string& text, const char* path);
  static ViewManager& Current();  // made when the scene has none
  static engine::Object& Root();
  template <class T>
  static T& Make(const std::string& path) {
    return engine::Templates::Make<T>(path, &Root());
  }

  engine::Ref<engine::Object> mCurrentMessage;
  std::vector<Hidden> mHidden;
};

// Asks in a message box. True: Yes. False: No, or the box went with its scene.
engine::Routine<bool> Confirm(std::string text);

template <class T>
T* ViewManager::GetView() {
  if (IsExist())
    for (const auto& child : Root().Children())
      if (T* view = child->template Get<T>()) return view;
  return nullptr;
}

template <class T>
std::vector<T*> ViewManager::GetViews() {
  std::vector<T*> views;
  if (IsExist())
    for (const auto& child : Root().Children())
      if (T* view = child->template Get<T>()) views.push_back(view);
  return views;
}

}  // namespace ui
