// What the same game (run/recording_origin.h) needs to fight a battle again: seed, groups, terms, the player's orders.
#pragma once
#include <optional>
#include <vector>

#include "battle/setup/battle_terms.h"
#include "battle/setup/battle_troop.h"
#include "battle/setup/files/battle_file.h"
#include "core/ordered_map.h"

namespace core {
class JSONObject;
}

namespace battle {

class BattleGroup;
class JsonReader;
class UnitGroup;

// One order of the player.
struct BattleOperator {
  enum class EKind { None, CastHeroSkill, SetAutomaticBattle };

  EKind Kind = EKind::None;
  int Param = 0;   // CastHeroSkill: the id of the hero's unit. SetAutomaticBattle: 1 for on, 0 for off
  int Frame = -1;  // the step at which it takes effect; -1 until it is stored

  bool operator==(const BattleOperator&) const = default;
};
using BattleOperators = core::OrderedMap<int, std::vector<BattleOperator>>;  // by step

// How a group starts.
struct BattleGroupData {
  int Id = 0;
  BattleTroopParam TroopParam;
  FVector2 StartPosition;
  FVector2 StartDirection;
  int PreperredTargetId = -1;       // the group that it marches against; -1: none
  std::vector<FVector2> WayPoints;  // of the path that the player has drawn

  // Describes a group as it stands now.
  static BattleGroupData Of(const BattleGroup& group, const BattleGroup* preferredTarget = nullptr,
                            std::vector<FVector2> wayPoints = {});
  bool operator==(const BattleGroupData&) const = default;
};

// A short description of a group, with its own JSON form.
struct ReplayGroupData {
  int Id = 0;
  int HeroType = 0;
  int CharacterType = 0;
  int CharacterNum = 0;
  FVector2 StartPosition;
  FVector2 StartDirection;
  EFormationType FormationType = EFormationType::None;

  static ReplayGroupData Of(const UnitGroup& group);
  static ReplayGroupData FromJsonObject(const JsonReader& json);
  core::JSONObject ToJsonObject() const;
  bool operator==(const ReplayGroupData&) const = default;
};

struct ReplayJsonData {
  int Seed = 0;
  bool IsBossBattle = false;
  int MapWidth = 0, MapHeight = 0;
  std::vector<BattleGroupData> Team1GroupData, Team2GroupData;  // sorted by id
  std::vector<int> HeroCastOrder;                               // never used, but kept when the record is written
  BattleOperators OperatorDic;
  std::optional<BattleTerms> Terms;  // none: the terms of the battle that is set up count

  const std::vector<BattleGroupData>& GroupsOf(ETeamSide side) const {
    return side == ETeamSide::Team1 ? Team1GroupData : Team2GroupData;
  }

  // Reads a record whose groups are ready to fight. Throws an error that names the file and the key.
  static ReplayJsonData Read(const BattleFile& file);
  static ReplayJsonData FromJsonObject(const JsonReader& json);
  core::JSONObject ToJsonObject() const;
};

}  // namespace battle
