// What most files here include of the rooms below. It only saves time: each file still includes what it uses.
#pragma once
#include "data/tables/Item.h"
#include "engine/base/event.h"
#include "proto/player.sproto.h"
#include "proto/tutorial.sproto.h"
