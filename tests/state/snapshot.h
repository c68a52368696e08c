#pragma once
#include "proto/player.sproto.h"
#include "state/wire.h"
#include "tests/state/tables.h"

namespace state {

// A player with the least that a snapshot has.
inline wire::Player Snapshot() {
  using proto::Make;
  GiveLevels();
  wire::Player player{.id = 7, .name = "Wick", .vip = 1, .level = 10, .gold = 100, .gem = 20, .seqNum = 41};
  player.dailyInfo = Make<wire::DailyInfo>();
  player.recordInfo = Make<wire::RecordInfo>();
  player.dailyQuestInfo = Make<wire::DailyQuestInfo>();
  player.exploreTreasure = Make<wire::ExploreTreasure>();
  player.shopsInfo = Make<wire::ShopsInfo>();
  return player;
}

}  // namespace state
