// The rules of the corps trials that need no screen.
#pragma once
#include <vector>

#include "features/challenges/shared.h"
#include "state/levels/corps_battle.h"

namespace core {
class JSONObject;
}

namespace features {

using CorpsLevel = state::CorpsBattleData::Level;

// Medals that the player gets each day: the sum over all open chapters whose levels are all won.
int CalculateDailyBonusNum(const state::CorpsBattleData& corps);
// The chapter of the row `lastBattle` of CorpsBattle. If that is 0: the highest open chapter, or the first.
int CurrentCorpsChapter(const state::CorpsBattleData& corps, int lastBattle);
// How far the bar with a chapter's boxes is filled, 0 to 1. The last level fills two parts: its own and the big box's.
float CorpsProgress(const state::CorpsBattleData& corps, int chapter);

// The name of the hero whose portrait the level shows, in the player's language.
std::string CorpsCaptainName(const CorpsLevel& level);
std::vector<Prize> CorpsPrizes(const CorpsLevel& level);
// The heroes who must take part, by the rules of a rule file.
std::vector<int> RequiredHeroes(const core::JSONObject& rules);
// The text that tells why the battle cannot begin, or 0. Throws when the level's rule file is missing.
int CorpsRefusal(const CorpsLevel& level, std::int64_t energy, int replaysLeft);

}  // namespace features
