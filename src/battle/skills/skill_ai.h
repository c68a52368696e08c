// Casts skills for the computer, and for the player in an automatic battle. It picks one caster by weighted chance,
// waits until the cast is of use, and then casts as a tap would.
#pragma once
#include <utility>
#include <vector>

#include "battle/core/kinds.h"
#include "core/ordered_map.h"

namespace battle {

class StateWalk;
class Unit;

using CastWeights = core::OrderedMap<int, int>;  // id to weight; the order decides what a draw picks

class SkillAITeam {
 public:
  // `heroOrder` is keyed by the DId of heroes, `unitOrder` by the Id of units. A unit named twice counts once.
  void Init(const CastWeights& heroOrder, const CastWeights* unitOrder, ETeamSide side);
  void Clear() { *this = {}; }
  void GameUpdate();
  void Walk(StateWalk& walk) const;

  std::vector<std::pair<int, int>> SkillCastWeight;  // unit id and weight
  int CastCount = 0;
  FInt WaitThinkingTimer;         // seconds until the next choice
  Unit* CastSkillHero = nullptr;  // the chosen caster
  bool PendingCastSkill = false;  // the caster shall cast as soon as he can
  FInt PendingCastSkillTimer;     // seconds that he waits at least
  ETeamSide Side = ETeamSide::None;

 private:
  Unit* ChooseCaster() const;
  void UpdateHeroCasting();
  void DecideCast();
  void ThinkAnew();
};

struct SkillAI {
  static inline SkillAITeam Team1AI;
  static inline SkillAITeam Team2AI;

  // A team without a hero order is left as it is.
  static void Init(const CastWeights* team1HeroOrder, const CastWeights* team1UnitOrder,
                   const CastWeights* team2HeroOrder, const CastWeights* team2UnitOrder);
  static void GameUpdate();  // after the units, and not during skill time
  static void Clear();
  static void Deinit() { Clear(); }
  static void Walk(StateWalk& walk);
};

}  // namespace battle
