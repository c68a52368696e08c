// The ground of the home base before anything is built on it: who the player is, what he has, and the settings.
#pragma once
#include "engine/widgets/buttons.h"

namespace features {

class HomeYard : public engine::Component {
 public:
  PART(engine::Label, labelName, labelLevel, labelGold, labelGem, labelEnergy);
  PART(engine::Button, buttonSettings);

  void Started() override;

 private:
  void UpdateInfo();
  void Greet();  // asks a newcomer for his name
};

}  // namespace features
