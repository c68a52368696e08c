// Steps the simulation for the developers' scenes, without battle states, orders or an outcome. For a while it can let
// only some units move. It sets up the one battle of the process and tears it down when it is destroyed.
#pragma once
#include <vector>

#include "battle/core/kinds.h"
#include "battle/core/signal.h"
#include "core/ordered_map.h"

namespace battle {

class Unit;
struct BattleMapJsonData;
struct BattleMapPlayerJsonData;

class Battle {
 public:
  // The map's troops are in BattleRun::Data(); none is on the field yet.
  Battle(const BattleMapJsonData& map, const BattleMapPlayerJsonData& player);
  Battle(const Battle&) = delete;
  Battle& operator=(const Battle&) = delete;
  ~Battle();

  void StartBattle();  // Team1's skill AI gets the weights of the map
  void Reset();        // empties the field
  void Update();       // `speedX` steps

  // Only the performing units move, until the longest time that was asked for is over.
  void StartPerforming(Unit& unit, FInt seconds);
  bool IsPerforming() const { return mPerformingDuration > 0; }

  int speedX = 1;
  core::OrderedMap<int, int> SkillAiCastOrder;

  Signal<> OnStartPerformingEvent, OnEndPerformingEvent;
  Signal<> OnUpdateEvent;                                 // before each step
  Signal<> OnPerformingUpdateEvent, OnNormalUpdateEvent;  // after it

 private:
  void NormalUpdate();
  void PerformingUpdate();

  std::vector<Unit*> mPerformingUnits;
  FInt mPerformingDuration;
};

}  // namespace battle
