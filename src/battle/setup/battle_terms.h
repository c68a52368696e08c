// The terms of a battle: all that decides it beside its map, its groups, the player's orders and the game's own data.
// They are settled once, when it starts, from the player's state, the level's row and the settings. From then on they
// stand in its record, and a replay asks nothing else.
#pragma once
#include <vector>

#include "battle/rules/jamming_rule.h"
#include "battle/skills/skill_ai.h"

namespace battle {

class MapData;
struct ReplayJsonData;

struct BattleTerms {
  // What a team opens with, before the rules change it.
  struct Team {
    int StartManaPoint = 2;            // skill points
    int StartManaPointPercentage = 0;  // of the way to the next one
    FInt SkillPointAddRate;            // seconds of battle for a skill point; with 0 or less none comes over time
  };

  bool IsArenaBattle = false;  // these two are copied to BattleData
  bool DisableLevelDamageFactor = false;
  Team Player, Ai;
  CastWeights EnemyHeroCastSkillWeight;
  BattleRules Rules;

  // Returns the terms of the battle that is set up, when the groups of `record` fight it.
  static BattleTerms OfChosenBattle(const ReplayJsonData& record, const MapData& map);

  static BattleTerms FromJsonObject(const JsonReader& json);
  core::JSONObject ToJsonObject() const;
};

}  // namespace battle
