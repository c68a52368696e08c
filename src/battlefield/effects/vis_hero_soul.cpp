/*
 * Carries a soul from its start to a slot, with progress taken from the count of battle steps and
 * not from frame time. Init() locks the slot, and LateUpdate() moves the soul until it arrives,
 * then unlocks the slot and lets the painter run on until the object is destroyed.
 */
#include "battlefield/effects/vis_hero_soul.h"

#include "battle/core/battle_data.h"

COMPONENT(battlefield::VisHeroSoul, engine::Component)

namespace battlefield {

using engine::Vec3;

void VisHeroSoul::Init(Vec3 start, float seconds, WidgetSkillPointSlot& slot, int curveIndex) {
  mHeightCureve = heightCureves.at(static_cast<size_t>(curveIndex));
  mStart = start;
  mDuration = seconds;
  mFirstStep = battle::BattleData::TotalFrameCount;
  mFactor.Jump(Vec3(0));
  mSlot = &slot;
  slot.isLock = true;
  GetObject().SetWorldPosition(start);
  Get<EffectPainter>()->Play();
}

// Runs on arrival and again from Destroyed(). The cleared slot makes the second call do nothing,
// so it cannot undo a lock that another soul has set since.
void VisHeroSoul::Deinit() {
  if (mSlot) mSlot->isLock = false;
  mSlot = nullptr;
}

Vec3 VisHeroSoul::Sample(float factor) const {
  const Vec3 place = engine::Lerp(mStart, mSlot->ConvertToWorldPosition(goalHeight), curve.At(factor));
  return {place.x, goalHeight * mHeightCureve.At(factor), place.z};
}

void VisHeroSoul::LateUpdate() {
  EffectPainter& painter = *Get<EffectPainter>();
  if (mSlot) {
    const int steps = battle::BattleData::TotalFrameCount - mFirstStep;
    const float factor = mDuration > 0 ? static_cast<float>(steps) * engine::Time::FixedStep / mDuration : 1;
    const bool hasArrived = factor > 0.999f;
    // The glide draws one update behind, so the arrival goes round it and puts the soul exactly on
    // its goal.
    GetObject().SetWorldPosition(Sample(hasArrived ? 1 : mFactor.Follow({factor, 0, 0}).x));
    if (hasArrived) {
      Deinit();
      painter.Stop(0.4f);
      GetObject().Destroy(1);
    }
  }
  painter.Advance(engine::Time::delta);
}

}  // namespace battlefield
