// Rows made from data, each a copy of one template:
//
//   list->Fill<WidgetMail>(mails, [&](WidgetMail& row, const Mail& mail) { row.SetInfo(mail); });
//
// A Grid or Table on the rows' parent puts them in order. Keep no row across a Fill().
#pragma once
#include "engine/scene/templates.h"
#include "engine/widgets/scroll_view.h"

namespace engine {

class List : public Component {
 public:
  Template row;
  PartRef<Object> rows;      // their parent; this object when there is none
  PartRef<ScrollView> view;  // that scrolls them, if any

  // Replaces all rows by one for each item, and scrolls to the start. `Row` is a component of the row's template.
  template <class Row, class Items, class F>
  void Fill(const Items& items, F fill) {
    Refill<Row>(items, fill);
    if (view) view->Reset();
  }
  // The same without scrolling: for a list that the player is working in.
  template <class Row, class Items, class F>
  void Refill(const Items& items, F fill) {
    Parent().DestroyChildrenNow();
    for (const auto& item : items) fill(row.Make<Row>(&Parent()), item);
  }

  // The same, but the rows that are there show the new items, and `fill` sets all that a row shows. So the next tap on
  // the same place is heard at once, and not taken for a double click.
  template <class Row, class Items, class F>
  void FillInPlace(const Items& items, F fill) {
    std::vector<Row*> old = Rows<Row>();
    for (; old.size() > std::size(items); old.pop_back()) old.back()->GetObject().DestroyNow();
    size_t next = 0;
    for (const auto& item : items) fill(next < old.size() ? *old[next++] : row.Make<Row>(&Parent()), item);
  }

  template <class Row>
  std::vector<Row*> Rows() const {
    std::vector<Row*> all;
    for (const auto& child : Parent().Children())
      if (Row* one = child->Dying() ? nullptr : child->template GetBelow<Row>()) all.push_back(one);
    return all;
  }

 private:
  Object& Parent() const { return rows ? *rows : GetObject(); }
};

}  // namespace engine
