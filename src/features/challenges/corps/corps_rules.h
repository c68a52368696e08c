// What the corps challenge's screens decide.
#pragma once
#include <vector>

#include "features/challenges/shared.h"
#include "state/levels/corps_battle.h"

namespace core {
class JSONObject;
}

namespace features {

using CorpsLevel = state::CorpsBattleData::Level;

// Medals a day: those of every chapter that is open and wholly won.
int CalculateDailyBonusNum(const state::CorpsBattleData& corps);
// The chapter of the last battle, or without one (0) the highest that is open; the first when none is.
int CurrentCorpsChapter(const state::CorpsBattleData& corps, int lastBattle);
// The share of a chapter's boxes that has been reached. The big one comes with the last level.
float CorpsProgress(const state::CorpsBattleData& corps, int chapter);

// The name of the hero whose portrait the level shows, in the player's language.
std::string CorpsCaptainName(const CorpsLevel& level);
std::vector<Prize> CorpsPrizes(const CorpsLevel& level);
// The heroes who must take part, by the rules of a rule file.
std::vector<int> RequiredHeroes(const core::JSONObject& rules);
// The text that tells why the battle cannot begin, or 0. Throws when the level's rule file is missing.
int CorpsRefusal(const CorpsLevel& level, std::int64_t energy, int replaysLeft);

}  // namespace features
