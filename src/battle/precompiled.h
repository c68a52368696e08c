// What most files here include of the rooms below. It only saves time: each file still includes what it uses.
#pragma once
#include "core/fvector.h"
#include "core/json.h"
#include "core/ordered_map.h"
#include "core/random.h"
#include "core/shapes.h"
#include "core/time_clock.h"
#include "engine/base/event.h"
#include "engine/base/log.h"
