// Whoever taps through the game at random keeps count of the kinds of things that he has tapped.
#pragma once
#include "engine/scene/object.h"

namespace tools {

// The rows of a list are one kind of thing.
inline std::string KindOf(const engine::Object& object) {
  std::string path = object.Path();
  std::erase_if(path, [](unsigned char letter) { return std::isdigit(letter); });
  return path;
}

}  // namespace tools
