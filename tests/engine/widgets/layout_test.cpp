// Where things stand: anchors, grids, tables, scroll views, measures.
#include "engine/widgets/layout.h"

#include "engine/device/services.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/list.h"
#include "engine/widgets/scroll_view.h"
#include "fixture.h"

namespace engine {
namespace {

class LayoutTest : public WidgetTest {
 protected:
  // Children that are switched off or dying are left out; only the child's own switch counts, so
  // the places still show when a parent is hidden.
  static std::string Places(const Object& parent) {
    std::string places;
    for (const auto& child : parent.Children())
      if (child->ActiveSelf() && !child->Dying())
        places += fmt::format("{}{} {:.0f} {:.0f}", places.empty() ? "" : ", ", child->name, child->Position().x,
                              child->Position().y);
    return places;
  }
};

TEST_F(LayoutTest, TheScreenIs640To768UnitsHighAndTwoWorldUnits) {
  // Units are 640 high while that leaves at least 1024 across. A narrower screen gets 1024 across
  // and grows in height: 960 x 640 becomes 1024 x 682.7, since 640 * 1024 / 960 is 682.7.
  const std::pair<Vec2, Vec2> cases[] = {{{1136, 640}, {1136, 640}},     {{1920, 1080}, {1137.8f, 640}},
                                         {{2400, 1080}, {1422.2f, 640}}, {{1024, 768}, {1024, 768}},
                                         {{960, 640}, {1024, 682.7f}},   {{500, 900}, {1024, 1843.2f}}};
  for (const auto& [screen, units] : cases)
    EXPECT_LT(glm::distance(root->Get<InterfaceRoot>()->UnitsOf(screen), units), 0.1f) << screen.x << " x " << screen.y;
  EXPECT_EQ(root->Size(), Vec2(1136, 640));
  EXPECT_NEAR(Make("top", {0, 320}, {10, 10}).WorldPosition().y, 29.9f, 1e-4f);
}

TEST_F(LayoutTest, AnchorsMoveAndStretch) {
  Object& frame = Make("frame", {100, 50}, {400, 200});
  // Places count from the middle of the 400 x 200 frame: left 10 gives -200 + 10 + 50 = -140. Two
  // opposite sides set the size too, 400 - 10 - 30 = 360, and the pivot is the point whose place
  // is given. An axis without a side keeps its place, here the 7. The screen's left edge is -568
  // and the frame stands at 100, hence -668.
  struct {
    const char* what;
    Anchoring anchor;
    Vec2 pivot, place, size;
  } cases[] = {
      {"left", {.left = 10}, {0.5f, 0.5f}, {-140, 7}, {100, 40}},
      {"right and top", {.right = 10, .top = 20}, {0.5f, 0.5f}, {140, 60}, {100, 40}},
      {"stretched", {.left = 10, .right = 30, .bottom = 0, .top = 0}, {0.5f, 0.5f}, {-10, 0}, {360, 200}},
      {"stretched from another pivot", {.left = 10, .right = 30}, {0, 1}, {-190, 7}, {360, 40}},
      {"to the screen", {.to = Anchoring::To::Screen, .left = 0, .top = 0}, {0, 1}, {-668, 270}, {100, 40}},
  };
  for (const auto& [what, anchor, pivot, place, size] : cases) {
    Object& object = Make("object", {3, 7}, {100, 40}, &frame);
    Widget& widget = object.Add<Widget>();
    widget.anchor = anchor;
    widget.pivot = pivot;
    Step();
    EXPECT_EQ(Places(frame), fmt::format("object {} {}", place.x, place.y)) << what;
    EXPECT_EQ(object.Size(), size) << what;
    object.DestroyNow();
  }
}

TEST_F(LayoutTest, GridsLeaveNoGapForHiddenAndDyingChildren) {
  Object& list = Make("list", {0, 0}, {0, 0});
  Grid& grid = list.Add<Grid>();
  grid.cell = {100, 50};
  for (const char* name : {"d", "a", "c", "b", "x", "y"}) Make(name, {0, 0}, {10, 10}, &list);
  list.Find("x")->SetActive(false);
  // Until the next step the dying child is still in the list, so Arrange itself has to pass it
  // over.
  list.Find("y")->Destroy();
  const auto arranged = [&] {
    grid.Arrange();
    return Places(list);
  };
  EXPECT_EQ(arranged(), "d 50 -25, a 150 -25, c 250 -25, b 350 -25");
  grid.perLine = 2;
  EXPECT_EQ(arranged(), "d 50 -25, a 150 -25, c 50 -75, b 150 -75");
  grid.downwards = true;
  EXPECT_EQ(arranged(), "d 50 -25, a 50 -75, c 150 -25, b 150 -75");
  grid.byName = true;
  grid.perLine = 0;
  grid.downwards = false;
  // With the pivot in the middle the row of 400 runs from -200 to 200, so the first cell is
  // centred on -150.
  grid.pivot = {0.5f, 0.5f};
  EXPECT_EQ(arranged(), "d 150 0, a -150 0, c 50 0, b -50 0");
  grid.before = [](const Object& one, const Object& other) { return one.name > other.name; };
  EXPECT_EQ(arranged(), "d -150 0, a 150 0, c -50 0, b 50 0");
  root->SetActive(false);
  grid.before = nullptr;
  grid.gap = {10, 0};
  EXPECT_EQ(arranged(), "d 165 0, a -165 0, c 55 0, b -55 0") << "also while it is hidden";
}

TEST_F(LayoutTest, LinesMoveCloserWhereTheirColumnIsTooLow) {
  Object& column = Make("column", {0, 0}, {0, 110});
  Grid& grid = column.Add<Grid>();
  grid.cell = {100, 50};
  grid.perLine = 1;
  // Four rows of 50 need 200 but have 110. The first and last stay inside, and the centres share
  // the 60 between them, 20 apart; with 400 they return to their full 50.
  grid.squeezes = true;
  for (const char* name : {"a", "b", "c", "d"}) Make(name, {0, 0}, {10, 10}, &column);
  Step();
  EXPECT_EQ(Places(column), "a 50 30, b 50 10, c 50 -10, d 50 -30");
  column.SetSize({0, 400});
  Step();
  EXPECT_EQ(Places(column), "a 50 175, b 50 125, c 50 75, d 50 25");
}

TEST_F(LayoutTest, TablesStackWhatTheyMeasureInnerOnesFirst) {
  Object& outer = Make("outer", {0, 0}, {0, 0});
  Table& table = outer.Add<Table>();
  // The inner table must have its size before the outer one stacks it, all in one step. Its height
  // is 30 + 50 = 80; the outer one is 20 + 10 + 80 plus 5 above and below, 120.
  table.gap = {0, 10};
  table.align = {0, 0.5f};
  table.fits = true;
  table.padding = {5, 5, 5, 5};
  Make("title", {0, 0}, {100, 20}, &outer);
  Object& inner = Make("inner", {0, 0}, {0, 0}, &outer);
  inner.Add<Table>().fits = true;
  Make("a", {0, 0}, {60, 30}, &inner);
  Make("b", {0, 0}, {40, 50}, &inner);
  Step();
  EXPECT_EQ(inner.Size(), Vec2(60, 80));
  EXPECT_EQ(outer.Size(), Vec2(110, 120));
  // An align of 0 puts both against the left edge: the title spans -50 to 50, and the 60 wide
  // inner table is centred on -20.
  EXPECT_EQ(Places(outer), "title 0 45, inner -20 -15");
  EXPECT_EQ(Places(inner), "a 0 25, b 0 -15");
}

TEST_F(LayoutTest, BoundsHoldAllShownWidgetsInTheWorldOrInAnObject) {
  Object& tip = Make("tip", {100, 0}, {0, 0});
  Make("a", {-50, 0}, {20, 20}, &tip);
  Make("b", {50, 10}, {20, 20}, &tip);
  Make("hidden", {500, 0}, {20, 20}, &tip).SetActive(false);
  EXPECT_EQ(BoundsBelow(tip, &tip), (Rect{-60, -10, 60, 20}));
  EXPECT_NEAR(BoundsBelow(tip).Height(), 30 * 2 / 640.0f, 1e-5f);
}

TEST(Flick, IsAsFastWhereverInAFrameTheFingerIsLifted) {
  const float frame = Time::realDelta = 1 / 30.0f;
  for (const float share : {0.0f, 0.1f, 0.5f, 0.9f, 1.0f}) {
    Flick flick;
    for (int i = 0; i < 4; ++i) {
      flick.Drag({50, 0});
      flick.Measure(frame);
    }
    // The finger lifts within a frame, so the last one holds just a share of the usual 50.
    // Dividing that by a whole frame would make a flick with share 0.1 look like a near stop.
    flick.Drag({50 * share, 0});
    flick.LetGo();
    EXPECT_NEAR(flick.speed.x * frame, 48, 2) << share;
  }
}

class ScrollTest : public LayoutTest {
 protected:
  // A window of 200 x 100 on ten rows of 200 x 30.
  ScrollTest() {
    Object& window = Make("window", {0, 0}, {200, 100});
    view = &window.Add<ScrollView>();
    rows = &Make("rows", {0, 0}, {0, 0}, &window);
    rows->Add<Grid>().cell = {200, 30};
    rows->Get<Grid>()->perLine = 1;
    for (int i = 0; i < 10; ++i) Make(fmt::format("row{}", i), {0, 0}, {200, 30}, rows);
    Wait(0.1f);
  }
  // The window's own top edge is 50, so a row reading 50 starts exactly there. The rows are 300
  // high and the window 100, which makes 200 the last offset.
  float Top(const char* row) const { return BoundsBelow(*rows->Find(row), &view->GetObject()).top; }

