// Losses that troops carry from one battle to the next, in the crusade and in the tower of the guild teams.
#pragma once
#include <memory>
#include <variant>
#include <vector>

#include "state/heroes/boss_data.h"
#include "state/heroes/hero_data.h"
#include "state/wire.h"

namespace state {

struct BattleLossTroopDataExtra {
  bool AllDead = false;  // the hero and all his soldiers
  bool HeroDead = false;
  int DeadNum = 0;                          // soldiers
  int HitPointLose = 0;                     // of the hero or the tower
  std::vector<int> CharactersHitPointLose;  // of each soldier still alive; empty: not known

  // Replace the losses by the given ones, which are totals. Without `hpLost`, HitPointLose stays as it was.
  void Update(const wire::GuildBattleTroopLossInfo& lost);
  void Update(const wire::CrusadeHero& lost);
};

// Who stands on a cell: a hero with his soldiers, soldiers on their own, a boss or a tower.
using TroopData = std::variant<std::shared_ptr<HeroData>, std::shared_ptr<CharacterData>, std::shared_ptr<BossData>,
                               std::shared_ptr<TowerData>>;

struct BattleLossTroopData {
  int Id;  // in losses and line-ups: the hero's id in the crusade, a number of the troop's own in the tower
  TroopData Troop;
  BattleLossTroopDataExtra LossData;

  std::shared_ptr<state::HeroData> HeroData() const {  // null: a troop without a hero
    auto hero = std::get_if<std::shared_ptr<state::HeroData>>(&Troop);
    return hero ? *hero : nullptr;
  }
};

}  // namespace state
