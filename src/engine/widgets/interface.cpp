#include "engine/widgets/interface.h"

#include "engine/base/clock.h"
#include "engine/device/services.h"
#include "engine/device/window.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/scene/engine.h"
#include "engine/widgets/buttons.h"
#include "engine/widgets/interface_tween.h"
#include "engine/widgets/layout.h"
#include "engine/widgets/order.h"
#include "engine/widgets/scroll_view.h"

namespace engine {

COMPONENT(InterfaceRoot, Panel, (minHeight))

InterfaceRoot::InterfaceRoot() { Order::Add(*this); }
InterfaceRoot::~InterfaceRoot() { Order::Remove(*this); }

void InterfaceRoot::Created() {
  GetObject().Visit([](const Object& object) { const_cast<Object&>(object).layer = Camera::InterfaceLayer; }, true);
  FollowScreen();
}

Vec2 InterfaceRoot::UnitsOf(Vec2 screen) const {
  const float height = std::max(WidthKept * screen.y / screen.x, minHeight);
  return {height * screen.x / screen.y, height};
}

void InterfaceRoot::FollowScreen() {
  const Vec2 units = UnitsOf(glm::max(Window::Size(), Vec2(1)));
  Object& object = GetObject();
  object.SetSize(units);
  object.SetWorldPosition({0, WorldHeight, 0});
  object.SetScale(WorldSize / units.y);
  Renderer::SetPixelsPerUnit(Renderer::Size().y / units.y);

  if (Camera::Interface()) return;
  Object& eye = Object::Make("UICamera", object.Parent());
  eye.tag = "UICamera";
  eye.SetWorldPosition({0, WorldHeight, -100});
  Camera& camera = eye.Add<Camera>();
  camera.perspective = false;
  camera.halfHeight = WorldSize / 2;
  camera.farPlane = 200;
  camera.order = 100;
  camera.layers = 1u << Camera::InterfaceLayer;
  camera.drawsInterface = true;
}

Rect InterfaceRoot::SafeArea() const {
  const Vec4 margins = Device::SafeMargins();
  const Vec2 size = GetObject().Size(), half = size / 2.0f;
  return {margins.x * size.x - half.x, margins.y * size.y - half.y, half.x - margins.z * size.x,
          half.y - margins.w * size.y};
}

InterfaceRoot* Interface::Root() { return Order::Root(); }

Object& Interface::ViewOf(const Object& object) {
  Object* at = const_cast<Object*>(&object);
  for (; at->Parent(); at = at->Parent())
    if (const Panel* panel = at->Parent()->Get<Panel>(); panel && panel->eachChild) break;
  return *at;
}

// Places.

static Vec2 RootSize() {
  const InterfaceRoot* root = Interface::Root();
  return root ? root->GetObject().Size() : Window::Size();
}
static Vec3 WorldOf(Vec2 position) {
  return Vec3(position * (InterfaceRoot::WorldSize / RootSize().y), 0) + Vec3(0, InterfaceRoot::WorldHeight, 0);
}

Vec2 Interface::FromScreen(Vec2 points) { return (points / glm::max(Window::Size(), Vec2(1)) - 0.5f) * RootSize(); }

Vec2 Interface::ToObject(const Object& object, Vec2 position) {
  return Vec2(glm::inverse(object.World()) * Vec4(WorldOf(position), 1));
}

static Rect OnScreen(Rect world) {
  const float points = Window::Size().y / InterfaceRoot::WorldSize;
  const Vec2 middle = Window::Size() / 2.0f;
  const auto x = [&](float at) { return middle.x + at * points; };
  const auto y = [&](float at) { return middle.y + (at - InterfaceRoot::WorldHeight) * points; };
  return {x(world.left), y(world.bottom), x(world.right), y(world.top)};
}
Rect Interface::ScreenPlace(Object& object) { return OnScreen(BoundsBelow(object)); }
Rect Interface::ScreenPlace(const Object& object, Rect own) { return OnScreen(Moved(own, object.World())); }

// What can be touched.

// The area of an item in the space of its object; none while a HitBox switches it off.
static std::optional<Rect> AreaOf(const Order& order, const OrderItem& item) {
  bool solid = false;
  Rect area = BoxOf(*item.object);
  for (const Touchable* touchable : order.TouchablesOf(item)) {
    solid |= touchable->Solid();
    const auto* box = dynamic_cast<const HitBox*>(touchable);
    if (!box) continue;
    if (!box->EnabledSelf()) return {};
    const Vec2 middle = area.Centre() + box->centre;
    const Vec2 half =
        Vec2(box->width > 0 ? box->width : area.Width(), box->height > 0 ? box->height : area.Height()) / 2.0f;
    area = {middle.x - half.x, middle.y - half.y, middle.x + half.x, middle.y + half.y};
  }
  if (!solid) return {};
  return area.Width() > 0 && area.Height() > 0 ? area : BoundsBelow(*item.object, item.object);
}

static bool Touches(const Order& order, const OrderItem& item, Vec2 position) {
  const std::optional<Rect> area = AreaOf(order, item);
  if (!area || !area->Contains(Interface::ToObject(*item.object, position))) return false;
  for (int above = item.parent; above >= 0; above = order.items[size_t(above)].parent) {
    const OrderItem& frame = order.items[size_t(above)];
    if (frame.clips && !BoxOf(*frame.object).Contains(Interface::ToObject(*frame.object, position))) return false;
  }
  return !item.widget || item.widget->SeenAlpha() > 0.003f;
}

Object* Interface::At(Vec2 position, const Object* without) {
  const std::span<Order* const> orders = Order::All();
  for (size_t i = orders.size(); i-- > 0;) {
    const Order& order = *orders[i];
    const OrderItem* best = nullptr;
    // Later items mostly lie above, so a hit among them spares the tests of all that it covers.
    for (const OrderItem& item : order.items | std::views::reverse) {
      if ((best && item.rank <= best->rank) || order.TouchablesOf(item).empty()) continue;
      if (without && item.object->IsBelow(without)) continue;
      if (Touches(order, item, position)) best = &item;
    }
    if (best) return best->object;
  }
  return nullptr;
}

// Layout.

static void FollowAnchors() {
  for (const Order* order : Order::All())
    for (const OrderItem& item : order->items)
      if (item.widget) item.widget->FollowAnchor();
}

void Interface::LayOut() {
  for (const Order* order : Order::All()) order->root.FollowScreen();
  FollowAnchors();
  if (Arranger::ArrangeChanged()) FollowAnchors();

  // Their handlers may change the tree, and ask for a layout of their own.
  static std::vector<Ref<ScrollView>>& views = *new std::vector<Ref<ScrollView>>;
  if (!views.empty()) return;
  for (const Order* order : Order::All())
    views.insert(views.end(), order->scrollViews.begin(), order->scrollViews.end());
  for (size_t i = 0; i < views.size(); ++i)
    if (const Ref<ScrollView> view = views[i]) Guard("scroll view", [&] { view->Settle(Time::realDelta); });
  views.clear();
}

// Drawing.

namespace {

constexpr int64_t OnTop = int64_t(1) << 48;  // added to the order of what is drawn above everything

class Painter {
 public:
  Painter(Canvas& canvas, const Order& order)
      : mCanvas(canvas), mOrder(order), mUnit(order.root.GetObject().Scale().x) {
    if (States().size() < order.items.size()) States().resize(order.items.size());
  }

