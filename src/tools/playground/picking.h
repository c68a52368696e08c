// What the playground's modes share to find and hold what is under the pointer.
#pragma once
#include <vector>

#include "battle/core/kinds.h"
#include "battle/presentation.h"
#include "engine/base/maths.h"

namespace battle {
class BattleGroup;
class Unit;
class UnitGroup;
}  // namespace battle

namespace tools {

// Counts the playground's restarts, each of which releases the battle's memory.
inline int battleGeneration = 0;

// A unit or group that a mode keeps. It reads as null after a restart.
template <class T>
class Held {
 public:
  Held(T* target = nullptr) : mTarget(target), mGeneration(battleGeneration) {}
  T* Get() const { return mGeneration == battleGeneration ? mTarget : nullptr; }
  operator T*() const { return Get(); }
  T* operator->() const { return Get(); }

 private:
  T* mTarget;
  int mGeneration;
};

// The map point under the pointer; above the horizon, the last one. The simulation's pointerMapPos follows it.
core::FVector2 PointerOnMap();
// MapToScreen() gives screen points from the lower left, or BehindTheCamera.
constexpr engine::Vec2 BehindTheCamera{-1e5f, -1e5f};
engine::Vec2 MapToScreen(core::FVector2 mapPos);

// Each gives the first in the managers' order, or null.
battle::Unit* GetUnitByCollider(core::FVector2 position, battle::ETeamSide side = battle::ETeamSide::All);
battle::Unit* GetUnitByMapPosition(core::FVector2 position);        // by its perception circle
battle::UnitGroup* GetGroupByMapPosition(core::FVector2 position);  // by its bounding box

// The box that a drag with the left button draws on the screen.
class RubberBand {
 public:
  void Press();
  void Drag();
  bool Release();                            // true when it ends a drag
  std::vector<battle::Unit*> Units() const;  // those inside it, also after Release()
  void Draw() const;                         // from DrawGUI(); nothing unless it is being dragged

 private:
  engine::Vec2 mStart{0}, mEnd{0};
  bool mIsDown = false, mIsDragging = false;
};

// Puts the map's enemy troops on their slots, where they stand idle, and shows the whole map from above. The result
// has each group with the id of its troop, in the order of the slots.
struct DeployedGroup {
  int troopId;
  battle::BattleGroup* group;
};
std::vector<DeployedGroup> DeployEnemies();

void LookAt(core::FVector2 mapPos, float distance);  // moves the camera at once

// Paints the living ones. White is their own look.
constexpr battle::Tint Untinted{1, 1, 1}, RedTint{1, 0, 0}, GreenTint{0, 1, 0}, BlueTint{0, 0, 1};
void TintUnits(const std::vector<battle::Unit*>& units, battle::Tint tint);

}  // namespace tools
