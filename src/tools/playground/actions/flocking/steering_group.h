// The soldiers of several groups, whose pushes on each other are worked out together. The sums move nobody. The
// playground steps the manager; a battle does not.
#pragma once
#include <map>
#include <vector>

#include "battle/groups/unit_group.h"

namespace battle {

class SteeringGroup final : public ISteeringGroup {
 public:
  explicit SteeringGroup(int id) : Id(id) {}

  const std::vector<Unit*>& UnitList() const { return mUnits; }  // without heroes
  int CharacterNum() const { return static_cast<int>(mUnits.size()); }
  bool ContainsGroup(const UnitGroup& group) const;
  void SetActive(bool isActive) { mIsActive = isActive; }

  // These leave UnitGroup::SteeringGroup as it is; Deinit clears it.
  void AddGroup(UnitGroup& group);
  void RemoveGroup(UnitGroup& group) override;
  void AddUnit(Unit& unit) { mUnits.push_back(&unit); }
  void RemoveUnit(Unit& unit) override;
  void Deinit();

  void GameUpdate() { XXXUpdateSeparationForce(); }
  void CleanForce() { mForces.clear(); }
  FVector2 ForceOn(const Unit& unit) const;  // the sum since the last CleanForce()

  // Three ways to push apart units whose perception circles overlap. They work only while the group is active.
  void XXXUpdateSeparationForce();   // each pair once, by its overlap
  void UpdateSeparationForce();      // by the same amount at any distance
  void XXXUpdateSeparationForce2();  // each unit by everybody around it, of whatever group or side
  void UpdateCohesionForce();        // pulls every member towards the centre of its own group

  const int Id;

 private:
  void PushApart(const Unit& a, const Unit& b, FVector2 forceOnA);

  std::vector<Unit*> mUnits;
  std::vector<UnitGroup*> mGroups;
  std::map<const Unit*, FVector2> mForces;
  bool mIsActive = false;
};

// Steering groups are battle memory, and the manager forgets them when that is released.
struct SteeringGroupManager {
  static void Init() { mCurrentUsedId = 0; }
  static void Deinit();  // forgets the steering groups; their members still refer to them

  static SteeringGroup& Create(UnitGroup& group);
  static SteeringGroup& Of(UnitGroup& group);  // made when it is first asked for
  // Moves the group into `steeringGroup`. The one that it leaves is forgotten when it has no units any more.
  static SteeringGroup& Merge(SteeringGroup& steeringGroup, UnitGroup& group);
  static void Remove(SteeringGroup& steeringGroup);
  static int Count() { return static_cast<int>(mSteeringGroups.size()); }

  static void GameUpdate();       // after the groups' step
  static void LaterGameUpdate();  // clears the forces

 private:
  static inline std::vector<SteeringGroup*> mSteeringGroups;
  static inline int mCurrentUsedId = 0;
};

}  // namespace battle
