#pragma once
#include "state/wire.h"

namespace state {

// The best players of the arena, who stand on the podium at home.
class ArenaTopRankData {
 public:
  proto::Records<wire::HomeTopArenaPlayerInfo> HeroesData;  // the best first; empty: not known yet
};

// Asks the server for them once a day, and remembers the answer on the device.
struct ArenaTopRankMgr {
  static void GetData();  // when the home screen starts
  static void ClearRecord();
};

}  // namespace state
