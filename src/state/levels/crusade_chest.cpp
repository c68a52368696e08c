#include "state/levels/crusade_chest.h"

#include "data/tables/CrusadeChallenge.h"
#include "data/tables/CrusadeChallengeBattleSoul.h"
#include "data/tables/CrusadeChallengeGold.h"
#include "data/tables/VIP.h"

namespace state {

namespace {

// Reads a table with a row for each level of the player and a column for each chest.
template <class Table>
int InChest(int level, int playerLevel) {
  constexpr int Chests = 12;
  return level >= 1 && level <= Chests ? Table::template ValueOf<int>(playerLevel - 1, fmt::format("Chest{}", level))
                                       : 0;
}

}  // namespace

CrusadeChest CrusadeChest::Of(int level, int playerLevel, int vip) {
  CrusadeChest chest{.gold = InChest<data::CrusadeChallengeGoldCsvData>(level, playerLevel),
                     .battleSoul = InChest<data::CrusadeChallengeBattleSoulCsvData>(level, playerLevel),
                     .coins = data::CrusadeChallengeCsvData::OutputCrusadeCoin(level - 1)};
  const int percent = data::VIPCsvData::CrusadeChallengeGold(vip);  // of the gold; 0: all of it and no more
  if (percent != 0) chest.gold = static_cast<int>(float(chest.gold) * (float(percent) / 100));
  return chest;
}

}  // namespace state
