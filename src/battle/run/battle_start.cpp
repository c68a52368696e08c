/*
 * Writes the groups on the field into a replay record, and makes a fight out of such a record.
 * RecordOfField() has to run while the prepared groups still stand; StartFight() expects an empty
 * field. Terms, seed and groups all come from the record, and the groups are made in a fixed
 * order, so that a replay begins just like its original.
 */
#include "battle/run/battle_start.h"

#include <algorithm>

#include "battle/battle_memory.h"
#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_helper.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/rules/battle_config.h"
#include "battle/setup/map_data.h"
#include "battle/skills/skill_ai.h"
#include "battle/tactics/start_move.h"
#include "battle/towers/tower_actions.h"
#include "battle/towers/tower_group.h"
#include "battle/units/hero.h"
#include "core/random.h"

namespace battle {
namespace {

constexpr FInt TowerStartDelay = 1.5_fi;  // seconds
constexpr int PlayerHeroCastWeight = 10;
constexpr int EnemySoldierCastWeight = 5;

// Equal ids keep their order. StartFight() sorts again, so the order of the groups in a file
// doesn't matter.
std::vector<BattleGroupData> ByAscendingId(std::vector<BattleGroupData> groups) {
  std::ranges::stable_sort(groups, {}, &BattleGroupData::Id);
  return groups;
}

std::vector<BattleGroupData> StartDataOf(ETeamSide side, const StartPaths& paths) {
  std::vector<BattleGroupData> groups;
  for (const BattleGroup* group : BattleGroupManager::Find(side)) {
    BattleGroupData& data = groups.emplace_back(BattleGroupData::Of(*group));
    // Moves the start against the direction the group faces: with a distance of 2, a group at X 10
    // that faces towards higher X starts at 8.
    data.StartPosition -= data.StartDirection * BattleConfig::BattleStartGroupBackDistance;
    if (const auto path = paths.find(group->Id); path != paths.end()) {
      data.PreperredTargetId = path->second.TargetGroupId;
      data.WayPoints = path->second.WayPoints;
    }
  }
  return ByAscendingId(std::move(groups));
}

void StartSkillAI(const CastWeights& enemyHeroes) {
  CastWeights playerHeroes;
  // Heroes are entered by DId, so two with the same one share an entry. The soldiers below go by
  // unit id and get one each, unless they have no skill.
  for (const Hero* hero : BattleObjectManager::FindHero(Side::Player))
    playerHeroes[hero->HeroParam().DId] = PlayerHeroCastWeight;
  CastWeights enemySoldiers;
  for (const Unit* unit : BattleObjectManager::FindUnit(Side::Ai))
    if (!unit->IsHero() && unit->SkillType != 0) enemySoldiers[unit->Id] = EnemySoldierCastWeight;
  SkillAI::Init(&playerHeroes, nullptr, &enemyHeroes, &enemySoldiers);
}

}  // namespace

ReplayJsonData RecordOfField(int seed, const StartPaths& paths, const MapData& map) {
  return {.Seed = seed,
          .IsBossBattle = map.BossBattle,
          .MapWidth = map.Width,
          .MapHeight = map.Height,
          .Team1GroupData = StartDataOf(ETeamSide::Team1, paths),
          .Team2GroupData = StartDataOf(ETeamSide::Team2, paths)};
}

void GiveStartAction(BattleGroup& group, const BattleGroupData& data) {
  if (UnitGroup* const troop = group.AsUnitGroup())
    group.ChangeAction(Make<UnitGroupBattleStartMoveAction>(*troop, data));
  else
    group.ChangeAction(Make<TowerGroupBattleAction>(static_cast<TowerGroup&>(group), TowerStartDelay));
}

void StartFight(const ReplayJsonData& record) {
  // Throws when the record has no terms, before anything has been changed.
  const BattleTerms& terms = record.Terms.value();
  JammingRuleManager::Current = terms.Rules;
  BattleData::IsArenaBattle = terms.IsArenaBattle;
  BattleData::DisableLevelDamageFactor = terms.DisableLevelDamageFactor;
  // Rules, flags and seed are in place before the first group is made, so that making the groups
  // already runs under them.
  core::SyncRandom::Sync.Reset(record.Seed);
  std::vector<std::pair<BattleGroup*, BattleGroupData>> made;
  for (const ETeamSide side : BothTeams) {
    for (const BattleGroupData& data : ByAscendingId(record.GroupsOf(side)))
      made.emplace_back(BattleGroupHelper::CreateGroup(data, side), data);
  }
  // A second pass, because a group's data can name an enemy group as its target, and the groups of
  // both teams exist only now.
  for (const auto& [group, data] : made) GiveStartAction(*group, data);
  for (BattleGroup* group : BattleGroupManager::Find(ETeamSide::All)) {
    group->InitDamageAttackFactor();
    group->InitDamageMadeFactor();
  }
  for (const BattleObject* object : BattleObjectManager::Find(ETeamSide::All)) object->InitHealthBar();
  BattleData::InitStartBattle(terms);
  StartSkillAI(terms.EnemyHeroCastSkillWeight);
}

}  // namespace battle
