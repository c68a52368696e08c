/*
 * Brings troops onto the field before the fight and takes them off again. TakeSlot() and
 * FreeSlot() are the pair that changes the map data, the grid and the groups together, and later
 * changes to the line-up should go through them. A group taken off by hero loses its slot at once
 * but lives on in mLeaving until Step() or End() destroys it. All of this works on the map data of
 * BattleRun, which must be loaded first.
 */
#include "battle/run/battle_preparation.h"

#include <algorithm>

#include "battle/battle_memory.h"
#include "battle/core/battle_data.h"
#include "battle/groups/battle_group_helper.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/rules/battle_config.h"
#include "battle/run/battle_run.h"
#include "battle/run/prepare_group.h"
#include "battle/setup/battle_database.h"
#include "battle/setup/map_data.h"
#include "battle/setup/start_by_home_data.h"
#include "battle/steering/move/enter_battle.h"
#include "battle/tactics/preparation.h"
#include "battle/tactics/standing.h"
#include "battle/towers/tower_actions.h"
#include "battle/towers/tower_group.h"
#include "core/time_clock.h"
#include "data/tables/Effects.h"
#include "state/game_data.h"
#include "state/guild/guild_arena_data.h"

namespace battle {
namespace {

// Creates the group and enters it in the grid, but leaves the slots of the map data alone: at
// loading they already name the troop, and otherwise TakeSlot() fills them. The slot id is also
// the index of the cell.
UnitGroup& PlacePlayerTroop(const BattleTroopParam& troop, int slotId) {
  if (troop.TowerParam) throw std::runtime_error("A tower cannot stand on a slot of the player");
  MapData& map = BattleRun::Data();
  const BattleMapSlot& slot = map.GetSlot(slotId, Side::Player);
  UnitGroup& group =
      *BattleGroupHelper::CreateGroup(slot.StartPosition + FVector2{-2, 0}, slot.StartDirection, troop, Side::Player)
           ->AsUnitGroup();
  map.battlePrepareGrid.Cells.at(slotId).group = &group;
  PrepareGroup(group).SnapToNearestGrid();
  return group;
}

// The slot that a group of the player stands on; -1 for one that has left.
int SlotOfGroup(const UnitGroup& group) {
  const auto& cells = BattleRun::Data().battlePrepareGrid.Cells;
  const auto cell = std::ranges::find(cells, &group, &BattlePrepareGrid::Cell::group);
  return cell != cells.end() ? cell->id : -1;
}

// The map data is filled before the group is created, and the lookup before both serves only as a
// check.
UnitGroup& TakeSlot(const BattleTroopData& troop, int slotId) {
  MapData& map = BattleRun::Data();
  map.GetSlot(slotId, Side::Player);  // throws, before anything has changed, when there is no such slot
  map.AddTroopInSlot(troop.Id, slotId, Side::Player);
  return PlacePlayerTroop(troop.Param, slotId);
}

void FreeSlot(UnitGroup& group) {
  MapData& map = BattleRun::Data();
  // Listeners are told first, while the group still has its cell and its slot.
  BattlePreparation::OnGroupRemoved.Raise(group);
  // The slot is found through the grid, so the cell must be cleared after the map data. The other
  // way round, SlotOfGroup() would return -1 and the troop could not be found.
  map.RemoveTroopInSlot(map.GetTroopDataIdBySlotId(SlotOfGroup(group), Side::Player), Side::Player);
  map.battlePrepareGrid.RemoveGroup(group);
}

// Groups that are running off still exist but have no cell, so they are dropped here. The list is
// the caller's own, which lets a loop over it destroy groups.
std::vector<UnitGroup*> GroupsOnSlots() {
  std::vector<UnitGroup*> groups = BattleGroupManager::FindUnitGroup(Side::Player);
  std::erase_if(groups, [](const UnitGroup* group) { return SlotOfGroup(*group) < 0; });
  return groups;
}

}  // namespace

void BattlePreparation::LoadBattleWaveTroops() {
  const MapData& map = BattleRun::Data();
  for (const BattleTroopData& troop : map.GetTroopDataOnSlot(Side::Player)) {
    UnitGroup& group = PlacePlayerTroop(troop.Param, map.GetBattleSlotId(troop.Id, Side::Player));
    group.ChangeAction(Make<UnitGroupStaticIdleAction>(group));
  }
  // The enemy's troops get no cell, as the grid records only the player's groups. Towers are
  // allowed on this side, and the cast relies on each group without units being one.
  for (const BattleTroopData& troop : map.GetTroopDataOnSlot(Side::Ai)) {
    const BattleMapSlot& slot = *map.GetBattleSlot(troop, Side::Ai);
    BattleGroup& group =
        *BattleGroupHelper::CreateGroup(slot.StartPosition, slot.StartDirection, troop.Param, Side::Ai);
    if (UnitGroup* const units = group.AsUnitGroup())
      group.ChangeAction(Make<UnitGroupStaticIdleAction>(*units));
    else
      group.ChangeAction(Make<TowerGroupAction>(static_cast<TowerGroup&>(group)));
  }
}

void BattlePreparation::Start() {
  LoadBattleWaveTroops();
  for (UnitGroup* group : BattleGroupManager::FindUnitGroup(ETeamSide::All)) {
    // Loading has put the group on its final place, so that is read as the goal before the group
    // is set back. Facing right with a goal at X 50 and a distance of 10, it would start at 40.
    const FVector2 goal = group->MapPos();
    PrepareGroup(*group).SetMapPos(goal - group->Direction() * BattleConfig::BattlePreparationGroupBackDistance);
    group->ChangeAction(Make<UnitGroupPreparationAction>(*group, goal));
  }
  BattleData::PrepareTickCount = 9000;
  BattleData::BattleState = EBattleState::Preparation;
  // Other levels end here and leave the defenders' line-ups as they are.
  if (startByHomeData.LevelType() != ELevelType::GuildArenaDefender) return;
  for (int number = 1; number <= std::ssize(mDefenders); ++number)
    mDefenders[number - 1] = state::GameData::GetGuildArenaData().GetPlayerLineup(number);
}

// Listeners hear of the group when it already has its slot but has not yet been told to run in.
UnitGroup& BattlePreparation::AddStartBattleGroup(const BattleTroopData& troop, int slotId) {
  UnitGroup& group = TakeSlot(troop, slotId);
  OnGroupAdded.Raise(group);
  group.ChangeAction(Make<SBUnitGroupEnterBattle>(group));
  return group;
}

void BattlePreparation::RemoveStartBattleGroup(int heroType) {
  UnitGroup* leaving = nullptr;
  for (UnitGroup* group : GroupsOnSlots())
    if (group->Data().HeroType == heroType) leaving = group;
  // A hero without a group on a slot is ignored, so a second call for one who is already running
  // off does nothing.
  if (!leaving) return;
  FreeSlot(*leaving);
  leaving->ChangeAction(Make<SBUnitGroupLeaveBattle>(*leaving));
  // The wait is counted in calls of Step(): at a Framerate of 30, the thirtieth call destroys the
  // group.
  mLeaving.push_back({leaving, core::TimeClock::Framerate});
}

// Builds the line-up afresh from the field, so heroes who have left drop out of the copy.
void BattlePreparation::UpdateCurrentGuildArenaDefenderLineup() {
  Lineup lineup;
  for (const UnitGroup* group : GroupsOnSlots()) {
    const int slotId = SlotOfGroup(*group);
    lineup.push_back({.Id = BattleRun::Data().GetTroopDataIdBySlotId(slotId, Side::Player), .Pos = slotId});
  }
  mDefenders[mCurrentDefenders - 1] = std::move(lineup);
}

// Asking for the current number does nothing, not even a reload. A number outside 1 to 3 throws
// before the field is touched. Changes on the field that were not copied by
// UpdateCurrentGuildArenaDefenderLineup() are lost.
void BattlePreparation::ChangeGuildArenaDefenderLineup(int number) {
  if (number == mCurrentDefenders) return;
  const Lineup& lineup = GuildArenaDefenderLineup(number);
  for (UnitGroup* group : GroupsOnSlots()) {
    // The slot has to be freed first, since that step and its listeners still use the group.
    FreeSlot(*group);
    BattleGroupManager::DestroyGroup(*group);
  }
  mCurrentDefenders = number;
  for (const state::FightHeroData& hero : lineup) {
    // The server may name a hero or a cell that is not there. That costs this hero alone.
    engine::Guard("guild arena line-up", [&] {
      UnitGroup& group = TakeSlot(BattleDatabase::GetTroopDataById(hero.Id, Side::Player), hero.Pos);
      OnGroupAdded.Raise(group);
      PlayEffect({.rid = data::ERId::EFFECT_GROUP_DUST, .mapPos = group.Center});
    });
  }
}

void BattlePreparation::Step() {
  for (Leaving& leaving : mLeaving)
    if (--leaving.stepsLeft == 0) BattleGroupManager::DestroyGroup(*leaving.group);
  // Entries are erased only after the loop, which must not lose its place in the vector.
  std::erase_if(mLeaving, [](const Leaving& leaving) { return leaving.stepsLeft <= 0; });
}

void BattlePreparation::End() {
  // The list is emptied before the groups are destroyed, so a later Step() finds none of them.
  for (const Leaving& leaving : std::exchange(mLeaving, {})) BattleGroupManager::DestroyGroup(*leaving.group);
  BattleRun::Data().battlePrepareGrid.Clear();
}

void BattlePreparation::Clear() {
  // Only forgets the groups without destroying them; End() is the one that does that.
  mLeaving.clear();
  mDefenders = {};
  mCurrentDefenders = 1;
}

}  // namespace battle
