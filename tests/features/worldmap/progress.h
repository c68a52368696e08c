// Gives the player progress on the map without a server.
#pragma once
#include "features/worldmap/map/map_rules.h"
#include "proto/shops.sproto.h"
#include "state/game_data.h"
#include "state/levels/level_data.h"

namespace features {

inline void SetLevel(int id, int stars, int entries = 0) {
  state::wire::BuyEliteLevel::response answer;
  answer.updatedLevel = proto::Make(state::wire::Level{.id = id, .str = stars, .ent = entries});
  state::GameData::Update(answer);
}

// Wins the first levels of a page with three stars, and opens the next one.
inline void WinLevels(int chapter, bool elite, size_t count) {
  const std::vector<int> levels = GetLevels(chapter, elite);
  for (size_t i = 0; i <= count && i < levels.size(); ++i) SetLevel(levels[i], i < count ? 3 : 0);
}

}  // namespace features
