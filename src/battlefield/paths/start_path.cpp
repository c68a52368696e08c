/*
 * Lets the player draw the way a group takes when the battle starts. The manager keeps one strip
 * for each group id; a strip takes points through FeedPoint, which begins the line, extends it and
 * ends it at the border or at an enemy group. AddStartPaths finally converts the strips into the
 * point lists for the battle.
 */
#include "battlefield/paths/start_path.h"

#include "battle/map/map_helper.h"
#include "battle/run/arrangement.h"
#include "battlefield/ground/vis_battle_map.h"
#include "battlefield/stage.h"

namespace battlefield {

using battle::BattleGroup;
using battle::MapHelper;
using core::FInt;
using core::FVector2;

COMPONENT(battlefield::GroupBattleStartMovingPath, engine::Component)
COMPONENT(battlefield::GroupBattleStartMovingPathManager, engine::Component)

std::optional<FVector2> ClipAtBorder(FVector2 from, FVector2 to, int mapWidth, int mapHeight) {
  // Half of Border is kept free at each edge. If it were 10 on a map 100 wide, x could run from 5
  // to 95, and 98 would be clamped to 95. An empty result means that the point needed no clipping.
  constexpr int Border = battle::MapSettings::BroadWidth;
  const FVector2 clamped = {std::clamp<FInt>(to.X, Border / 2, mapWidth - Border / 2),
                            std::clamp<FInt>(to.Y, Border / 2, mapHeight - Border / 2)};
  if (clamped == to) return {};
  // For steps shorter than about 3.2 units the clamped point is used without looking for the
  // crossing.
  if ((to - from).SqrMagnitude() < 10) return clamped;
  const core::Box2D area({mapWidth / 2, mapHeight / 2}, mapWidth - Border, mapHeight - Border);
  const std::vector<FVector2> crossings = area.Intersect(from, to);
  return crossings.empty() ? clamped : crossings.front();  // there is none when `from` lies on the border
}

void GroupBattleStartMovingPath::Init(const BattleGroup& fromGroup) {
  mFromGroup = &fromGroup;
  ChangeStyle(EArrowStripStyle::Green);
}

void GroupBattleStartMovingPath::ChangeStyle(EArrowStripStyle style) {
  arrowStrip->ChangeStyle(style);
  arcStrip->ChangeStyle(style);
}

void GroupBattleStartMovingPath::FeedPoint(FVector2 mapPos) {
  // This test also protects a long-range group's arc: TakeTarget clears the drawn line, so its
  // length is 0 again, and a further point would otherwise begin a new line.
  if (mHasEnded) return;
  if (arrowStrip->Line().TotalLength() > 0)
    Extend(mapPos);
  else if (!mFromGroup->TouchBox().IsIntersect(mapPos))
    Begin(mapPos);
}

// The first stretch runs from the group's centre. It is clipped but neither ends the line nor
// looks for enemies; both start with the next point, in Extend.
void GroupBattleStartMovingPath::Begin(FVector2 mapPos) {
  const FVector2 centre = mFromGroup->GroupCenter();
  const auto clipped = ClipAtBorder(centre, mapPos, MapHelper::MapWidth(), MapHelper::MapHeight());
  arrowStrip->FeedPoint(FVector2::ToVector2(centre));
  arrowStrip->FeedPoint(FVector2::ToVector2(clipped.value_or(mapPos)));
}

void GroupBattleStartMovingPath::Extend(FVector2 mapPos) {
  const FVector2 end = FVector2::FromVector2(LineEnd());
  if (const auto clipped = ClipAtBorder(end, mapPos, MapHelper::MapWidth(), MapHelper::MapHeight())) {
    mapPos = *clipped;
    mHasEnded = true;
    if (const Stage* stage = Stage::Find()) stage->Map().DisplayMapBroad(1);
  }

  // Clipping comes first, so enemies are sought only on the part of the step inside the border.
  // The line then stops where it touches the group, not at the finger.
  const auto [target, touch] = battle::FirstTouched(mFromGroup->EnemySide, end, mapPos);
  arrowStrip->FeedPoint(FVector2::ToVector2(target ? touch : mapPos));
  if (target) TakeTarget(*target);
}

void GroupBattleStartMovingPath::TakeTarget(const BattleGroup& target) {
  mToGroup = &target;
  mHasEnded = true;
  target.ShowSelectedCircle();
  if (!mFromGroup->IsLongRange) return;
  // Long-range groups do not walk to the target, so an arc between the two centres replaces the
  // drawn line.
  arrowStrip->Clear();
  arcStrip->FeedPoint(FVector2::ToVector2(mFromGroup->GroupCenter()));
  arcStrip->FeedPoint(FVector2::ToVector2(target.GroupCenter()));
}

std::vector<FVector2> GroupBattleStartMovingPath::ConvertToPointList() const {
  // No drawn line means either a long-range target, given as two points, or a group without a
  // path, given as its own position.
  if (arrowStrip->Line().TotalLength() == 0) {
    if (mToGroup) return {mFromGroup->MapPos(), mToGroup->GroupCenter()};
    return {mFromGroup->MapPos()};
  }
  std::vector<FVector2> points;
  for (const engine::Vec2 point : arrowStrip->Line().EvenPoints()) points.push_back(FVector2::FromVector2(point));
  // The even points are followed by the exact end of the line, where the border or the target
  // stopped it.
  points.push_back(FVector2::FromVector2(LineEnd()));
  return points;
}

std::vector<engine::Vec2> GroupBattleStartMovingPath::ConvertToWorldPointList() const {
  std::vector<engine::Vec2> points;
  for (const FVector2 point : ConvertToPointList()) points.push_back(FVector2::ToVector2(point));
  return points;
}

GroupBattleStartMovingPath& GroupBattleStartMovingPathManager::CreatePathStrip(const BattleGroup& group,
                                                                               EArrowStripStyle style) {
  // Destroys the group's earlier strip, which would otherwise stay on screen with no entry in the
  // map.
  RemovePathStrip(group.Id);
  auto& path = pathTemplate.Make<GroupBattleStartMovingPath>(&GetObject());
  path.Init(group);
  path.ChangeStyle(style);
  mPaths[group.Id] = &path;
  return path;
}

GroupBattleStartMovingPath* GroupBattleStartMovingPathManager::FindPathStrip(int groupId) const {
  const auto path = mPaths.find(groupId);
  return path != mPaths.end() ? path->second.Get() : nullptr;
}

void GroupBattleStartMovingPathManager::RemovePathStrip(int groupId) {
  if (GroupBattleStartMovingPath* path = FindPathStrip(groupId)) path->GetObject().DestroyNow();
  mPaths.erase(groupId);
}

void GroupBattleStartMovingPathManager::RemoveAllStrip() {
  GetObject().DestroyChildrenNow();
  mPaths.clear();
}

void GroupBattleStartMovingPathManager::AddStartPaths(battle::StartPaths& paths) {
  for (const auto& [groupId, path] : mPaths) {
    // Fake strips are drawn but never reach the battle. A path without a target carries the id -1.
    if (path->isFake) continue;
    paths[groupId] = {path->TargetGroup() ? path->TargetGroup()->Id : -1, path->ConvertToPointList()};
  }
}

void GroupBattleStartMovingPathManager::ShowPaths(bool shown) {
  for (const auto& [groupId, path] : mPaths) path->Show(shown);
}

}  // namespace battlefield
