/*
 * Turns touches in the preparation into selections, swaps, drawn paths and camera moves. A press
 * remembers the cell, a drag start chooses the operator from it, later drags go to that operator,
 * and the release ends it. Taps bypass the operators and act on the BattlePrepareManager. The
 * tutorial handler follows the same path for one cell only, and reports the start and end of the
 * drawing through events. The helpers look the manager up afresh at each call, so they find
 * nothing once the preparation has ended.
 */
#include "battlefield/preparation/preparation_input.h"

#include "battle/groups/unit_group.h"
#include "battle/setup/start_by_home_data.h"
#include "battlefield/preparation/battle_prepare_manager.h"
#include "battlefield/preparation/drag_path_operator.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "state/game_data.h"
#include "ui/camera/camera_handler.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace battlefield {

using engine::Vec2;

namespace {

constexpr int SelectSound = data::ERId::SFX_BATTLE_PREPARE_CHOOSE_CORPS;
constexpr int UnselectSound = data::ERId::SFX_BATTLE_PREPARE_PUT_CORPS;
constexpr int PathSound = data::ERId::SFX_BATTLE_DRAW_FINISH;

// Registers both handlers during static initialisation; the constant serves only to run the calls.
// Because of the &&, the second is provided only if the first call returns true.
[[maybe_unused]] const bool preparationInputKnown = ui::PlayerInputHandler::Provide<BattlePreparationOperatorHandler>(
                                                        ui::EInputOperatorHandlerKind::BattlePreparation) &&
                                                    ui::PlayerInputHandler::Provide<BattlePreparationTutorialHandler>(
                                                        ui::EInputOperatorHandlerKind::TutorialBattlePreparation);

// Null once the preparation is over: a handler may outlive it.
BattlePrepareManager* OpenPreparation() {
  BattlePrepareManager* preparation = BattlePrepareManager::Find();
  return preparation && preparation->IsPreparing() ? preparation : nullptr;
}

std::optional<int> UsableCellUnder(Vec2 screenPos) {
  const auto mapPos = ui::ScreenToMap(screenPos);
  // Yields no cell if the point misses the map, the preparation is over or no usable cell lies
  // there.
  const auto* cell = mapPos && OpenPreparation() ? BattlePrepareManager::UsableCellAt(*mapPos) : nullptr;
  return cell ? std::optional(cell->id) : std::nullopt;
}

battle::UnitGroup* GroupOnCell(std::optional<int> cellId) {
  return cellId && OpenPreparation() ? BattlePrepareManager::CellOf(*cellId).group : nullptr;
}

// Whether the cell is empty, or its group can be moved.
bool IsSettled(int cellId) {
  // A null group also means that the preparation is over, and the answer is then true; OnClick
  // therefore checks for an open preparation first.
  const battle::UnitGroup* group = GroupOnCell(cellId);
  return !group || BattlePrepareManager::HasArrived(*group);
}

// Without loaded game data, paths count as unlocked.
bool ArePathsUnlocked() { return !state::GameData::IsLoaded() || state::GameData::UnlockBattleDragLine(); }

// Returns the id of the text that tells why this kind of battle has no paths; 0 when it has them.
int PathRefusal() {
  using enum battle::ELevelType;
  const battle::ELevelType type = battle::startByHomeData.LevelType();
  if (type == Arena || type == ArenaDefender) return data::ERId::LOC_CANT_DRAW_LINES_IN_ARENA;
  if (type == GuildArena || type == GuildArenaDefender) return data::ERId::LOC_PAN_MSG_RED_FEEDBACK_GUILD_BATTLE;
  return 0;
}

}  // namespace

void BattlePreparationOperatorHandler::OnPressDown(int fingerId, Vec2 screenPos, int touchCount) {
  // The cell is kept from the press, because the finger may have left it by the time the drag
  // starts. Further fingers do not change it.
  if (touchCount == 1) mPressedCell = UsableCellUnder(screenPos);
  MapInputHandler::OnPressDown(fingerId, screenPos, touchCount);
}

