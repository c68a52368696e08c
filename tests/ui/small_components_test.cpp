// Components that templates put on their widgets: dragging, expanding, decorations.
#include "engine/draw/sprite2d.h"
#include "fixture.h"
#include "ui/effects/bonus.h"
#include "ui/effects/rolling_effect.h"
#include "ui/effects/sprite_widget_adapter.h"
#include "ui/roots.h"
#include "ui/scrolling/drag_to_load.h"
#include "ui/scrolling/expane_item.h"
#include "ui/scrolling/widget_drag_bg.h"
#include "ui/widgets/tween_controller.h"

namespace ui {
namespace {

// gtest builds this fixture anew for each test, so each one starts with its own "thing" below the
// scene root.
struct SmallComponents : UiTest {
  engine::Object& object = engine::Object::Make("thing", &Roots::Scene());
};

TEST_F(SmallComponents, ADraggedBackgroundGlidesAndKeepsItsLimits) {
  EXPECT_EQ(WidgetDragBG::LimitFor({1920, 1080}), 180);
  EXPECT_EQ(WidgetDragBG::LimitFor({768, 1024}), 210);
  auto& drag = object.Add<WidgetDragBG>();
  drag.targetTf = &object;
  // No drag has happened yet, but x already stands at 180, so the limit is applied by the updates
  // too. Another 50 to the right then changes nothing.
  Wait(0.1f);
  EXPECT_EQ(object.Position().x, 180);
  drag.OnDrag({.delta = {50, 0}});
  EXPECT_EQ(object.Position().x, 180);

  // Returns how far the object glides after release; the drag itself is left out because `before`
  // is read when it has ended. At 25 frames a second it takes 3 steps of -20, at 150 it takes 18
  // of about -3.3, both 60 units at 500 a second. The 0.01 keeps rounding from adding a step.
  const auto flick = [&](float frames) {  // moves by 60 units in 0.12 s
    drag.ResetTFPosition();
    drag.OnDragStart({});
    for (int frame = 0; float(frame) < 0.12f * frames - 0.01f; ++frame) {
      drag.OnDrag({.delta = {-500 / frames, 0}});
      Step(1 / frames);
    }
    const float before = object.Position().x;
    drag.OnDragEnd({});
    for (float passed = 0; passed < 2; passed += 1 / frames) Step(1 / frames);
    return before - object.Position().x;
  };
  // A speed v that dies away exponentially at the rate SPEED covers v / SPEED in all, so the
  // distance must not depend on the frame rate.
  for (const float frames : {25.0f, 50.0f, 150.0f}) EXPECT_NEAR(flick(frames), 500 / WidgetDragBG::SPEED, 6) << frames;

  drag.OnDragStart({});
  drag.OnDrag({.delta = {40, 0}});
  Step();
  drag.OnDragEnd({});
  drag.OnDragStart({});
  const float held = object.Position().x;
  Wait(1);
  EXPECT_EQ(object.Position().x, held) << "a new drag stops the glide";
}

TEST_F(SmallComponents, AListLoadsWhenItIsDraggedFarEnough) {
  auto& scroll = object.Add<engine::ScrollView>();
  DragToLoad loader(scroll, Tell("load"));
  // Told() also empties the log, so each call judges its own drag and not an earlier one.
  const auto loadsAt = [&](float y) {
    scroll.SetOffset({0, y});
    scroll.OnDragEnd({});
    return !Told().empty();
  };
  // Until SetDistance() is called, neither a long drag nor reachedEnd loads anything. Afterwards
  // the distance itself is still too short: 300 does not load, 301 does.
  EXPECT_FALSE(loadsAt(5000));
  scroll.reachedEnd.Raise();
  EXPECT_TRUE(Told().empty());
  loader.SetDistance(300);
  EXPECT_FALSE(loadsAt(300));
  EXPECT_TRUE(loadsAt(301));
  scroll.reachedEnd.Raise();
  EXPECT_EQ(Told().size(), 1u);
}

TEST_F(SmallComponents, ARowExpandsToTheSameHeightHoweverFastItIsTapped) {
  object.SetSize({200, 80});
  object.Add<engine::Widget>().anchor.bottom = 100;
  auto& row = object.Add<UIExpaneItem>();
  row.miniWidth = 80;
  // The taps follow each other after 0.1 s, and an odd number has to leave the row open. It must
  // settle at 200, not at a height worked out from a moment halfway; the next call takes it back
  // to miniWidth.
  for (int tap = 0; tap < 3; ++tap) {
    row.Expand();
    Wait(0.1f);
  }
  Wait(0.4f);
  EXPECT_EQ(object.Size().y, 200);
  row.Expand();
  Wait(0.5f);
  EXPECT_EQ(object.Size().y, 80);
}

TEST_F(SmallComponents, TheBonusBannerDisablesTheButtonUntilItHasGone) {
  auto& buy = engine::Object::Make("buy", &Roots::Scene()).Add<engine::Button>();
  object.Add<MsgBonus>().Play(3, buy);
  EXPECT_EQ(object.GetBelow<engine::Label>()->text, data::Loc::Str(data::ERId::LOC_BUY_GOLD_LEVEL, 3));
  // The button is still off after 1.1 s and on again after 1.5 s, by which time the banner has
  // removed its own objects from below `object`.
  Wait(1.1f);
  EXPECT_FALSE(buy.EnabledSelf());
  Wait(0.4f);
  EXPECT_TRUE(buy.EnabledSelf());
  EXPECT_TRUE(object.Children().empty());
}

TEST_F(SmallComponents, ARollingEffectGoesRoundItsPath) {
  const auto& particles = object.Add<engine::Particles>();
  auto& effect = object.Add<RollingEffect>();
  effect.localPath = {{0, 0, 0}, {80, 0, 0}, {80, 80, 0}, {0, 80, 0}};
  // The square is 320 units round. After 3 s the effect is 120 along it, so it moves 40 a second
  // and is halfway up the right side; the drift points down, against the movement. After 9 s it
  // has gone 360, which is one round and 40 more.
  Wait(3);
  EXPECT_LT(glm::distance(object.Position(), engine::Vec3(80, 40, 0)), 3);
  EXPECT_EQ(particles.drift, engine::Vec3(0, -0.1f, 0));
  Wait(6);
  EXPECT_LT(glm::distance(object.Position(), engine::Vec3(40, 0, 0)), 6);

  auto& still = engine::Object::Make("still");
  still.Add<engine::Particles>();
  // A path of one point has no length to move along; the effect must still put the object there.
  still.Add<RollingEffect>().localPath = {{5, 5, 0}};
  Wait(0.2f);
  EXPECT_EQ(still.Position(), engine::Vec3(5, 5, 0));
}

TEST_F(SmallComponents, AWorldSpriteFollowsItsHeightAndTheLanguage) {
  object.SetPosition({10, 25, 0});
  const auto& sprite = object.Add<engine::Sprite2D>();
  object.Add<SpriteWidgetAdapter>();
  object.Add<LocalImageSprite>().SpriteName = "btn_start";
  Step();
  // The adapter copies the height y into z.
  EXPECT_EQ(object.Position().z, 25);
  EXPECT_EQ(sprite.name, "btn_start_EN");
  ChangeLanguage(data::Language::CN);
  EXPECT_EQ(sprite.name, "btn_start_CN");
}

TEST_F(SmallComponents, ResetTweenRewindsWhatLiesBelowIt) {
  // The tween sits on a child, so the reset has to reach below the object that holds ResetTween.
  engine::Object& child = engine::Object::Make("child", &object);
  child.Add<engine::TweenWidth>().Play();
  auto& resetter = object.Add<ResetTween>();
  Wait(0.3f);
  EXPECT_EQ(child.Size().x, 100);
  // The flag is a request: the next step rewinds the tween to its starting width of 0 and clears
  // the flag, so that one setting gives one reset.
  resetter.reset = true;
  Step();
  EXPECT_EQ(child.Size().x, 0);
  EXPECT_FALSE(resetter.reset);
}

}  // namespace
}  // namespace ui
