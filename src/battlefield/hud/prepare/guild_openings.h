// What a guild's battles show before the player may arrange his troops. Both stand in Battle/UIRoot, behind the panels.
#pragma once
#include "battlefield/flow/battle_part.h"
#include "engine/scene/type.h"

namespace battlefield {

// Before the first fight of a match, tells of the rounds that needed none.
class GuildMatchReport : public engine::Component, public BattlePart {
 public:
  void OnBattlePreparationStart() override;
  void OnDeinitBattle() override { StopRoutines(); }
};

// The guild tower places nobody by itself, so the menu of heroes opens.
class GuildTowerInvitation : public engine::Component, public BattlePart {
 public:
  void OnBattlePreparationStart() override;
  void OnDeinitBattle() override { StopRoutines(); }
};

}  // namespace battlefield
