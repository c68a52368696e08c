// Values that a resource file can change. Each is one line of its struct, with its default and, for a number, its
// bounds:
//
//   struct BoidConfig {
//     static inline Settings All{"-BoidConfig"};
//     static inline FInt SETTING(MaxForce, 0, {0, 100});
//   };
//   BoidConfig::All.Read();
//
// The key in the file is the setting's name.
#pragma once
#include <string>
#include <type_traits>
#include <variant>
#include <vector>

#include "battle/core/kinds.h"
#include "battle/setup/files/json_reader.h"
#include "engine/base/maths.h"

namespace battle {

class Settings {
 public:
  template <class T>
  struct Value {
    T* now;
    T standard;
    Bounds<float> bounds;  // of numbers
  };
  struct Setting {
    std::string name;
    std::variant<Value<bool>, Value<int>, Value<float>, Value<FInt>, Value<std::string>, Value<engine::Vec2>,
                 Value<engine::Vec3>, Value<engine::Colour>>
        value;
  };
  template <class T>
  static constexpr bool IsNumber = std::is_same_v<T, int> || std::is_same_v<T, float> || std::is_same_v<T, FInt>;

  explicit Settings(const char* resource);
  ~Settings();

  // Takes the values that the file names, and the defaults for all others. An unknown key, and a value of another kind
  // or beyond its bounds, throws a std::runtime_error that names file and key.
  void Read(const BattleFile& file) const;
  void Read() const;  // reads the resource; without one the values stay as they are
  const std::vector<Setting>& List() const { return mList; }

  // Used by SETTING. They register a value and return its default. AddValue() is in the .cpp to save compile time, as
  // many files include many settings.
  template <class T>
    requires IsNumber<T>
  T Add(const char* name, T& value, std::type_identity_t<T> standard, Bounds<float> bounds) {
    return AddValue(name, value, standard, bounds);
  }
  template <class T>
    requires(!IsNumber<T>)
  T Add(const char* name, T& value, std::type_identity_t<T> standard) {
    return AddValue(name, value, standard, {});
  }

 private:
  template <class T>
  T AddValue(const char* name, T& value, const T& standard, Bounds<float> bounds);

  std::string mResource;
  std::vector<Setting> mList;
};

#define SETTING(name, ...) name = All.Add(#name, name, __VA_ARGS__)

}  // namespace battle
