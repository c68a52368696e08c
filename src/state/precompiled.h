// What most files here include of the rooms below. It only saves time: each file still includes what it uses.
#pragma once
#include "core/ordered_map.h"
#include "core/time_clock.h"
#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
