// A group as the player moves it before the fight: a rectangle of whole map cells that moves with all its members. The
// size is fixed when the wrapper is made; the position is read from the group each time.
#pragma once
#include "battle/map/cells.h"

namespace battle {

class BattleGroup;

class PrepareGroup {
 public:
  explicit PrepareGroup(BattleGroup& group);

  BattleGroup& Group() const { return *mGroup; }
  int BoundingWidth() const { return mWidth; }  // along X, with room for the hero
  int BoundingHeight() const { return mHeight; }
  FVector2 OffsetCenter() const { return mOffsetCenter; }  // from the formation's centre to the rectangle's
  FVector2 BoundingCenter() const;
  FVector2 BoundingBottomLeft() const { return BoundingCenter() - HalfSize(); }
  FVector2 BoundingTopRight() const { return BoundingCenter() + HalfSize(); }
  FVector2 BoundingTopLeft() const { return {BoundingBottomLeft().X, BoundingTopRight().Y}; }
  FVector2 BoundingBottomRight() const { return {BoundingTopRight().X, BoundingBottomLeft().Y}; }
  CellRange BoundingCellRange() const;

  FVector2 MapPos() const;
  void SetMapPos(FVector2 position);  // puts the members on their slots at once

  // Returns the cell whose corner is nearest to the bottom left of the rectangle; halves go to the even neighbour.
  CellCoord TryToGetSnapToNearestGridBottomLeft() const;
  FVector2 SnapToNearestGrid();  // moves the group there; throws for a tower

 private:
  FVector2 HalfSize() const { return FVector2{mWidth, mHeight} / 2; }

  BattleGroup* mGroup;
  int mWidth = 0, mHeight = 0;
  FVector2 mOffsetCenter;
};

}  // namespace battle
