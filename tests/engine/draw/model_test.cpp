/*
 * Tests models from their JSON text to their movement. ModelData::Parse turns the text into bones,
 * pieces and clips; Model plays the clips as Engine::Step advances time and reports the marks it
 * passes; ClipStates sits on the same object and chooses which clip comes next. The fixture
 * collects the marks in one text, so their order and number can be compared at once. The last
 * tests need no scene: they check errors, models built upon others, and the models that the game
 * ships.
 */
#include "engine/draw/model.h"

#include <gtest/gtest.h>

#include "engine/base/resources.h"
#include "engine/draw/clip_states.h"
#include "engine/scene/engine.h"

namespace engine {

struct Foreman : Component {
  void GoHome() { ++told; }
  int told = 0;
};
// Registers GoHome under its name, by which a state sends it.
COMPONENT(Foreman, Component, (), (GoHome))

namespace {

// The places add up along the tree: body (0, 1, 0), the nameless part one higher and the hand one
// to the side give (1, 2, 0). Idle lifts the body by 1 in a second and repeats; Attack1 turns it
// by 90 degrees in half a second and stops. Marks are keyed by their time in seconds.
constexpr const char* Figure = R"({
  "height": 2,
  "parts": [ { "name": "body", "size": [1, 1, 1], "at": [0, 1, 0], "parts": [
    { "at": [0, 1, 0], "parts": [ { "name": "hand", "at": [1, 0, 0] } ] } ] } ],
  "clips": {
    "Idle": { "length": 1, "loop": true, "body.at": [[0, 0, 0, 0], [1, 0, 1, 0, "Linear"]], "marks": { "0": "Begin", "0.5": "Half" } },
    "Attack1": { "length": 0.5, "marks": { "0.2": "Hit", "0.5": "End" }, "body.turn": [[0, 0, 0, 0], [0.5, 0, 90, 0, "Linear"]] } } })";

class ModelTest : public testing::Test {
 protected:
  void SetUp() override {
    model.SetData(ModelData::Parse("test", Figure));
    model.marked.Add(Unowned([this](const std::string& mark) { marks += mark + " "; }));
  }
  void TearDown() override { Engine::Reset(); }
  void Step(float seconds, int times = 1) {
    for (int i = 0; i < times; ++i) Engine::Step(seconds);
  }
  // The last column of the matrix is the translation.
  Vec3 Hand() { return Vec3(model.PlaceOf("hand")[3]); }

  Model& model = Object::Make("figure").Add<Model>();
  std::string marks;
};

void ExpectAt(Vec3 a, Vec3 b) { EXPECT_LT(glm::distance(a, b), 0.03f) << a.x << ' ' << a.y << ' ' << a.z; }

TEST_F(ModelTest, ClipsMovePartsAndWhatTheyCarry) {
  ExpectAt(Hand(), {1, 2, 0});
  Object& torch = Object::Make("torch");
  model.Attach(torch, "hand");
  ExpectAt(torch.WorldPosition(), {1, 2, 0});
  EXPECT_TRUE(model.Play("Idle"));
  Step(0.25f);
  // The torch hangs on the hand, which hangs on the body: a quarter of Idle lifts all three by
  // 0.25.
  ExpectAt(torch.WorldPosition(), {1, 2.25f, 0});
  // An unknown clip is refused without disturbing the one that plays.
  EXPECT_FALSE(model.Play("Unknown"));
  EXPECT_EQ(model.Clip(), "Idle");
}

TEST_F(ModelTest, TellsWhatPlays) {
  EXPECT_FALSE(model.IsPlaying());
  model.Play("Attack1");
  EXPECT_EQ(model.Length("Attack1"), 0.5f);
  EXPECT_TRUE(model.IsPlaying("Attack1"));
  Step(0.25f);
  EXPECT_FLOAT_EQ(model.Share(), 0.5f);
  // 0.55 seconds are past the end at 0.5, so the mark exactly at the end must still come. The
  // clip's name stays after it has stopped.
  Step(0.3f);
  EXPECT_FALSE(model.IsPlaying());
  EXPECT_EQ(model.Clip(), "Attack1");
  EXPECT_EQ(marks, "Hit End ");
  model.speed = -1;  // backwards, from the end
  // With a negative speed a clip starts at its end: 0.5 - 0.1 = 0.4.
  model.Play("Attack1");
  Step(0.1f);
  EXPECT_FLOAT_EQ(model.ClipTime(), 0.4f);
  model.speed = 0;
  Step(0.1f);
  EXPECT_FLOAT_EQ(model.ClipTime(), 0.4f);
}

