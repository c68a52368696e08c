#include "engine/scene/singleton.h"
#include "tests/engine/scene/stage.h"

namespace engine {

using Tree = Stage;

static void ExpectNear(Vec3 a, Vec3 b) { EXPECT_LT(glm::distance(a, b), 1e-4) << a.x << " " << a.y << " " << a.z; }

TEST_F(Tree, PlacesFollowTheirParents) {
  Object& arm = Object::Make("arm");
  Object& hand = Object::Make("hand", &arm);
  hand.SetPosition({2, 0, 0});
  ExpectNear(hand.WorldPosition(), {2, 0, 0});
  arm.SetPosition({10, 0, 0});
  arm.SetRotation(FromEuler({0, 0, 90}));
  arm.SetScale(3);
  ExpectNear(hand.WorldPosition(), {10, 6, 0});
  hand.SetWorldPosition({10, 9, 0});
  ExpectNear(hand.Position(), {3, 0, 0});
  hand.SetWorldRotation(Quat(1, 0, 0, 0));
  ExpectNear(ToEuler(hand.Rotation()), {0, 0, -90});
}

TEST_F(Tree, ANewParentKeepsTheWorldPlaceWhenAsked) {
  Object& cart = Object::Make("cart");
  cart.SetPosition({5, 1, 0});
  cart.SetRotation(FromEuler({0, 30, 0}));
  cart.SetScale({-2, 2, 2});  // mirrored
  Object& dust = Object::Make("dust", &cart);
  dust.SetPosition({1, 2, 3});
  const Mat4 before = dust.World();
  dust.SetParent(nullptr, true);
  for (int i = 0; i < 4; ++i) ExpectNear(Vec3(dust.World()[i]), Vec3(before[i]));
  dust.SetParent(&cart);
  EXPECT_GT(glm::distance(dust.WorldPosition(), Vec3(before[3])), 1);
  EXPECT_ANY_THROW(cart.SetParent(&dust));
}

TEST_F(Tree, ChildrenKeepTheirOrder) {
  Object& list = Object::Make("list");
  Object& a = Object::Make("a", &list);
  Object& b = Object::Make("b", &list);
  Object& c = Object::Make("c", &list);
  const auto order = [&] {
    std::string names;
    for (const auto& child : list.Children()) names += child->name;
    return names;
  };
  a.SetParent(&list);
  EXPECT_EQ(order(), "bca");
  a.SetChildIndex(0);
  EXPECT_EQ(order(), "abc");
  a.SetChildIndex(1);
  EXPECT_EQ(order(), "bac");
  EXPECT_EQ(c.ChildIndex(), 2);
  b.DestroyNow();
  EXPECT_EQ(order(), "ac");
}

TEST_F(Tree, FindsObjectsAndComponents) {
  struct Widget : Component {};
  struct Label : Widget {};
  Object& view = Object::Make("view");
  view.layer = 5;
  Object& hidden = Object::Make("hidden", &view);
  Object& row = Object::Make("row", &view);
  Object& deep = Object::Make("title", &row);
  Label& inHidden = hidden.Add<Label>();
  Label& inDeep = deep.Add<Label>();
  hidden.SetActive(false);

  EXPECT_EQ(deep.layer, 5);
  EXPECT_EQ(view.Find("title"), &deep);
  EXPECT_EQ(view.Find("row/title"), &deep);
  EXPECT_EQ(view.Find("view/title"), nullptr);
  EXPECT_EQ(view.Find("hidden"), &hidden);
  EXPECT_EQ(Scenes::Find("hidden"), nullptr);
  EXPECT_EQ(Scenes::Find("row/title"), &deep);
  EXPECT_EQ(view.GetBelow<Widget>(), &inDeep);
  EXPECT_EQ(view.AllBelow<Widget>(true), (std::vector<Widget*>{&inHidden, &inDeep}));
  EXPECT_EQ(Scenes::FindAll<Widget>(), std::vector<Widget*>{&inDeep});
  EXPECT_EQ(view.Get<Widget>(), nullptr);
  EXPECT_EQ(deep.GetAbove<Label>(), &inDeep);

  deep.tag = "UICamera";
  EXPECT_EQ(Scenes::FindTag("UICamera"), &deep);
  row.SetActive(false);
  EXPECT_EQ(Scenes::FindTag("UICamera"), nullptr);
}

struct Manager : SceneSingleton<Manager> {
  void Created() override { EXPECT_EQ(&Instance(), this); }
};
struct Service : Singleton<Service> {};

TEST_F(Tree, ASceneSingletonIsNeverMadeAndAServiceStays) {
  struct Leaver : Component {
    void Destroyed() override {
      EXPECT_EQ(Manager::Find(), nullptr);
      Object::Make("late");
    }
  };
  EXPECT_ANY_THROW(Manager::Instance());
  Object::Make("manager").Add<Manager>().Show(false);
  Object::Make("leaver").Add<Leaver>();
  EXPECT_TRUE(Manager::IsExist());
  const Ref<Service> service = &Service::Instance();

  Scenes::Define("next", [] {});
  Engine::Run(Scenes::Load("next"));
  Play(2);
  EXPECT_FALSE(Manager::IsExist());
  EXPECT_THAT(Scenes::Roots(), testing::ElementsAre(&service->GetObject()));
}

TEST_F(Tree, AnEmptyRefThrowsAndNamesItsType) {
  Object& parent = Object::Make("parent");
  Object::Make("one", &parent);
  const Ref<Object> child = &Object::Make("two", &parent);
  parent.DestroyChildrenNow();
  EXPECT_TRUE(parent.Children().empty());
  EXPECT_THAT([&] { child->SetActive(false); },
              testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("Ref<engine::Object>")));
}

}  // namespace engine
