// How the console reads a typed word as the value of a parameter, and prints a result. A value of several numbers is
// typed with commas: a map point "3,4.5", a colour "1,0,0", a sector "x,y,radius,angle,towardsX,towardsY".
#pragma once
#include <fmt/format.h>

#include <boost/describe/enum.hpp>
#include <boost/describe/enumerators.hpp>
#include <boost/mp11/algorithm.hpp>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "battle/core/kinds.h"
#include "battle/map/cells.h"
#include "battle/presentation.h"
#include "core/shapes.h"
#include "engine/base/strings.h"
#include "engine/scene/scenes.h"

namespace tools {

// A line that the console cannot run. Nothing has happened when it is thrown.
struct VellCommandException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Splits at the separators that stand outside double quotes, and at every line feed. Empty pieces are dropped, and the
// others lose the quotes at their ends.
std::vector<std::string> SplitOutsideQuotes(std::string_view text, std::string_view separators);
inline std::vector<std::string> ParseParameterString(std::string_view text) { return SplitOutsideQuotes(text, ","); }

// The component T of the active object with that name or path. Null if there is no such object or component.
template <class T>
T* FindComponent(std::string_view gameObjFullName) {
  const engine::Object* object = engine::Scenes::Find(gameObjFullName);
  return object ? object->Get<T>() : nullptr;
}

// Each converts the text into `value`, and returns false if that is not possible.
bool ReadText(const std::string& text, int& value);
bool ReadText(const std::string& text, float& value);
bool ReadText(const std::string& text, bool& value);
bool ReadText(const std::string& text, std::string& value);
bool ReadText(const std::string& text, std::vector<int>& value);
bool ReadText(const std::string& text, battle::ETeamSide& value);
bool ReadText(const std::string& text, core::FVector2& value);
bool ReadText(const std::string& text, core::Sector& value);
bool ReadText(const std::string& text, battle::CellCoord& value);
bool ReadText(const std::string& text, battle::Tint& value);

template <class Enum>
  requires boost::describe::has_describe_enumerators<Enum>::value
bool ReadText(const std::string& text, Enum& value) {
  bool found = false;
  boost::mp11::mp_for_each<boost::describe::describe_enumerators<Enum>>([&](auto named) {
    if (engine::LowerCase(text) != engine::LowerCase(named.name)) return;
    value = named.value;
    found = true;
  });
  return found;
}

template <std::derived_from<engine::Component> T>
bool ReadText(const std::string& path, T*& value) {
  value = FindComponent<T>(path);
  return true;
}

template <class T>
std::string ValueName() {
  if constexpr (std::is_same_v<T, std::string>) return "string";
  if constexpr (std::is_same_v<T, std::vector<int>>) return "int,int,...";
  return engine::ClassName(typeid(std::remove_pointer_t<T>));
}

template <class T>
T ReadValue(const std::string& text) {
  T value{};
  if (ReadText(text, value)) return value;
  throw VellCommandException(fmt::format("Can not invoke constructor of type {} by {}", ValueName<T>(), text));
}

template <class T>
std::string PrintValue(const T& value) {
  return fmt::to_string(value);
}
inline std::string PrintValue(engine::Vec3 v) { return fmt::format("({:.1f}, {:.1f}, {:.1f})", v.x, v.y, v.z); }

}  // namespace tools
