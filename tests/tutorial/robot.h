// A player who does whatever the guide asks for, by touches. A script gets its four tests from one row:
//
//   INSTANTIATE_TEST_SUITE_P(Shops, ScriptTest, testing::Values(
//       Lesson{.script = "TutorialUnlockShop", .check = [](RobotTest& t) { EXPECT_TRUE(t.Opens<ViewShop>()); }}),
//       Lesson::Name);
//
// It is played with good answers, with each of its calls refused in turn, with each lost, and with an empty purse. The
// overlay must always go and input come back; the client's state must then be that of a new login.
#pragma once
#include <nlohmann/json.hpp>

#include "tests/features/feature_test.h"
#include "tests/tutorial/shapes.h"

namespace tutorial {

class RobotTest;

struct Lesson {
  using Step = std::function<void(RobotTest&)>;

  std::string script;                // its class
  std::string player = "veteran";    // a file of tests/scripts/players
  std::string changes = "{}";        // merged into that file; null takes a key out
  std::vector<int> alsoUnseen = {};  // he has seen all tutorials but the script's own and these
  Step reach = {};                   // from home to where the script starts, unless it starts by itself
  Step check = {};                   // after the run with good answers
  bool reports = true;               // false: it ends without its id being recorded

  static std::string Name(const testing::TestParamInfo<Lesson>& info) { return info.param.script; }
  friend void PrintTo(const Lesson& lesson, std::ostream* out) { *out << lesson.script; }
};

class RobotTest : public features::FeatureTest {
 public:
  // What happens to one of the calls that are made while the robot plays, counted from 1, or to several in a row.
  struct Mishap {
    enum Kind { None, Refusal, Loss } kind = None;
    int call = 0, calls = 1;
  };

  RobotTest();
  ~RobotTest() override;

  // Logs a new account in, also after another one, and returns when the script's overlay is there.
  void Begin(const Lesson& lesson, bool emptyPurse = false);
  // Does what the overlay wants, taps new heroes away and closes the system's boxes, until that overlay has gone or
  // `stop` holds. Fails the test when nothing has changed for 10 s. Gives the number of calls made.
  int Obey(Mishap mishap, const std::function<bool()>& stop = {});
  int Obey() { return Obey(Mishap()); }
  bool ObeyOnce();  // one touch; false when the overlay has gone instead
  // With the variable TUTORIAL_PICTURES set to a folder, a picture goes there before each touch of a good run.
  // TUTORIAL_SIZE gives the screen another size, as "1024x768".

  void EnterAgain();            // as after the program was killed; returns when the home scene stands
  void Touch(engine::Vec2 at);  // interface units from the middle of the screen
  void Drag(engine::Vec2 from, engine::Vec2 to);

  using AppTest::CloseBox, AppTest::Pass, AppTest::See, AppTest::server, AppTest::Step, AppTest::Tap, AppTest::Until;
  using FeatureTest::Closes, FeatureTest::LogInAgain, FeatureTest::Opens, FeatureTest::Shown;

 protected:
  void PlayWithEachCall(const Lesson& lesson, Mishap::Kind kind);
  void ExpectGameGoesOn();
  void Photograph();

 private:
  void Frame();
  bool Act();

  Shapes mShapes;
  Mishap mMishap;
  int mCalls = 0, mAccounts = 0, mPictures = 0;
  float mBrokenFor = 0;  // seconds for which the connection stays broken
  std::string mScript;
  bool mDraws = false;
};

class ScriptTest : public RobotTest, public testing::WithParamInterface<Lesson> {};

}  // namespace tutorial
