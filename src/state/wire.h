// The records of the game server under a short name: the state has models of the same names (wire::ActivityInfo and
// state::ActivityInfo). They are only declared here. Who reads or fills one includes its schema too.
#pragma once
#include "proto/records.h"

namespace state {
namespace wire = QuillornSprotoType;
}
