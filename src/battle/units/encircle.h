#pragma once
#include <utility>
#include <vector>

#include "battle/core/kinds.h"

namespace battle {

class Unit;

// A ring of attack slots around a unit or tower, so that its attackers spread around it. Slot 0 lies straight up from
// the centre, and the others follow clockwise. The owner moves the centre along.
class Encircle {
 public:
  Encircle() = default;
  Encircle(FVector2 center, FInt radius, int slotNum);

  FVector2 Center;

  int GetRandomSlotIndex() const;  // draws one random number
  FVector2 GetSlotPosition(int slotIndex) const;

  // Gives the unit the slot that has been free longest, and returns it, or -1 when all are taken. Throws if the unit
  // has a slot already.
  int BindUnit(const Unit& unit);
  void UnbindUnit(const Unit& unit);

 private:
  FInt mRadius;
  FInt mStep;  // radians from slot to slot
  int mSlotNum = 0;
  int mNeverBound = 0;  // the first slot that no unit has held yet
  std::vector<std::pair<const Unit*, int>> mBindings;
  std::vector<int> mFreedSlots;  // the oldest first
};

}  // namespace battle
