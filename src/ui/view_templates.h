// Which template makes which class. A view or tooltip says so in its own file, in place of COMPONENT:
//
//   VIEW(features::ViewMail, ui::View, "View/Mail/ViewMail")
//
// The class is written with its namespace. The two lists of COMPONENT may follow.
#pragma once
#include <string>
#include <typeindex>
#include <vector>

#include "engine/scene/type.h"

namespace ui {

struct ViewTemplates {
  struct Entry {
    std::type_index type;
    std::string className, path;
  };
  static const std::vector<Entry>& All();
  // Throws std::runtime_error for a class that has none. Subclasses don't inherit theirs.
  static const std::string& Of(const std::type_info& type);
  // Two templates of one class end the program at its start.
  static bool Add(const std::type_info& type, std::string className, std::string path);
};

}  // namespace ui

#define VIEW(Class, Base, path, ...)                                          \
  COMPONENT(Class, Base __VA_OPT__(, ) __VA_ARGS__)                           \
  [[maybe_unused]] static const bool ENGINE_JOIN(viewTemplate, __COUNTER__) = \
      ::ui::ViewTemplates::Add(typeid(Class), #Class, path);
