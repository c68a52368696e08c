// The steps that the striking skills share.
#pragma once
#include <vector>

#include "battle/core/battle_object_manager.h"
#include "battle/skills/base_skill.h"
#include "battle/skills/damage_total.h"

namespace battle {

// Visits BattleObject&: the living enemies of the caster whose body reaches into the circle, units before towers.
void ForEnemiesAround(const Unit& caster, FVector2 center, FInt radius, auto&& visit) {
  BattleObjectManager::FindAllBattleObjectUsingCollider(center, 0, radius, caster.EnemySide, visit);
}

// Returns the position of the nearest hero of the skill's target side, or else of the nearest unit, or tower, or the
// caster himself.
FVector2 FindHitPoint(const BaseSkill& skill);

// The damage points of the tutorial's skills, whatever the tables say.
inline constexpr int TutorialDamagePoint = 1000;

inline int ScaledPoints(int points, FInt factor) { return (points * factor).ToInt(); }
inline int ScaledForHero(const BattleObject& victim, int points, FInt heroFactor) {
  return victim.IsHero() ? ScaledPoints(points, heroFactor) : points;
}

// Returns the victim as a unit, or null for a tower and for the dead, which get nothing but the damage.
inline Unit* SurvivingUnit(BattleObject& victim) {
  return victim.IsUnit() && !victim.IsDead() ? static_cast<Unit*>(&victim) : nullptr;
}
// These three do nothing to the dead or to towers. Times are seconds.
void StunSurvivor(BattleObject& victim, FInt stunTime);
void ThrowUpSurvivor(BattleObject& victim, FInt flightTime, FInt stunTime);
// Light soldiers are whirled about `center`, which draws once; all others are thrown up.
void WhirlSurvivor(BattleObject& victim, FVector2 center, FInt flightTime, FInt stunTime);

// Shows the total damage of a cast of the player's side, unless it is 0.
inline void ShowCastTotal(const Unit& caster, int total, FVector2 mapPos, TotalText text = TotalText::Skill) {
  ShowDamageTotal(caster, text, total, mapPos, 0.4f);
}
// Shows the total for any side and any number, 0 included.
void ShowTotalAlways(int number, FVector2 mapPos, float delay);

// Keeps a strike that moves or grows from hitting anybody twice.
class StruckObjects {
 public:
  bool Insert(const BattleObject& victim);  // false for one that is in already

 private:
  std::vector<int> mIds;
};

// A battle text that counts the damage of a cast up as it is dealt.
class RunningTotal {
 public:
  // The text appears with the first damage of at least `leastToShow`.
  explicit RunningTotal(int leastToShow = 1) : mLeastToShow(leastToShow) {}

  void Add(int damage, FVector2 mapPos);
  void AddWhenLanded(Signal<int>& shotLanded, FVector2 mapPos);
  // Call it in the skill's Deinit. The text fades when the last shot has landed, which may be long after.
  void Close();

 private:
  void FadeIfComplete() const;

  const int mLeastToShow;
  TextId mText = TextId::None;
  int mShotsInFlight = 0;
  bool mIsClosed = false;
};

}  // namespace battle
