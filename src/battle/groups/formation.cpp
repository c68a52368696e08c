#include "battle/groups/formation.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "battle/units/unit.h"
#include "core/random.h"

namespace battle {

UnitGroupFormation::UnitGroupFormation(EFormationType type, FInt spaceX, FInt spaceY, FInt biase, int troopNum)
    : mBiase(biase) {
  constexpr FVector2 HeroOffset{4, 0};
  switch (type) {
    case EFormationType::Cone:
      BuildCone(spaceX, troopNum);
      break;
    case EFormationType::Rhombus:
      BuildRhombus(spaceX, troopNum);
      break;
    case EFormationType::Round:
      BuildRound(spaceX, troopNum);
      break;
    case EFormationType::Square:
    case EFormationType::Wings:
      BuildSquare(spaceX, spaceY, troopNum);
      break;
    default:
      throw std::runtime_error("unknow formation type");
  }
  mSlots.push_back({HeroOffset});
}

UnitGroupFormation UnitGroupFormation::Random(FInt radius, FInt biase, int troopNum) {
  UnitGroupFormation formation;
  formation.mBiase = biase;
  for (int i = 0; i < troopNum; ++i) formation.AddSlot(DrawPointInDisc(radius), false);
  formation.mSlots.push_back({});
  return formation;
}

FVector2 UnitGroupFormation::DrawPointInDisc(FInt radius) {
  const FInt distance = core::SyncRandom::Sync.Range(FInt::Zero, radius);
  const FInt angle = core::SyncRandom::Sync.Range(FInt::Zero, FInt::TwoPIF);
  return {distance * FInt::Cos(angle), distance * FInt::Sin(angle)};
}

void UnitGroupFormation::AddSlot(FVector2 position, bool isBack) {
  const FInt jitterX = core::SyncRandom::Sync.Range(-mBiase, mBiase);
  const FInt jitterY = core::SyncRandom::Sync.Range(-mBiase, mBiase);
  mSlots.push_back({position + FVector2{jitterX, jitterY}, isBack});
}

// A wedge of equilateral triangles. Its tip is the origin and has no jitter; each row runs from +Y to -Y.
void UnitGroupFormation::BuildCone(FInt space, int troopNum) {
  int rows = 0;
  while (rows * (rows + 1) / 2 < troopNum) ++rows;
  const FVector2 left{-space * 0.866_fi, space * FInt::_0_5};
  const FVector2 right{-space * 0.866_fi, -space * FInt::_0_5};
  mSlots.push_back({.isBack = rows <= 1});
  for (int row = 1; row < rows; ++row)
    for (int i = 0; i <= row; ++i) AddSlot(left * (row - i) + right * i, row == rows - 1);
  mWidth = mHeight = rows * space;
  mCenter = {-space * (rows - 1) / 2, 0};
}

// A square grid that stands on a corner. It grows by its two rear edges, which are filled in turn from their outer
// ends.
void UnitGroupFormation::BuildRhombus(FInt space, int troopNum) {
  int size = 0;
  while (size * size < troopNum) ++size;
  const FInt sqrt2 = FInt::Sqrt(2);
  const FInt step = space / sqrt2;
  const auto add = [&](int left, int right) {
    AddSlot({-space - step * (left + right), step * (left - right)}, std::max(left, right) >= size - 1);
  };
  add(0, 0);
  for (int edge = 1; edge < size; ++edge) {
    for (int i = 0; i < edge; ++i) {
      add(edge, i);
      add(i, edge);
    }
    add(edge, edge);
  }
  mWidth = mHeight = size * space * sqrt2;
  mCenter = {-size * space / sqrt2, 0};
}

// One slot in the middle, and rings of 6, 13, 20, 27 ... slots around it.
void UnitGroupFormation::BuildRound(FInt space, int troopNum) {
  const auto slotsOfRing = [](int ring) { return 7 * ring - 1; };
  int rings = 0;
  for (int slots = 1; slots < troopNum; slots += slotsOfRing(rings)) ++rings;
  mCenter = {-(rings + 1) * space, 0};
  mWidth = mHeight = (rings + 1) * space * 2;
  AddSlot(mCenter, false);
  for (int ring = 1; ring <= rings; ++ring) {
    const FInt step = FInt::TwoPIF / slotsOfRing(ring);
    for (int i = 0; i < slotsOfRing(ring); ++i) {
      const FInt angle = step * i;
      const bool isBack = ring == rings && angle >= FInt::PIOver2 && angle <= FInt::PI + FInt::PIOver2;
      AddSlot(mCenter + FVector2{FInt::Cos(angle), FInt::Sin(angle)} * space * ring, isBack);
    }
  }
}

// Columns from the front to the back, each from +Y to -Y.
void UnitGroupFormation::BuildSquare(FInt stepX, FInt stepY, int troopNum) {
  const int maxRows = troopNum <= 5 ? 5 : troopNum <= 16 ? 4 : troopNum <= 25 ? 5 : troopNum <= 36 ? 6 : 7;
  const int columns = (troopNum + maxRows - 1) / maxRows;
  const int rows = columns == 1 ? troopNum : maxRows;
  const FInt top = stepY * (rows - 1) / 2;
  for (int column = 0; column < columns; ++column)
    for (int row = 0; row < rows; ++row) AddSlot({-column * stepX, top - row * stepY}, column == columns - 1);
  mWidth = columns * stepX;
  mHeight = rows * stepY;
  mCenter = {-stepX * (columns - 1) / 2, 0};
}

int UnitGroupFormation::CellWidth() const { return static_cast<int>(std::ceil(mWidth.ToFloat())); }
int UnitGroupFormation::CellHeight() const { return static_cast<int>(std::ceil(mHeight.ToFloat())); }

int UnitGroupFormation::SlotIndexOf(const Unit& unit) const {
  return unit.IsHero() ? SlotNum() - 1 : unit.FormationSlot;
}

FVector2 UnitGroupFormation::FindOffsetPosition(const Unit& unit) const { return GetOffsetPosition(SlotIndexOf(unit)); }

void UnitGroupFormation::AddUnit(Unit& unit) {
  if (mSlots.empty()) throw std::runtime_error("The formation has no shape yet");
  if (!unit.IsHero()) {
    const auto heroSlot = mSlots.end() - 1;
    const auto free = std::find_if(mSlots.begin(), heroSlot, [](const auto& slot) { return !slot.unit; });
    unit.FormationSlot = static_cast<int>(free - mSlots.begin());
    if (free == heroSlot) mSlots.insert(heroSlot, {mCenter});
  }
  mSlots[SlotIndexOf(unit)].unit = &unit;
}

void UnitGroupFormation::RemoveUnit(const Unit& unit) {
  const auto slot = std::ranges::find(mSlots, &unit, &UnitGroupFormationSlot::unit);
  if (slot != mSlots.end()) slot->unit = nullptr;
}

}  // namespace battle