  ScrollView* view;
  Object* rows;
};

TEST_F(ScrollTest, StartsAtTheTopAndFollowsTheFingerThenGlidesAndSpringsBack) {
  EXPECT_EQ(Top("row0"), 50);
  std::string heard;
  view->dragFinished.Add(Unowned([&] { heard += "finish"; }));
  Press({0, 0});
  Move({0, 10});
  Move({0, 60});
  EXPECT_EQ(view->Offset().y, 60);
  for (int i = 0; i < 10; ++i) Step();
  Release({0, 60});
  EXPECT_EQ(heard, "finish");
  Wait(0.5f);
  EXPECT_NEAR(view->Offset().y, 60, 3) << "a finger that rests before it lets go leaves no glide";

  // The first round presses and the others move 10 a frame, so the finger is still moving as it
  // lifts.
  for (int y = 0; y <= 40; y += 10) y ? Move({0, float(y)}) : Press({0, 0});
  Release({0, 40});
  Wait(1);
  EXPECT_GT(view->Offset().y, 130) << "glides on";

  int taps = 0;
  for (const auto& row : rows->Children()) row->Add<Button>().click.Add(Unowned([&] { ++taps; }));
  view->SetOffset({0, 0});
  for (int y = 0; y <= 40; y += 10) y ? Move({0, float(y)}) : Press({0, 0});
  Release({0, 40});
  Step();
  Tap({0, 0});
  EXPECT_EQ(taps, 0) << "the finger only stops it";
  const float stopped = view->Offset().y;
  Wait(0.2f);
  EXPECT_EQ(view->Offset().y, stopped);
  Tap({0, 0});
  EXPECT_EQ(taps, 1);

  view->SetOffset({0, 260});
  Wait(1);
  EXPECT_EQ(view->Offset().y, 200) << "springs back to its end";
  EXPECT_EQ(Top("row9"), -20);
}

TEST_F(ScrollTest, CentresSnapsResetsAndFollowsItsBar) {
  view->CentreOn(*rows->Find("row5"));
  Wait(2);
  EXPECT_EQ(Top("row5"), 15);
  view->Reset();
  EXPECT_EQ(Top("row0"), 50);

  ScrollBar& bar = Make("bar", {110, 0}, {10, 100}).Add<ScrollBar>();
  bar.vertical = true;
  view->bar = &bar;
  // The bar was set after the view was made, so Created is called by hand to join the two.
  view->Created();
  Step();
  EXPECT_NEAR(bar.Share(), 1 / 3.0f, 1e-4f);
  bar.SetValue(1);
  EXPECT_EQ(view->Offset().y, 200);
  Input::Send({.kind = Kind::Hover, .position = {568, 320}});
  Input::Send({.kind = Kind::Wheel, .wheel = 1});
  Wait(1);
  // One notch of the wheel is 80 units, from 200 to 120, and 120 / 200 is the bar's 0.6.
  EXPECT_EQ(view->Offset().y, 120);
  EXPECT_NEAR(bar.Value(), 0.6f, 1e-4f);
  Input::Send({.kind = Kind::Hover, .position = {568 + 110, 320}});
  Input::Send({.kind = Kind::Wheel, .wheel = 1});
  Wait(1);
  EXPECT_EQ(view->Offset().y, 40) << "over the bar, too";

  int ends = 0;
  view->reachedEnd.Add(Unowned([&] { ++ends; }));
  // From 40 four notches ask for 320 while 160 are left, so the later ones press against the end
  // without telling it again.
  for (int step = 0; step < 4; ++step) {
    Input::Send({.kind = Kind::Wheel, .wheel = -1});
    Wait(0.1f);
  }
  EXPECT_EQ(ends, 1) << "told once, when it comes there";
  bar.SetValue(0.5f);
  bar.SetValue(1);
  EXPECT_EQ(ends, 2);
}

TEST_F(ScrollTest, MeasuresRowsThatWaitForTheirPlaces) {
  Object& window = Make("outer", {0, 0}, {200, 100});
  ScrollView& outer = window.Add<ScrollView>();
  Object& grid = Make("grid", {0, 0}, {200, 100}, &Make("content", {0, 0}, {0, 0}, &window));
  grid.Add<Grid>().cell = {200, 30};
  grid.Get<Grid>()->perLine = 1;
  Step();
  for (int i = 0; i < 10; ++i) Make("row", {0, 0}, {200, 30}, &grid);
  // The new rows still lie on top of each other, as no step has arranged them; measured like that
  // there would be nothing to scroll.
  outer.Reset();
  Step();
  outer.SetPosition(1);
  EXPECT_EQ(outer.Offset().y, 200);
}

TEST_F(ScrollTest, RowsThatAreAddedOrRemovedMoveItsEnd) {
  view->SetPosition(1);
  for (int i = 5; i < 10; ++i) rows->Find(fmt::format("row{}", i))->DestroyNow();
  Wait(1);
  EXPECT_EQ(view->Offset().y, 50);
}

TEST_F(WidgetTest, ATableNoticesWhatItsChildrenDo) {
  Object& table = Make("table", {0, 0}, {0, 0});
  table.Add<Table>();
  Object& first = Make("first", {0, 0}, {100, 40}, &table);
  Step();
  Object& last = Make("last", {0, 0}, {100, 20}, &table);
  const auto lastAt = [&] {
    Step();
    return last.Position().y;
  };
  // The first takes 40 and the last is 20 high, so its middle is at -40 - 10.
  EXPECT_EQ(lastAt(), -50);
  first.SetSize({100, 60});
  EXPECT_EQ(lastAt(), -70);
  first.SetActive(false);
  EXPECT_EQ(lastAt(), -10);
  first.SetActive(true);
  EXPECT_EQ(lastAt(), -70);
  first.Destroy();
  EXPECT_EQ(lastAt(), -10);
  Step();
  // The table lays out anew for sizes, switches and lost children, but a place set by hand and a
  // new grandchild must not start it.
  last.SetPosition({0, 33, 0});
  Make("inside", {0, 0}, {5, 5}, &last);
  EXPECT_EQ(lastAt(), 33) << "a row that is being moved stays, whatever happens inside it";
}

TEST_F(WidgetTest, AListHasARowForEachItem) {
  List& list = Templates::Make<List>("Parts/List", root);
  list.row = Template("Parts/ListRow");
  const auto name = [](Button& row, int number) { row.GetObject().name = std::to_string(number); };
  list.Fill<Button>(std::views::iota(0, 30), name);
  Step();
  list.view->SetOffset({0, 200});
  // Refill keeps the offset, Fill goes back to the top.
  list.Refill<Button>(std::views::iota(1, 30), name);
  Step();
  EXPECT_EQ(list.Rows<Button>().size(), 29u);
  EXPECT_EQ(list.Rows<Button>().front()->GetObject().name, "1");
  EXPECT_EQ(list.view->Offset().y, 200);
  list.Fill<Button>(std::views::iota(0, 20), name);
  Step();
  EXPECT_EQ(list.view->Offset().y, 0);
}

TEST_F(LayoutTest, AViewAndThePopupInItShrinkTogetherIntoWhatTheMarginsLeave) {
  Object& view = Make("view", {0, 0}, {0, 0});
  view.Add<SafeFrame>();
  Object& popup = Make("popup", {0, 0}, {0, 0}, &view);
  popup.Add<SafeFrame>();
  // The margin of 0.1 takes 64 of the 640 units, so the view shrinks to 0.9 and moves by half of
  // them, 32. A popup that did the same again would end at 0.81.
  Device::safeMargins = [] { return Vec4(0, 0.1f, 0, 0); };
  Step();
  Device::safeMargins = nullptr;
  EXPECT_FLOAT_EQ(view.Scale().y, 0.9f);
  EXPECT_FLOAT_EQ(view.Position().y, 32);
  EXPECT_EQ(popup.Scale().y, 1);
  EXPECT_EQ(popup.Position().y, 0);
}

}  // namespace
}  // namespace engine
