/*
 * Gathers the names from all loaded tables and the texts in one map, built at the first look-up.
 * Its keys are views of the tables' constant names.
 */
#include "data/record_ids.h"

#include "data/tables/Localization.h"

namespace data {

std::optional<int> FindRecordId(std::string_view name) {
  static const auto ids = [] {
    std::unordered_map<std::string_view, int> ids{{"None", ERId::None}};
    auto add = [&](const TableInfo& table) {
      // emplace keeps the first id of a name, so "None" and earlier tables win over later ones.
      for (const Key& key : table.keys.keys) ids.emplace(key.name, key.id);
    };
    for (const TableInfo* table : LoadedTables()) add(*table);
    add(LocalizationInfo);
    return ids;
  }();
  auto id = ids.find(name);
  return id == ids.end() ? std::nullopt : std::optional(id->second);
}

}  // namespace data
