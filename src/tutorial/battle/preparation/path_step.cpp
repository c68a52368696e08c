#include "tutorial/battle/preparation/path_step.h"

#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battlefield/preparation/battle_prepare_manager.h"
#include "battlefield/preparation/preparation_input.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/TutorialText.h"
#include "engine/draw/camera.h"
#include "tutorial/overlay/preparation_path.h"
#include "ui/view_manager.h"

namespace tutorial {

using battlefield::BattlePreparationTutorialHandler;
using engine::Vec2;

static const battle::UnitGroup* TroopOfPathLesson() {
  return battlefield::BattlePrepareManager::CellOf(BattlePreparationTutorialHandler::LessonCell).group;
}

float PresetPath::Length() const {
  float length = 0;
  Vec2 last = start;
  // The exchange returns the old `last` and stores the new one, so each leg is measured from the
  // point before it. From (0, 0) by (30, 40) to (30, 90) that is 50 + 50 = 100.
  for (const Vec2 point : wayPoints) length += glm::distance(std::exchange(last, point), point);
  return length;
}

bool PresetPath::IsFollowedBy(std::span<const Vec2> drawn, float drawnLength) const {
  constexpr float Shortest = 0.7f, Longest = 1.3f, Near = 10;
  if (drawnLength <= Shortest * Length() || drawnLength >= Longest * Length()) return false;
  // A path of 100 accepts lines between 70 and 130 long. Each drawn point can pass one way point
  // at most, so the order is kept, and a line with fewer points than way points fails.
  auto next = wayPoints.begin();
  for (const Vec2 point : drawn)
    if (next != wayPoints.end() && glm::distance(point, *next) <= Near) ++next;
  return next == wayPoints.end();
}

void BattleActionPreparationDragPath::Enter() {
  StartingAction::Enter();
  for (const battle::BattleGroup* group : battle::BattleGroupManager::Find(battle::Side::Ai)) {
    if (group->ArmyType != battle::EArmyType::Ranged) continue;
    // The group with the greatest X counts as the foremost; among equals the first one found
    // stays.
    if (!mTargetArchGroup || group->MapPos().X > mTargetArchGroup->MapPos().X) mTargetArchGroup = group;
  }
}

void BattleActionPreparationDragPath::Update() {
  if (mToShowPath.Tick()) Demonstrate();
  if (!mToDialog.Tick()) return;
  if (mTargetArchGroup && TroopOfPathLesson())
    mGuide->ShowDialog(data::ERId::TUTORIAL_DIALOG_LINE, {this, &BattleActionPreparationDragPath::OnLineStart},
                       {this, &BattleActionPreparationDragPath::OnLineEnd});
  else
    SayReadyAndWaitClickOnStart();
}

void BattleActionPreparationDragPath::OnLineStart(int index) {
  if (index != 1) return;
  const auto& cell = battlefield::BattlePrepareManager::CellOf(BattlePreparationTutorialHandler::LessonCell);
  const core::FVector2 middle = cell.range.CenterPosition();
  mGuide->KeepClearOf(BattleTutorialPreparationPath::WayFrom({middle.X.ToFloat(), middle.Y.ToFloat()}));
}

void BattleActionPreparationDragPath::OnLineEnd(int index) {
  if (index == 1) {
    CatchAllTaps(false);
    mToShowPath = 20;
  }
  if (index == 2) WaitClickOnStart();
}

void BattleActionPreparationDragPath::Demonstrate() {
  const battle::UnitGroup& troop = *TroopOfPathLesson();
  // While the troop is still walking, this tries again in the next step, since the path is laid
  // out from where the troop stands.
  if (!battlefield::BattlePrepareManager::HasArrived(troop)) {
    mToShowPath = 1;
    return;
  }
  mDemonstration = &BattleTutorialPreparationPath::Make();
  mPreset.start = {troop.MapPos().X.ToFloat(), troop.MapPos().Y.ToFloat()};
  // Route points are offsets from the troop, with z as the map's y: for a troop at (10, 5), the
  // route point (4, 0, 6) becomes (14, 11).
  for (const engine::Vec3 point : mDemonstration->route->points)
    mPreset.wayPoints.push_back(mPreset.start + Vec2(point.x, point.z));
  mGuide->ShowHand(mGuide->SpotOf(troop.MapPos()));
  mDemonstration->InitDragPath(mGuide->LendHand(), mPreset.start);

  // This must come before the cast, which throws if the handler in place is of another type.
  SetFieldInput(ui::EInputOperatorHandlerKind::TutorialBattlePreparation);
  auto& input = dynamic_cast<BattlePreparationTutorialHandler&>(*ui::PlayerInputHandler::Instance().handler);
  input.OnDrawPathBegin.Add(mDemonstration.Get(), &BattleTutorialPreparationPath::Hide);
  input.OnDrawPathComplete.Add(this, &BattleActionPreparationDragPath::HandleDrawPathComplete);
}

void BattleActionPreparationDragPath::RemoveDemonstration() {
  // The member is emptied first, so the destructor can call this again after a right path without
  // destroying anything twice.
  if (const auto demonstration = std::exchange(mDemonstration, {})) demonstration->GetObject().DestroyNow();
}

void BattleActionPreparationDragPath::HandleDrawPathComplete(battlefield::GroupBattleStartMovingPath& path) {
  if (path.TargetGroup() == mTargetArchGroup &&
      mPreset.IsFollowedBy(path.ConvertToWorldPointList(), path.arrowStrip->Line().TotalLength()))
    return OnDrawRightPath();
  battlefield::GroupBattleStartMovingPathManager::Instance().RemoveAllStrip();
  mDemonstration->Show();
  ui::ViewManager::RedMessage(data::Loc::Str(data::ERId::LOC_WARNING_DRAW_LINE));
}

void BattleActionPreparationDragPath::OnDrawRightPath() {
  CatchAllTaps(true);
  RemoveDemonstration();
  mGuide->HideHand();
  mGuide->NextDialog();
  SetFieldInput(ui::EInputOperatorHandlerKind::None);
}

std::vector<Vec2> BattleActionPreparationDragPath::WantedOnField() const {
  if (!mDemonstration) return {};
  constexpr int PointsInLeg = 4;
  const auto onScreen = [](Vec2 map) { return Vec2(engine::Camera::Main()->WorldToScreen({map.x, 0, map.y})); };
  std::vector<Vec2> points{onScreen(mPreset.start)};
  Vec2 last = mPreset.start;
  for (const Vec2 next : mPreset.wayPoints) {
    // Four points a leg make the touch follow the line: two way points give 1 + 2 * 4 = 9 points,
    // which `obey lesson` sends as a press, moves and a release.
    for (int i = 1; i <= PointsInLeg; ++i) points.push_back(onScreen(engine::Lerp(last, next, float(i) / PointsInLeg)));
    last = next;
  }
  return points;
}

}  // namespace tutorial
