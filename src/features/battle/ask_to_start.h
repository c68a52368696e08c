// The start call of a battle that costs energy. Once it is accepted, EnterBattle() goes there.
#pragma once
#include "engine/scene/routine.h"
#include "state/ask.h"

namespace features {

void TellTooLittleEnergy(int text);  // and corrects the HUD's counter

// False when the battle may not begin: the player has been told.
template <class Call>
engine::Routine<bool> AskToStart(typename Call::request request, int tooLittleEnergyText) {
  // Only an answer that finds too little energy tells how much there is.
  const auto answer = co_await state::Ask<Call>(request, [](const typename Call::response& response) {
    if (!response.isEnergyEnough) state::GameData::Update(response);
  });
  if (answer && !answer->isEnergyEnough) TellTooLittleEnergy(tooLittleEnergyText);
  co_return answer && answer->isEnergyEnough;
}

}  // namespace features
