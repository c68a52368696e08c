#include "features/rewards/view_get_item.h"

VIEW(features::ViewGetItem, ui::View, "View/Rewards/ViewGetItem")
