// The life of objects and components. Each step of a test compares the events since the last one, in one line.
#include "tests/engine/scene/stage.h"

namespace engine {

using Life = Stage;

TEST_F(Life, OfAComponentFromItsMakingToItsEnd) {
  Object& mail = Object::Make("mail");
  mail.Add<Teller>();
  Tell("made");
  EXPECT_EQ(Told(), "mail.created mail.shown made");
  Play(1);
  EXPECT_EQ(Told(), "mail.started mail.update mail.late");
  mail.SetActive(false);
  Play(1);
  EXPECT_EQ(Told(), "mail.hidden");
  mail.SetActive(true);
  Play(1);
  EXPECT_EQ(Told(), "mail.shown mail.update mail.late");

  const Ref<Object> ref = &mail;
  mail.Destroy();
  EXPECT_TRUE(mail.Dying());
  EXPECT_EQ(Scenes::Find("mail"), &mail);
  Play(1);
  EXPECT_EQ(Told(), "mail.update mail.late mail.hidden mail.destroyed freed");
  EXPECT_FALSE(ref);
}

TEST_F(Life, StartsParentsFirstAndBeforeTheFirstUpdate) {
  Object& view = Object::Make("view");
  Object& row = Object::Make("row", &view);
  row.Add<Teller>();
  view.Add<Teller>();  // added later, but to the object above
  Object::Make("hidden", &row).SetActive(false);
  row.Find("hidden")->Add<Teller>();
  Told();
  Play(1);
  EXPECT_EQ(Told(), "view.started row.started view.update row.update view.late row.late");
  row.Find("hidden")->SetActive(true);
  EXPECT_EQ(Told(), "hidden.shown");
}

// Objects that an update makes are started in the same frame, so that nothing is drawn before its start.
TEST_F(Life, OfWhatIsMadeDuringAFrame) {
  struct Maker : Component {
    void Update() override {
      if (!GetObject().Find("made")) Object::Make("made", &GetObject()).Add<Teller>();
    }
  };
  Object::Make("maker").Add<Maker>();
  const Callback<> draw([] { Stage::Tell("draw"); });
  Engine::draw.Add(draw);
  Play(2);
  Engine::draw.Remove(draw);
  EXPECT_EQ(Told(), "made.created made.shown made.started made.late draw made.update made.late draw");
}

TEST_F(Life, HiddenObjectsKeepTheFlagsOfTheirChildren) {
  Object& page = Object::Make("page");
  Object& on = Object::Make("on", &page);
  Object& off = Object::Make("off", &page);
  on.Add<Teller>();
  off.Add<Teller>();
  off.SetActive(false);
  Told();
  page.SetActive(false);
  page.SetActive(true);
  EXPECT_EQ(Told(), "on.hidden on.shown");
  on.Get<Teller>()->SetEnabled(false);
  Play(1);
  EXPECT_EQ(Told(), "on.hidden");
}

// A component that destroys its own object in an update. The object leaves the tree at once, but the running code may
// go on.
struct Suicide : Component {
  void Update() override {
    Ref<Object> own = &GetObject();
    After(0, [] { Stage::Tell("never"); });
    GetObject().DestroyNow();
    Stage::Tell(own || Scenes::Find("self") ? "still there" : "gone");
    name += "!";  // its memory stays until the frame is over
    Stage::Tell(name);
    GetObject().DestroyNow();
    GetObject().Destroy();
  }
  std::string name = "a name too long for the string itself";
};
TEST_F(Life, DestroyNowIsSafeInsideOwnCallbacks) {
  Object& self = Object::Make("self");
  self.Add<Suicide>();
  Object::Make("child", &self).Add<Teller>();
  Told();
  Play(2);
  EXPECT_EQ(Told(), "child.started child.hidden child.destroyed gone a name too long for the string itself! freed");
}

TEST_F(Life, NothingJoinsWhatIsDestroyed) {
  Object& gone = Object::Make("gone");
  gone.DestroyNow();
  EXPECT_ANY_THROW(Object::Make("child", &gone));
  EXPECT_ANY_THROW(gone.Add<Teller>());
  EXPECT_ANY_THROW(Object::Make("other").SetParent(&gone));
}

TEST_F(Life, DestroyLaterIsHarmlessWhenTheObjectWentEarlier) {
  Object& spark = Object::Make("spark");
  Object::Make("flame").Destroy(0.25f);
  spark.Destroy(0.25f);
  Play(2);
  EXPECT_TRUE(Scenes::Find("flame"));
  spark.DestroyNow();
  Play(1);
  EXPECT_FALSE(Scenes::Find("flame"));
}

TEST_F(Life, AnErrorEndsOneHookAlone) {
  struct Broken : Component {
    void Started() override { throw std::runtime_error("no picture"); }
    void Update() override { throw std::runtime_error("no gold"); }
  };
  Object::Make("first").Add<Broken>();
  Object::Make("second").Add<Teller>();
  Told();
  Play(1);
  EXPECT_EQ(Told(), "second.started second.update second.late");
  EXPECT_THAT(Faults(), testing::AllOf(testing::HasSubstr("Started of first: no picture"),
                                       testing::HasSubstr("Update of first: no gold")));
}

struct Camera : Teller {
  static constexpr bool LateFirst = true;
};
TEST_F(Life, CamerasMoveBeforeWhatFollowsThem) {
  Object::Make("marker").Add<Teller>();
  Object::Make("camera").Add<Camera>();
  Play(1);
  EXPECT_THAT(Told(), testing::EndsWith("camera.late marker.late"));
}

TEST_F(Life, FixedStepsCountGameTime) {
  struct Counter : Component {
    int steps = 0;
    void FixedUpdate() override { ++steps; }
  };
  Counter& counter = Object::Make("counter").Add<Counter>();
  Play(1, 0);  // the first frame only starts the component
  Play(10, 0.1f);
  EXPECT_EQ(counter.steps, 25);
  Play(1, 60);  // a frame counts a third of a second at most
  EXPECT_EQ(counter.steps, 33);
  Time::scale = 0;
  Play(10);
  EXPECT_EQ(counter.steps, 33);
}

TEST_F(Life, DelayedCallsRunInOrderAndWhileHidden) {
  struct Clock : Component {
    void Ring() { Stage::Tell("ring"); }
    void Tick() {
      Stage::Tell("tick");
      if (++ticks == 3) Cancel({this, &Clock::Tick});
    }
    int ticks = 0;
  };
  Clock& clock = Object::Make("clock").Add<Clock>();
  clock.GetObject().SetActive(false);
  clock.After(0.25f, {&clock, &Clock::Ring});
  clock.After(0, Unowned([&] {
                Stage::Tell("soon");
                clock.After(0, [] { Stage::Tell("later"); });
              }));
  clock.Every(0.1f, 0.1f, {&clock, &Clock::Tick});
  clock.After(0.25f, [] { Stage::Tell("dong"); });
  EXPECT_EQ(Told(), "");
  Play(1);
  EXPECT_EQ(Told(), "soon tick");
  Play(1);
  EXPECT_EQ(Told(), "later tick");
  Play(3);
  EXPECT_EQ(Told(), "ring dong tick");

  clock.After(0.1f, {&clock, &Clock::Ring});
  clock.After(0.1f, {&clock, &Clock::Ring});
  clock.After(0.1f, [] { Stage::Tell("kept"); });
  clock.Cancel({&clock, &Clock::Ring});
  Play(1);
  EXPECT_EQ(Told(), "kept");
  clock.After(0.1f, [] { Stage::Tell("never"); });
  clock.GetObject().DestroyNow();
  Play(2);
  EXPECT_EQ(Told(), "");
}

TEST_F(Life, ScenesChangeAtTheEndOfAFrame) {
  Scenes::Define("Home", [] { Object::Make("house").Add<Teller>(); });
  Scenes::Define("Battle", [] { Object::Make("field").Add<Teller>(); });
  Object& music = Object::Make("music", &Object::Make("old"));
  Scenes::Keep(music);
  const RoutineRef loading = Engine::Run(Scenes::Load("home"));
  EXPECT_TRUE(Scenes::Find("old"));
  Play(1);
  EXPECT_EQ(Told(), "house.created house.shown");
  EXPECT_FALSE(Scenes::Find("old"));
  EXPECT_TRUE(loading.Running());
  Play(1);
  EXPECT_TRUE(loading.Completed());

  Engine::Run(Scenes::LoadOnTop("Battle"));
  Play(1);
  EXPECT_THAT(Scenes::Roots(), testing::ElementsAre(&music, Scenes::Find("house"), Scenes::Find("field")));
  EXPECT_EQ(Scenes::Current(), "home");

  const RoutineRef missing = Engine::Run(Scenes::Load("Nowhere"));
  Play(2);
  EXPECT_TRUE(missing.Failed());
  EXPECT_THAT(Faults(), testing::HasSubstr("Scenes/Nowhere"));
  EXPECT_THAT(Scenes::Roots(), testing::ElementsAre(&music));
}

TEST_F(Life, NothingIsMadeWhileTheProgramShutsDown) {
  struct Clinging : Component {
    void Destroyed() override { Object::Make("ghost"); }
  };
  Object::Make("clinging").Add<Clinging>();
  Engine::Reset();
  EXPECT_THAT(Scenes::Roots(), testing::IsEmpty());
  EXPECT_THAT(Faults(), testing::HasSubstr("shuts down: ghost"));
}

}  // namespace engine
