#include "battlefield/preparation/preparation_input.h"

#include "battle/groups/unit_group.h"
#include "battle/setup/start_by_home_data.h"
#include "battlefield/preparation/battle_prepare_manager.h"
#include "battlefield/preparation/drag_operators.h"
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
  const auto* cell = mapPos && OpenPreparation() ? BattlePrepareManager::UsableCellAt(*mapPos) : nullptr;
  return cell ? std::optional(cell->id) : std::nullopt;
}

battle::UnitGroup* GroupOnCell(std::optional<int> cellId) {
  return cellId && OpenPreparation() ? BattlePrepareManager::CellOf(*cellId).group : nullptr;
}

// Whether the cell is empty, or its group can be moved.
bool IsSettled(int cellId) {
  const battle::UnitGroup* group = GroupOnCell(cellId);
  return !group || BattlePrepareManager::HasArrived(*group);
}

bool ArePathsUnlocked() { return !state::GameData::IsLoaded() || state::GameData::UnlockBattleDragLine(); }

// The text that tells why this kind of battle has no paths; 0 when it has them.
int PathRefusal() {
  using enum battle::ELevelType;
  const battle::ELevelType type = battle::startByHomeData.LevelType();
  if (type == Arena || type == ArenaDefender) return data::ERId::LOC_CANT_DRAW_LINES_IN_ARENA;
  if (type == GuildArena || type == GuildArenaDefender) return data::ERId::LOC_PAN_MSG_RED_FEEDBACK_GUILD_BATTLE;
  return 0;
}

}  // namespace

void BattlePreparationOperatorHandler::OnPressDown(int fingerId, Vec2 screenPos, int touchCount) {
  if (touchCount == 1) {
    EndGroupDrag();  // of which the release went unheard
    mPressedAt = screenPos;
    mPressedCell = UsableCellUnder(screenPos);
  }
  MapInputHandler::OnPressDown(fingerId, screenPos, touchCount);
}

void BattlePreparationOperatorHandler::OnDragStart(int fingerId, Vec2 screenPos, int touchCount) {
  if (touchCount == 1 && !BeginGroupDrag(fingerId)) Pan(fingerId, screenPos);
  if (touchCount != 2) return;
  EndGroupDrag();
  Pinch(fingerId);
}

bool BattlePreparationOperatorHandler::BeginGroupDrag(int fingerId) {
  battle::UnitGroup* group = GroupOnCell(mPressedCell);
  if (!group) return false;
  if (ArePathsUnlocked() && !PathRefusal())
    _currentOperator = std::make_unique<DragGroupPathOperator>(fingerId, *group);
  else if (IsSettled(*mPressedCell))
    _currentOperator = std::make_unique<DragGroupOperator>(fingerId, mPressedAt, *group);
  else
    return false;
  OpenPreparation()->Select(*mPressedCell);
  mDrag = GroupDrag{fingerId, *mPressedCell};
  return true;
}

// The selection is dropped when the group is taken off, the troops are arranged or the battle starts.
void BattlePreparationOperatorHandler::EndOvertakenDrag() {
  const BattlePrepareManager* preparation = OpenPreparation();
  if (mDrag && (!preparation || preparation->SelectedCell() != mDrag->from)) EndGroupDrag();
}

void BattlePreparationOperatorHandler::Update() {
  EndOvertakenDrag();
  MapInputHandler::Update();
}

void BattlePreparationOperatorHandler::OnDrag(int fingerId, Vec2 screenPos, Vec2 deltaPos, int) {
  EndOvertakenDrag();
  _currentOperator->OnDrag(fingerId, deltaPos);
  if (mDrag && mDrag->fingerId == fingerId) AimGroupDrag(screenPos);
}

