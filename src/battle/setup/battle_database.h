// The troops of the battle being set up, by side and troop id. MapData fills each side once and takes copies.
#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "battle/setup/battle_troop.h"

namespace state {
struct BattleLossGuildEnemyData;
struct BattleLossTroopData;
}  // namespace state

namespace battle {

struct BattleMapJsonData;
struct BattleMapPlayerJsonData;

struct BattleDatabase {
  using Heroes = std::vector<std::shared_ptr<state::HeroData>>;

  static void Clear();

  // Each function replaces the troops of one side, and throws for an id that comes twice. Under the rule that heroes
  // fight alone, the first three leave out the player's soldiers.
  static void InitByGameData(ETeamSide side);  // every hero that the player owns
  static void InitByBattleMapJsonData(const BattleMapJsonData& map, ETeamSide side);
  static void InitByPlayerJsonData(const BattleMapPlayerJsonData& player, ETeamSide side);
  static void InitByArenaMode(const Heroes& heroes, int winningStreak, ETeamSide side);
  static void InitGuildArenaBattleMode(const Heroes& heroes, ETeamSide side);
  static void InitGuildTowerBattleMode(const std::vector<state::BattleLossGuildEnemyData>& enemies, ETeamSide side);
  static void InitGuildTowerBattleMode(const std::vector<state::BattleLossTroopData>& troops, ETeamSide side);
  static void InitByCrusadeChallengeMode(const std::vector<state::BattleLossTroopData>& troops, ETeamSide side);

  static bool ContainTroopDataById(int id, ETeamSide side);
  static BattleTroopData GetTroopDataById(int id, ETeamSide side);   // throws when there is none
  static std::vector<BattleTroopData> GetTroopData(ETeamSide side);  // in the order of their source

  // These make records from the tables alone, for summoned troops, tools and tests. They return none for an id that the
  // table lacks.
  static std::optional<BattleHeroParam> CreateHeroParamByCsvInfo(int heroRId);
  static std::optional<BattleHeroParam> CreateHeroParamByCsvInfo(int id, int heroRId, int level);
  static std::optional<BattleUnitParam> CreateCharacterParamByCsvInfo(int charaRId);
  // These make whole troops. An id that its table lacks leaves that part out. All three throw when nobody is left.
  static BattleTroopParam GetTroopParamByCsvHeroAndCharadterInfo(int heroRId, int charaRId, int charaNum,
                                                                 EFormationType formationType);
  static BattleTroopParam GetTroopParamByCsvHeroInfo(int heroRId);
  static BattleTroopParam GetTroopParamByCsvCharacterInfo(int charaRId, int charaNum, EFormationType formationType);
};

}  // namespace battle
