// The start call of a battle that costs rations. When the server has accepted it, call EnterBattle().
#pragma once
#include "engine/scene/routine.h"
#include "state/ask.h"

namespace features {

void TellTooLittleEnergy(int text);  // shows the text, and corrects the HUD's counter of rations

// False when the battle may not begin: the player has been told.
template <class Call>
engine::Routine<bool> AskToStart(typename Call::request request, int tooLittleEnergyText) {
  // The answer carries the player's rations only when they are too little.
  const auto answer = co_await state::Ask<Call>(request, [](const typename Call::response& response) {
    if (!response.isEnergyEnough) state::GameData::Update(response);
  });
  if (answer && !answer->isEnergyEnough) TellTooLittleEnergy(tooLittleEnergyText);
  co_return answer && answer->isEnergyEnough;
}

}  // namespace features
