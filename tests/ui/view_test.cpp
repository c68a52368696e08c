// The life of a view, of the system box and of a busy service.
#include "engine/device/app.h"
#include "engine/device/services.h"
#include "engine/scene/templates.h"
#include "engine/widgets/text_input.h"
#include "fixture.h"
#include "ui/boxes/message_box.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/boxes/workable.h"
#include "ui/items/item_slots.h"
#include "ui/roots.h"
#include "ui/view_manager.h"
#include "ui/widgets/widget_play_tween.h"

namespace ui {
namespace {

using engine::InputLock;
using engine::Object;
using testing::ElementsAre;
using testing::IsEmpty;

// Points to the log of the running test. Views are made by the engine and Sell() takes no
// arguments, so they reach the log through this; ViewTest sets it before any view is opened.
std::vector<std::string>* told;

// Writes down its hooks, with a star while input is locked.
class ViewDiary : public View {
 public:
  void Tell(std::string what) const { told->push_back(what + (InputLock::Locked() ? "*" : "")); }
  void OnStart() override { Tell("OnStart"); }
  void OnStartTweenFinished() override { Tell("OnStartTweenFinished"); }
  void OnClose() override { Tell("OnClose"); }
  void OnCloseTweenFinished() override { Tell("OnCloseTweenFinished"); }
  void Destroyed() override { Tell("destroyed"); }
  void UpdateInfo() override { Tell("drawn anew: " + GetObject().name); }
};
COMPONENT(ui::ViewDiary, ui::View)

class ViewTest : public UiTest {
 protected:
  ViewTest() { told = &log; }
  // Makes a view with the popup's tweens or a plain one without any, and writes its four events
  // into the same log as its hooks, so that a test sees the order of both.
  ViewDiary& Open(bool tweens) {
    Object& object =
        tweens ? engine::Templates::Make("Parts/Popup", &Roots::Scene()) : Object::Make("plain", &Roots::Scene());
    ViewDiary& view = object.Add<ViewDiary>();
    // The listeners outlive this call, so they copy the pointer and the name instead of referring
    // to locals. The events belong to the view they write for.
    const ViewDiary* diary = &view;
    for (auto [event, name] : {std::pair(&view.afterStart, "afterStart"),
                               {&view.afterStartTween, "afterStartTween"},
                               {&view.afterClose, "afterClose"},
                               {&view.afterCloseTween, "afterCloseTween"}})
      event->Add(engine::Unowned([diary, name] { diary->Tell(name); }));
    return view;
  }
};

TEST_F(ViewTest, HooksAndEventsComeOnceAndInOrder) {
  // A Ref turns false when its view is destroyed, which the last line of the test relies on.
  engine::Ref<View> view = &Open(true);
  EXPECT_THAT(Told(), IsEmpty()) << "its creator fills it first";
  // The view starts with its first step and not when it is added, which leaves its creator time to
  // fill it. The lock comes after OnStart, which is why that line has no star.
  Step();
  EXPECT_THAT(Told(), ElementsAre("OnStart", "afterStart"));
  EXPECT_TRUE(InputLock::Locked());
  Wait(0.3f);
  EXPECT_THAT(Told(), ElementsAre("OnStartTweenFinished", "afterStartTween"));
  view->Close();
  // The second call must add nothing, neither a hook nor an event.
  view->Close();
  EXPECT_THAT(Told(), ElementsAre("OnClose", "afterClose"));
  EXPECT_TRUE(InputLock::Locked());
  Wait(0.3f);
  // The orders differ: at the start the hook comes before its event, after the closing tween the
  // event comes before the hook. The lock has gone before both.
  EXPECT_THAT(Told(), ElementsAre("afterCloseTween", "OnCloseTweenFinished", "destroyed"));
  EXPECT_FALSE(view);
}

TEST_F(ViewTest, WithoutTweensNothingIsLocked) {
  View& view = Open(false);
  Step();
  view.Close();
  Step();
  // A plain view skips the four tween lines altogether, and one step after Close() it is gone.
  EXPECT_THAT(Told(), ElementsAre("OnStart", "afterStart", "OnClose", "afterClose", "destroyed"));
}

TEST_F(ViewTest, ClosedWhileItOpensOrBeforeItStarts) {
  View& view = Open(true);
  Step();
  // Empties the log, so that the lines of the start do not count below.
  Told();
  view.Close();
  Wait(0.3f);
  // The opening still reports its end, after OnClose. Its lines carry a star because the closing
  // holds a lock of its own by then; when that ends, the last three lines come without one.
  EXPECT_THAT(Told(), ElementsAre("OnClose*", "afterClose*", "OnStartTweenFinished*", "afterStartTween*",
                                  "afterCloseTween", "OnCloseTweenFinished", "destroyed"));
  // Closed before its first step, the view never starts: there is no OnStart and no opening tween,
  // but the closing is told in full.
  Open(true).Close();
  Wait(0.3f);
  EXPECT_THAT(Told(), ElementsAre("OnClose", "afterClose", "afterCloseTween", "OnCloseTweenFinished", "destroyed"));
  EXPECT_FALSE(InputLock::Locked());
}

TEST_F(ViewTest, ADestroyedViewUnlocksTheInterface) {
  View& view = Open(true);
  Step();
  ASSERT_TRUE(InputLock::Locked());
  // The opening tween can no longer finish and release the lock, so the lock has to go with the
  // view.
  view.GetObject().DestroyNow();
  Step();
  EXPECT_FALSE(InputLock::Locked());
}

TEST_F(ViewTest, AViewIsDrawnAnewWhenTheOneRightAboveItHasGoneInAnyWay) {
  const auto open = [](const char* name) -> ViewDiary& {
    return Object::Make(name, &Roots::Popups()).Add<ViewDiary>();
  };
  // Keeps only the lines of UpdateInfo(); starting, closing and destruction are logged as well.
  const auto drawn = [&] {
    Step();
    Step();
    std::vector<std::string> lines = Told();
    std::erase_if(lines, [](const std::string& line) { return !line.starts_with("drawn"); });
    return lines;
  };
  open("hall");
  ViewDiary& shop = open("shop");
  ViewDiary& note = open("note");
  // A view that does not cover what is below it changes nothing there, so closing it draws nothing
  // anew.
  note.covers = false;
  EXPECT_THAT(drawn(), IsEmpty());
  note.Close();
  EXPECT_THAT(drawn(), IsEmpty());
  ViewDiary& prize = open("prize");
  // The shop goes while the prize is still on top. The hall was right below the shop and is drawn
  // anew, though it is not right below the topmost view.
  shop.Close();
  EXPECT_THAT(drawn(), ElementsAre("drawn anew: hall")) << "it is seen around the prize";
  // Destroyed without Close(). By now the hall is right below the prize, so it is drawn a second
  // time.
  prize.GetObject().Destroy();
  EXPECT_THAT(drawn(), ElementsAre("drawn anew: hall"));
}

TEST_F(ViewTest, WhatIsHiddenBehindAViewComesBackWhenTheLastOneCloses) {
  Object& hall = Object::Make("hall", &Roots::Popups());
  const auto& widget = hall.Add<engine::Widget>();
  View &first = Open(false), &second = Open(false);
  // Two views hide the same object, so the first to close must not show it. The second is
  // destroyed instead of closed, and that has to count as well.
  for (View* view : {&first, &second}) ViewManager::HideBehind(*view, hall);
  Step();
  EXPECT_EQ(widget.alpha, 0);
  first.Close();
  Step();
  EXPECT_EQ(widget.alpha, 0);
  second.GetObject().DestroyNow();
  Step();
  EXPECT_EQ(widget.alpha, 1);
}

TEST_F(ViewTest, APanelThatIsReopenedWhileItClosesStays) {
  Object& object = engine::Templates::Make("Parts/Popup", &Roots::Scene());
  auto& panel = object.Add<WidgetPlayTween>();
  panel.playTween = object.Get<engine::PlayTween>();
  panel.Close();
  Step();
  panel.SetInfo(Tell("open"));
  // Takes away the listeners of the tween after the panel was reopened. The callback must still
  // come and the lock must still go, and the end of the earlier Close() must not switch the object
  // off.
  panel.playTween->finished.Clear();
  Wait(0.3f);
  EXPECT_THAT(Told(), ElementsAre("open"));
  EXPECT_TRUE(object.ActiveSelf());
  EXPECT_FALSE(InputLock::Locked());
  // An ordinary Close(), with nothing reopening the panel, does switch it off.
  panel.Close();
  Wait(0.3f);
  EXPECT_FALSE(object.ActiveSelf());
}

TEST_F(ViewTest, ARefilledSlotForgetsItsItem) {
  auto& slot = engine::Templates::Make<WidgetItemInfo>("UI/ItemSlot", &Roots::Scene());
  slot.SetItemInfo(1, 250);
  // The slot is filled a second time without being emptied. Had the item stayed, the tap would
  // open its tooltip and its number would still be shown.
  slot.SetHeroInfo(100);
  slot.OnClick({});
  EXPECT_EQ(ViewManager::GetView<Tooltip>(), nullptr);
  EXPECT_FALSE(slot.labelNum->Running());
}

TEST_F(ViewTest, TheWheelClosesATooltipAndTurnsTheListBelow) {
  struct Listening : engine::Touchable {
    // The count is at least 1 after the increment, so this returns true: the turn has been dealt
    // with.
    bool OnScroll(float) override { return ++steps; }
    int steps = 0;
  };
  Object& list = Object::Make("list", &Roots::Scene());
  // The list needs a size so that the wheel can find it under the pointer.
  list.SetSize({600, 400});
  const auto& heard = list.Add<Listening>();
  auto& slot = engine::Templates::Make<WidgetItemInfo>("UI/ItemSlot", &list);
  slot.SetItemInfo(1, 250);
  slot.GetObject().name = "slot";
  Step();
  Tap("slot");
  Wait(0.5f);
  ASSERT_TRUE(ViewManager::GetView<Tooltip>());
  // One turn does two things: the tooltip closes, and the same event still reaches the list, once.
  engine::Input::Send({.kind = engine::InputEvent::Kind::Wheel, .wheel = -1});
  Wait(0.5f);
  EXPECT_EQ(heard.steps, 1);
  EXPECT_EQ(ViewManager::GetView<Tooltip>(), nullptr);
}

TEST_F(ViewTest, AHeroSlotShowsOneRowOfStars) {
  auto& slot = engine::Templates::Make<WidgetItemInfo>("UI/ItemSlot", &Roots::Scene());
  slot.SetHeroInfo(100, 20, 3, 0, 0);
  EXPECT_TRUE(slot.spriteHeroStar->Running());
  EXPECT_FALSE(slot.spriteType->Running());
}

// Waits for the answer and writes down which one it was. If Confirm() never answered, nothing
// would be written.
engine::Routine<> Sell() { told->push_back(co_await Confirm("Sell the goose?") ? "sold" : "kept"); }

TEST_F(ViewTest, ConfirmAlwaysAnswers) {
  for (const std::string button : {"buttonYes", "buttonNo", ""}) {
    engine::Engine::Run(Sell());
    Wait(0.3f);
    // A box that CloseAll() takes away must still wake the waiting routine, and counts as a No.
    button.empty() ? ViewManager::CloseAll() : Tap(button);
    Wait(0.3f);
  }
  EXPECT_THAT(Told(), ElementsAre("sold", "kept", "kept"));
}

TEST_F(ViewTest, TheManagerFindsWhatIsOpen) {
  EXPECT_EQ(ViewManager::GetView<View>(), nullptr);
  MessageBox& first = ViewManager::ShowMsgBox("one", {});
  MessageBox& second = ViewManager::ShowMsgBox("two", {});
  // Of two open boxes of a type the one opened first is returned, and GetAllViews() lists them in
  // the order of opening.
  EXPECT_EQ(ViewManager::GetView<MessageBox>(), &first);
  EXPECT_THAT(ViewManager::GetAllViews(), ElementsAre(&first, &second));
  first.GetObject().DestroyNow();
  // Asking for the base type finds a view of any kind. The destroyed box is already forgotten,
  // without a step in between.
  EXPECT_EQ(ViewManager::GetView<View>(), &second);
  ViewManager::CloseAll();
  // Closing takes effect with the next step, unlike DestroyNow().
  Step();
  EXPECT_EQ(ViewManager::GetView<View>(), nullptr);
  EXPECT_THROW(ViewManager::Show<ViewDiary>(), std::runtime_error) << "it has no template";
}

TEST_F(ViewTest, OneToastAtATime) {
  // Collects the text of each label in the scene, so a toast left behind would show up as a second
  // entry.
  const auto shown = [] {
    std::vector<std::string> texts;
    for (auto* label : Roots::Scene().AllBelow<engine::Label>()) texts.push_back(label->text);
    return texts;
  };
  ViewManager::RedMessage("No gold.");
  Wait(3);
  // Replaces the red toast after 3 s of its life. The new one has its own time: it is still there
  // after 4.9 s and gone after 5.1 s, though the first would have ended 2 s after the change.
  ViewManager::GreenMessage("Gold!");
  EXPECT_THAT(shown(), ElementsAre("Gold!"));
  Wait(4.9f);
  EXPECT_THAT(shown(), ElementsAre("Gold!"));
  Wait(0.2f);
  EXPECT_THAT(shown(), IsEmpty());
}

TEST_F(ViewTest, MessageBoxesRunTheCallbackAndClose) {
  // With two callbacks the box is a question: the Yes button runs the first of them, and the box
  // closes itself.
  ViewManager::ShowMsgBox("Sell the goose?", Tell("yes"), Tell("no"));
  Wait(0.3f);
  Tap("buttonYes");
  Wait(0.3f);
  EXPECT_THAT(Told(), ElementsAre("yes"));
  EXPECT_EQ(ViewManager::GetView<View>(), nullptr);

  ViewManager::ShowMsgBox("The goose is gone.", Tell("ok"));
  Wait(0.3f);
  Tap("buttonClose");
  Wait(0.3f);
  EXPECT_THAT(Told(), IsEmpty()) << "the close button answers nothing";
  EXPECT_EQ(ViewManager::GetView<View>(), nullptr);
}

TEST_F(ViewTest, AGemBoxWithACallbackStaysOpen) {
  ViewManager::Show<MessageBoxGem>().SetInfo(10, 200, 0, 0, "Change?", Tell("yes"), {});
  Wait(0.3f);
  // The callback runs but the box stays, so the caller can go on using it; it takes the No button
  // to close it.
  Tap("buttonYes");
  Wait(0.3f);
  EXPECT_THAT(Told(), ElementsAre("yes"));
  Tap("buttonNo");
  Wait(0.3f);
  EXPECT_EQ(ViewManager::GetView<View>(), nullptr);
}

TEST_F(ViewTest, AGemNoticeOffersNoChoiceEvenWithoutAnOkButton) {
  auto& box = ViewManager::Show<MessageBoxGem>();
  // Stands for a template that has no such button. SetInfo() must cope with the gap and still
  // switch off the two buttons of the question.
  box.buttonOk->GetObject().DestroyNow();
  box.SetInfo(10, 200, "Changed.");
  EXPECT_FALSE(box.buttonYes->GetObject().Active() || box.buttonNo->GetObject().Active());
}

TEST_F(ViewTest, ASystemBoxThatCannotBeBuiltIsLeftToTheSystemAndEndsTheGame) {
  using engine::Templates;
  std::string shown;
  engine::Device::showMessage = [&](const std::string& text) { shown = text; };
  // Drops what was loaded through the usual reader, so that the box is really built through the
  // one set below.
  Templates::Forget();
  // Only the veil is replaced; other paths are read as usual.
  Templates::read = [](std::string_view path) {
    return path == "Parts/Veil" ? std::optional<std::string>("") : Templates::ReadResource(path);
  };
  ExpectError("Parts/Veil");
  ExpectError("The files are damaged.");
  SystemMsgBox::Show("The files are damaged.", "OK", Tell("closed"));
  EXPECT_EQ(shown, "The files are damaged.");
  // The box could not be built, so its text went to the device instead, and the game must not run
  // on.
  EXPECT_FALSE(engine::App::Run());
  // The reader and the message hook are shared by all tests and have to be put back. The hook also
  // refers to the local `shown`.
  Templates::read = Templates::ReadResource;
  Templates::Forget();
  engine::Device::showMessage = nullptr;
}

TEST_F(ViewTest, OneSystemBoxUnlessTheGameMustRestart) {
  SystemMsgBox::Show("first", "OK", Tell("first"));
  // Ignored while the first box is open: its callback is never heard.
  SystemMsgBox::Show("second", "OK", Tell("second"));
  Wait(0.1f);
  // A tap 0.1 s after the box appears is ignored; the same tap half a second later is taken.
  Tap("BTN_OK");
  EXPECT_THAT(Told(), IsEmpty()) << "nobody has read it yet";
  Wait(0.5f);
  Tap("BTN_OK");
  Wait(0.3f);
  EXPECT_THAT(Told(), ElementsAre("first"));
  EXPECT_FALSE(SystemMsgBox::IsExist());

  SystemMsgBox::Show("third", "OK", Tell("third"));
  // Force() takes the place of the third box without running its callback, and the fourth cannot
  // push it aside.
  SystemMsgBox::Force("restart", "Restart", Tell("restart"));
  SystemMsgBox::Show("fourth", "OK", Tell("fourth"));
  engine::Scenes::Define("elsewhere", [] {});
  // The box must outlive the change of scene and still answer.
  engine::Engine::Run(engine::Scenes::Load("elsewhere"));
  Wait(0.5f);
  Tap("BTN_OK");
  EXPECT_THAT(Told(), ElementsAre("restart"));
}

TEST_F(ViewTest, TheBusyIndicatorWaitsHalfASecond) {
  auto& quick = Object::Make("quick").Add<Workable>();
  auto& slow = Object::Make("slow").Add<Workable>();
  Work quickWork = quick.BeginWork();
  Work slowWork = slow.BeginWork();
  Wait(0.3f);
  // Ends before half a second is over, so it alone would never bring up the indicator. The slow
  // work still holds the lock, which is there from the start.
  quickWork.EndWork();
  EXPECT_TRUE(InputLock::Locked());
  EXPECT_FALSE(SystemIndicator::IsShown());
  // The slow work has now lasted 0.6 s.
  Wait(0.3f);
  EXPECT_TRUE(SystemIndicator::IsShown());
  // The two works overlap, so the end of the slow one must not take away the indicator that the
  // quick one still needs.
  quickWork = quick.BeginWork();
  Wait(0.6f);
  slowWork.EndWork();
  EXPECT_TRUE(SystemIndicator::IsShown());
  // Its Work is still held here and outlives its owner, yet the indicator and the lock have to go
  // at once.
  quick.GetObject().DestroyNow();  // in the middle of its work
  EXPECT_FALSE(SystemIndicator::IsShown());
  EXPECT_FALSE(InputLock::Locked());
}

TEST_F(ViewTest, EscapeLeavesOnlyWhatAClickCouldLeave) {
  using Kind = engine::InputEvent::Kind;
  const auto send = [](Kind kind) {
    engine::Input::Send({.kind = kind, .key = engine::Key::Escape});
    Wait(0.5f);
  };
  // Lets go of the key before pressing it, so that each hit counts as a new press and not as the
  // repeat of a held key.
  const auto hit = [&] {
    send(Kind::KeyUp);
    send(Kind::KeyDown);
  };
  ViewManager::ShowMsgBox("Sell?", Tell("sold"), Tell("kept"));
  ViewManager::ShowMsgBox("Leave?", Tell("left"), Tell("stayed"));
  Wait(0.5f);
  {
    // While input is locked Escape closes nothing; the empty log further down covers this hit as
    // well.
    const InputLock lock;
    hit();
  }
  Object& field = Object::Make("field", &Roots::Scene());
  Object::Make("label", &field).Add<engine::Label>();
  field.Add<engine::TextInput>().Focus();
  hit();  // ends the typing and closes nothing
  EXPECT_FALSE(engine::TextInput::Focused());
  EXPECT_THAT(Told(), IsEmpty());
  // Typing that ends with the destruction of its field must not swallow the next press, which is
  // meant for the upper box.
  field.Get<engine::TextInput>()->Focus();
  field.Destroy();  // that ends it too
  hit();
  // No KeyUp comes before it, so it is a repeat and leaves the lower box open. Otherwise holding
  // the key would close one box after another.
  send(Kind::KeyDown);  // the key is held, and repeats
  EXPECT_THAT(Told(), ElementsAre("stayed"));
  hit();
  EXPECT_THAT(Told(), ElementsAre("kept"));

  // The only button of a box is its way out; beside an X it is not.
  ViewManager::ShowMsgBox("Sold out.", Tell("seen"));
  // Escape takes the X, which answers nothing, and not the OK button. Once the X is hidden, OK is
  // the way out and its callback runs.
  hit();
  EXPECT_THAT(Told(), IsEmpty());
  ViewManager::ShowMsgBox("Sold out.", Tell("seen")).HideButtonClose();
  hit();
  EXPECT_THAT(Told(), ElementsAre("seen"));
  SystemMsgBox::Force("The fort shuts its gate.", "OK", Tell("gone"));
  hit();
  EXPECT_THAT(Told(), ElementsAre("gone"));

  Object& cross = engine::Templates::Make("Parts/CloseButton", &Roots::Scene());
  // Escape presses the cross whatever its name says. The click just writes a line, so the button
  // is still there for the next part.
  cross.name = "buttonConfirm";
  cross.Get<engine::Button>()->click.Set(Tell("shut"));
  hit();
  EXPECT_THAT(Told(), ElementsAre("shut"));

  // In one view a button that leads a step back comes before the one that leads out, and a button under a panel does
  // not count.
  engine::Button& back = *engine::Templates::Make("Parts/ButtonQuiet", &Roots::Scene()).Get<engine::Button>();
  // Stands apart from the cross, so that neither covers the other.
  back.GetObject().SetPosition({-300, 0, 0});
  back.leads = engine::Button::Leads::Back;
  back.click.Set(Tell("back"));
  // First among its siblings, so being on top cannot be what gets it chosen before the cross.
  back.GetObject().SetChildIndex(0);
  hit();
  EXPECT_THAT(Told(), ElementsAre("back"));
}

}  // namespace
}  // namespace ui