  // What is drawn above everything comes after the rest, free of its clips.
  void Draw() {
    Lifted().clear();
    Draw(0, int(mOrder.items.size()), 0);
    for (size_t i = 0; i < Lifted().size(); ++i) Draw(Lifted()[i], mOrder.items[size_t(Lifted()[i])].end, OnTop);
  }

 private:
  struct State {
    float alpha = 1;
    bool grey = false;
    Vec3 shift{0};  // in the world
  };
  // Kept between frames, so that drawing takes no memory.
  static std::vector<State>& States() {
    static auto& states = *new std::vector<State>;
    return states;
  }
  static std::vector<int>& Lifted() {
    static auto& lifted = *new std::vector<int>;
    return lifted;
  }
  static std::vector<int>& ClipEnds() {
    static auto& ends = *new std::vector<int>;
    return ends;
  }

  void Draw(int from, int to, int64_t above) {
    std::vector<int>& clipEnds = ClipEnds();
    for (int i = from; i < to;) {
      for (; !clipEnds.empty() && clipEnds.back() <= i; clipEnds.pop_back()) mCanvas.PopClip();
      const bool lifted = i == from && above;
      i = Draw(i, above, lifted) ? i + 1 : mOrder.items[size_t(i)].end;
    }
    for (; !clipEnds.empty(); clipEnds.pop_back()) mCanvas.PopClip();
  }

