// A grid that makes one slot for each item. It scales down when the slots need more than `maxHeight`.
#pragma once
#include "engine/scene/templates.h"
#include "engine/widgets/layout.h"
#include "ui/items/item_slots.h"

namespace ui {

class ItemGrid : public engine::Component {
 public:
  engine::Template slot{"UI/ItemSlot"};
  float FIELD(maxHeight, 300);  // interface units; 0: any

  void Clear() { GetObject().DestroyChildrenNow(); }
  WidgetItemInfo& Add();
};

}  // namespace ui
