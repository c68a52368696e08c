#pragma once
#include <cstdint>

#include "proto/player.sproto.h"

namespace localserver {

// Records a tutorial as done. The first ones follow each other: gives the next of these, 0 for all others.
std::int64_t FinishTutorial(QuillornSprotoType::Player& player, std::int64_t tutorial);

// For a look at the game without them.
void SkipTutorials(QuillornSprotoType::Player& player);

}  // namespace localserver
