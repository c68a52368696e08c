/*
 * Spaces slots evenly on a circle and lends each to one unit at a time. BindUnit uses up the slots
 * that were never held, then takes from the queue that UnbindUnit fills. A ring without slots
 * answers every BindUnit with -1.
 */
#include "battle/units/encircle.h"

#include <algorithm>
#include <stdexcept>

#include "core/random.h"

namespace battle {

Encircle::Encircle(FVector2 center, FInt radius, int slotNum)
    : Center(center),
      mRadius(radius),
      mStep(slotNum > 0 ? FInt::TwoPIF / slotNum : 0),
      mSlotNum(std::max(slotNum, 0)) {}

int Encircle::GetRandomSlotIndex() const { return core::SyncRandom::Sync.Range(0, mSlotNum); }

FVector2 Encircle::GetSlotPosition(int slotIndex) const {
  const FInt angle = mStep * slotIndex;
  return Center + FVector2{mRadius * FInt::Sin(angle), mRadius * FInt::Cos(angle)};
}

int Encircle::BindUnit(const Unit& unit) {
  if (std::ssize(mBindings) == mSlotNum) return -1;
  if (std::ranges::count(mBindings, &unit, &std::pair<const Unit*, int>::first) > 0)
    throw std::runtime_error("A unit can hold only one slot of a ring");
  int slot;
  if (mNeverBound < mSlotNum) {
    slot = mNeverBound++;
  } else {
    // The queue cannot be empty here: the ring is not full and every slot has been held before, so
    // at least one was given back.
    slot = mFreedSlots.front();
    mFreedSlots.erase(mFreedSlots.begin());
  }
  mBindings.emplace_back(&unit, slot);
  return slot;
}

void Encircle::UnbindUnit(const Unit& unit) {
  const auto binding = std::ranges::find(mBindings, &unit, &std::pair<const Unit*, int>::first);
  if (binding == mBindings.end()) return;
  mFreedSlots.push_back(binding->second);
  mBindings.erase(binding);
}

}  // namespace battle
