#pragma once
#include <vector>

#include "battle/core/kinds.h"

namespace battle {

class Unit;

struct UnitGroupFormationSlot {
  FVector2 offset;      // with its jitter
  bool isBack = false;  // in the rearmost row, column or half ring
  Unit* unit = nullptr;
};

// The places of a group's members. Offsets are in the formation's own frame: the origin is the group's position and +X
// is its front. Troop slots lie at or behind the origin; the hero's slot, always the last one, lies in front of it.
//
// Making a formation draws two random numbers for each jittered slot, so the order of the slots is part of a battle's
// result.
class UnitGroupFormation {
 public:
  UnitGroupFormation() = default;  // no slots at all
  // A shape with at least `troopNum` troop slots, each moved by up to `biase` along both axes. Only Square and Wings,
  // which are the same, use `spaceY`. Throws std::runtime_error for a type that is no shape.
  UnitGroupFormation(EFormationType type, FInt spaceX, FInt spaceY, FInt biase, int troopNum);
  // A formation with random slots in a disc around the origin, where the hero stands.
  static UnitGroupFormation Random(FInt radius, FInt biase, int troopNum);
  static FVector2 DrawPointInDisc(FInt radius);  // two draws; points near the middle are likelier

  FVector2 Center() const { return mCenter; }
  FInt Width() const { return mWidth; }  // along X
  FInt Height() const { return mHeight; }
  int CellWidth() const;  // rounded up to whole cells
  int CellHeight() const;

  const std::vector<UnitGroupFormationSlot>& Slots() const { return mSlots; }
  int SlotNum() const { return static_cast<int>(mSlots.size()); }  // with the hero's
  const UnitGroupFormationSlot& HeroSlot() const { return mSlots.at(mSlots.size() - 1); }
  FVector2 GetOffsetPosition(int index) const { return mSlots.at(index).offset; }
  FVector2 FindOffsetPosition(const Unit& unit) const;  // of the unit's slot, also after its death

  // A hero takes the hero's slot and any other unit the first free troop slot, or a new one at the centre.
  void AddUnit(Unit& unit);
  void RemoveUnit(const Unit& unit);

 private:
  void BuildCone(FInt space, int troopNum);
  void BuildRhombus(FInt space, int troopNum);
  void BuildRound(FInt space, int troopNum);
  void BuildSquare(FInt stepX, FInt stepY, int troopNum);
  void AddSlot(FVector2 position, bool isBack);
  int SlotIndexOf(const Unit& unit) const;

  std::vector<UnitGroupFormationSlot> mSlots;
  FInt mBiase;
  FVector2 mCenter;
  FInt mWidth;
  FInt mHeight;
};

}  // namespace battle
