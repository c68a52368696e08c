// The door between the screens at home and a battle: the way in, and what the battle leaves for those it returns to.
//
//   if (!co_await AskToStart<wire::LevelStartBattle>({.levelId = id}, LOC_NO_ENOUGH_ENERGY)) co_return;
//   EnterBattle({.LevelId = id});
#pragma once
#include <cstdint>
#include <optional>

#include "battle/setup/start_by_home_data.h"

namespace features {

// Loads the battle's scene; call it after the server has accepted the start call. Back home, battle::startByHomeData
// still tells which battle it was. The call is ignored while a scene is being loaded.
void EnterBattle(const battle::StartByHomeData& start);

// What the last battle left for the screens at home. The start of a battle resets all of it; a screen resets the field
// that it has shown.
struct EndBattleData {
  std::int64_t BattleErrorCode = 0;  // the server's reason for refusing the battle's report or the line-up; 0: none
  std::optional<bool> CrusadeWon;  // the crusade's screen then plays the outcome; a battle that was quit counts as lost
  bool ShowEliteLevels = false;    // elite levels have just opened, and the player has asked to be led there
};
inline EndBattleData endBattleData;

// The equipment that the player is looking for. A victory that brings some of it shows him how many he has and needs.
struct TrackedEquipment {
  int EquipmentId = 0;  // 0: none
  int RequireCount = 0;

  void TellFound(std::int64_t count) const;  // call it when GameData has the new pieces; does nothing for 0
};
inline TrackedEquipment trackedEquipment;

}  // namespace features
