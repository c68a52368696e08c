// Who stands where when a battle begins: for each side its slots, its troops, and which troop is on which slot. The
// player's slot ids are the cells of the preparation grid. Whoever runs the battle owns it.
//
// Lists come in the order of core::OrderedMap. That of the placements is the order in which groups are made, so it is
// part of a battle's result. A side other than Team1 and Team2 throws "can not handle side".
#pragma once
#include <span>
#include <vector>

#include "battle/map/prepare_grid.h"
#include "battle/setup/battle_troop.h"
#include "battle/setup/files/map_file.h"
#include "core/ordered_map.h"

namespace state {
struct FightHeroData;
}

namespace battle {

struct BattleInitData;
struct ReplayJsonData;

class MapData {
 public:
  using Lineup = std::vector<state::FightHeroData>;

  BattlePrepareGrid battlePrepareGrid;
  int Width = 0, Height = 0;
  bool BossBattle = false;
  int MaxBattleHero = 0;                                // how many troops the player may field
  core::OrderedMap<int, int> EnemyHeroCastSkillWeight;  // by troop id
  core::OrderedMap<int, int> SkillTrees;                // the enemy's steps by tree: 1 infantry, 2 riders, 3 shooters
  int EnemyFightPower = 0;

  // Reads the input's files and sets up the kind of battle that `startByHomeData` names, under the rules that
  // JammingRuleManager holds. Fills the BattleDatabase on the way.
  void Init(const BattleInitData& input);
  void Init(const BattleMapJsonData& map, const BattleMapPlayerJsonData& player);  // a scripted battle
  void Init(const ReplayJsonData& replay);                                         // only the map: no troops
  void UpdateGuildArenaBattle();  // the next battle of the match, on the same map
  void Clear();                   // the grid's cells and EnemyFightPower stay

  void AddTroopInSlot(int id, int slotId, ETeamSide side);  // throws when the slot is taken
  void RemoveTroopInSlot(int id, ETeamSide side);           // throws when the troop stands on none
  bool ContansTroopInSlot(int id, ETeamSide side) const { return GetBattleSlotId(id, side) >= 0; }
  int GetEmptySlotIndex(ETeamSide side) const;                   // -1: all are taken
  int GetBattleSlotId(int id, ETeamSide side) const;             // -1: the troop stands on none
  int GetTroopDataIdBySlotId(int slotId, ETeamSide side) const;  // 0: the slot is empty

  const BattleMapSlot& GetSlot(int slotId, ETeamSide side) const;                          // throws when there is none
  const BattleMapSlot* GetBattleSlot(const BattleTroopData& troop, ETeamSide side) const;  // null: it stands on none
  std::vector<BattleMapSlot> GetSlots(ETeamSide side) const;
  const BattleTroopData& GetTroopData(int id, ETeamSide side) const;  // throws when there is none
  std::vector<BattleTroopData> GetTroopData(ETeamSide side) const;
  std::vector<BattleTroopData> GetTroopDataOnSlot(ETeamSide side) const;

  void UpdateMaxPlayerHeroNumberInBattle(int value);  // a rule on the number of groups overrides `value`

  // Chooses the player's troops that fight: those of `current` that may, and with `autoFill` also the others, the
  // highest levels first.
  std::vector<int> AutoChooseFightingHero(std::span<const int> current, int maxHeroNum, bool autoFill, int minHeroLevel,
                                          bool applyGroupDead) const;
  // Puts troops of the player on free cells: where `remembered` has them, or else melee in front and ranged behind. A
  // troop that finds no cell is left out.
  void AutoAssiginSlot(std::span<const int> troopIds, const Lineup& remembered);

 private:
  struct Team {
    core::OrderedMap<int, BattleMapSlot> slots;
    core::OrderedMap<int, BattleTroopData> troops;
    core::OrderedMap<int, int> placement;  // troop ids by slot id
  };
  const Team& TeamOf(ETeamSide side) const;
  Team& TeamOf(ETeamSide side);

  bool IsFreeCell(int cell) const;  // for the player

  // map_data_modes.cpp
  void InitLevel(const BattleMapJsonData& map);
  void InitDefenders(const BattleMapJsonData& map, const Lineup& lineup);
  void InitArena(int tutorialId);
  void InitGuildArena();
  void InitGuildTower();
  void InitCrusade();
  void Begin(const BattleMapJsonData& map);
  void TakePlayerTroops(FVector2 direction);
  void TakeDefenders();
  void TakeTroops(ETeamSide side);
  void AddSlot(int cell, FVector2 direction, ETeamSide side);
  void TakeEnemiesOfMap(const BattleMapJsonData& map);
  void TakeEnemyLineup(const Lineup& lineup);
  void LetEnemyHeroesCastAlike();
  void PlaceAsStored(const Lineup& lineup);
  void PlaceAutomatically(const Lineup& last, bool autoFill, int minHeroLevel = 0);

  Team mTeam1, mTeam2;
};

}  // namespace battle
