/*
 * Shows the cells on which groups can stand, and fades their grey, green and selected frames in
 * and out. Each cell view owns three tweens that run from visible to transparent, so Forward hides
 * a frame and Backward shows it. The grid maps cell ids to views; Init fills this map and has to
 * run before a cell is addressed by id.
 */
#include "battlefield/preparation/vis_battle_prepare_grid.h"

#include "battle/map/map_helper.h"

namespace battlefield {

COMPONENT(battlefield::VisBattlePrepareCellGrid, engine::Component)
COMPONENT(battlefield::VisBattlePrepareGrid, engine::Component)

static engine::Tween FadedOut(engine::Sprite2D& sprite) {
  engine::Tween fade = engine::CountTo(&sprite, sprite.colour, sprite.colour.WithAlpha(0), 0.25f,
                                       [&sprite](engine::Colour colour) { sprite.colour = colour; });
  // Jumps to the transparent end, so a frame starts hidden and the first Backward fades it in.
  fade.Complete();
  return fade;
}

void VisBattlePrepareCellGrid::Created() {
  mInactiveFade = FadedOut(*inactiveGrid);
  mActiveFade = FadedOut(*activeGrid);
  mSelectedFade = FadedOut(*selectedGrid);
}

void VisBattlePrepareCellGrid::ChangeToInactive() {
  mInactiveFade.Backward();
  mActiveFade.Forward();
}

void VisBattlePrepareCellGrid::ChangeToActive() {
  mInactiveFade.Forward();
  mActiveFade.Backward();
}

void VisBattlePrepareCellGrid::ChangeToClear() {
  // Leaves the green frame showing; only the selection goes.
  ChangeToActive();
  Unselected();
}

void VisBattlePrepareGrid::Init(const battle::BattlePrepareGrid& data) {
  // Clears the old views first, so that a repeated Init does not double them.
  Deinit();
  for (const battle::BattlePrepareGrid::Cell& cell : data.Cells) {
    // Disabled cells get no view, so UsableCell throws for their ids.
    if (cell.disabled) continue;
    auto& view = cellTemplate.Make<VisBattlePrepareCellGrid>(&GetObject());
    view.GetObject().name = fmt::format("cell_{}", cell.id);
    view.GetObject().SetWorldPosition(battle::MapHelper::MapToWorld(cell.range.CenterPosition()));
    mUsableCells[cell.id] = &view;
  }
}

void VisBattlePrepareGrid::Deinit() {
  GetObject().DestroyChildrenNow();
  mUsableCells.clear();
}

void VisBattlePrepareGrid::ShowGreyGrids() {
  for (const auto& [id, cell] : mUsableCells) {
    cell->ChangeToInactive();
    cell->Unselected();
  }
}

void VisBattlePrepareGrid::ShowGreenGrids() {
  // Selection is left alone here, whereas ShowGreyGrids removes it.
  for (const auto& [id, cell] : mUsableCells) cell->ChangeToActive();
}

void VisBattlePrepareGrid::HightLightTutorial(int id) {
  // An unknown id throws here, before anything has changed.
  UsableCell(id, "select").selectedGrid->name = "ui_StandAreaBox_Selected_2";
  Highlight(id);
}

VisBattlePrepareCellGrid& VisBattlePrepareGrid::UsableCell(int id, std::string_view action) const {
  const auto cell = mUsableCells.find(id);
  if (cell == mUsableCells.end()) throw std::runtime_error(fmt::format("Can not {} active grid {}", action, id));
  return *cell->second;
}

}  // namespace battlefield
