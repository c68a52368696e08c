#include "features/events/pages/energy_page.h"

#include "features/rewards/view_reward_helper.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"

namespace features {

using state::GameData;

COMPONENT(features::WidgetEnergyItem, engine::Component)
COMPONENT(features::WidgetPageGetEnergy, engine::Component)

void WidgetEnergyItem::SetState(GameData::FreeEnergyState state) {
  using enum GameData::FreeEnergyState;
  energyGot->SetActive(state == RECEIVED);
  energyMiss->SetActive(state == MISSED);
  energyWait->SetActive(state == NOTTIME);
  btnGet->Show(state == AVAILABLE);
  steam->SetActive(state == AVAILABLE);
  dish->grey = state == MISSED;
}

void WidgetPageGetEnergy::Started() {
  for (const auto& window : GameData::FREE_ENERGY) {
    WidgetEnergyItem& meal = *items.at(window.id - 1);
    meal.labelHours->text = fmt::format("{}:00 – {}:00", window.startHour, window.endHour);
    meal.btnGet->click.Set(this, [this, id = window.id] { Run(OnTapGetEnergy(id)); });
  }
  Every(1, 1, {this, &WidgetPageGetEnergy::UpdateInfo});  // a meal may begin or end while the page is open
}

void WidgetPageGetEnergy::UpdateInfo() {
  for (const auto& window : GameData::FREE_ENERGY)
    items.at(window.id - 1)->SetState(GameData::GetFreeEnergyState(window.id));
}

engine::Routine<> WidgetPageGetEnergy::OnTapGetEnergy(int id) {
  if (GameData::GetFreeEnergyState(id) != GameData::FreeEnergyState::AVAILABLE) co_return;
  const auto answer = co_await state::Ask<state::wire::ReceiveFreeEnergy>({.id = id}, id);
  if (!answer) co_return;
  UpdateInfo();
  ViewRewardHelper::ShowReward(answer.before, answer->rewards);
}

}  // namespace features
