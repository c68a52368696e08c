/*
 * Keeps a row of slots in step with the player's skill points. The list makes all slots once and
 * shows as many as the rules allow; the first mSkillPoint of them are lit, and UpdateSkillPoint()
 * switches only those that differ. Lit slots share a wave of light, computed from the time and
 * each slot's index.
 */
#include "battlefield/hud/fight/skill_points.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/battle_config.h"
#include "engine/base/clock.h"
#include "engine/widgets/play_tween.h"

COMPONENT(battlefield::WidgetSkillPointSlot, engine::Component)
COMPONENT(battlefield::WidgetSkillPointList, engine::Component)

namespace battlefield {

static int SlotsInUse() {
  // The limit keeps every index within the slots that were made, whatever the rules allow.
  return std::clamp(battle::BattleConfig::MaxSkillPointCount, 0, WidgetSkillPointList::SlotCount);
}

void WidgetSkillPointSlot::Created() {
  for (engine::InterfaceTween* tween : {flashTween.Get(), fxTweener1.Get(), fxTweener2.Get()})
    tween->finished.Set(tween, [tween] { tween->Show(false); });
}

void WidgetSkillPointSlot::Active() {
  normal->name = "ui_SkillBar_Point_normal";
  addictive->Show(true);
  for (engine::InterfaceTween* tween : {flashTween.Get(), fxTweener1.Get(), fxTweener2.Get()}) {
    // Each of these hides itself when it finishes, so it must be shown again before it plays.
    tween->Show(true);
    engine::PlayTweens(tween->GetObject(), tween->group);
  }
}

void WidgetSkillPointSlot::Inactive() {
  normal->name = "ui_SkillBar_Point_disable";
  addictive->Show(false);
  flash->Show(false);
}

float WidgetSkillPointSlot::LightPhase() const {
  constexpr double TotalPointCount = 25;
  // Each slot runs 1/25 of a cycle behind its neighbour, so slot 5 lags slot 0 by 0.2.
  const double cycles = engine::Time::now / totalLightTweenLength - index / TotalPointCount;
  // Subtracting the floor also brings negative values into the range from 0 to 1: -0.2 becomes
  // 0.8.
  return float(cycles - std::floor(cycles));
}

void WidgetSkillPointSlot::Update() {
  constexpr float WaveWidth = 0.12f;  // of a cycle, to either side of its crest
  const float fromCrest = std::abs(LightPhase() - 0.5f);
  // The crest has alpha 1. At 0.06 from it the alpha is 0.2 + 0.8 * 0.5 = 0.6, and from 0.12 on it
  // stays 0.2.
  addictive->alpha = 0.2f + 0.8f * std::max(0.0f, 1 - fromCrest / WaveWidth);
}

engine::Vec3 WidgetSkillPointSlot::ConvertToWorldPosition(float height) const {
  const engine::Camera* world = engine::Camera::Main();
  const engine::Camera* interface = engine::Camera::Interface();
  if (!world || !interface) return {0, height, 0};
  const engine::Vec2 onScreen(interface->WorldToScreen(GetObject().WorldPosition()));
  // A camera that has zoomed in below that height never meets it.
  return world->ScreenToGround(onScreen, height).value_or(world->ScreenToWorld({onScreen, 10}));
}

void WidgetSkillPointList::Created() {
  for (int index = 0; index < SlotCount; ++index) {
    slots.push_back(&slotTemplate.Make<WidgetSkillPointSlot>(skillPointsGrid.Get()));
    slots.back()->index = index;
  }
}

void WidgetSkillPointList::Reset() {
  for (const auto& slot : slots) {
    slot->Inactive();
    slot->isLock = false;
    slot->Show(slot->index < SlotsInUse());
  }
  // The count must return to 0 together with the slots, or the next update would skip those just
  // switched off.
  mSkillPoint = 0;
  manaText->text = "0";
}

void WidgetSkillPointList::UpdateSkillPoint(int value) {
  value = std::clamp(value, 0, SlotsInUse());
  if (value == mSkillPoint) return;
  while (mSkillPoint < value) slots[mSkillPoint++]->Active();
  while (mSkillPoint > value) slots[--mSkillPoint]->Inactive();
  manaText->text = std::to_string(value);
  lightTween->Play();
}

WidgetSkillPointSlot* WidgetSkillPointList::GetEmptySkillPointSlot(int startCount) const {
  // Starts at the first unlit slot: with 3 points and a startCount of 1, the search begins at
  // index 4.
  for (int index = mSkillPoint + startCount; index < SlotsInUse(); ++index)
    if (!slots[index]->isLock) return slots[index].Get();
  return nullptr;
}

float TimelineFill(int steps, int period) {
  constexpr float StaysFull = 0.07f;
  // The period must be above 0. At step 50 of 100 the result is (0.5 - 0.07) / 0.93, about 0.46;
  // at step 3 the bar still shows full, for the point just gained.
  const float share = float(steps % period) / float(period);
  return share < StaysFull ? 1 : (share - StaysFull) / (1 - StaysFull);
}

}  // namespace battlefield
