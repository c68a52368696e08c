/*
 * Sends named messages to objects and checks which component method takes them, with components
 * that write what they were asked into the stage's log. The COMPONENT lines make the listed
 * methods callable by name; Send looks for a match by name and argument and returns whether one
 * was found, and SendUp goes on through the parents. The same descriptions let a type be found by
 * name and added to an object.
 */
#include "engine/scene/type.h"

#include "tests/engine/scene/stage.h"

namespace game {

struct Person {
  std::string name;
};
struct Hero : Person {};

struct View : engine::Component {
  void Close() { engine::Stage::Tell("close"); }
  virtual void Open() { engine::Stage::Tell("view"); }
};
struct ViewMail : View {
  void Open() override { engine::Stage::Tell("mail"); }
  void Select(int row) { engine::Stage::Tell(fmt::format("row {}", row)); }
  void Select(const std::string& text) { engine::Stage::Tell("text " + text); }
  void Select(Person& person) { engine::Stage::Tell("person " + person.name); }
  void Walk(Hero* hero) { engine::Stage::Tell("hero " + hero->name); }
  void SetShare(float share) { engine::Stage::Tell(fmt::format("share {}", share)); }
  void Fail() { throw std::runtime_error("no mail"); }
  engine::Routine<> Later() {
    co_await engine::Frames();
    engine::Stage::Tell("later");
  }
};
// Without a COMPONENT line of its own it must still answer through the methods described for
// ViewMail and View.
struct Undescribed : ViewMail {};

}  // namespace game

COMPONENT(game::View, engine::Component, (), (Close, Open))
COMPONENT(game::ViewMail, game::View, (),
          ((void(int))Select, (void(const std::string&))Select, (void(game::Person&))Select, Walk, SetShare, Fail,
           Later))

namespace engine {

using Messages = Stage;

TEST_F(Messages, PickTheMethodByTheTypeOfTheirArgument) {
  Object& object = Object::Make("view");
  object.Add<game::Undescribed>();
  game::Hero hero{{"Ada"}};
  struct Case {
    const char* method;
    Argument argument;
    const char* told;
  };
  const std::string typed = "typed";
  const short row = 3;
  for (const Case& one :
       {Case{"Select", row, "row 3"}, Case{"Select", typed, "text typed"}, Case{"Select", "plain", "text plain"},
        Case{"Select", hero, "person Ada"}, Case{"Select", &hero, "person Ada"}, Case{"Walk", hero, "hero Ada"},
        Case{"Walk", static_cast<game::Person&>(hero), ""}, Case{"Close", {}, "close"}, Case{"Close", hero, "close"},
        Case{"Open", {}, "mail"}, Case{"Nothing", {}, ""}, Case{"Walk", {}, ""}}) {
    // An empty told means that no method fits: a Person is not taken for the Hero that Walk needs,
    // and Walk without an argument is not called. Close, which takes none, ignores the hero.
    EXPECT_EQ(object.Send(one.method, one.argument), *one.told != 0) << one.method;
    EXPECT_EQ(Told(), one.told);
  }
  object.Send("SetShare", 1);
  EXPECT_EQ(Told(), "share 1");
  object.Send("Later");
  Play(1);
  EXPECT_EQ(Told(), "later");
}

TEST_F(Messages, ReachEveryComponentAndTheParents) {
  Object& outer = Object::Make("outer");
  Object& inner = Object::Make("inner", &outer);
  outer.Add<game::View>();
  inner.Add<game::ViewMail>();
  inner.Add<game::View>();
  inner.Send("Open");
  EXPECT_EQ(Told(), "mail view");
  // The button has no component, so the message climbs to both on inner, then to the one on outer.
  Object::Make("button", &inner).SendUp("Open");
  EXPECT_EQ(Told(), "mail view view");
  // Send catches the exception and reports it with method and object path.
  inner.Send("Fail");
  EXPECT_THAT(Faults(), testing::HasSubstr("ViewMail::Fail of outer/inner: no mail"));
}

TEST_F(Messages, TypesAreFoundByName) {
  const Type* mail = Type::Find("ViewMail");
  ASSERT_TRUE(mail);
  EXPECT_EQ(mail->Base(), Type::Find("View"));
  EXPECT_EQ(Type::Find("Nothing"), nullptr);
  Component& made = Object::Make("made").Add(*mail);
  EXPECT_EQ(Type::Of(made), mail);
}

}  // namespace engine
