// The records of the game server under a short name: the state has models of the same names (wire::ActivityInfo and
// state::ActivityInfo).
#pragma once

namespace QuillornSprotoType {}

namespace state {
namespace wire = QuillornSprotoType;
}
