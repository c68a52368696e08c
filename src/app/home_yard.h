// The ground of the home base before anything is built on it: who the player is, what he has, and the settings.
#pragma once
#include "engine/widgets/buttons.h"

namespace app {

class HomeYard : public engine::Component {
 public:
  engine::Ref<engine::Label> labelName, labelLevel, labelGold, labelGem, labelEnergy;
  engine::Ref<engine::Button> buttonSettings;

  void Started() override;

 private:
  void UpdateInfo();
  void Greet();  // asks a newcomer for his name
};

}  // namespace app
