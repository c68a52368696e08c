// Groups of interface tweens and their players.
#include "engine/base/log.h"
#include "engine/widgets/play_tween.h"
#include "fixture.h"

namespace engine {
namespace {

class TweenTest : public WidgetTest {
 protected:
  TweenTest() : view(&Make("view", {0, 0}, {100, 100})), player(&view->Add<PlayTween>()) { player->group = 100; }

  static TweenAlpha& Fade(Object& object, int group, float time, float delay = 0) {
    TweenAlpha& tween = object.Add<TweenAlpha>();
    tween.group = group;
    tween.time = time;
    tween.delay = delay;
    tween.ease = Ease::Linear;
    return tween;
  }
  // Plays the group, and returns the number of frames until it is finished.
  int FramesOf(bool forward = true) {
    bool over = false;
    player->finished.Once(Unowned([&] { over = true; }));
    player->Play(forward);
    EXPECT_FALSE(over) << "never inside Play()";
    for (int frame = 1; frame < 200; ++frame) {
      Step();
      if (over) return frame;
    }
    return -1;
  }

  Object* view;
  PlayTween* player;
};

TEST_F(TweenTest, FinishesWithTheLastOfItsGroupWhateverItHolds) {
  EXPECT_EQ(FramesOf(), 1) << "an empty group ends in the next frame";
  Fade(*view, 100, 0.1f);
  EXPECT_EQ(FramesOf(), 5);
  EXPECT_EQ(view->Get<Widget>()->alpha, 1);
  Object& child = Make("child", {0, 0}, {10, 10}, view);
  Fade(child, 100, 0.1f, 0.1f);
  EXPECT_EQ(FramesOf(), 10) << "delays count";
  Fade(*view, 200, 2);
  EXPECT_EQ(FramesOf(), 10) << "other groups don't";
  child.Get<TweenAlpha>()->loop = InterfaceTween::Loop::Again;
  EXPECT_EQ(FramesOf(), 5) << "nor do endless ones";
  child.Get<TweenAlpha>()->loop = InterfaceTween::Loop::Once;
  child.SetActive(false);
  EXPECT_EQ(FramesOf(), 5) << "nor hidden children";
  child.SetActive(true);
  child.Add<PlayTween>();
  EXPECT_EQ(FramesOf(), 5) << "nor what has a player of its own";
  view->SetActive(false);
  EXPECT_EQ(FramesOf(), 5) << "a hidden view comes to its end too";
}

TEST_F(TweenTest, ShowsItsFirstValuesAtOnceInEitherDirection) {
  Fade(*view, 100, 0.2f, 0.1f);
  player->Play();
  EXPECT_EQ(view->Get<Widget>()->alpha, 0);
  Wait(0.2f);
  EXPECT_NEAR(view->Get<Widget>()->alpha, 0.5f, 0.01f);
  player->Play(false);
  EXPECT_EQ(view->Get<Widget>()->alpha, 1);
  Wait(0.3f);
  EXPECT_EQ(view->Get<Widget>()->alpha, 0);
}

TEST_F(TweenTest, OnlyTheLatestPlayCountsAndWaitingHandlersStay) {
  Fade(*view, 100, 0.2f);
  Fade(*view, 200, 0.1f);
  std::string heard;
  player->finished.Once(Unowned([&] { heard += "a"; }));
  player->Play();
  Wait(0.1f);
  player->finished.Once(Unowned([&] { heard += "b"; }));
  player->Play();
  Wait(0.18f);
  EXPECT_EQ(heard, "") << "the play began anew";
  Wait(0.02f);
  EXPECT_EQ(heard, "ab");

  player->finished.Add(Unowned([&] { heard += "c"; }));
  player->Play(100);
  player->Play(200);
  Wait(0.1f);
  EXPECT_EQ(heard, "abc");
  Wait(0.3f);
  EXPECT_EQ(heard, "abc") << "the earlier play ends uncounted";
  EXPECT_EQ(view->Get<Widget>()->alpha, 1) << "and leaves the later group's value";
}

TEST_F(TweenTest, AHandlerMayPlayTheNextGroupOrDestroyTheView) {
  Fade(*view, 100, 0.1f);
  Fade(*view, 200, 0.1f);
  std::string heard;
  player->finished.Once(Unowned([&] {
    heard += "shown ";
    player->finished.Once(Unowned([&] {
      heard += "hidden";
      view->DestroyNow();
    }));
    player->Play(200);
  }));
  player->Play();
  Wait(0.3f);
  EXPECT_EQ(heard, "shown hidden");
  EXPECT_EQ(root->Find("view"), nullptr);
}

TEST_F(TweenTest, ADestroyedPartDoesNotHoldTheRestUp) {
  Object& child = Make("child", {0, 0}, {10, 10}, view);
  Fade(*view, 100, 0.1f);
  Fade(child, 100, 5);
  bool over = false;
  player->finished.Add(Unowned([&] { over = true; }));
  player->Play();
  Wait(0.1f);
  EXPECT_FALSE(over);
  child.DestroyNow();
  Step();
  EXPECT_TRUE(over);
}

TEST_F(TweenTest, AChainOnOneObjectBeginsWithItsFirstLink) {
  const auto scale = [&](float from, float to, float delay) {
    TweenScale& tween = view->Add<TweenScale>();
    tween.group = 100;
    tween.from = Vec2(from);
    tween.to = Vec2(to);
    tween.delay = delay;
    tween.time = 0.1f;
  };
  scale(0, 1.2f, 0);
  scale(1.2f, 1, 0.1f);
  player->Play();
  EXPECT_EQ(view->Scale().x, 0);
  Wait(0.1f);
  EXPECT_FLOAT_EQ(view->Scale().x, 1.2f);
  Wait(0.1f);
  EXPECT_FLOAT_EQ(view->Scale().x, 1);
}

TEST_F(TweenTest, LoopsRunOnWithoutDriftAndEndWithTheirPassWhenSetToOnce) {
  TweenRotation& turn = view->Add<TweenRotation>();
  turn.time = 0.1f;
  turn.ease = Ease::Linear;
  turn.loop = InterfaceTween::Loop::Again;
  turn.Play();
  for (int i = 0; i < 7; ++i) Step(0.03f);  // 0.21 s
  EXPECT_NEAR(turn.Share(), 0.1f, 1e-3f);
  turn.loop = InterfaceTween::Loop::Once;
  for (int i = 0; i < 4; ++i) Step(0.03f);
  EXPECT_FALSE(turn.Playing());
  EXPECT_EQ(turn.Share(), 1);

  TweenAlpha& breath = Fade(*view, 1, 0.1f);
  breath.loop = InterfaceTween::Loop::BackAndForth;
  breath.Play();
  Wait(0.14f);
  EXPECT_NEAR(view->Get<Widget>()->alpha, 0.6f, 0.01f);
}

TEST_F(TweenTest, GroupsPlayAndStopWithoutAPlayer) {
  Object& child = Make("child", {0, 0}, {10, 10}, view);
  Fade(*view, 7, 0.1f);
  Fade(child, 7, 0.1f);
  PlayTweens(*view, 7, false);
  Wait(0.1f);
  EXPECT_EQ(view->Get<Widget>()->alpha, 1);
  EXPECT_EQ(child.Get<Widget>(), nullptr);
  PlayTweens(*view, 7);
  Wait(0.04f);
  StopTweens(*view, 7);
  Wait(0.1f);
  EXPECT_EQ(view->Get<Widget>()->alpha, 0);
  EXPECT_EQ(child.Get<Widget>()->alpha, 0);
}

}  // namespace
}  // namespace engine
