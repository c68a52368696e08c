#pragma once
#include <optional>
#include <string>

namespace battle {

// The text of a map, player, rule or replay file, with the name by which errors call it.
struct BattleFile {
  std::string Name;
  std::string Text;

  // Read a text resource. When there is none, Find() returns nothing and Load() throws.
  static std::optional<BattleFile> Find(const std::string& path);
  static BattleFile Load(const std::string& path);
};

}  // namespace battle
