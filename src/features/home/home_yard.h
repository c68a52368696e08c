// The ground of the home base before anything is built on it: who the player is, what he has, the settings,
// and the way to the world map and back.
#pragma once
#include "engine/widgets/buttons.h"

namespace features {

class HomeYard : public engine::Component {
 public:
  PART(engine::Label, labelName, labelLevel, labelGold, labelGem, labelEnergy);
  PART(engine::Button, buttonSettings, buttonMap);

  void Started() override;

 private:
  void UpdateInfo();
  engine::Routine<> Enter();
  void OpenMap(int chapter, bool elite, bool animated);
  void Greet();  // asks a newcomer for his name
};

}  // namespace features
