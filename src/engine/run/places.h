// Finds on the screen what a script names. script.h tells how places are written.
#pragma once
#include <optional>
#include <string>

#include "engine/base/maths.h"

namespace engine {

class Object;

struct Places {
  static bool IsShown(const std::string& place);
  // Whether a shown label at or below the object holds the text; an empty name means anywhere.
  static bool ShowsText(const std::string& text, const std::string& below);
  // The middle of the place in screen points; none while it is not shown.
  static std::optional<Vec2> Middle(const std::string& place);
  // A screen point where a press reaches it; none while it is hidden or covered, or input is locked.
  static std::optional<Vec2> Touchable(const std::string& place);
  static std::optional<Vec2> Touchable(Object& object);
};

}  // namespace engine
