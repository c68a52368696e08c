// What the guild arena and the guild tower show before the player may arrange his troops. Both components stand in
// Battle/UIRoot, behind the panels.
#pragma once
#include "battlefield/flow/battle_part.h"
#include "engine/scene/type.h"

namespace battlefield {

// Shows, before the first fight of a match, which rounds are decided without a fight.
class GuildMatchReport : public engine::Component, public BattlePart {
 public:
  void OnBattlePreparationStart() override;
  void OnDeinitBattle() override { StopRoutines(); }
};

// Opens the menu of heroes in the guild tower when nobody is placed.
class GuildTowerInvitation : public engine::Component, public BattlePart {
 public:
  void OnBattlePreparationStart() override;
  void OnDeinitBattle() override { StopRoutines(); }
};

}  // namespace battlefield
