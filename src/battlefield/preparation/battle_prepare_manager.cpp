#include "battlefield/preparation/battle_prepare_manager.h"

#include <algorithm>
#include <bit>

#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/map/map_helper.h"
#include "battle/run/arrangement.h"
#include "battle/run/battle_preparation.h"
#include "battle/setup/map_data.h"
#include "battle/setup/start_by_home_data.h"
#include "battle/steering/move/enter_battle.h"
#include "battle/tactics/preparation.h"
#include "battlefield/paths/start_path.h"
#include "battlefield/preparation/markers/widget_attack_mark.h"
#include "data/tables/Effects.h"
#include "engine/base/random.h"

namespace battlefield {

using battle::BattleGroup;
using battle::BattleGroupManager;
using battle::BattlePreparation;
using battle::BattleRun;
using battle::EArmyType;
using battle::Side;
using battle::UnitGroup;

COMPONENT(battlefield::BattlePrepareManager, engine::Component)

namespace {

using Cell = BattlePrepareManager::Cell;

constexpr int ArrivalEffect = data::ERId::EFFECT_GROUP_DUST;

// A group and its troop in the map data, while they are on no cell.
struct Lifted {
  UnitGroup* group = nullptr;
  int troopId = 0;
};

Lifted LiftFrom(Cell& cell) {
  if (!cell.group) return {};
  const int troopId = BattleRun::Data().GetTroopDataIdBySlotId(cell.id, Side::Player);
  BattleRun::Data().RemoveTroopInSlot(troopId, Side::Player);
  GroupBattleStartMovingPathManager::Instance().RemovePathStrip(cell.group->Id);
  return {std::exchange(cell.group, nullptr), troopId};
}

void SetDownOn(Cell& cell, Lifted lifted) {
  if (!lifted.group) return;
  BattleRun::Data().AddTroopInSlot(lifted.troopId, cell.id, Side::Player);
  cell.group = lifted.group;
  battle::PrepareGroup(*cell.group).SetMapPos(cell.GroupPosition());
}

void StoreDefenders() {
  if (battle::startByHomeData.LevelType() == battle::ELevelType::GuildArenaDefender)
    BattlePreparation::UpdateCurrentGuildArenaDefenderLineup();
}

// Draws the path of an arranged group. Shooters get a target. The others show that they will march straight ahead,
// unless a group stands in front of them.
void DrawArrangedPath(const Cell& cell) {
  const UnitGroup& group = *cell.group;
  const bool shoots = group.ArmyType == EArmyType::Ranged;
  const BattleGroup* target = shoots ? battle::TargetForShooters(group) : nullptr;
  const battle::FVector2 ahead = battle::StepAhead(group);
  const Cell* inFront = BattlePrepareManager::UsableCellAt(cell.range.CenterPosition() + ahead);
  if (shoots ? !target : inFront && inFront->group) return;

  auto& path = GroupBattleStartMovingPathManager::Instance().CreatePathStrip(group, EArrowStripStyle::Yellow);
  path.isFake = !shoots;
  path.FeedPoint(group.MapPos() + ahead);
  if (target) path.FeedPoint(target->MapPos());
}

}  // namespace

void BattlePrepareManager::Created() {
  BattlePreparation::OnGroupAdded.Listen(this, [this](UnitGroup& group) { CreateSelectedBox(group); });
  BattlePreparation::OnGroupRemoved.Listen(this, &BattlePrepareManager::OnRemoveGroup);
}

void BattlePrepareManager::Destroyed() {
  BattlePreparation::OnGroupAdded.Remove(this);
  BattlePreparation::OnGroupRemoved.Remove(this);
}

void BattlePrepareManager::OnBattlePreparationStart() {
  Clear();
  mIsPreparing = true;
  battlePrepareGrid->Init(BattleRun::Data().battlePrepareGrid);
  for (BattleGroup* group : BattleGroupManager::Find(battle::ETeamSide::All)) CreateSelectedBox(*group);
}

void BattlePrepareManager::OnBattlePreparationEnd() {
  DropSelection();
  mIsPreparing = false;
}

void BattlePrepareManager::Clear() {
  for (const auto& [group, box] : std::exchange(mBoxes, {})) box->GetObject().DestroyNow();
  battlePrepareGrid->Deinit();
  mSelected.reset();
  mIsPreparing = false;
}

void BattlePrepareManager::CreateSelectedBox(BattleGroup& group) {
  if (!mIsPreparing) return;
  const std::vector<BattleGroup*>& enemies = BattleGroupManager::Find(Side::Ai);
  auto& box = indicatorTemplate.Make<BattleGroupIndicator>(&GetObject());
  box.GetObject().name = group.Side == Side::Player
                             ? fmt::format("group_{}", group.Data().HeroType)
                             : fmt::format("enemy_{}", std::ranges::find(enemies, &group) - enemies.begin() + 1);
  box.Init(group);
  mBoxes[&group] = &box;
}

void BattlePrepareManager::OnRemoveGroup(UnitGroup& group) {
  if (mSelected && CellOf(*mSelected).group == &group) DropSelection();
  GroupBattleStartMovingPathManager::Instance().RemovePathStrip(group.Id);
  if (BattleGroupIndicator* box = GetSelectedBox(group)) box->GetObject().DestroyNow();
  mBoxes.erase(&group);
}

BattleGroupIndicator* BattlePrepareManager::GetSelectedBox(const BattleGroup& group) const {
  const auto box = mBoxes.find(&group);
  return box != mBoxes.end() ? box->second.Get() : nullptr;
}

Cell& BattlePrepareManager::CellOf(int id) { return BattleRun::Data().battlePrepareGrid.Cells.at(id); }

Cell* BattlePrepareManager::UsableCellAt(battle::FVector2 mapPos) {
  Cell* cell = BattleRun::Data().battlePrepareGrid.GetGridCell(mapPos);
  return cell && !cell->disabled ? cell : nullptr;
}

bool BattlePrepareManager::HasArrived(const UnitGroup& group) {
  return !battle::SBUnitGroupEnterBattle::IsEntering(group) && !battle::UnitGroupPreparationAction::IsWalking(group);
}

void BattlePrepareManager::Select(int cellId) {
  if (mSelected == cellId) return;
  DropSelection();
  battlePrepareGrid->ShowGreenGrids();
  battlePrepareGrid->Highlight(cellId);
  mSelected = cellId;
  if (const UnitGroup* group = CellOf(cellId).group)
    mBoxes.at(group)->ChangeState(BattleGroupIndicator::State::Selected);
}

void BattlePrepareManager::DropSelection() {
  if (!mSelected) return;
  const UnitGroup* group = CellOf(*std::exchange(mSelected, {})).group;
  battlePrepareGrid->ShowGreyGrids();
  if (group) mBoxes.at(group)->ChangeState(BattleGroupIndicator::State::None);
}

void BattlePrepareManager::SwapSlot(int oldSlotId, int newSlotId) {
  DropSelection();
  Cell& oldCell = CellOf(oldSlotId);
  Cell& newCell = CellOf(newSlotId);
  const Lifted moving = LiftFrom(oldCell);
  SetDownOn(oldCell, LiftFrom(newCell));
  SetDownOn(newCell, moving);
  battle::PlayEffect({.rid = ArrivalEffect, .mapPos = newCell.range.CenterPosition()});
  StoreDefenders();
}

void BattlePrepareManager::AutoArrangeHeroes() {
  if (!mIsPreparing) return;
  DropSelection();
  battle::MapData& map = BattleRun::Data();
  std::vector<Lifted> lifted;
  std::vector<battle::ArrangedTroop> troops;
  for (const UnitGroup* group : BattleGroupManager::FindUnitGroup(Side::Player)) {
    const auto cell = std::ranges::find(map.battlePrepareGrid.Cells, group, &Cell::group);
    const bool hasType = std::has_single_bit(unsigned(group->ArmyType));
    if (cell == map.battlePrepareGrid.Cells.end() || cell->disabled || !hasType) continue;  // it stays where it is
    lifted.push_back(LiftFrom(*cell));
    troops.push_back(battle::ArrangedTroop::Of(*group));
  }

  const auto coin = [] { return engine::Random::Float() > 0.5f; };
  const std::vector<battle::Placement> placements =
      ArrangeTroops(map.battlePrepareGrid, map.Width, troops, battle::OpposingTroop::OnField(), coin);
  for (const battle::Placement& placement : placements) {
    SetDownOn(CellOf(placement.cell), lifted[placement.troop]);
    battle::PlayEffect({.rid = ArrivalEffect, .mapPos = CellOf(placement.cell).GroupPosition()});
  }
  for (const battle::Placement& placement : placements) DrawArrangedPath(CellOf(placement.cell));
  StoreDefenders();
}

void BattlePrepareManager::On(const battle::cue::GroupSelected& cue) {
  if (BattleGroupIndicator* box = GetSelectedBox(*cue.group)) box->ShowArmyTypeSprite();
  engine::Object& ring = selectedCircleTemplate.Make(&GetObject());
  ring.SetWorldPosition(battle::MapHelper::MapToWorld(cue.mapPos));
  ring.SetScale(0);
  engine::Sequence(&ring)
      .Append(engine::ScaleTo(ring, 1, 0.3f).Eased(engine::Ease::OutBack))
      .Interval(0.6f)
      .Append(engine::ScaleTo(ring, 0, 0.3f));
  ring.Destroy(1.2f);
  WidgetAttackMark::Display(cue.mapPos);
}

}  // namespace battlefield
