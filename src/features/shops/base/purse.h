// How much of an item the player has: the one counter of all screens. It follows his state by itself, and rolls to each
// new amount. On a label of any look, or as Widget/Shop/Purse with the parameter "item".
#pragma once
#include "engine/scene/tween.h"
#include "engine/widgets/images.h"
#include "engine/widgets/label.h"

namespace features {

class WidgetPurse : public engine::Component {
 public:
  PART(engine::Label, amount);
  OPTIONAL_PART(engine::Sprite, icon);
  int FIELD(item, 0);       // row of Item
  int FIELD(riseSound, 0);  // row of Sfx; 0: none

  void SetItem(int id);
  // Shows what a choice would leave, until the player's own amount changes or this is called without one.
  void Preview(std::optional<int> left);

  void Shown() override { SetItem(item); }  // only a change before the player's eyes rolls
  void Update() override;

 private:
  void Write(int shown);

  int mHeld = 0, mGoal = 0, mShown = 0;
  std::optional<int> mPreview;
  engine::Tween mRoll;
};

// The item's icon as a currency, or its usual one when it is none.
std::string PriceIcon(int currency);

}  // namespace features
