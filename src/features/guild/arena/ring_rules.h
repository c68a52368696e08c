// The rules of the guild arena's screens that need no widgets.
#pragma once
#include <algorithm>
#include <limits>
#include <string>

#include "state/guild/guild_arena_data.h"

namespace features::guild_arena {

namespace wire = state::wire;
using Troops = proto::Records<wire::GuildArenaTroopBase>;

constexpr int TroopCount = 3, HeroesOfTroop = 5, MinHeroCount = 11, MaxEnemyNum = 5;

// Who has marked whom as an enemy: the field `enemyStatus`.
enum Relation { None, MyEnemy, TheirEnemy, MutualEnemy };
// The field `type` of a log's entry.
enum EntryType { Gift, Attack, Defence };

// The id of the text that says why no match may begin; 0: it may.
int WhyNoBattle(int64_t battlesLeft, int64_t cooldownSeconds, size_t heroesOwned, bool lineupsReady);
std::string RankBuffText(int64_t lastRank);
std::string ChangeText(int64_t change, bool zeroIsGain);  // always with a sign
std::string TimeAgoText(int64_t serverTime);

int64_t TotalPower(const Troops& troops);
// Copies of the troops 1 to 3 in that order. One that is missing is empty, and none has more heroes than places.
Troops EditableTroops(const Troops& received);

// The report of a match that is over, whether its rounds were fought or not.
wire::GuildArenaEndBattle::request EndRequest(const state::GuildArenaData& match);

// The newest entry of the player's log that he has seen on this device; 0: none.
int64_t GetMaxPlayerLogId();
void SaveMaxPlayerLogId(int64_t id);

// The entries of a log that have been fetched, the newest first. Nothing is kept from one opening to the next.
template <class Entry>
class LogPages {
 public:
  using Entries = std::vector<std::shared_ptr<Entry>>;
  static constexpr size_t FirstPage = 20;

  bool IsFetched() const { return mIsFetched; }
  const Entries& Kept() const { return mKept; }

  template <class Request>
  Request NextRequest() const {
    constexpr int Newer = 1, Older = 2;
    if (!mIsFetched) return {.type = Newer, .id = 0};
    return {.type = Older, .id = mKept.empty() ? std::numeric_limits<int64_t>::max() : +mKept.back()->id};
  }

  // Takes the answer to NextRequest(), and returns what is new at the end of the list.
  Entries Add(const proto::Records<Entry>& page) {
    Entries added;
    for (const auto& entry : page)
      if (entry && (mKept.empty() || entry->id < mKept.back()->id)) added.push_back(entry);
    std::ranges::sort(added, std::greater(), [](const auto& entry) { return +entry->id; });
    if (!std::exchange(mIsFetched, true) && added.size() > FirstPage) added.resize(FirstPage);
    mKept.insert(mKept.end(), added.begin(), added.end());
    return added;
  }

 private:
  Entries mKept;
  bool mIsFetched = false;
};

}  // namespace features::guild_arena
