// Gives the player quests without a server.
#pragma once
#include "proto/shared.sproto.h"
#include "state/game_data.h"
#include "state/quests/quest_data.h"

namespace features {

inline void GiveBoardQuest(int id, int slot, int progress, int total, bool accepted) {
  state::GameData::UpdateMainQuest(
      {.id = id, .progress = progress, .progressTotal = total, .accepted = accepted, .slot = slot});
}

// For the quests of the day and of the first seven days.
inline void GiveDailyQuest(int id, int progress, int total, bool claimed = false) {
  state::GameData::UpdateDailyQuests(
      {proto::Make<state::wire::Quest>({.id = id, .progress = progress, .progressTotal = total, .accepted = claimed})});
}

}  // namespace features