void BattlePreparationOperatorHandler::OnDragStart(int fingerId, Vec2 screenPos, int touchCount) {
  if (touchCount == 2) return Pinch(fingerId);
  if (touchCount != 1) return;
  const battle::UnitGroup* group = GroupOnCell(mPressedCell);
  // The lock is tested before the kind of battle: a player who has not unlocked paths just moves
  // the camera and sees no message.
  if (!group || !ArePathsUnlocked()) return Pan(fingerId, screenPos);
  // A refused drag shows the message and makes no path operator, so the current operator stays.
  if (const int refusal = PathRefusal()) return ui::ViewManager::RedMessage(data::Loc::Str(refusal));
  _currentOperator = std::make_unique<DragGroupPathOperator>(fingerId, *group);
}

void BattlePreparationOperatorHandler::OnDrag(int fingerId, Vec2, Vec2 deltaPos, int) {
  _currentOperator->OnDrag(fingerId, deltaPos);
}

void BattlePreparationOperatorHandler::OnPressUp(int fingerId, Vec2 screenPos, int touchCount) {
  // The operator is examined before the base class handles the release, while it is still the one
  // for the drag that is ending.
  if (BattlePrepareManager* preparation = OpenPreparation();
      preparation && touchCount == 1 && CurrentAs<DragGroupPathOperator>()) {
    preparation->DropSelection();
    ui::SFXManager::Instance().Play(PathSound);
  }
  MapInputHandler::OnPressUp(fingerId, screenPos, touchCount);
}

void BattlePreparationOperatorHandler::OnClick(int, Vec2 screenPos, int) {
  BattlePrepareManager* preparation = OpenPreparation();
  if (!preparation) return;
  const std::optional<int> cell = UsableCellUnder(screenPos);
  // This is a copy, so the cell id is still there for the swap after DropSelection.
  if (const std::optional<int> selected = preparation->SelectedCell()) {
    preparation->DropSelection();
    ui::SFXManager::Instance().Play(UnselectSound);
    // With cell 12 selected, a tap on 15 swaps 12 and 15, and an empty 15 counts as settled. A tap
    // on 12 itself, outside the cells or on a group still on its way only drops the selection.
    if (cell && cell != selected && IsSettled(*cell)) preparation->SwapSlot(*selected, *cell);
  } else if (GroupOnCell(cell) && IsSettled(*cell)) {
    // A non-null group implies that the cell has a value, so reading it here is valid.
    preparation->Select(*cell);
    ui::SFXManager::Instance().Play(SelectSound);
  }
}

void BattlePreparationTutorialHandler::OnPressDown(int fingerId, Vec2 screenPos, int touchCount) {
  // An empty result never equals LessonCell, so a press outside the cells counts as a miss.
  if (touchCount == 1) mIsLessonCellPressed = UsableCellUnder(screenPos) == LessonCell;
  _currentOperator->OnPressDown(fingerId);
}

void BattlePreparationTutorialHandler::OnDragStart(int fingerId, Vec2, int touchCount) {
  const battle::UnitGroup* group = GroupOnCell(LessonCell);
  // Unlike in the normal handler, a drag that fails here moves no camera: the empty operator
  // stays.
  if (touchCount != 1 || !mIsLessonCellPressed || !group) return;
  OnDrawPathBegin.Raise();
  _currentOperator = std::make_unique<DragGroupPathOperator>(fingerId, *group);
}

void BattlePreparationTutorialHandler::OnDrag(int fingerId, Vec2, Vec2 deltaPos, int) {
  _currentOperator->OnDrag(fingerId, deltaPos);
}

void BattlePreparationTutorialHandler::OnPressUp(int fingerId, Vec2, int touchCount) {
  // The operator handles the release before its path is read below.
  _currentOperator->OnPressUp(fingerId);
  if (touchCount != 1) return;
  const auto* drawing = dynamic_cast<DragGroupPathOperator*>(_currentOperator.get());
  // Listeners get the path by reference before Rest replaces the operator through which it is
  // reached.
  if (drawing && drawing->path) OnDrawPathComplete.Raise(*drawing->path);
  Rest();
}

}  // namespace battlefield