TEST_F(ModelTest, MarksComeOnceInEachRound) {
  model.Play("Idle");
  // Two seconds are two rounds of Idle. The last step ends exactly at 2, and the "Begin" of a
  // third round isn't told yet.
  Step(0.25f, 8);
  EXPECT_EQ(marks, "Begin Half Begin Half ");
}

TEST_F(ModelTest, MarksComeInReverseWhenItPlaysBackwards) {
  model.speed = -1;
  model.Play("Attack1");
  Step(0.2f, 4);
  // Emptied here so that the second half starts afresh. The clip starts at 0.5, where "End" lies,
  // and passes "Hit" at 0.2 on its way to 0.
  EXPECT_EQ(std::exchange(marks, {}), "End Hit ");
  model.Play("Idle");
  Step(0.25f, 8);
  EXPECT_EQ(marks, "Half Begin Half Begin ");
}

TEST_F(ModelTest, StatesRepeatAClipAsOftenAsTheyDrewAndThenSendWord) {
  ClipStates& machine = model.GetObject().Add<ClipStates>();
  // Ways are tried in their order: "Done" applies when the drawn count is used up, and otherwise
  // "Work" follows itself. Both bounds are 2, so the draw is certain.
  machine.states = {
      {.name = "Work", .clip = "Attack1", .count = SMPlayAnimation{2, 2}, .next = {{"Done", "PlayCount", 0}, {"Work"}}},
      {.name = "Done", .clip = "Idle", .send = SMSendEvent{"GoHome"}}};
  Foreman& foreman = Object::Make("foreman").Add<Foreman>();
  machine.eventTarget = &foreman.GetObject();
  // A count of 2 means three rounds, the first and two repeats, which take 1.5 seconds. The 38
  // steps end at 1.9, after Idle's "Begin" and before its "Half" at 2.0.
  Step(0.05f, 38);
  EXPECT_EQ(marks, "Hit End Hit End Hit End Begin ");
  EXPECT_EQ(machine.State(), "Done");
  EXPECT_EQ(foreman.told, 1);
  // An unknown state throws, while Model::Play only returns false for an unknown clip.
  EXPECT_THROW(machine.Play("Dance"), std::runtime_error);
}

TEST_F(ModelTest, StatesChooseTheirWayByADraw) {
  ClipStates& machine = model.GetObject().Add<ClipStates>();
  // The draw gives 1 or 2, and the way with that number is taken. A and B lead back when their
  // clip has ended.
  machine.states = {
      {.name = "Idle", .draw = SMRandomTransition{1, 2}, .next = {{"A", "Random", 1}, {"B", "Random", 2}}},
      {.name = "A", .clip = "Attack1", .next = {{"Idle"}}},
      {.name = "B", .clip = "Attack1", .next = {{"Idle"}}}};
  std::set<std::string> seen;
  // A hundred seconds hold so many draws that missing A or B by chance is next to impossible.
  for (int frame = 0; frame < 400; ++frame) {
    Step(0.25f);
    seen.insert(machine.State());
  }
  EXPECT_EQ(seen, (std::set<std::string>{"Idle", "A", "B"}));
}

TEST_F(ModelTest, CrossFadesWithoutRewindingAndQueues) {
  model.Play("Idle");
  Step(0.25f);
  model.CrossFade("Idle", 0.2f);
  // The clip that is playing already goes on from where it is.
  EXPECT_FLOAT_EQ(model.ClipTime(), 0.25f);
  model.CrossFade("Attack1", 0.2f);
  model.Queue("Idle");
  Step(0.1f);  // half of each movement: up by 0.35 / 2, turned by 18 / 2 degrees
  // Idle is at 0.35 and Attack1 at 0.1 of 0.5 seconds, which is 18 degrees; the fade is half done.
  // A turn by 9 degrees about y takes the hand from (1, 0) to (cos 9°, -sin 9°) in x and z.
  ExpectAt(Hand(), {std::cos(glm::radians(9.0f)), 2.175f, -std::sin(glm::radians(9.0f))});
  // Attack1 has 0.4 seconds left, so the queued clip begins within these five steps.
  Step(0.1f, 5);
  EXPECT_TRUE(model.IsPlaying("Idle"));
}

