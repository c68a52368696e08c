// The four slots that a hero wears his spars in.
#pragma once
#include "engine/widgets/play_tween.h"
#include "features/heroes/spar/spar_displays.h"

namespace features {

class WidgetSparRefiningItem : public engine::Component {
 public:
  PART(engine::Button, buttonRefiningItem);  // on this object, which is what a dragged spar is dropped on
  PART(WidgetSparItemInfo, widgetSparItemInfo);
  PART(engine::Object, empty, limit, hightLight);
  PART(engine::Label, labelLimit, labelAttributes);
  PART(engine::PlayTween, particleDragEnd);

  // `index` from 1; `spar` is null for an empty slot.
  void SetInfo(int index, SparPtr spar);
  int Index() const { return mIndex; }
  bool Unlock() const { return spar::IsSlotUnlocked(mIndex); }
  const SparPtr& CurrentSpar() const { return mSpar; }
  bool CheckSlot(HeroSparType sparType) const { return spar::Fits(sparType, spar::SlotType(mIndex)); }

  // The slot glows while the player drags a spar that fits it.
  void DragStart(HeroSparType sparType) { hightLight->SetActive(Unlock() && CheckSlot(sparType)); }
  void DragOver() { hightLight->SetActive(false); }
  void PlayParticleDragEnd();  // a spar has just been set

 private:
  int mIndex = 1;
  SparPtr mSpar;
};

// The link between a slot and the emblem: dark, lit by a spar, or shining when all four slots are filled.
class WidgetSparRefiningSlotProgress : public engine::Component {
 public:
  PART(engine::Object, basic, hightLight, full);

  void SetValue(bool filled, bool allFilled);
};

}  // namespace features
