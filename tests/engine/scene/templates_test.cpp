#include "engine/scene/templates.h"

#include "engine/scene/ease.h"
#include "engine/scene/type.h"
#include "tests/engine/scene/stage.h"

namespace engine {

// Stands for a widget. Fields of other components can bind to objects below a component of the engine layer.
struct TestLabel : Component {
  std::string text;
  int size = 20;
  Colour colour;
};
COMPONENT(TestLabel, Component, (text, size, colour))

}  // namespace engine

namespace game {
using namespace engine;

struct Slot {
  Ref<TestLabel> count;
  OptionalRef<Object> lock;
  int price = 0;
};
RECORD(Slot, (count, lock, price))

struct Row : Component {
  PART(TestLabel, title);
};
COMPONENT(Row, Component)

struct Mail : Component {
  PART(TestLabel, title);
  OPTIONAL_PART(TestLabel, subtitle);
  std::vector<Ref<Object>> FIELD(gifts);
  std::array<Slot, 2> FIELD(slots);
  Template FIELD(row);
  Ease FIELD(ease, Ease::Linear);
  Vec2 FIELD(offset, 0);
  std::vector<std::string> FIELD(texts);
  float FIELD(speed, 1);
  int shown = 0;
  void SetCount(int count) { shown = count * 2; }
  void Created() override { Stage::Tell("created " + title->text + " in " + GetObject().name); }
};
COMPONENT(Mail, Component, (SetCount))

// A component whose fields may all be missing in a template.
struct Plain : Component {
  int FIELD(number, 1);
  Ease FIELD(ease, Ease::Linear);
  OPTIONAL_PART(TestLabel, label);
};
COMPONENT(Plain, Component)

}  // namespace game

namespace engine {

struct TemplateTest : Stage {
  TemplateTest() {
    Templates::Forget();
    Templates::read = [this](std::string_view path) -> std::optional<std::string> {
      const auto found = files.find(std::string(path));
      return found == files.end() ? std::nullopt : std::optional(found->second);
    };
    files["Row"] = R"({ "components": [{ "type": "Row" }],
                        "children": [{ "name": "title", "components": [{ "type": "TestLabel", "text": "row" }] }] })";
  }
  ~TemplateTest() override { Templates::read = Templates::ReadResource; }
  std::map<std::string, std::string> files;
};

TEST_F(TemplateTest, MakesABoundCopy) {
  files["View/Mail"] = R"({
    "size": [1136, 640], "tag": "mail",
    "components": [{ "type": "Mail", "row": "@Row", "gifts": "Detail/Gift_*", "slots": "Slot_*", "ease": "OutBack",
                     "offset": [1, 2], "texts": ["a", "b"], "speed": 2.5, "count": 4 }],
    "children": [
      { "name": "inner", "use": "@Row" },
      { "name": "Detail", "active": false, "at": [0, 200], "rotation": 90, "scale": 2, "children": [
        { "name": "title", "components": [{ "type": "TestLabel", "text": "detail", "colour": "#FF0000" }] },
        { "name": "Gift_1" }, { "name": "Gift_2" }, { "name": "Other" }] },
      { "name": "Slot_1", "children": [{ "name": "count", "components": [{ "type": "TestLabel" }] }, { "name": "lock" }] },
      { "name": "Slot_2", "children": [{ "name": "count", "components": [{ "type": "TestLabel" }] }] }] })";
  Object& popups = Object::Make("popups");
  popups.layer = 3;
  Templates::Make("View/Mail", &popups);
  game::Mail& mail = Templates::Make<game::Mail>("View/Mail", &popups);
  EXPECT_EQ(Told(), "created detail in Mail created detail in Mail");

  Object& root = mail.GetObject();
  EXPECT_EQ(root.ChildIndex(), 1);
  EXPECT_EQ(root.layer, 3);
  EXPECT_EQ(root.Size(), Vec2(1136, 640));
  EXPECT_EQ(root.tag, "mail");
  Object& detail = *root.Find("Detail");
  EXPECT_FALSE(detail.ActiveSelf());
  EXPECT_EQ(detail.Position(), Vec3(0, 200, 0));
  EXPECT_NEAR(ToEuler(detail.Rotation()).z, 90, 1e-3f);
  EXPECT_EQ(detail.Scale(), Vec3(2));

  // Fields do not bind to objects below another component of the game, so the title inside the row is not chosen.
  EXPECT_EQ(&mail.title->GetObject(), detail.Find("title"));
  EXPECT_EQ(mail.title->colour, (Colour{1, 0, 0}));
  EXPECT_FALSE(mail.subtitle);
  ASSERT_EQ(mail.gifts.size(), 2u);
  EXPECT_EQ(mail.gifts[1].Get(), detail.Find("Gift_2"));
  EXPECT_EQ(&mail.slots[1].count->GetObject(), root.Find("Slot_2/count"));
  EXPECT_TRUE(mail.slots[0].lock && !mail.slots[1].lock);
  EXPECT_EQ(mail.ease, Ease::OutBack);
  EXPECT_EQ(mail.offset, Vec2(1, 2));
  EXPECT_THAT(mail.texts, testing::ElementsAre("a", "b"));
  EXPECT_EQ(mail.speed, 2.5f);
  EXPECT_EQ(mail.shown, 8);
  EXPECT_EQ(mail.row.Make<game::Row>(&root).title->text, "row");
}

