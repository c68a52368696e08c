// The tutorials that the game has, and those that have been given up.
#pragma once
#include <string_view>

#include "engine/scene/object.h"

namespace tutorial {

struct Registry {
  // Each script adds itself when the program starts: one of the home scene with TUTORIAL(), one of a battle without a
  // class name.
  static bool Add(std::string_view className, int id);
  static bool AddBattle(int id) { return Add({}, id); }

  static int IdOf(std::string_view className);  // 0: none
  // False for one that is passed over, so that nothing waits for it to introduce a feature.
  static bool Has(int id);
  // A new overlay with that script. Null when there is no such class, when it is passed over, or while another runs.
  static engine::Object* Make(std::string_view className);

  // How long a tutorial is not offered to this player again. ProgramEnds is for failures that would repeat and shut him
  // out.
  enum class Until { NextLogin, ProgramEnds };
  static void PassOver(std::string_view className, Until until);
  static bool IsPassedOver(std::string_view className);
};

}  // namespace tutorial
