#include "engine/widgets/order.h"

#include "engine/widgets/buttons.h"
#include "engine/widgets/layout.h"
#include "engine/widgets/scroll_view.h"

namespace engine {

// Never destroyed: roots may outlive it at the program's end.
static std::vector<std::unique_ptr<Order>>& Orders() {
  static auto& orders = *new std::vector<std::unique_ptr<Order>>;
  return orders;
}

void Order::Add(InterfaceRoot& root) { Orders().push_back(std::make_unique<Order>(root)); }
void Order::Remove(InterfaceRoot& root) {
  std::erase_if(Orders(), [&](const auto& order) { return &order->root == &root; });
}

static bool Shown(const InterfaceRoot& root) { return !root.Expired() && root.Running(); }

InterfaceRoot* Order::Root() {
  InterfaceRoot* kept = nullptr;
  for (const auto& order : Orders()) {
    if (!Shown(order->root)) continue;
    if (!order->root.GetObject().Kept()) return &order->root;
    kept = &order->root;
  }
  return kept;
}

std::span<Order* const> Order::All() {
  static auto& shown = *new std::vector<Order*>;
  shown.clear();
  for (const auto& order : Orders())
    if (Shown(order->root)) shown.push_back(order.get());
  const auto depth = [](const Order* order) { return order->root.depth; };
  if (!std::ranges::is_sorted(shown, {}, depth)) std::ranges::stable_sort(shown, {}, depth);  // which takes memory
  int rank = 0;
  for (Order* order : shown) {
    order->Refresh();
    order->firstRank = rank;
    rank += int(order->items.size());
  }
  return shown;
}

std::span<Touchable* const> Order::TouchablesOf(const OrderItem& item) const {
  const size_t first = size_t(item.touches);
  const size_t end = &item == &items.back() ? touchables.size() : size_t((&item)[1].touches);
  return std::span(touchables).subspan(first, end - first);
}

static int DepthOf(const OrderItem& item) { return item.widget ? item.widget->depth : 0; }
static float NearnessOf(const OrderItem& item) { return item.piece ? item.object->Position().z : 0; }

void Order::Refresh() {
  bool stale = mRevision != root.GetObject().TreeRevision();
  if (stale) {
    mRevision = root.GetObject().TreeRevision();
    items.clear();
    touchables.clear();
    scrollViews.clear();
    indexOf.clear();
    Collect(root.GetObject(), -1, true, false);
  }
  for (OrderItem& item : items) {
    const int depth = DepthOf(item);
    const float z = NearnessOf(item);
    stale |= depth != item.depth || z != item.z;
    item.depth = depth;
    item.z = z;
  }
  int rank = 0;
  if (stale && !items.empty()) Rank(0, rank);
}

void Order::Collect(Object& object, int parent, bool piece, bool row) {
  const int first = int(items.size());
  const auto add = [&](Widget* widget) {
    const int above = int(items.size()) > first ? int(items.size()) - 1 : parent;
    items.push_back({.object = &object, .widget = widget, .parent = above, .touches = int(touchables.size())});
  };
  bool clips = false, eachChild = false, arranges = false;
  // Widgets lie on each other in the order of their components, and all below the object on the last.
  for (const auto& component : object.Components())
    if (auto* widget = dynamic_cast<Widget*>(component.get())) {
      add(widget);
      if (const auto* panel = dynamic_cast<Panel*>(widget)) {
        items.back().piece = true;
        clips |= panel->clip;
        eachChild |= panel->eachChild;
      }
    }
  for (const auto& component : object.Components()) {
    if (auto* touchable = dynamic_cast<Touchable*>(component.get())) {
      if (int(items.size()) == first) add(nullptr);
      touchables.push_back(touchable);
      clips |= touchable->Clips();
      if (auto* button = dynamic_cast<Button*>(touchable)) items[size_t(first)].button = button;
      if (auto* view = dynamic_cast<ScrollView*>(touchable)) scrollViews.push_back(view);
    }
    arranges |= dynamic_cast<Arranger*>(component.get()) != nullptr;
  }
  if (int(items.size()) == first && piece) add(nullptr);

  const int last = int(items.size()) - 1;
  if (last >= first) {
    indexOf[&object] = last;
    items[size_t(first)].piece |= piece;
    items[size_t(first)].row = row;
    items[size_t(last)].clips = clips;
  }
  for (const auto& child : object.Children())
    if (child->ActiveSelf()) Collect(*child, last >= first ? last : parent, eachChild, arranges);
  for (int i = first; i <= last; ++i) items[size_t(i)].end = int(items.size());
}

// Numbers a piece and all in it, inner pieces as a whole.
void Order::Rank(int piece, int& rank) {
  items[size_t(piece)].rank = rank++;
  std::vector<int> within;
  for (int i = piece + 1; i < items[size_t(piece)].end; i = items[size_t(i)].piece ? items[size_t(i)].end : i + 1)
    within.push_back(i);
  std::ranges::stable_sort(within, {}, [&](int i) { return std::pair(items[size_t(i)].depth, -items[size_t(i)].z); });
  for (int i : within) {
    if (items[size_t(i)].piece)
      Rank(i, rank);
    else
      items[size_t(i)].rank = rank++;
  }
}

}  // namespace engine
