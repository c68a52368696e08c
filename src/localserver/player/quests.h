// The quests of a player: story and board, the day's, and those of the first seven days. A quest either counts what
// happens, or measures how things stand, such as a hero's level. It is measured only when the client can be told.
#pragma once
#include <map>

#include "localserver/world/world.h"

namespace localserver {

// Tells all quests with this condition ("KillHero", as the sheets name it) that something happened, and to what.
void Count(Player& player, std::string_view condition, int64_t count = 1, std::optional<int64_t> object = {});

// Remembers the quests as they are before a call. Afterwards it measures them and lists those that differ.
class QuestNews {
 public:
  explicit QuestNews(const Player& player);
  Records<Quest> Main(const Account& account) const;
  Records<Quest> Daily(const Account& account) const;  // seven-day targets too

 private:
  std::map<int64_t, std::pair<int64_t, bool>> mMain, mDaily;  // progress and acceptance, by id
};

void DealFirstQuests(Player& player);
void DealDailyQuests(Account& account);
void PinQuest(Player& player, int id, int64_t slot);  // into a free place of the board
void FillQuestBoard(World& world, Player& player);    // with random quests, in the places beside the story quest

}  // namespace localserver
