// The preparation as the player sees it: the grid, an indicator over every group, and the cell that he has selected.
// It follows battle::BattlePreparation by itself, so whoever brings in or takes off a hero only calls that.
//
// Scripts reach a cell as "cell_22", the player's group as "group_<hero id>" and the enemies as "enemy_1" and so on.
#pragma once
#include <map>
#include <optional>

#include "battle/presentation.h"
#include "battlefield/flow/battle_part.h"
#include "battlefield/preparation/markers/battle_group_indicator.h"
#include "battlefield/preparation/vis_battle_prepare_grid.h"
#include "engine/scene/singleton.h"

namespace battlefield {

class BattlePrepareManager : public engine::SceneSingleton<BattlePrepareManager>, public BattlePart {
 public:
  using Cell = battle::BattlePrepareGrid::Cell;

  PART(VisBattlePrepareGrid, battlePrepareGrid);
  engine::Template FIELD(indicatorTemplate), FIELD(selectedCircleTemplate);

  bool IsPreparing() const { return mIsPreparing; }                              // until the player presses Start
  BattleGroupIndicator* GetSelectedBox(const battle::BattleGroup& group) const;  // null when it has none

  static Cell& CellOf(int id);
  static Cell* UsableCellAt(battle::FVector2 mapPos);  // null off the grid, and where the player may not stand
  // Whether the group stands on its place. One that still runs towards it would run back after a move.
  static bool HasArrived(const battle::UnitGroup& group);

  // While a group's cell is selected, the usable cells are green and the enemies show who counters whom.
  std::optional<int> SelectedCell() const { return mSelected; }
  void Select(int cellId);
  void DropSelection();

  // Moves the group of one usable cell to another, and the group that stands there to the first. Their paths go.
  void SwapSlot(int oldSlotId, int newSlotId);
  // Puts the player's groups on the cells that suit them best (arrangement.h), and draws their paths.
  void AutoArrangeHeroes();

  void On(const battle::cue::GroupSelected& cue);

  void Created() override;
  void Destroyed() override;
  void OnBattlePreparationStart() override;
  void OnBattlePreparationStartEndCamera() override { battlePrepareGrid->ShowGreyGrids(); }
  void OnBattlePreparationEnd() override;
  void OnBattlePreparationHidden() override { Clear(); }
  void OnDeinitBattle() override { Clear(); }

 private:
  void CreateSelectedBox(battle::BattleGroup& group);
  void OnRemoveGroup(battle::UnitGroup& group);
  void Clear();

  std::map<const battle::BattleGroup*, engine::Ref<BattleGroupIndicator>> mBoxes;
  std::optional<int> mSelected;
  bool mIsPreparing = false;
};

}  // namespace battlefield
