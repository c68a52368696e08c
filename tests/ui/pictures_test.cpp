/*
 * Draws the icons and the boxes that lie over views into picture files, and gives the views of
 * this room their samples. Each SAMPLE enters itself in the list of ViewSample through a static
 * variable, so it may stand below the test that opens it. That test makes each view, lets the
 * sample fill it and checks the result. The other tests build their scene by hand and save it
 * themselves; a picture that cannot be written fails its test.
 */
#include "pictures.h"

#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/widgets/images.h"
#include "engine/widgets/layout.h"
#include "every_view.h"
#include "ui/boxes/message_box.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/boxes/workable.h"
#include "ui/items/item_slots.h"
#include "ui/roots.h"
#include "ui/view_manager.h"

namespace ui {
namespace {

using namespace engine;

// All icons, a page at a time.
TEST_F(PictureTest, Icons) {
  // Made before the first sprite, so that faults from every page are gathered. They are reported
  // at the end, after all pages have been drawn.
  const LogCapture faults;
  std::vector<std::string> names;
  for (const std::string& path : Resources::List("Sprites/Icons", Resources::Kind::Picture))
    names.push_back(path.substr(path.rfind('/') + 1));
  // With an empty or wrong folder the loop below would draw nothing and still pass.
  ASSERT_GT(names.size(), 300u);
  // A page holds 98 icons, and the last one takes the rest: 301 names would make four pages, the
  // last with 7.
  constexpr size_t PerPage = 14 * 7;
  for (size_t first = 0; first < names.size(); first += PerPage) {
    Object& page = Object::Make("page", &Roots::Scene());
    Camera::Interface()->clear = Colour::Parse("#4C5E70");
    Grid& grid = page.Add<Grid>();
    grid.cell = {80, 90};
    grid.perLine = 14;
    grid.pivot = {0.5f, 0.5f};
    for (size_t i = first; i < std::min(first + PerPage, names.size()); ++i) {
      Sprite& sprite = Object::Make(names[i], &page).Add<Sprite>();
      sprite.name = names[i];
      const Vec2 size = Sprites::Find(names[i])->size;
      // The longer side becomes 72 and the shape is kept, so an icon of 144 x 96 is drawn as 72 x
      // 48 and fits its cell of 80 x 90.
      sprite.SetSize(size * (72 / std::max(size.x, size.y)));
    }
    Save("icons_" + std::to_string(first / PerPage));
    // Removed at once, or the next page would be drawn over this one.
    page.DestroyNow();
  }
  for (const LogEntry& fault : faults.entries) ADD_FAILURE() << fault.text;
}

// Without a part given, the whole room is checked in this one test.
TEST_F(EveryView, OpensStartsAndCloses) { CheckViewsOf("ui"); }

SAMPLE(MessageBox, Ok) { view.SetInfo("The goose has brought a letter. It has also eaten half of it.", {}); }
SAMPLE(MessageBox, Refusal) {
  view.SetInfo("The landlady shakes her head.", {});
  view.HideButtonClose();
}
// Written as a literal, not looked up in the table of texts, so the box is given Chinese
// characters even when the language is English.
SAMPLE(MessageBox, Question) { view.SetInfo("队长，真的要把这只鹅卖给关税同盟吗？它会记仇的。", {}, {}); }
SAMPLE(MessageBox, White) {
  // The tags colour one word, which shows how such a part looks beside the changed colour of the
  // message.
  view.SetInfo("Send [8FE08A]Anker[-] up the chimney?", {}, {});
  view.InitLableMsgColor();
}
SAMPLE(MessageBoxConsume, Cost) { view.SetInfo(14, 50, "Wake the smith and sharpen all blades at once?", {}, {}); }
SAMPLE(MessageBoxConsume, Times) { view.SetTimesInfo(14, 50, true, "Three more tries are left today.", {}, {}); }
SAMPLE(MessageBoxConsume, UseOver) { view.SetUseOver("No tries are left today. The ring opens again at five.", {}); }
SAMPLE(MessageBoxGem, Exchange) { view.SetInfo(100, 25000, 14, 1, "The pedlar gives a fair price, for once.", {}, {}); }
SAMPLE(MessageBoxGem, Times) { view.SetTimesInfo(50, 14, 1, "The ring is ready when you are.", {}, {}); }
// The second sample of this view, beside Corner. The tooltip needs a slot to point at, so one is
// made in the scene first.
SAMPLE(WidgetItemTooltip, Gold) {
  auto& slot = Templates::Make<WidgetItemInfo>("UI/ItemSlot", &Roots::Scene());
  slot.SetItemInfo(data::ERId::ITEM_GOLD, 250);
  view.SetPlace(slot.GetObject(), {});
  view.SetInfo(data::ERId::ITEM_GOLD);
}

// The boxes and signs that lie over views and are no views themselves.
TEST_F(PictureTest, Overlays) {
  SystemMsgBox::Show(data::ERId::LOC_PLAYER_KICKOFF, data::ERId::LOC_NETWORK_RECONNECT);
  Save("system");
  // Both the press and the release of the key are sent before the box is looked for.
  for (const auto kind : {InputEvent::Kind::KeyDown, InputEvent::Kind::KeyUp})
    Input::Send({.kind = kind, .key = Key::Escape});
  Step();
  EXPECT_FALSE(SystemMsgBox::IsExist()) << "Escape presses its only button";
  ViewManager::GreenMessage("Anker has joined the fort!");
  // The handle is kept in a variable so that it is still alive during Save. A temporary would be
  // destroyed at the end of this line, before the picture is taken.
  const Work work = Object::Make("service").Add<Workable>().BeginWork(0);
  Save("toast_and_busy");
}

}  // namespace
}  // namespace ui
