// The quests of a player: story and board, the day's, and those of the first seven days.
#pragma once
#include "localserver/accounts.h"
#include "localserver/holdings.h"

namespace localserver {

// Tells all quests with this condition ("KillHero", as the tables name it) that something happened, and to what.
void Count(Account& account, std::string_view condition, std::int64_t count = 1, std::int64_t object = 0);
// Brings those up to date that ask for a state, such as a hero's level. After each call that may change one.
void MeasureQuests(Account& account);

void DealDailyQuests(Account& account);
void DealSevenDayQuests(Account& account);
// New random quests for the two places of the board beside the story quest.
proto::Records<QuillornSprotoType::Quest> DealRandomQuests(Account& account);
// The story quest after this one, 0 before the first; null behind the last.
std::shared_ptr<QuillornSprotoType::Quest> OfferStoryQuest(std::int64_t after);

}  // namespace localserver
