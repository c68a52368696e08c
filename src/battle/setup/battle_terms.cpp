/*
 * Collects the conditions of a battle that lie outside its troops: flags, rules, skill weights,
 * and each side's starting mana and skill point rate. OfChosenBattle() reads them from global
 * state and from the map, while ToJsonObject() and FromJsonObject() carry them through a
 * recording. A battle read back therefore takes these terms from the file and not from the present
 * state of the game. A new field needs a place in all three.
 */
#include "battle/setup/battle_terms.h"

#include "battle/core/battle_data.h"
#include "battle/rules/battle_config.h"
#include "battle/setup/files/json_reader.h"
#include "battle/setup/files/limits.h"
#include "battle/setup/map_data.h"
#include "battle/setup/replay_data.h"
#include "battle/setup/start_by_home_data.h"
#include "core/json_fixed.h"
#include "data/tables/MapLevel.h"
#include "state/game_data.h"
#include "state/guild/guild_team_data.h"
#include "state/levels/crusade.h"

namespace battle {
namespace {

using Team = BattleTerms::Team;

constexpr int BaseStartMana = 2;
constexpr Bounds<int> ManaBounds = {-1'000'000, 1'000'000};

// Dead heroes and groups without a hero add nothing. The sum is made in FInt and turned into a
// whole number once, so two heroes with 1.5 each give 3 instead of two values rounded apart.
int ManaOfHeroes(const std::vector<BattleGroupData>& groups) {
  FInt sum;
  for (const BattleGroupData& group : groups) {
    const BattleTroopParam& troop = group.TroopParam;
    if (troop.HeroParam && !troop.IsHeroDead) sum += troop.HeroParam->InitMana;
  }
  return sum.ToInt();
}

void TakeRates(BattleTerms& terms) {
  using data::MapLevelCsvData;
  const int level = startByHomeData.LevelId;
  // Both rates come from the same source: the level's row if there is one, otherwise the defaults
  // in BattleConfig. Asking first avoids reading a row that does not exist.
  const bool hasRow = MapLevelCsvData::Data.contains(level);
  terms.Player.SkillPointAddRate =
      hasRow ? FInt(MapLevelCsvData::PlayerSkillPointAddRate(level)) : BattleConfig::PlayerSkillPointAddRate;
  terms.Ai.SkillPointAddRate =
      hasRow ? FInt(MapLevelCsvData::AiSkillPointAddRate(level)) : BattleConfig::AiSkillPointAddRate;
}

// In the crusade and the guild tower, skill points are carried from one battle to the next.
void TakeCrusadeMana(BattleTerms& terms, int playerMana, int aiMana) {
  auto& crusade = state::GameData::CursadeChallengeData;
  // A carried amount of 0 is valid and means that the points were spent. Only a negative value
  // falls back on the heroes' sum.
  terms.Player.StartManaPoint = crusade.StartManaPoint >= 0 ? crusade.StartManaPoint : playerMana;
  terms.Player.StartManaPointPercentage = crusade.OneManaPointPercentage;
  const auto* enemy =
      crusade.FindBattleData(startByHomeData.CrusadeChallengeId, startByHomeData.CrusadeChallengeSelected);
  terms.Ai.StartManaPoint = enemy && enemy->StartManaPoint >= 1 ? enemy->StartManaPoint : aiMana;
  // When no enemy data is found for the chosen challenge, the AI starts with its heroes' sum and
  // no progress towards the next point.
  terms.Ai.StartManaPointPercentage = enemy ? enemy->OneManaPointPercentage : 0;
}

void TakeGuildTowerMana(BattleTerms& terms, int playerMana, int aiMana) {
  const state::GuildTeamBattleData& tower = state::GameData::GetGuildCurrentTeamData().Battle;
  terms.Player.StartManaPoint = tower.PlayerMana >= 0 ? tower.PlayerMana : playerMana + BaseStartMana;
  terms.Player.StartManaPointPercentage = tower.PlayerManaCooldown;
  terms.Ai.StartManaPoint = tower.EnemyMana >= 0 ? tower.EnemyMana + BaseStartMana : aiMana;
  terms.Ai.StartManaPointPercentage = tower.EnemyManaCooldown;
}

// The crusade and the guild tower need the loaded game data. Without it both teams keep the
// defaults of Team, not the heroes' sums.
void TakeStartMana(BattleTerms& terms, int playerMana, int aiMana) {
  switch (startByHomeData.LevelType()) {
    case ELevelType::Crusade:
      if (state::GameData::IsLoaded()) TakeCrusadeMana(terms, playerMana, aiMana);
      break;
    case ELevelType::GuildTower:
      if (state::GameData::IsLoaded()) TakeGuildTowerMana(terms, playerMana, aiMana);
      break;
    default:
      // In all other battles each side gets the base on top of its heroes: a sum of 3 starts with
      // 5 points.
      terms.Player.StartManaPoint = playerMana + BaseStartMana;
      terms.Ai.StartManaPoint = aiMana + BaseStartMana;
  }
}

// ReadTeam() looks for exactly these keys, so a key must be changed in both. The rate goes through
// core::ToJson() because it is a fixed-point value, unlike the two whole numbers.
core::JSONObject TeamToJson(const Team& team) {
  return JsonMembers({{"start_mana_point", team.StartManaPoint},
                      {"start_mana_point_percentage", team.StartManaPointPercentage},
                      {"skill_point_add_rate", core::ToJson(team.SkillPointAddRate)}});
}

Team ReadTeam(const JsonReader& json) {
  // The bounds admit negative numbers, and the percentage shares those of the mana points.
  return {.StartManaPoint = json["start_mana_point"].Int(ManaBounds),
          .StartManaPointPercentage = json["start_mana_point_percentage"].Int(ManaBounds),
          .SkillPointAddRate = json["skill_point_add_rate"].Fixed({-1000, 1000})};
}

}  // namespace

// Must be called while startByHomeData, BattleData and the current rules still belong to this
// battle, and after the record has its groups, whose heroes decide the starting mana.
BattleTerms BattleTerms::OfChosenBattle(const ReplayJsonData& record, const MapData& map) {
  BattleTerms terms = {.IsArenaBattle = BattleData::IsArenaBattle,
                       .DisableLevelDamageFactor = BattleData::DisableLevelDamageFactor,
                       .EnemyHeroCastSkillWeight = map.EnemyHeroCastSkillWeight,
                       .Rules = JammingRuleManager::Current};
  // The two teams are left at their defaults above; this call fills their rates and the next one
  // their mana.
  TakeRates(terms);
  TakeStartMana(terms, ManaOfHeroes(record.GroupsOf(Side::Player)), ManaOfHeroes(record.GroupsOf(Side::Ai)));
  return terms;
}

core::JSONObject BattleTerms::ToJsonObject() const {
  // Weights are written as a list of id and weight pairs, which keeps the ids as numbers; the keys
  // of a JSON object would have to be strings.
  const auto weightToJson = [](const auto& entry) {
    return JsonMembers({{"id", entry.first}, {"weight", entry.second}});
  };
  return JsonMembers({{"arena_battle", IsArenaBattle},
                      {"disable_level_damage_factor", DisableLevelDamageFactor},
                      {"player", TeamToJson(Player)},
                      {"ai", TeamToJson(Ai)},
                      {"hero_cast_skill_weight", JsonArray(EnemyHeroCastSkillWeight, weightToJson)},
                      {"rules", Rules.ToJsonObject()}});
}

BattleTerms BattleTerms::FromJsonObject(const JsonReader& json) {
  BattleTerms terms = {.IsArenaBattle = json["arena_battle"].Flag(),
                       .DisableLevelDamageFactor = json["disable_level_damage_factor"].Flag(),
                       .Player = ReadTeam(json["player"]),
                       .Ai = ReadTeam(json["ai"]),
                       .Rules = BattleRules::Read(json["rules"])};
  // The length of the list is limited by the number of troops. If an id comes twice, the later
  // weight replaces the earlier one.
  for (const JsonReader& hero : json["hero_cast_skill_weight"].Elements(limits::Troops))
    terms.EnemyHeroCastSkillWeight[hero["id"].Int()] = hero["weight"].Int(limits::CastWeight);
  return terms;
}

}  // namespace battle
