/*
 * Fetches text resources through the engine: Load() is Find() with the empty result turned into an
 * exception, and the path asked for becomes the file's name in later errors.
 */
#include "battle/setup/files/battle_file.h"

#include <stdexcept>

#include "engine/base/resources.h"

namespace battle {

std::optional<BattleFile> BattleFile::Find(const std::string& path) {
  std::optional<std::string> text = engine::Resources::Text(path);
  if (!text) return std::nullopt;
  return BattleFile{path, std::move(*text)};
}

BattleFile BattleFile::Load(const std::string& path) {
  std::optional<BattleFile> file = Find(path);
  if (!file) throw std::runtime_error(path + ": there is no such file");
  return std::move(*file);
}

}  // namespace battle
