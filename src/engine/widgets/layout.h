// Objects that put their children in order. Hidden and dying children leave no gap. They arrange in each
// frame in which a child has come, gone, been shown or hidden, or, in a table, changed its size.
#pragma once
#include "engine/widgets/widget.h"

namespace engine {

class Arranger : public Component {
 public:
  bool byName = false;  // by the children's names instead of their order in the tree
  std::function<bool(const Object&, const Object&)> before;  // by a rule of its own
  Vec2 gap{0, 0};                                            // between neighbours
  Vec2 pivot{0, 1};   // the point of the whole that stands at the same point of this object; {0.5, 1}: upper middle
  bool fits = false;  // this object takes the size of the whole, so a card on it grows with its texts
  Vec4 padding{0, 0, 0, 0};  // left, bottom, right, top, around the whole

  // Arranges the children at once, also while the object is hidden.
  void Arrange();
  // Arranges the children in this frame's layout. Only needed after a change that it cannot see: of its own fields, or
  // of the order that `before` gives.
  void ArrangeLater() { mArranged.reset(); }
  void Shown() override;

  // The children that take a place, in their order.
  std::vector<Object*> Rows() const;
  // Where the whole with its padding stands since it was last arranged, in this object's space.
  const Rect& Whole() const { return mWhole; }

 protected:
  // Writes the place of each row, counted to the right and down from the upper left corner of the whole; returns the
  // size of the whole.
  virtual Vec2 Lay(const std::vector<Object*>& rows, std::vector<Vec2>& places) const = 0;
  // A number that changes when the children's sizes do, as far as they count.
  virtual size_t SizesHash() const { return 0; }

 private:
  friend struct Interface;
  struct Inputs {
    bool operator==(const Inputs&) const = default;
    uint32_t children;  // their revision
    Vec2 size;          // of this object
    size_t sizes;
  };
  static bool ArrangeChanged();  // inner ones first; false when there was none
  Inputs Current() const { return {GetObject().ChildrenRevision(), GetObject().Size(), SizesHash()}; }

  Rect mWhole;
  std::optional<Inputs> mArranged;  // at the last Arrange()
  bool mWatched = false;
};

// Cells of one size.
class Grid : public Arranger {
 public:
  Vec2 cell{100, 100};
  int perLine = 0;         // columns, or rows when it runs downwards; 0: all in one line
  bool downwards = false;  // column by column
  bool squeezes = false;   // lines move closer together where this object is too low for them

 protected:
  Vec2 Lay(const std::vector<Object*>& rows, std::vector<Vec2>& places) const override;
};

// For a view whose content needs the whole height of the screen: where the system keeps margins free, the view shrinks
// into what is left. Within another one it does nothing.
class SafeFrame : public Component {
 public:
  void LateUpdate() override;
};

// Children of different sizes, by what they measure.
class Table : public Arranger {
 public:
  int columns = 1;         // 0: all side by side
  Vec2 align{0.5f, 0.5f};  // where a child stands in its cell

 protected:
  Vec2 Lay(const std::vector<Object*>& rows, std::vector<Vec2>& places) const override;
  size_t SizesHash() const override;
};

}  // namespace engine
