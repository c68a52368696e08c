/*
 * Plays tweens on one object frame by frame and compares values, callbacks and end states with
 * what the timing demands. Way steps the stage and writes down x after each frame, while Telling
 * makes callbacks that write into the stage's log, which Told reads and empties. A plain Play(1)
 * lasts 0.1 seconds, so a move over 0.4 seconds takes four frames. The order of calls matters,
 * since a tween goes on from where the last Play left it.
 */
#include "engine/scene/tween.h"

#include "engine/scene/route.h"
#include "tests/engine/scene/stage.h"

namespace engine {

struct Tweening : Stage {
  Object& object = Object::Make("object");
  float X() const { return object.Position().x; }
  Callback<> Telling(std::string what) const {
    return Unowned([what] { Tell(what); });
  }
  // Plays so many frames, and returns the value in each.
  std::string Way(int frames) {
    std::string way;
    while (frames-- > 0) {
      Play(1);
      // Three significant digits hide the rounding of added frame times, so 0.99999994 still reads
      // as 1.
      way += fmt::format("{}{:.3g}", way.empty() ? "" : " ", X());
    }
    return way;
  }
};

TEST_F(Tweening, AShakeDisturbsNoMoveAndLeavesNothingBehind) {
  MoveTo(object, {10, 0, 0}, 0.25f);
  Shake(object, 1, Vec3(3));
  Play(4);
  EXPECT_EQ(object.Position(), Vec3(10, 0, 0));
  EXPECT_NE(object.WorldPosition(), Vec3(10, 0, 0));
  Play(8);
  EXPECT_EQ(object.WorldPosition(), Vec3(10, 0, 0));

  Tween killed = Shake(object, 1, Vec3(3));
  Object& passer = Object::Make("passer");
  // This shake has another owner than the object it moves: destroying the passer ends the
  // sequence, and the offset must go with it as it does after Kill.
  Sequence(&passer).Append(Shake(object, 1, Vec3(3)));
  Play(3);
  killed.Kill();
  passer.DestroyNow();
  Play(1);
  EXPECT_EQ(object.WorldPosition(), Vec3(10, 0, 0));
}

TEST_F(Tweening, APathTakesItsTimeFromItsLength) {
  // BySpeed replaces the 99 seconds: from 0 over 1 to 4 is a length of 4, which at 10 units a
  // second takes 0.4 seconds.
  FollowPath(object, {{1, 0, 0}, {4, 0, 0}}, 99).BySpeed(10).OnDone(Telling("there"));
  EXPECT_EQ(Way(4), "1 2 3 4");
  FollowPath(object, {}, 99).OnDone(Telling("nowhere"));
  EXPECT_EQ(Way(1), "4");
  EXPECT_EQ(Told(), "there nowhere");
}

TEST_F(Tweening, KillingByOwnerReachesWhatIsPaused) {
  Tween paused = MoveXTo(object, 10, 1).Paused();
  Play(2);
  Tweens::Kill(&object);
  paused.Play();
  EXPECT_EQ(Way(2), "0 0");
}

TEST_F(Tweening, ARouteOfATemplateBeginsAnewWhereItWasPut) {
  const auto before = std::exchange(Templates::read, [](std::string_view) {
    return R"({ "at": [2, 0], "components": [
      { "type": "Route", "points": [[6, 0, 0]], "time": 0.4, "ease": [[0, 0], [0.5, 1], [1, 1]] } ] })";
  });
  Route& route = Templates::Make<Route>("route");
  Templates::read = before;
  Templates::Forget();
  route.finished.Add(Telling("arrived"));
  route.Restart();
  // Two frames are half of 0.4 seconds, where the curve's key [0.5, 1] has already reached the
  // goal.
  Play(2);
  EXPECT_NEAR(route.GetObject().Position().x, 6, 0.01f) << "the curve is there after half the time";
  route.Restart();
  EXPECT_EQ(route.GetObject().Position().x, 2);
  Play(5);
  EXPECT_EQ(Told(), "arrived");
}

TEST_F(Tweening, TheClockTellsHowFarTheFixedStepHasCome) {
  Play(1, 0.05f);
  EXPECT_NEAR(Time::stepShare, 0.25f, 1e-4f);
}

TEST_F(Tweening, ReadsItsStartAfterTheDelay) {
  Tween tween = MoveXTo(object, 10, 0.4f).Delay(0.2f).OnStart(Telling("start")).OnDone(Telling("done"));
  EXPECT_EQ(Way(1), "0");
  // The object moves while the tween waits. At 0.2 seconds the start is read as 2, and the 8 units
  // to 10 are spread over four frames; y stays 7, as the tween writes x alone.
  object.SetPosition({2, 7, 0});
  EXPECT_EQ(Way(5), "2 4 6 8 10");
  EXPECT_EQ(Told(), "start done");
  EXPECT_EQ(object.Position(), Vec3(10, 7, 0));
  EXPECT_TRUE(tween.Completed());
}

