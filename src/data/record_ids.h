// ERId: the ids of all named records and texts, for code (`ERId::ITEM_GOLD`) and for the `id` cells of sheets.
// The constants stand with their table: include "data/tables/Item.h".
#pragma once
#include <optional>
#include <string_view>

namespace data {

namespace ERId {
constexpr int None = 0;
}

// The id of a named record of any loaded table, or of a text. Letter case counts.
std::optional<int> FindRecordId(std::string_view name);

}  // namespace data
