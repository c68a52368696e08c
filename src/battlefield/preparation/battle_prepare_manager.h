// The view of the preparation: the grid, an indicator over every group, and the cell that the player has selected. It
// listens to battle::BattlePreparation, so whoever adds or removes a hero only calls that.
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

  bool IsPreparing() const { return mIsPreparing; }                              // true until the player presses Start
  BattleGroupIndicator* GetSelectedBox(const battle::BattleGroup& group) const;  // null if it has none

  static Cell& CellOf(int id);
  static Cell* UsableCellAt(battle::FVector2 mapPos);  // null outside the grid and for unusable cells
  // Whether the group has reached its place. If it were moved while it still runs there, it would run back.
  static bool HasArrived(const battle::UnitGroup& group);

  // While a group's cell is selected, the usable cells are green and the enemies show who counters whom.
  std::optional<int> SelectedCell() const { return mSelected; }
  void Select(int cellId);
  void DropSelection();

  // Moves the group of one usable cell to another, and the group that stands there to the first. Removes their paths.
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