TEST_F(Tweening, AxesRunSideBySide) {
  MoveXTo(object, 1, 0.2f).Relative();
  MoveYTo(object, 2, 0.2f).From(9);
  EXPECT_EQ(object.Position().y, 9);
  Play(2);
  EXPECT_EQ(object.Position(), Vec3(1, 2, 0));
}

TEST_F(Tweening, Loops) {
  struct Case {
    Loop kind;
    int passes;
    const char* way;
  };
  // The end of a pass counts as the start of the next: at 0.2 seconds Again shows 0 rather than 2.
  // Onward adds the 2 once more, and -1 passes go on without an end or a done.
  for (const Case& one : {Case{Loop::Again, 2, "1 0 1 2 2"}, Case{Loop::BackAndForth, 2, "1 2 1 0 0"},
                          Case{Loop::Onward, 2, "1 2 3 4 4"}, Case{Loop::BackAndForth, -1, "1 2 1 0 1"}}) {
    object.SetPosition({});
    Tween tween = MoveXTo(object, 2, 0.2f).Loop(one.passes, one.kind).OnDone(Telling("done"));
    EXPECT_EQ(Way(5), one.way);
    EXPECT_EQ(Told(), one.passes > 0 ? "done" : "");
    tween.Kill();
  }
}

TEST_F(Tweening, StaysUsableAfterItsEnd) {
  Tween tween = MoveXTo(object, 4, 0.4f).OnDone(Telling("done")).OnRewound(Telling("rewound"));
  EXPECT_EQ(Way(4), "1 2 3 4");
  tween.Backward();
  EXPECT_EQ(Way(2), "3 2");
  tween.Forward();
  EXPECT_EQ(Way(1), "3");
  tween.Backward();
  EXPECT_EQ(Way(4), "2 1 0 0");
  EXPECT_EQ(Told(), "done rewound");
  tween.Restart();
  EXPECT_EQ(Way(1), "1");
  tween.Pause();
  EXPECT_EQ(Way(2), "1 1");
  // Complete works on a paused tween and tells done; Rewind and GoTo then leave it standing, so a
  // frame adds nothing to the 3 of GoTo(0.3f).
  tween.Complete();
  EXPECT_EQ(X(), 4);
  tween.Rewind();
  EXPECT_EQ(Way(1), "0");
  tween.GoTo(0.3f);
  EXPECT_EQ(Way(1), "3");
  tween.GoTo(10);
  EXPECT_EQ(Way(1), "4");
  EXPECT_EQ(Told(), "done rewound done");
  tween.Kill();
  tween.Restart();
  EXPECT_EQ(Way(1), "4");
  EXPECT_FALSE(tween.Alive());
}

TEST_F(Tweening, CompletesBeforeItsStart) {
  object.SetPosition({5, 0, 0});
  // Completing during the delay still reads the start first, so the goal is 5 + 1.
  MoveXTo(object, 1, 1).Relative().Delay(3).Complete();
  EXPECT_EQ(X(), 6);
}

TEST_F(Tweening, GoesOnToANewEndFromTheValueShown) {
  Tween tween = MoveXTo(object, 4, 0.4f).Delay(0.1f);
  EXPECT_EQ(Way(3), "0 1 2");
  // The new way starts at the shown 2 and takes the full 0.4 seconds again without the delay, 0.5
  // a frame.
  tween.Retarget(0.f);
  EXPECT_EQ(Way(4), "1.5 1 0.5 0");
  tween.Retarget(3.f, 0.1f);
  EXPECT_EQ(Way(1), "3");

  int gold = 0;
  Tween count = CountTo(&object, 0, 100, 0, [&](int now) { gold = now; }).BySpeed(100);
  Play(5);
  EXPECT_EQ(gold, 50);
  // At a given speed the time follows the distance: 50 back to 0 at 100 a second takes 0.5
  // seconds, so four frames leave 10.
  count.Retarget(0);
  Play(4);
  EXPECT_EQ(gold, 10);
}

TEST_F(Tweening, EndsWithItsOwnerWithoutCallbacks) {
  Object& target = Object::Make("target");
  MoveXTo(target, 1, 0.1f).OnDone(Telling("never"));
  CountTo(&target, 0, 1, 0.1f, [](int) { Tell("never"); });
  target.DestroyNow();
  MoveXTo(object, 1, 0.1f).OnDone(Telling("never"));
  Tweens::KillAll();
  Play(3);
  EXPECT_EQ(Told(), "");
}