TEST(ModelData, NamesWhatIsWrong) {
  const struct {
    const char *json, *fault;
  } cases[] = {
      {R"({ "parts": [ { "name": "arm", "size": [1, 1] } ] })", "part arm: \"size\" has no three numbers"},
      {R"({ "parts": [ { "name": "arm", "solid": "cube" } ] })", "no solid \"cube\""},
      {R"({ "clips": { "Run": { "leg.turn": [[0, 1, 2, 3]] } } })", "clip Run: no part \"leg\""},
      {R"({ "parts": [ )", "parse error"},
  };
  for (const auto& c : cases) {
    std::string fault;
    try {
      ModelData::Parse("test", c.json);
    } catch (const std::exception& error) {
      fault = error.what();
    }
    // If Parse doesn't throw, the text stays empty and this fails as well.
    EXPECT_NE(fault.find(c.fault), fault.npos) << fault;
    EXPECT_TRUE(fault.starts_with("model test")) << fault;
  }
}

// A model on top of two others: Base has body and head, Armed adds arms with lamps to whatever has a body.
TEST(ModelData, StartsFromOthers) {
  const std::vector<std::filesystem::path> roots = std::exchange(Resources::Roots(), {FIXTURES});
  const auto model = ModelData::Parse("test", R"({ "use": ["Base", "Armed"], "colours": { "cloth": "#0000FF" },
    "parts": [ { "name": "head", "size": [1, 1, 1] } ],
    "clips": { "Run": { "use": "Run", "arm2.at": [[0, 0, 0, 1]] }, "Walk": { "use": "Run", "length": 4 } } })");
  // Put back before the checks, since a failed ASSERT leaves the test at once and later tests need
  // the real folders.
  Resources::Roots() = roots;

  EXPECT_EQ(model->height, 3);
  EXPECT_EQ(model->colours.at("cloth"), Colour::Parse("#0000FF"));
  EXPECT_EQ(model->colours.at("skin"), Colour::Parse("#00FF00"));
  // The head given here changes the one from Base by its name instead of adding a fifth piece.
  ASSERT_EQ(model->pieces.size(), 4u);  // body, head, two lamps
  EXPECT_EQ(model->pieces[1].look.halfSize, Vec3(0.5f));
  EXPECT_EQ(model->pieces[3].colour, "lamp");
  const ModelData::Bone &arm = model->bones[2], &twin = model->bones[3];
  EXPECT_EQ(twin.name, "arm2");
  // The second arm is a mirror image: x changes its sign, and so does the turn about z.
  EXPECT_EQ(twin.rest.at, arm.rest.at * Vec3(-1, 1, 1));
  EXPECT_NEAR(ToEuler(twin.rest.turn).z, -30, 0.01f);
  const ModelData::Clip& walk = model->clips.at("Walk");
  EXPECT_EQ(walk.length, 4);
  // Walk sets a length of its own and takes the loop from the Run it uses.
  EXPECT_TRUE(walk.loop);
  EXPECT_EQ(walk.bones, (std::vector{0, 1, 3}));  // the bones of this Run, which is added to that of Base
}

// Checks every model of resources/Models: its colours exist, and it has the clips that battles play by name.
TEST(ModelData, EveryModelIsComplete) {
  int units = 0;
  for (const std::string& path : Resources::List("Models", Resources::Kind::Text)) {
    // Cuts off the leading "Models/", which is 7 characters long.
    const std::string name = path.substr(7);
    // Kit/ and Moves/ hold parts and clips for others.
    if (name == "Palettes" || name.starts_with("Kit/") || name.starts_with("Moves/")) continue;
    const auto model = ModelData::Load(name);
    EXPECT_FALSE(model->pieces.empty()) << name;
    // A colour may be written out, named by the model itself, or named by the player's palette.
    for (const ModelData::Piece& piece : model->pieces)
      EXPECT_TRUE(Colour::Parse(piece.colour) || model->colours.contains(piece.colour) ||
                  Palette("player").contains(piece.colour))
          << name << ' ' << piece.colour;
    if (!model->clips.contains("Run")) continue;  // a building
    for (const char* clip : {"Idle", "Walk", "Attack1", "Attack2", "Skill", "Dead", "Cheer"})
      EXPECT_TRUE(model->clips.contains(clip)) << name << ' ' << clip;
    ++units;
  }
  // Without this the test would pass when the list is empty.
  EXPECT_GE(units, 100);
}

}  // namespace
}  // namespace engine
