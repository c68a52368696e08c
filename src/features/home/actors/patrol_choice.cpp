/*
 * Picks the players whose heroes walk, mixing new ones with some of the last visit's, and
 * remembers both lists for next time. DrawPlayers draws without repeats by asking GetOnlyIndex for
 * positions not yet used.
 */
#include "features/home/actors/patrol_choice.h"

#include <algorithm>

#include "engine/base/random.h"

namespace features {

namespace {

using PlayerIds = std::vector<std::int64_t>;

bool IsListed(const PlayerIds& ids, std::int64_t id) { return std::ranges::count(ids, id) > 0; }

// Draws so many players, or all of them when there are fewer.
void DrawPlayers(const PlayerIds& from, int count, PlayerIds& drawn) {
  std::vector<int> used;
  while (int(used.size()) < count) {
    const auto index = GetOnlyIndex(used, int(from.size()));
    if (!index) return;
    used.push_back(*index);
    drawn.push_back(from[size_t(*index)]);
  }
}

}  // namespace

std::optional<int> GetOnlyIndex(const std::vector<int>& used, int count) {
  // Must precede the loop, which would never end with every index used.
  if (int(used.size()) >= count) return {};
  while (true)
    if (const int index = engine::Random::Int(0, count); std::ranges::count(used, index) == 0) return index;
}

void ChooseWalkers(const PlayerIds& players, int allNum, int newNum, state::PatrolHeroSaveData& memory) {
  PlayerIds previous = memory.PatrolingPlayerId, candidates = players, walkers;
  PlayerIds& seen = memory.PatroledPlayerId;
  std::erase_if(previous, [&](std::int64_t id) { return !IsListed(players, id); });
  // The last visit's players are left out by name as well, since the seen list may just have been
  // cleared.
  std::erase_if(candidates, [&](std::int64_t id) { return IsListed(seen, id) || IsListed(previous, id); });

  allNum = std::min(allNum, int(players.size()));
  DrawPlayers(candidates, previous.empty() ? allNum : newNum, walkers);
  // With allNum 5 and newNum 2, three of the previous walkers stay. A negative number draws none.
  if (const int kept = allNum - newNum; kept < int(previous.size()))
    DrawPlayers(previous, kept, walkers);
  else
    walkers.insert(walkers.end(), previous.begin(), previous.end());

  for (const std::int64_t id : walkers)
    if (!IsListed(seen, id)) seen.push_back(id);
  // With 10 players, nine seen stay (90 is not above 90); the tenth clears the list.
  if (seen.size() * 10 > players.size() * 9) seen.clear();
  memory.PatrolingPlayerId = std::move(walkers);
}

}  // namespace features
