// The player's skill points, as a row of slots and as a number. These widgets only show them; battle::TeamData holds
// them.
#pragma once
#include <vector>

#include "engine/scene/templates.h"
#include "engine/widgets/interface_tween.h"
#include "engine/widgets/label.h"

namespace battlefield {

class WidgetSkillPointSlot : public engine::Component {
 public:
  PART(engine::Sprite, normal, addictive, flash);
  PART(engine::InterfaceTween, flashTween, fxTweener1, fxTweener2);  // each hides its object when it ends
  float FIELD(totalLightTweenLength, 5);                             // seconds between two waves of light

  int index = 0;
  bool isLock = false;  // a hero's soul is flying to this slot

  void Active();
  void Inactive();
  bool IsLit() const { return addictive->GetObject().ActiveSelf(); }
  // Returns the phase of the wave of light for this slot, from 0 to 1. Neighbours are a 25th apart, whenever they were
  // lit.
  float LightPhase() const;
  // Returns the point of the world, at that height, that lies behind the slot on the screen.
  engine::Vec3 ConvertToWorldPosition(float height) const;

  void Created() override;
  void Update() override;
};

class WidgetSkillPointList : public engine::Component {
 public:
  static constexpr int SlotCount = 15;

  engine::Template FIELD(slotTemplate);
  PART(engine::Object, skillPointsGrid);
  PART(engine::Label, manaText);
  PART(engine::InterfaceTween, lightTween);  // flashes when the number changes

  std::vector<engine::Ref<WidgetSkillPointSlot>> slots;  // from the left

  int SkillPoint() const { return mSkillPoint; }  // as shown: never above the maximum
  void Reset();
  void UpdateSkillPoint(int value);
  // Skips `startCount` dark slots, and returns the first one after them to which no soul is flying. Null when there is
  // none.
  WidgetSkillPointSlot* GetEmptySkillPointSlot(int startCount) const;

  void Created() override;

 private:
  int mSkillPoint = 0;
};

// Returns how full the line below the slots is after so many steps, 0 to 1. It stays full for the first 7 % of each
// point's time, so that the player sees it arrive. `period` is the steps of one point, above 0.
float TimelineFill(int steps, int period);

}  // namespace battlefield
