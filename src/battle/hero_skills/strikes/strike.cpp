/*
 * Finds where a skill hits, puts states on victims, and keeps account of who was struck and how
 * much damage was dealt. The functions that stun, throw or whirl all go through `SurvivingUnit`,
 * so callers may pass any victim straight after the hit. A `RunningTotal` opens its text with the
 * first sufficient damage and raises it afterwards. Closing and each landing shot both check for
 * the end, so the text fades after whichever comes last.
 */
#include "battle/hero_skills/strikes/strike.h"

#include <algorithm>

#include "battle/states/blow_off.h"
#include "data/tables/BattleText.h"
#include "data/tables/Characters.h"

namespace battle {

FVector2 FindHitPoint(const BaseSkill& skill) {
  using Objects = BattleObjectManager;
  const FVector2 from = skill.Caller.MapPos();
  const BattleObject* target = Objects::FindNearestHero(from, Objects::Anywhere, skill.TargetSide, EUnitFlag::All);
  if (!target) target = Objects::FindNearestUnit(from, skill.TargetSide, EUnitFlag::All);
  if (!target) target = Objects::FindNearestTower(from, skill.TargetSide);
  return target ? target->MapPos() : from;
}

void StunSurvivor(BattleObject& victim, FInt stunTime) {
  if (Unit* const unit = SurvivingUnit(victim)) unit->AddAbnormalState(Make<SBUnitStateStun>(*unit, stunTime));
}

void ThrowUpSurvivor(BattleObject& victim, FInt flightTime, FInt stunTime) {
  if (Unit* const unit = SurvivingUnit(victim))
    unit->AddAbnormalState(Make<SBUnitStateBlowOffAndStun>(*unit, flightTime, stunTime));
}

void WhirlSurvivor(BattleObject& victim, FVector2 center, FInt flightTime, FInt stunTime) {
  using namespace data::ERId;
  constexpr int LightSoldiers[] = {CHARA_SWORDMAN, CHARA_ARCHER, CHARA_MACE_KNIGHT, CHARA_WAR_WOLF, CHARA_NECROMANCE};
  // Light soldiers get no stun of their own: `stunTime` counts only for those who are thrown up.
  if (std::ranges::count(LightSoldiers, victim.RID) == 0) return ThrowUpSurvivor(victim, flightTime, stunTime);
  if (Unit* const unit = SurvivingUnit(victim))
    unit->AddAbnormalState(Make<SBUnitStateBlowOffHelix>(*unit, center, flightTime));
}

void ShowTotalAlways(int number, FVector2 mapPos, float delay) {
  ShowText(
      {.rid = static_cast<int>(TotalText::Skill), .first = {number}, .mapPos = mapPos, .height = 10, .delay = delay});
}

bool StruckObjects::Insert(const BattleObject& victim) {
  if (std::ranges::find(mIds, victim.Id) != mIds.end()) return false;
  mIds.push_back(victim.Id);
  return true;
}

void RunningTotal::Add(int damage, FVector2 mapPos) {
  constexpr int Rid = data::ERId::BATTLE_TXT_SKILL_INCREASE_TOTAL_DAMAGE;
  // An open text takes any amount, but smaller ones before it are not made up for. With a least of
  // 100, damage of 60 and then 120 opens the text at 120.
  if (mText != TextId::None)
    Show(cue::AddToText{mText, damage});
  else if (damage >= mLeastToShow)
    mText = ShowText({.rid = Rid, .first = {damage}, .mapPos = mapPos, .height = 10});
}

void RunningTotal::AddWhenLanded(Signal<int>& shotLanded, FVector2 mapPos) {
  ++mShotsInFlight;
  shotLanded.Add(this, [this, mapPos](int damage) {
    // Expects one signal for each shot. The count falls and the damage is added before the check,
    // so the last shot still gets into the text before it fades.
    --mShotsInFlight;
    Add(damage, mapPos);
    FadeIfComplete();
  });
}

void RunningTotal::Close() {
  mIsClosed = true;
  FadeIfComplete();
}

void RunningTotal::FadeIfComplete() const {
  if (mIsClosed && mShotsInFlight == 0 && mText != TextId::None) Show(cue::EndText{mText, 1.5f});
}

}  // namespace battle
