#pragma once
#include "battle/groups/battle_group.h"

namespace battle {

// The group of one tower, through which troops find and attack it like any other enemy.
class TowerGroup final : public BattleGroup {
 public:
  using BattleGroup::BattleGroup;

  // The record must have a TowerParam.
  void Init(FVector2 startPosition, FVector2 startDirection, const BattleTroopParam& troopParam) override;
  void LaterInit() override;
  void GameUpdate() override;

  void SetMapPos(FVector2 position) override;
  FVector2 GroupCenter() const override { return mMapPos; }
  bool CheckIsInSight(const BattleGroup&, bool) const override { return false; }
};

}  // namespace battle
