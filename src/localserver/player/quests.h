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
  Records<Quest> Daily(Account& account) const;  // with those that the call has opened, and seven-day targets

 private:
  std::map<int64_t, std::pair<int64_t, bool>> mMain, mDaily;  // progress and acceptance, by id
};

void DealFirstQuests(Player& player);
void StartQuestsDay(Account& account);
// Adds the daily quests that the player can do and has not had today.
void DealOpenedQuests(Account& account);
// A target of the seven days counts from the start, but the client hears of it only on its day: it would offer the
// reward at once.
void HideLaterTargets(const Player& player, Records<Quest>& quests);
bool SkipStoryQuest(Player& player);                  // without its rewards; false when the story is over
void PinQuest(Player& player, int id, int64_t slot);  // into a free place of the board
// Puts random quests into the places beside the story quest. One that can't be done any more makes room.
void FillQuestBoard(World& world, Player& player);

}  // namespace localserver