  // Returns false when nothing below the item is seen.
  bool Draw(int index, int64_t above, bool lifted) {
    const OrderItem& item = mOrder.items[size_t(index)];
    State state = item.parent < 0 ? State() : States()[size_t(item.parent)];
    Widget* widget = item.widget;
    if (item.button) {
      item.button->Sink();
      state.grey |= !item.button->EnabledSelf();
    }
    if (widget) {
      if (widget->onTop && !lifted) {
        Lifted().push_back(index);
        return false;
      }
      state.alpha *= widget->alpha;
      state.grey |= widget->grey;
      state.shift += Vec3(widget->shift * mUnit, 0);
    }
    if (state.alpha < 0.003f) return false;
    States()[size_t(index)] = state;

    Mat4 world = item.object->World();
    world[3] += Vec4(state.shift, 0);
    const Rect box = widget ? widget->Box() : BoxOf(*item.object);
    const bool seen = Sees(world, widget ? widget->Reach() : box);
    if (!seen && item.row && box.Width() > 0) return false;
    if (widget && seen && widget->EnabledSelf())
      if (const Drawing* shape = widget->Shape()) {
        const Colour tint = widget->Tint();
        mCanvas.Add(*shape, world,
                    {.order = above + mOrder.PlaceOf(item),
                     .tint = tint.WithAlpha(tint.a * state.alpha),
                     .grey = state.grey ? 1.0f : 0.0f});
      }
    if (item.clips) {
      mCanvas.PushClip(world, box);
      ClipEnds().push_back(item.end);
    }
    return true;
  }

  // Shadows and glows reach beyond the box.
  bool Sees(const Mat4& world, Rect box) const {
    static constexpr float Beyond = 24;
    return mCanvas.Sees(world, {box.left - Beyond, box.bottom - Beyond, box.right + Beyond, box.top + Beyond});
  }

  Canvas& mCanvas;
  const Order& mOrder;
  float mUnit;
};

}  // namespace

void Interface::Draw(Canvas& canvas) {
  for (const Order* order : Order::All()) Painter(canvas, *order).Draw();
}

static InterfacePlace PlaceInOrder(const Order& order, int index) {
  std::vector<const OrderItem*> chain;
  for (int at = index; at >= 0; at = order.items[size_t(at)].parent) chain.push_back(&order.items[size_t(at)]);
  InterfacePlace place{.order = order.PlaceOf(*chain.front())};
  for (const OrderItem* item : chain | std::views::reverse) {
    Widget* widget = item->widget;
    if (item->button) place.grey |= !item->button->EnabledSelf();
    if (widget) {
      place.alpha *= widget->alpha;
      place.grey |= widget->grey;
      place.shift += Vec3(widget->shift * order.root.GetObject().Scale().x, 0);
    }
    if (widget && widget->onTop) {
      place.order |= OnTop;
      place.clip.reset();
    }
    if (!item->clips) continue;
    Mat4 world = item->object->World();
    world[3] += Vec4(place.shift, 0);
    const Rect own = Moved(widget ? widget->Box() : BoxOf(*item->object), world);
    place.clip = place.clip ? Overlap(*place.clip, own) : own;
  }
  return place;
}

InterfacePlace Interface::PlaceOf(const Object& object) {
  for (const Order* order : Order::All())
    for (const Object* at = &object; at; at = at->Parent())
      if (const auto found = order->indexOf.find(at); found != order->indexOf.end())
        return PlaceInOrder(*order, found->second);
  return {};
}

static const bool interfaceRegistered = [] {
  Engine::input.Add([] { InterfaceTween::Advance(std::min(Time::realDelta, 1 / 3.0f)); });
  Engine::layout.Add(&Interface::LayOut);
  Renderer::drawInterface.Add(&Interface::Draw);
  Renderer::interfacePlace = &Interface::PlaceOf;
  return true;
}();

}  // namespace engine
