// The path that the player draws for one of his groups. The group marches along it when the fight begins. The path
// stays inside the playable area and ends at the first enemy it touches, who becomes the group's preferred target.
#pragma once
#include <map>

#include "battle/groups/battle_group.h"
#include "battlefield/flow/battle_part.h"
#include "battlefield/paths/arrow_strip.h"
#include "engine/scene/singleton.h"
#include "engine/scene/templates.h"

namespace battlefield {

// Returns where the line from `from` to `to` leaves the playable area of a map of that size, or none when `to` lies
// inside.
std::optional<core::FVector2> ClipAtBorder(core::FVector2 from, core::FVector2 to, int mapWidth, int mapHeight);

class GroupBattleStartMovingPath : public engine::Component {
 public:
  PART(DraggableArrowStrip, arrowStrip);
  PART(ArcArrowStrip, arcStrip);  // replaces the line when shooters get a target

  bool isFake = false;  // only shows what the group does without a path

  void Init(const battle::BattleGroup& fromGroup);
  void ChangeStyle(EArrowStripStyle style);
  void FeedPoint(core::FVector2 mapPos);

  bool HasEnded() const { return mHasEnded; }  // the path has reached a target or the border, and takes no more points
  const battle::BattleGroup* TargetGroup() const { return mToGroup; }
  std::vector<core::FVector2> ConvertToPointList() const;
  std::vector<engine::Vec2> ConvertToWorldPointList() const;  // the world's x and z

 private:
  void Begin(core::FVector2 mapPos);
  void Extend(core::FVector2 mapPos);
  void TakeTarget(const battle::BattleGroup& target);
  engine::Vec2 LineEnd() const { return arrowStrip->Line().Curves().back().back(); }

  const battle::BattleGroup* mFromGroup = nullptr;
  const battle::BattleGroup* mToGroup = nullptr;
  bool mHasEnded = false;
};

// Keeps one path at most for each group, and hands them to the battle at its start. They are hidden when the
// countdown begins.
class GroupBattleStartMovingPathManager : public engine::SceneSingleton<GroupBattleStartMovingPathManager>,
                                          public BattlePart {
 public:
  engine::Template FIELD(pathTemplate);

  // Makes a new path, in place of the group's old one.
  GroupBattleStartMovingPath& CreatePathStrip(const battle::BattleGroup& group, EArrowStripStyle style);
  GroupBattleStartMovingPath* FindPathStrip(int groupId) const;  // null when the group has none
  void RemovePathStrip(int groupId);
  void RemoveAllStrip();

  void OnBattlePreparationStart() override { RemoveAllStrip(); }
  void OnStartPlayCutScene() override { ShowPaths(false); }
  void OnEndPlayCutScene() override { ShowPaths(true); }
  void AddStartPaths(battle::StartPaths& paths) override;
  void OnStartBattle() override { ShowPaths(false); }
  void OnDeinitBattle() override { RemoveAllStrip(); }

 private:
  void ShowPaths(bool shown);

  std::map<int, engine::Ref<GroupBattleStartMovingPath>> mPaths;  // by group id
};

}  // namespace battlefield
