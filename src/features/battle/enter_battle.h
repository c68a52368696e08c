// The door between the screens at home and a battle: the way in, and what the battle leaves for those it returns to.
//
//   if (!co_await AskToStart<wire::LevelStartBattle>({.levelId = id}, LOC_NO_ENOUGH_ENERGY)) co_return;
//   EnterBattle({.LevelId = id});
#pragma once
#include <cstdint>
#include <optional>

#include "battle/setup/start_by_home_data.h"

namespace features {

// After the server has accepted the start call. Back home, battle::startByHomeData still tells which battle it was.
// While a scene is being loaded it does nothing, so the battle that was entered first keeps its start data.
void EnterBattle(const battle::StartByHomeData& start);

// Each battle begins it anew. A screen that shows one of the results resets it.
struct EndBattleData {
  std::int64_t BattleErrorCode = 0;  // with which the server has refused the report or the line-up; 0: none
  std::optional<bool> CrusadeWon;    // the crusade's screen plays the outcome; quitting loses
  bool ShowEliteLevels = false;      // they have just opened, and the player has asked to be led there
};
inline EndBattleData endBattleData;

// The piece of equipment that the player has gone looking for. A victory that brings it tells him how far he is.
struct TrackedEquipment {
  int EquipmentId = 0;  // 0: none
  int RequireCount = 0;

  void TellFound(std::int64_t count) const;  // after the state has taken them; silent for none
};
inline TrackedEquipment trackedEquipment;

}  // namespace features
