// Free rations at three times of the day.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/images.h"
#include "state/game_data.h"

namespace features {

// One meal. Its template is Widget/Events/Meal.
class WidgetEnergyItem : public engine::Component {
 public:
  PART(engine::Object, energyMiss, energyWait, energyGot, steam);
  PART(engine::Button, btnGet);
  PART(engine::Label, labelHours);
  PART(engine::Sprite, dish);

  void SetState(state::GameData::FreeEnergyState state);
};

class WidgetPageGetEnergy : public engine::Component {
 public:
  std::vector<engine::Ref<WidgetEnergyItem>> FIELD(items);  // in the order of GameData::FREE_ENERGY

  void Started() override;
  void Shown() override { UpdateInfo(); }

 private:
  void UpdateInfo();
  engine::Routine<> OnTapGetEnergy(int id);
};

}  // namespace features
