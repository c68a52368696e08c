// What the troops challenge and the corps challenge do alike.
#pragma once
#include <span>
#include <vector>

#include "engine/scene/routine.h"
#include "state/ask.h"
#include "ui/items/item_slots.h"

namespace features {

struct Prize {
  bool operator==(const Prize&) const = default;
  int item, count;
};
// Fills slots from the first on, and hides those that are left.
void ShowPrizes(std::span<const engine::Ref<ui::WidgetItemInfo>> slots, const std::vector<Prize>& prizes);

void TellTooLittleEnergy(int text);  // and corrects the HUD's counter

// Sends the start call of a battle that costs energy. False when the battle may not begin: the player has been told.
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
