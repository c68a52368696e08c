// A device's clock may be wrong: a phone begins in the year 2000 until it finds a network, another is a month ahead
// after a flat battery. That costs players nothing, and pays nothing twice.
#pragma once
#include "localserver/world/world.h"

namespace localserver {

// Makes Now() this world's time. True when FollowClock has something to do.
bool HasClockChanged(const World& world);
void FollowClock(World& world);
// Before a time through which nobody has played is made up for. It may be the clock that is ahead, which shows only
// when it is set right.
void NoteGap(World& world);

}  // namespace localserver
