#pragma once
#include "engine/widgets/images.h"
#include "ui/items/item_slots.h"

namespace features {

// Shows the hero who leads the enemy of a level, with name and portrait. If there is none, the icon is hidden, the
// other two stay as they are, and the answer is false.
bool ShowEnemyLeader(int level, ui::WidgetItemInfo& icon, engine::Label& name, engine::Picture& portrait);

}  // namespace features
