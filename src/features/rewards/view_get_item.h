// A card that lists where an item can be won. It only holds its widgets: whoever opens it adds the rows.
#pragma once
#include "engine/scene/templates.h"
#include "engine/widgets/layout.h"
#include "ui/view.h"

namespace features {

class ViewGetItem : public ui::View {
 public:
  PART(engine::Label, labelName);                               // of the item
  PART(engine::Grid, grid);                                     // the parent of the rows
  engine::Template FIELD(templateCommon), FIELD(templateGold);  // rows; each carries a ui::WidgetGetItem
};

}  // namespace features