TEST_F(Tweening, SequencesPlayInOrder) {
  Tween sequence = Sequence(&object)
                       .Append(MoveXTo(object, 2, 0.2f))
                       .Join(MoveYTo(object, 5, 0.1f))
                       .Call(Telling("there"))
                       .Interval(0.1f)
                       .Append(MoveXTo(object, 2, 0.2f).Relative())  // from where the first one ended
                       .OnDone(Telling("done"));
  EXPECT_EQ(Way(5), "1 2 2 3 4");
  EXPECT_EQ(object.Position().y, 5);
  EXPECT_EQ(Told(), "there done");
  // Going backwards tells nothing: the "there" below comes from Complete, which runs the calls it
  // jumps over.
  sequence.Backward();
  EXPECT_EQ(Way(5), "3 2 2 1 0");
  EXPECT_EQ(object.Position().y, 0);
  sequence.Restart();
  sequence.Complete();
  EXPECT_EQ(X(), 4);
  EXPECT_EQ(Told(), "there done");

  Sequence(&object).OnDone(Telling("empty"));
  Play(1);
  EXPECT_EQ(Told(), "empty");
}

TEST_F(Tweening, SequencesLoopAsAWhole) {
  Sequence(&object)
      .Append(MoveXTo(object, 2, 0.2f))
      .Call(Telling("turn"))
      .Append(MoveXTo(object, 4, 0.2f))
      .Loop(2, Loop::BackAndForth)
      .OnDone(Telling("done"));
  EXPECT_EQ(Way(8), "1 2 3 4 3 2 1 0");
  EXPECT_EQ(Told(), "turn done");
  Sequence(&object).Append(MoveXTo(object, 3, 0.3f)).Call(Telling("pass")).Loop(3);
  Play(10);
  EXPECT_EQ(X(), 3);
  EXPECT_EQ(Told(), "pass pass pass");
}

TEST_F(Tweening, ShakesAddUpAndEndWhereTheyStarted) {
  object.SetPosition({3, 4, 0});
  Shake(object, 0.5f, {1, 1, 0});
  Play(2, 0.07f);
  // Starts while the first shake has the object off its place; the offsets must add up without the
  // second taking that as its resting point.
  Shake(object, 0.5f, {1, 1, 0});
  float furthest = 0;
  for (int i = 0; i < 10; ++i) {
    Play(1, 0.07f);
    furthest = std::max(furthest, glm::distance(object.WorldPosition(), {3, 4, 0}));
  }
  EXPECT_GT(furthest, 0.05f);
  EXPECT_LT(glm::distance(object.WorldPosition(), {3, 4, 0}), 1e-5f);
}

TEST_F(Tweening, FollowsAPathAtEvenSpeed) {
  // Points 1 and 9 units apart still give 1 unit a frame, and the last argument turns the object's
  // z axis along the path.
  FollowPath(object, {{1, 0, 0}, {10, 0, 0}}, 1, true);
  Vec3 before = object.Position();
  for (int i = 0; i < 10; ++i) {
    Play(1);
    EXPECT_NEAR(glm::distance(object.Position(), before), 1, 0.05f);
    before = object.Position();
  }
  EXPECT_LT(glm::distance(before, {10, 0, 0}), 1e-4f);
  EXPECT_LT(glm::distance(object.Rotation() * Vec3(0, 0, 1), {1, 0, 0}), 1e-3f);
}

TEST_F(Tweening, TurnsTheShortWay) {
  object.SetRotation(FromEuler({0, 170, 0}));
  TurnTo(object, {0, -170, 0}, 0.2f);
  // From 170 to -170 the short way is 20 degrees over 180, and halfway the angle may read as 180
  // or -180.
  Play(1);
  EXPECT_NEAR(std::abs(ToEuler(object.Rotation()).y), 180, 0.01f);
  Play(1);
  EXPECT_NEAR(ToEuler(object.Rotation()).y, -170, 0.01f);
}

TEST(Easings, StartAtNoneEndAtAllAndMirror) {
  boost::mp11::mp_for_each<boost::describe::describe_enumerators<Ease>>([](auto one) {
    const Easing ease(one.value);
    EXPECT_EQ(ease.At(0), 0) << one.name;
    EXPECT_EQ(ease.At(1), 1) << one.name;
    EXPECT_NEAR(ease.At(0.001f), 0, 0.02f) << one.name;
    EXPECT_NEAR(ease.At(0.999f), 1, 0.02f) << one.name;
    // InOut curves mirror about the middle, so the values at 0.3 and 0.7 add up to 1; the others
    // pass with a plain 1.
    const bool both = std::string_view(one.name).starts_with("InOut");
    EXPECT_NEAR(both ? ease.At(0.3f) + ease.At(0.7f) : 1, 1, 1e-5f) << one.name;
  });
  EXPECT_FLOAT_EQ(Easing(Ease::OutQuad).At(0.5f), 0.75f);
  EXPECT_FLOAT_EQ(Easing(Ease::OutExpo).At(0.1f), 0.5f);
  EXPECT_GT(Easing(Ease::OutBack).At(0.7f), 1);
  const Easing curve(std::vector<CurveKey>{{0, 0, 0, 0}, {0.5f, 2, 0, 0}, {1, 1, 0, 0}});
  EXPECT_FLOAT_EQ(curve.At(0.25f), 1);
  EXPECT_FLOAT_EQ(curve.At(0.5f), 2);
}

}  // namespace engine
