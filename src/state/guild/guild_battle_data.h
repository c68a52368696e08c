// The battle at the top of the tower that a guild team climbs. Losses stay on both sides until the tour is won.
#pragma once
#include <vector>

#include "core/json.h"
#include "state/levels/battle_loss.h"
#include "state/wire.h"

namespace state {

// An enemy troop: its numbers as the tables have them, and how the battle changes them.
struct BattleLossGuildEnemyData : BattleLossTroopData {
  explicit BattleLossGuildEnemyData(const wire::GuildBattleEnemyTroopInfo& troop);

  int position;        // cell, from 0
  int DifferentLevel;  // the level that counts when troops of unequal level fight
  int AttrRate;        // per cent of his own numbers that a hero fights with; means nothing for others
  int CharacterCount;  // of soldiers without a hero
};

class GuildTeamBattleData {
 public:
  std::vector<BattleLossGuildEnemyData> EnemyTroopData;
  std::vector<core::JSONObject> BattleBuffs, BattleDebuffs;  // rule objects, see JammingRules

  // Carried over: skill points (below 0: none), and the per cent of the way to the next one.
  int PlayerMana = 0, PlayerManaCooldown = 0;
  int EnemyMana = 0, EnemyManaCooldown = 0;
  int TourId = 0;

  void Clear();  // no enemies, buffs and debuffs
  void Update(const wire::GuildBattleInfo& info);
  void UpdateBuffs(int tour, const proto::Records<wire::GuildBattleBuffInfo>& buffs,
                   const proto::Records<wire::GuildBattleBuffInfo>& debuffs);
  void UpdateBattleLoss(const proto::Records<wire::GuildBattleTroopLossInfo>& losses);
};

}  // namespace state
