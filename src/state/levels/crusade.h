#pragma once
#include <boost/describe/enum.hpp>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/ordered_map.h"
#include "state/heroes/hero_data.h"
#include "state/levels/battle_loss.h"
#include "state/wire.h"

namespace state {

// The crusade: levels played one after the other, each against one of a few teams of other players. Losses and skill
// points stay, on both sides, until the next reset.
class CursadeChallengeData {
 public:
  enum class ETreasureType { None, Normal, Advanced };
  BOOST_DESCRIBE_NESTED_ENUM(ETreasureType, None, Normal, Advanced)

  // Another player's team.
  struct BattleData {
    int MapLevelId = 0;  // where it is fought; 0 after the last level and in a History
    int StartManaPoint = -1;
    int OneManaPointPercentage = 0;
    std::string EnemyPlayerName;
    int EnemyPlayerLevel = 0;
    int EnemyPlayerHead = 0;
    int EnemyPlayerFrame = 0;
    int BattlePower = 0;
    std::vector<BattleLossTroopData> GroupData;  // his heroes, with what they have lost
    std::vector<FightHeroData> FightintHeroes;   // each on a cell of his own
  };

  struct LevelData {
    std::vector<BattleData> Battles;
    bool HasWin = false;
    bool TreasureOpened = false;
    ETreasureType TreasureType = ETreasureType::None;
    std::optional<BattleData> History;  // the team that the player has beaten here

    int BattleCount() const { return static_cast<int>(Battles.size()); }
  };

  int CurrentLevel = 0;            // from 1; 0: no run begun
  int SelectedIndex = 0;           // the chosen battle of the current level, from 1; 0: none
  int ResetCount = 0;              // today
  int StartManaPoint = -1;         // skill points left over; -1: the next battle uses its own start
  int OneManaPointPercentage = 0;  // way to the next skill point, in per cent
  core::OrderedMap<int, BattleLossTroopDataExtra> PlayerGroupStateData;  // by hero; who is missing has lost nothing
  std::vector<LevelData> LevelsData;       // one more than can be fought, for after the last
  std::vector<FightHeroData> FightHeroes;  // the player's, of the last battle

  bool FreeReset() const { return CurrentLevel == 0; }
  // Levels and battles count from 1. These return null for one that does not exist.
  LevelData* FindLevelData(int level);
  BattleData* FindBattleData(int level, int selectedIndex);
  BattleData* SelectedBattle() { return FindBattleData(CurrentLevel, SelectedIndex); }

  void Update(const wire::CrusadeChallenge& challenge);
  void Update(const wire::CrusadeChallengeEndBattle::request& req,
              const wire::CrusadeChallengeEndBattle::response& res);
  // A treasure was opened: shows its rewards and goes on to the next level at once. `rewardCallback` runs when the
  // player has seen them, and never after an error.
  void Update(const wire::CrusadeChallengeReward::response& res, std::function<void()> rewardCallback);

  static void DebugSendReset();  // for the developer console

 private:
  void GoToLevel(int level, int selectedIndex, const proto::Records<wire::CrusadeTeam>& teams);
};

}  // namespace state
