// Screen fades, as one log of callbacks with the frame in which each ran.
#include "engine/widgets/images.h"
#include "fixture.h"
#include "ui/roots.h"
#include "ui/widgets/screen_fade.h"

namespace ui {
namespace {

using testing::ElementsAre;

// The overlay is looked up after the base constructor has reset the engine, because a base is
// built before its members. Times are counted in frames of 1/30 second, not in the shorter default
// step.
class FadeTest : public UiTest {
 protected:
  ScreenFadeInOut& fade = ScreenFadeInOut::Current();
  int frame = 0;

  // Hides the base Tell and adds the frame at the moment of the call, so "black 45" means the
  // callback ran in the 45th counted frame.
  engine::Callback<> Tell(std::string what) {
    return engine::Unowned([this, what] { log.push_back(what + " " + std::to_string(frame)); });
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) {
      ++frame;
      Step(1 / 30.0f);
    }
  }
  // A disabled overlay may keep some alpha, so it counts as 0.
  float Darkness() const {
    const auto* overlay = fade.Get<engine::Widget>();
    return overlay->EnabledSelf() ? overlay->alpha : 0;
  }
};

TEST_F(FadeTest, ToBlackAndBack) {
  // Stepped directly, so this frame is not counted and the fade starts at frame 0.
  Step(1 / 30.0f);
  fade.FadeInOutDo(Tell("black"), Tell("clear"));
  EXPECT_NEAR(Darkness(), 0.1f, 0.001f) << "the first step is made at once";
  Frames(44);
  EXPECT_EQ(Darkness(), 1);
  Frames(2);
  EXPECT_EQ(Darkness(), 1) << "three frames of black";
  Frames(60);
  EXPECT_EQ(Darkness(), 0);
  EXPECT_THAT(Told(), ElementsAre("black 45", "clear 92"));
}

TEST_F(FadeTest, WhatItHidesTakesNoTouches) {
  engine::Object& field = engine::Object::Make("field", &Roots::Scene());
  field.Add<engine::HitBox>().width = 100;
  field.Get<engine::HitBox>()->height = 100;
  // The field lies under the middle of the screen, so whatever else is found there is the overlay
  // or nothing.
  const auto isReached = [&] { return engine::Interface::At({0, 0}) == &field; };
  Frames(1);
  EXPECT_TRUE(isReached());
  fade.FadeBackDo({});
  EXPECT_FALSE(isReached()) << "from the first shade on";
  fade.FadeOutDo({}, {});
  while (Darkness() > 0.4f) {
    ASSERT_FALSE(isReached()) << Darkness();
    Frames(1);
  }
  EXPECT_TRUE(isReached()) << "it can be read through the last shades";
}

TEST_F(FadeTest, EachFormEndsAsItSays) {
  fade.FadeOutDo(Tell("black"), {});
  // The form that only clears has its black moment at once, before the call returns.
  EXPECT_THAT(Told(), ElementsAre("black 0")) << "inside the call";
  Frames(60);
  EXPECT_EQ(Darkness(), 0);
  // At speed 1.5 the way to black takes longer than the usual 45 frames, and the next fade, which
  // names no speed, inherits it.
  fade.FadeInDo(1.5f, {}, {});
  Frames(150);
  EXPECT_EQ(Darkness(), 0);
  fade.FadeBackDo(Tell("black"));
  Frames(60);
  EXPECT_GT(Darkness(), 0.9f);
  EXPECT_THAT(Told(), ElementsAre()) << "it keeps the slower speed";
  Frames(60);
  EXPECT_EQ(Darkness(), 1);
}

TEST_F(FadeTest, ANewOneEndsTheRunningOne) {
  fade.FadeInOutDo(Tell("first black"), Tell("first clear"));
  Frames(10);
  fade.FadeInDo(Tell("second black"), Tell("second clear"));
  // Both callbacks of the interrupted fade run inside the new call, in their usual order, so
  // nothing waiting on them is lost.
  EXPECT_THAT(Told(), ElementsAre("first black 10", "first clear 10"));
  Frames(60);
  // Started at frame 10, it is black 45 frames later and gone two frames after that, without a
  // slow way back.
  EXPECT_THAT(Told(), ElementsAre("second black 55", "second clear 57"));

  // A callback that starts the next fade, as battles do.
  fade.FadeOutDo(engine::Unowned([this] { fade.FadeBackDo(Tell("third black")); }), Tell("cut short"));
  Frames(60);
  // The black callback runs inside FadeOutDo at frame 70 and starts another fade, which ends the
  // outer one there and then. The new one needs its own 45 frames: 70 + 45 = 115.
  EXPECT_THAT(Told(), ElementsAre("cut short 70", "third black 115"));
  EXPECT_EQ(Darkness(), 1);
}

}  // namespace
}  // namespace ui
