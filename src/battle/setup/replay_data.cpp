/*
 * Turns the record of a battle into JSON and back, and describes live groups for it. Reading runs
 * from ReplayJsonData::FromJsonObject() through ReadGroups() and ReadGroup() to the player's
 * orders, and rejects bad values on the way. One list of ids is passed through both teams, so a
 * group id is unique in the whole battle. Writing uses the same keys in the mirrored functions.
 * Numbers that the troop's own form leaves out travel in "extras", and one visitor names them for
 * both directions.
 */
#include "battle/setup/replay_data.h"

#include <algorithm>

#include "battle/groups/unit_group.h"
#include "battle/setup/files/limits.h"
#include "battle/setup/files/record_json.h"
#include "core/json_fixed.h"

namespace battle {
namespace {

using core::JSONObject;

// Bounds the list of hero casts as well as the number of steps with orders. The orders within one
// step are bounded by limits::Troops instead.
constexpr int MaxOperators = 10'000;
constexpr int MaxWayPoints = 1000;
// Groups walk in from behind their places, and a finger may draw beyond the edge.
constexpr Bounds<FInt> NearTheMap = {-MapSettings::MaxSize, 2 * MapSettings::MaxSize};

// Visits the numbers of a troop that decide a battle but have no key in the troop's own form.
void VisitUnwritten(auto& troop, auto&& visit) {
  // ExtrasOf() passes copies of these values to be written, and ReadGroup() passes references to
  // be filled. A number added here is thus written and read under one key. A part that the troop
  // lacks adds no keys: a lone tower has just the three tower ones.
  if (troop.HeroParam) {
    visit("hero_different_level", troop.HeroParam->DifferentLevel);
    visit("hero_hp_lose", troop.HeroParam->InitHPLose);
  }
  if (troop.CharacterParam) visit("character_different_level", troop.CharacterParam->DifferentLevel);
  if (troop.TowerParam) {
    visit("tower_different_level", troop.TowerParam->DifferentLevel);
    visit("tower_hp_lose", troop.TowerParam->InitHPLose);
    visit("tower_scale_factor", troop.TowerParam->ScaleFactor);  // a shell flies longer from a higher tower
  }
}

// The type of the visited number picks the overload, so VisitUnwritten() needn't know which ones
// are whole and which are fixed-point.
void WriteExtra(JSONObject& json, std::string_view key, int value) { json.Add(key, value); }
void WriteExtra(JSONObject& json, std::string_view key, FInt factor) { json.Add(key, core::ToJson(factor)); }
void ReadExtra(const JsonReader& json, int& value) { value = json.Int(); }
// A fixed-point extra has to lie between 0 and 10.
void ReadExtra(const JsonReader& json, FInt& factor) { factor = json.Fixed({0, 10}); }

JSONObject ExtrasOf(const BattleTroopParam& troop) {
  JSONObject json(JSONObject::Type::Object);
  VisitUnwritten(troop, [&](std::string_view key, auto value) { WriteExtra(json, key, value); });
  return json;
}

BattleGroupData ReadGroup(const JsonReader& json) {
  BattleGroupData group;
  group.Id = json["id"].Int({1, 10'000});
  group.TroopParam = FromJsonObject<BattleTroopParam>(json["troop_param"]);
  // Must come before the extras: they are laid over the completed troop, so that the recorded
  // numbers win. A record without extras keeps the troop as it is completed here.
  CompleteForBattle(group.TroopParam);
  if (json.Has("extras")) {
    const JsonReader extras = json["extras"];
    VisitUnwritten(group.TroopParam, [&](std::string_view key, auto& value) { ReadExtra(extras[key], value); });
  }
  group.StartPosition = json["start_position"].Vector(NearTheMap);
  group.StartDirection = json["start_direction"].Vector({-1000, 1000});
  // Only a tower may lack a direction. For others a vector of almost no length is refused. The
  // squared length is enough for that and saves the root.
  if (!group.TroopParam.TowerParam && group.StartDirection.SqrMagnitude() < FInt::_0_0_1)
    json["start_direction"].Fail("the troop faces nowhere");
  group.PreperredTargetId = json["preperred_target"].Int();
  for (const JsonReader& point : json["way_points"].Elements(MaxWayPoints))
    group.WayPoints.push_back(point.Vector(NearTheMap));
  return group;
}

JSONObject GroupToJson(const BattleGroupData& group) {
  return JsonMembers({
      {"id", group.Id},
      {"troop_param", ToJsonObject(group.TroopParam)},
      {"start_position", core::ToJson(group.StartPosition)},
      {"start_direction", core::ToJson(group.StartDirection)},
      {"preperred_target", group.PreperredTargetId},
      {"way_points", JsonArray(group.WayPoints, [](FVector2 point) { return core::ToJson(point); })},
      {"extras", ExtrasOf(group.TroopParam)},
  });
}

// `ids` gathers those of both sides.
std::vector<BattleGroupData> ReadGroups(const JsonReader& json, std::vector<int>& ids) {
  std::vector<BattleGroupData> groups;
  for (const JsonReader& element : json.Elements(limits::Troops)) {
    const int id = groups.emplace_back(ReadGroup(element)).Id;
    // The list already holds the groups read before, including the other team's. If team 1 has
    // groups 1 and 2, a group 2 in team 2 fails with "2 comes twice".
    if (std::ranges::count(ids, id) > 0) element["id"].Fail(fmt::format("{} comes twice", id));
    ids.push_back(id);
  }
  return groups;
}

BattleOperator ReadOperator(const JsonReader& json) {
  using Kind = BattleOperator::EKind;
  // Kinds are stored as the numbers 0 to 2, and 3 is refused. The last enumerator is the bound, so
  // a kind added behind it needs a new bound, and reordering them changes the meaning of stored
  // records.
  BattleOperator order = {.Kind = Kind(json["kind"].Int({0, static_cast<int>(Kind::SetAutomaticBattle)}))};
  // An order of kind None is written with an empty value in place of the number, so its parameter
  // isn't read and stays 0.
  if (order.Kind != Kind::None) order.Param = json["param"].Int();
  order.Frame = json["frame"].Int();
  return order;
}

JSONObject OperatorToJson(const BattleOperator& order) {
  const JSONObject param = order.Kind == BattleOperator::EKind::None ? JSONObject() : JSONObject(order.Param);
  return JsonMembers({{"kind", static_cast<int>(order.Kind)}, {"param", param}, {"frame", order.Frame}});
}

}  // namespace

// Takes the position that the group has at the moment of the call, but the direction in which it
// started. Without a preferred target the id is -1, which ReadGroup() accepts.
BattleGroupData BattleGroupData::Of(const BattleGroup& group, const BattleGroup* preferredTarget,
                                    std::vector<FVector2> wayPoints) {
  return {.Id = group.Id,
          .TroopParam = group.Data(),
          .StartPosition = group.MapPos(),
          .StartDirection = group.StartDirection,
          .PreperredTargetId = preferredTarget ? preferredTarget->Id : -1,
          .WayPoints = std::move(wayPoints)};
}

ReplayGroupData ReplayGroupData::Of(const UnitGroup& group) {
  return {.Id = group.Id,
          .HeroType = group.Data().HeroType,
          .CharacterType = group.CharacterType(),
          .CharacterNum = group.CharacterNum(),
          .StartPosition = group.MapPos(),
          .StartDirection = group.StartDirection,
          .FormationType = group.FormationType};
}

ReplayGroupData ReplayGroupData::FromJsonObject(const JsonReader& json) {
  // The values are matched to the members by position. Most are plain integers, so a changed order
  // of declaration would mix them up without an error from the compiler.
  return {json["id"].Int(),
          json["hero_type"].Int(),
          json["chara_type"].Int(),
          json["chara_num"].Int(limits::Members),
          json["start_position"].Vector(NearTheMap),
          json["start_direction"].Vector(NearTheMap),
          EFormationType(json["formation_type"].Int({0, static_cast<int>(EFormationType::Wings)}))};
}

JSONObject ReplayGroupData::ToJsonObject() const {
  return JsonMembers({
      {"id", Id},
      {"hero_type", HeroType},
      {"chara_type", CharacterType},
      {"chara_num", CharacterNum},
      {"start_position", core::ToJson(StartPosition)},
      {"start_direction", core::ToJson(StartDirection)},
      {"formation_type", static_cast<int>(FormationType)},
  });
}

ReplayJsonData ReplayJsonData::Read(const BattleFile& file) { return FromJsonObject(JsonReader(file)); }

ReplayJsonData ReplayJsonData::FromJsonObject(const JsonReader& json) {
  ReplayJsonData replay;
  replay.Seed = json["seed"].Int();
  replay.IsBossBattle = json["boss_battle"].Flag();
  replay.MapWidth = limits::ReadMapSide(json["map_width"], MapSettings::SizeStep);
  replay.MapHeight = limits::ReadMapSide(json["map_height"], MapSettings::SizeStep);
  // Shared by the two calls below, which makes ids unique across both teams.
  std::vector<int> groupIds;
  replay.Team1GroupData = ReadGroups(json["team1_group_data"], groupIds);
  replay.Team2GroupData = ReadGroups(json["team2_group_data"], groupIds);
  replay.HeroCastOrder = json["hero_cast_order"].Ints(MaxOperators);
  for (const JsonReader& step : json["battle_operators"].Elements(MaxOperators)) {
    // The frame is the key of the step. try_emplace() leaves an existing entry alone and reports
    // it, so a second step for frame 40 fails with "40 comes twice" instead of adding to the
    // first.
    const auto [entry, isNew] = replay.OperatorDic.try_emplace(step["frame"].Int());
    if (!isNew) step["frame"].Fail(fmt::format("{} comes twice", entry->first));
    for (const JsonReader& order : step["operators"].Elements(limits::Troops))
      entry->second.push_back(ReadOperator(order));
  }
  if (json.Has("terms")) replay.Terms = BattleTerms::FromJsonObject(json["terms"]);
  return replay;
}

JSONObject ReplayJsonData::ToJsonObject() const {
  const auto stepToJson = [](const auto& step) {
    return JsonMembers({{"frame", step.first}, {"operators", JsonArray(step.second, OperatorToJson)}});
  };
  JSONObject json = JsonMembers({
      {"seed", Seed},
      {"boss_battle", IsBossBattle},
      {"map_width", MapWidth},
      {"map_height", MapHeight},
      {"team1_group_data", JsonArray(Team1GroupData, GroupToJson)},
      {"team2_group_data", JsonArray(Team2GroupData, GroupToJson)},
      {"hero_cast_order", JsonArray(HeroCastOrder)},
      {"battle_operators", JsonArray(OperatorDic, stepToJson)},
  });
  // The key is left out when the record has no terms, so a record that is read and written again
  // still has none.
  if (Terms) json.Add("terms", Terms->ToJsonObject());
  return json;
}

}  // namespace battle
