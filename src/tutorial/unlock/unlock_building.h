// What the tutorials share that introduce a building of the home base.
#pragma once
#include "tutorial/script/tutorial_script.h"

namespace tutorial {

class TutorialUnlockBuilding : public TutorialScript {
 protected:
  using Building = features::Building;

  // The camera flies to the building, its thicket sinks, its name appears, the guide introduces it and the player taps
  // it. The script opens the building's screen itself.
  Routine<> Unveil(Building::Type type, int introDialogId);

  // As Say(), but the first seconds take no tap: the player has been watching, and may be tapping impatiently.
  Routine<> Introduce(int dialogId, float lockSeconds);

  // Plays a template of Effects/Home at the building, and removes it after so many seconds.
  static void PlayEffect(const Building& building, const std::string& effect, float seconds);
  // The tag itself shows the name only once the tutorial has been reported.
  static void FadeNameIn(const Building& building);

 private:
  Routine<> SinkThicket(engine::Ref<Building> building);
};

}  // namespace tutorial