void BattlePreparationOperatorHandler::AimGroupDrag(Vec2 screenPos) {
  std::optional<int> to = UsableCellUnder(screenPos);
  const auto* drawing = CurrentAs<DragGroupPathOperator>();
  const bool hasTarget = drawing && drawing->path && drawing->path->TargetGroup();
  if (to && (to == mDrag->from || hasTarget || !IsSettled(*to) || !IsSettled(mDrag->from))) to.reset();
  if (to == mDrag->to) return;
  VisBattlePrepareGrid& grid = *OpenPreparation()->battlePrepareGrid;
  if (mDrag->to) grid.Dehighlight(*mDrag->to);
  if (to) grid.Highlight(*to);
  mDrag->to = to;
}

void BattlePreparationOperatorHandler::OnPressUp(int fingerId, Vec2 screenPos, int touchCount) {
  EndOvertakenDrag();
  if (mDrag && mDrag->fingerId != fingerId) return;
  if (mDrag) {
    const bool isRefused = CurrentAs<DragGroupOperator>() && ArePathsUnlocked() && !UsableCellUnder(screenPos);
    if (isRefused) ui::ViewManager::RedMessage(data::Loc::Str(PathRefusal()));
    DropGroup();
  }
  MapInputHandler::OnPressUp(fingerId, screenPos, touchCount);
}

void BattlePreparationOperatorHandler::DropGroup() {
  const GroupDrag drag = *mDrag;
  ui::SFXManager::Instance().Play(CurrentAs<DragGroupPathOperator>() && !drag.to ? PathSound : UnselectSound);
  EndGroupDrag();
  // The hero menu may have sent a group to that cell while the finger rested on it.
  if (drag.to && IsSettled(*drag.to)) OpenPreparation()->SwapSlot(drag.from, *drag.to);
}

void BattlePreparationOperatorHandler::EndGroupDrag() {
  if (!mDrag) return;
  if (BattlePrepareManager* preparation = OpenPreparation(); preparation && preparation->SelectedCell() == mDrag->from)
    preparation->DropSelection();
  mDrag.reset();
  Rest();
}

void BattlePreparationOperatorHandler::OnClick(int, Vec2 screenPos, int) {
  BattlePrepareManager* preparation = OpenPreparation();
  if (!preparation || mDrag) return;
  const std::optional<int> cell = UsableCellUnder(screenPos);
  if (const std::optional<int> selected = preparation->SelectedCell()) {
    preparation->DropSelection();
    ui::SFXManager::Instance().Play(UnselectSound);
    if (cell && cell != selected && IsSettled(*cell)) preparation->SwapSlot(*selected, *cell);
  } else if (GroupOnCell(cell) && IsSettled(*cell)) {
    preparation->Select(*cell);
    ui::SFXManager::Instance().Play(SelectSound);
  }
}

void BattlePreparationTutorialHandler::OnPressDown(int fingerId, Vec2 screenPos, int touchCount) {
  if (touchCount == 1) mIsLessonCellPressed = UsableCellUnder(screenPos) == LessonCell;
  _currentOperator->OnPressDown(fingerId);
}

void BattlePreparationTutorialHandler::OnDragStart(int fingerId, Vec2, int touchCount) {
  const battle::UnitGroup* group = GroupOnCell(LessonCell);
  if (touchCount != 1 || !mIsLessonCellPressed || !group) return;
  OnDrawPathBegin.Raise();
  _currentOperator = std::make_unique<DragGroupPathOperator>(fingerId, *group);
}

void BattlePreparationTutorialHandler::OnDrag(int fingerId, Vec2, Vec2 deltaPos, int) {
  _currentOperator->OnDrag(fingerId, deltaPos);
}

void BattlePreparationTutorialHandler::OnPressUp(int fingerId, Vec2, int touchCount) {
  _currentOperator->OnPressUp(fingerId);
  if (touchCount != 1) return;
  const auto* drawing = dynamic_cast<DragGroupPathOperator*>(_currentOperator.get());
  if (drawing && drawing->path) OnDrawPathComplete.Raise(*drawing->path);
  Rest();
}

}  // namespace battlefield
