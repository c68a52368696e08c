// The way from the home base into the guild's hall, with which the tutorials of the guild begin.
#pragma once
#include "features/guild/main/view_guild.h"
#include "tutorial/unlock/unlock_building.h"

namespace tutorial {

class TutorialGuildWalk : public TutorialUnlockBuilding {
 protected:
  // Leaves the world map and flies to the guild's building. Gives its spot.
  Routine<Spot> FlyToGuild();
  // The player taps it. Ends when the hall is open, or the search for a guild if he has none.
  Routine<> TapGuild(Spot centre);
  // All of that with the guide's introduction; only the introduction when the hall is open already.
  Routine<engine::Ref<features::ViewGuild>> ReachHall(int introDialogId);
};

}  // namespace tutorial
