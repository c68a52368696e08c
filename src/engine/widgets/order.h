// The shown widgets of each root as one list, in the order of the tree, with their places in the order of drawing.
// Built anew only when the tree changed. For the files of this folder.
#pragma once
#include "engine/widgets/interface.h"

namespace engine {

class Button;
class ScrollView;

struct OrderItem {
  Object* object;
  Widget* widget;  // null on objects that are only touched; an object with several has an item for each
  Button* button;
  int parent, end;  // -1 at the top; what lies below it ends before `end`
  int touches;      // its touchables begin here
  bool piece;       // drawn as one
  bool clips, row;  // rows of a layout that are out of sight are skipped as a whole
  int depth = 0;
  float z = 0;  // of pieces with the same depth the nearer one lies above
  int rank = 0;
};

struct Order {
  explicit Order(InterfaceRoot& root) : root(root) {}

  InterfaceRoot& root;
  std::vector<OrderItem> items;
  std::vector<Touchable*> touchables;  // by item
  std::vector<ScrollView*> scrollViews;
  std::unordered_map<const Object*, int> indexOf;
  int firstRank = 0;

  std::span<Touchable* const> TouchablesOf(const OrderItem& item) const;
  // On the canvas, with room for other things between two widgets.
  int64_t PlaceOf(const OrderItem& item) const { return int64_t(firstRank + item.rank) << 16; }

  // The orders of all shown roots, the lowest first, brought up to date.
  static std::span<Order* const> All();
  // The root of the running scene, else one that is kept across scenes; null when none is shown.
  static InterfaceRoot* Root();
  static void Add(InterfaceRoot& root);
  static void Remove(InterfaceRoot& root);

 private:
  void Refresh();
  void Collect(Object& object, int parent, bool piece, bool row);
  void Rank(int piece, int& rank);
  uint32_t mRevision = ~0u;
};

}  // namespace engine