TEST_F(TemplateTest, UsesAndChangesOthers) {
  files["Big"] = R"({ "children": [
    { "name": "first", "use": "@Row", "at": [5, 0, 0],
      "set": { "title": { "active": false, "TestLabel": { "text": "changed" } }, ".": { "tag": "t" } },
      "components": [{ "type": "Plain", "number": 7, "enabled": false }], "children": [{ "name": "more" }] }] })";
  Object& first = *Templates::Make("Big").Find("first");
  EXPECT_EQ(first.Position().x, 5);
  EXPECT_EQ(first.tag, "t");
  EXPECT_EQ(first.Get<game::Row>()->title->text, "changed");
  EXPECT_EQ(first.Get<game::Row>()->title->size, 20);
  EXPECT_FALSE(first.Find("title")->ActiveSelf());
  EXPECT_EQ(first.Get<game::Plain>()->number, 7);
  EXPECT_FALSE(first.Get<game::Plain>()->Running());
  EXPECT_TRUE(first.Find("more"));
}

TEST_F(TemplateTest, ParametersStylesAndAdditions) {
  files["Styles"] = R"({ "TestLabel": { "Bad": { "colour": "#FF0000", "size": 30 } } })";
  files["Card"] = R"({ "use": "@Row", "children": [{ "name": "card", "children": [{ "name": "edge" }] }],
    "parameters": { "text": "title:TestLabel.text", "look": "title:TestLabel.style", "content": "card:children" } })";
  files["Big"] = R"({ "use": "@Card", "text": "Hello", "look": "Bad", "content": [{ "name": "more", "use": "@Row" }],
    "set": { "title": { "components": [{ "type": "Plain" }], "TestLabel": { "size": 12 } } } })";
  const game::Row& big = Templates::Make<game::Row>("Big");
  EXPECT_EQ(big.title->text, "Hello");
  EXPECT_EQ(big.title->colour, (Colour{1, 0, 0}));
  EXPECT_EQ(big.title->size, 12) << "its own fields hold over the style";
  EXPECT_TRUE(big.title->Get<game::Plain>());
  EXPECT_TRUE(big.GetObject().Find("card/edge") && big.GetObject().Find("card/more/title"));

  files["Wrong"] = R"({ "use": "@Card", "look": "Worse" })";
  EXPECT_THAT(Templates::Check("Wrong"), testing::ElementsAre(testing::HasSubstr("no style \"Worse\"")));
}

TEST_F(TemplateTest, NamesFileObjectAndFieldOfEveryFault) {
  const std::string label = R"({ "name": "%", "components": [{ "type": "TestLabel" }] })";
  struct Case {
    const char *text, *fault;
  };
  for (const Case& one : {
           Case{R"({ "components": [{ "type": "Nothing" }] })", "Bad.json: Bad: there is no component Nothing"},
           Case{R"({ "components": [{ "type": "Plain", "nmber": 1 }] })",
                "Bad.json: Bad, Plain.nmber: there is no such field"},
           Case{R"({ "components": [{ "type": "Plain", "number": 1.5 }] })",
                "Bad.json: Bad, Plain.number: a whole number"},
           Case{R"({ "components": [{ "type": "Plain", "number": "1" }] })", "Bad.json: Bad, Plain.number: a number"},
           Case{R"({ "components": [{ "type": "Plain", "ease": "Fast" }] })",
                "Bad.json: Bad, Plain.ease: \"Fast\" is none of Linear"},
           Case{R"({ "components": [{ "type": "Plain", "label": "a/b" }] })",
                "Bad.json: Bad, Plain.label: nothing below is named a/b"},
           Case{R"({ "children": [{ "name": "in", "components": [{ "type": "Row" }] }] })",
                "Bad.json: Bad/in, Row.title: nothing below is named title"},
           Case{R"({ "components": [{ "type": "Row" }], "children": [{ "name": "title" }] })",
                "Bad.json: Bad, Row.title: Bad/title has no component of its type"},
           Case{R"({ "components": [{ "type": "Row" }], "children": [
                  { "name": "title", "components": [{ "type": "TestLabel" }] },
                  { "name": "a", "children": [{ "name": "title", "components": [{ "type": "TestLabel" }] }] }] })",
                "Bad.json: Bad, Row.title: doubtful: Bad/title and Bad/a/title fit"},
           Case{R"({ "at": 5 })", "Bad.json: Bad, at: a list of 3 numbers"},
           Case{R"({ "posture": 5 })", "Bad.json: Bad, posture: is unknown"},
           Case{R"({ "children": [{ "name": "x", "use": "@Bad" }] })", "Bad.json: Bad: uses itself"},
           Case{R"({ "use": "@Row", "set": { "titel": {} } })", "Bad.json: Bad: \"set\" finds no object titel"},
           Case{R"({ "children": [)", "Bad.json: Bad: [json.exception.parse_error.101] parse error at line 1"},
           Case{R"({ "children": 5 })", "Bad.json: Bad"},
           Case{R"([1])", "Bad.json: Bad"},
       }) {
    files["Bad"] = one.text;
    Templates::Forget();
    const std::vector<std::string> faults = Templates::Check("Bad");
    EXPECT_THAT(faults, testing::ElementsAre(testing::StartsWith(one.fault))) << one.text;
    EXPECT_ANY_THROW(Templates::Make("Bad"));
    EXPECT_THAT(Scenes::Roots(), testing::IsEmpty());
  }
  EXPECT_ANY_THROW(Templates::Make("Missing"));
  EXPECT_EQ(Templates::TryMake("Missing"), nullptr);
  EXPECT_EQ(Faults(), "there is no template Missing\n");
}

}  // namespace engine
