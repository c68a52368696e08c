/*
 * Reads map and player files into plain records, checks them on the way, and writes maps and their
 * overviews back as JSON. Troop entries are driven by tables of keys that serve both reading and
 * writing, so the two can't drift apart. A map is read in a fixed order, because later parts are
 * checked against earlier ones: slots against the map's size, and waves and cast weights against
 * the enemy troops. Nearly every misfit throws with its place in the file; an unknown formation
 * name or an unknown fighter is tolerated.
 */
#include "battle/setup/files/map_file.h"

#include <algorithm>
#include <set>

#include "battle/setup/files/limits.h"
#include "data/tables/Boss.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Towers.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "state/data_helper.h"
#include "state/heroes/equipment_data.h"
#include "state/heroes/skill_tree_data.h"

namespace battle {
namespace {

using core::JSONObject;
using MapTroop = BattleMapJsonTroopData;

// The position in this list is the value of the enum: reading casts the index to EFormationType,
// and writing uses the enum as the index. A new formation must keep both in step.
constexpr std::string_view FormationNames[] = {"None", "Cone", "Rhombus", "Round", "Square", "Wings"};

// By name in any letter case, or by number. A name that nobody knows is Square.
EFormationType ReadFormation(const JsonReader& json) {
  const std::string name = engine::LowerCase(engine::Trim(json.Text()));
  for (int i = 0; i < std::ssize(FormationNames); ++i) {
    // Thus " square " and "4" both give Square.
    if (name == engine::LowerCase(FormationNames[i]) || name == std::to_string(i)) return EFormationType(i);
  }
  return EFormationType::Square;
}

EFormationType ReadFormationOfUnits(const JsonReader& json) {
  // Only "None" and "0" end here, since a name that nobody knows has already become Square.
  if (ReadFormation(json) == EFormationType::None) json.Fail("only a tower has no formation");
  return ReadFormation(json);
}

// The numbers of a troop entry, in the order in which they are written. The bounds of a part hold only for a troop
// that has it: editors leave anything in the others.
struct TroopKey {
  std::string_view name;
  // A pointer to a member, so that one loop can fill or write any of these fields.
  int MapTroop::* field;
  Bounds<int> bounds = AnyInt;
  // An optional key that is absent leaves its field as it was before the read.
  bool isOptional = false;
};
constexpr Bounds<int> Percent = {-10'000, 10'000};
constexpr Bounds<int> ScalePercent = {1, 1000};
constexpr TroopKey HeroKeys[] = {
    {"hero_type", &MapTroop::HeroType},
    {"hero_level", &MapTroop::HeroLevel, limits::Level},
    {"hero_star", &MapTroop::HeroStar, limits::Star},
    {"hero_break", &MapTroop::HeroBreak, limits::Stage},
    {"armor_level", &MapTroop::HeroArmorLevel, limits::Level},
    {"armor_evolve", &MapTroop::HeroArmorEvolve, limits::Stage},
    {"helmet_level", &MapTroop::HeroHelmetLevel, limits::Level},
    {"helmet_evolve", &MapTroop::HeroHelmetEvolve, limits::Stage},
    {"weapon_level", &MapTroop::HeroWeaponLevel, limits::Level},
    {"weapon_evolve", &MapTroop::HeroWeaponEvolve, limits::Stage},
    {"boots_level", &MapTroop::HeroBootsLevel, limits::Level},
    {"boots_evolve", &MapTroop::HeroBootsEvolve, limits::Stage},
    {"hero_scale_factor", &MapTroop::HeroScaleFactor, ScalePercent},
    {"hero_hp_factor", &MapTroop::HeroHpFactor, Percent},
    {"hero_damage_factor", &MapTroop::HeroDamageFactor, Percent},
    {"hero_armor_factor", &MapTroop::HeroArmorFactor, Percent},
    {"hero_magic_factor", &MapTroop::HeroMagicFactor, Percent},
    {"hero_magic_def_factor", &MapTroop::HeroMagicDefFactor, Percent},
    {"hero_aura_effect", &MapTroop::HeroAuraEffect, limits::Aura},
};
// The soldiers' keys are split into three lists for two reasons: the rank has bounds only for
// soldiers without a hero, and formation_type is written between the rank and the factors.
constexpr TroopKey SoldierKeys[] = {
    {"chara_type", &MapTroop::CharacterType},
    {"chara_num", &MapTroop::CharacterNum, limits::Members},
};
constexpr TroopKey SoldierRankKeys[] = {
    {"chara_level", &MapTroop::CharacterLevel, limits::Level},
    {"chara_star", &MapTroop::CharacterStar, limits::Star, true},
    {"chara_break", &MapTroop::CharacterBreak, limits::Stage, true},
};
constexpr TroopKey SoldierFactorKeys[] = {
    {"chara_scale_factor", &MapTroop::CharacterScaleFactor, ScalePercent},
    {"chara_hp_factor", &MapTroop::CharacterHpFactor, Percent},
    {"chara_damage_factor", &MapTroop::CharacterDamageFactor, Percent},
    {"chara_armor_factor", &MapTroop::CharacterArmorFactor, Percent},
    {"chara_magic_def_factor", &MapTroop::CharacterMagicDefFactor, Percent},
};
constexpr TroopKey TowerKeys[] = {
    {"tower_type", &MapTroop::TowerType},
    {"tower_level", &MapTroop::TowerLevel, limits::Level},
    {"tower_star", &MapTroop::TowerStar, limits::Star, true},
    {"tower_scale_factor", &MapTroop::TowerScaleFactor, ScalePercent},
    {"tower_hp_factor", &MapTroop::TowerHpFactor, Percent},
    {"tower_damage_factor", &MapTroop::TowerDamageFactor, Percent},
    {"tower_armor_factor", &MapTroop::TowerArmorFactor, Percent},
    {"tower_magic_def_factor", &MapTroop::TowerMagicDefFactor, Percent},
};

FVector2 ReadWholeVector(const JsonReader& json, std::string_view x, std::string_view y, Bounds<int> boundsX,
                         Bounds<int> boundsY) {
  return {json[x].Int(boundsX), json[y].Int(boundsY)};
}

BattleMapSlot ReadSlot(const JsonReader& json, int mapWidth, int mapHeight) {
  constexpr Bounds<int> Direction = {-10, 10};  // a troop starts several times its direction behind its slot
  // Both ends are allowed, so a slot may lie right on the map's edge: on a map 40 wide, pos_x may
  // be 0 or 40.
  const BattleMapSlot slot = {ReadWholeVector(json, "pos_x", "pos_y", {0, mapWidth}, {0, mapHeight}),
                              ReadWholeVector(json, "dir_x", "dir_y", Direction, Direction)};
  // Each component may be 0, but not both, or there would be no direction to start from.
  if (slot.StartDirection.IsZero()) json["dir_x"].Fail("the troop faces nowhere");
  return slot;
}

void AddSlotKeys(JSONObject& json, FVector2 position, FVector2 direction) {
  // Slots are read as whole numbers, so ToInt() gives back what the file held.
  json.Add("pos_x", position.X.ToInt());
  json.Add("pos_y", position.Y.ToInt());
  json.Add("dir_x", direction.X.ToInt());
  json.Add("dir_y", direction.Y.ToInt());
}

template <class Records>
bool HasId(const Records& records, int id) {
  return std::ranges::any_of(records, [&](const auto& record) { return record.Id == id; });
}

// Must be called before the new record is appended, or the record would be found as its own
// duplicate.
template <class Records>
void ExpectNewId(const JsonReader& json, const Records& records) {
  if (HasId(records, json.Int())) json.Fail(fmt::format("{} comes twice", json.Int()));
}

// Looks the id up among the troops read so far, so enemy_army has to be complete before this is
// used.
int ReadEnemyId(const JsonReader& json, const BattleMapJsonData& map) {
  if (!HasId(map.EnemyTroopsData, json.Int())) json.Fail(fmt::format("enemy_army has no troop {}", json.Int()));
  return json.Int();
}

BattleMapJsonWaveData ReadWave(const JsonReader& json, const BattleMapJsonData& map) {
  BattleMapJsonWaveData wave = {.StartTime = json["start_time"].Float()};
  for (const JsonReader& enemy : json["troop"].Elements(limits::Troops)) {
    // The list searched is that of this wave alone: a troop may not come twice in one wave, but
    // the same id may appear in several waves.
    ExpectNewId(enemy["id"], wave.Enemies);
    wave.Enemies.push_back({ReadEnemyId(enemy["id"], map), ReadSlot(enemy["slot"], map.Width, map.Height)});
  }
  return wave;
}

JSONObject WaveToJson(const BattleMapJsonWaveData& wave) {
  const auto enemyToJson = [](const BattleMapJsonEnemyData& enemy) {
    JSONObject slot;
    AddSlotKeys(slot, enemy.Slot.StartPosition, enemy.Slot.StartDirection);
    return JsonMembers({{"id", enemy.Id}, {"slot", slot}});
  };
  return JsonMembers({{"troop", JsonArray(wave.Enemies, enemyToJson)}, {"start_time", double{wave.StartTime}}});
}

std::vector<int> ReadOpenCells(const JsonReader& json) {
  constexpr int Cells = MapSettings::PrepareGridCells;
  // A list in the file is taken as it stands, even when it is empty or repeats a cell; Read()
  // checks for both afterwards.
  if (json.Has("avaliable_grids")) return json["avaliable_grids"].Ints(Cells, {0, Cells - 1});
  std::vector<int> attackerCells;
  // Without a list, the cells from 20 to the last one are open and those from 0 to 19 stay closed.
  for (int cell = 20; cell < Cells; ++cell) attackerCells.push_back(cell);
  return attackerCells;
}

// Fills what the file leaves out with the usual values. The order matters, since later defaults
// are worked out from earlier fields: the soldiers' type from the hero, their number from hero,
// type and star, and the equipment's stage from its level.
BattleMapPlayerHeroData ReadPlayerHero(const JsonReader& json) {
  BattleMapPlayerHeroData hero;
  hero.Id = json["id"].Int(limits::Id);
  hero.HeroType = json["rid"].Row<data::HeroesCsvData>();
  hero.Level = json["level"].Int(limits::Level);
  hero.CharacterType = json.Has("chara_type") ? json["chara_type"].Row<data::CharactersCsvData>()
                                              : data::HeroesCsvData::CharacterType(hero.HeroType);
  hero.Star = json.IntOr("star", 1, limits::Star);
  hero.Break = json.IntOr("break", 0, limits::Stage);
  // The default number is computed even when the file gives one, and only a number from the file
  // is held to the bounds.
  hero.CharacterNum = json.IntOr(
      "chara_num", state::DataHelper::GetCharacterCount(hero.HeroType, hero.CharacterType, hero.Star), limits::Members);
  hero.EquipmentLv = json.IntOr("equipment_level", 1, limits::Level);
  hero.EquipmentEvolve = json.IntOr("equipment_evolve", state::EquipmentData::GetUsualEvolve(hero.EquipmentLv),
                                    {0, state::EquipmentData::GetMaxEvolveLevel()});
  hero.FormationType = ReadFormationOfUnits(json["formation_type"]);
  return hero;
}

}  // namespace

// First settles what the troop consists of, then reads its numbers with bounds only for the parts
// it has.
MapTroop MapTroop::FromJsonObject(const JsonReader& json) {
  MapTroop troop = {.Id = json["id"].Int(limits::Id)};
  const bool hasHero = json["hero_type"].RowOrNone<data::HeroesCsvData>() > 0;
  // Bosses are looked up first, because RowOrNone would refuse an id that is not in the table of
  // characters. Under a hero this is skipped, so his soldiers must be ordinary characters.
  const bool isBoss = !hasHero && data::BossCsvData::Data.contains(json["chara_type"].Int());
  const bool hasSoldiers = isBoss || json["chara_type"].RowOrNone<data::CharactersCsvData>() > 0;
  const bool hasTower = json["tower_type"].RowOrNone<data::TowersCsvData>() > 0;
  // Equal flags mean either that nobody is there or that a tower shares the entry with units. The
  // troop's constructor has the same rule, but here the error can name the place in the file.
  if (hasTower == (hasHero || hasSoldiers))
    json["tower_type"].Fail("Can not handle: a troop is a tower, or else has a hero or soldiers");

  const auto read = [&](std::span<const TroopKey> keys, bool isUsed) {
    for (const TroopKey& key : keys) {
      // A required key must be present and a number even when its part is unused; only the bounds
      // are lifted. A hero_star of 0 therefore passes in a tower's entry and fails in a hero's.
      if (!key.isOptional || json.Has(key.name)) troop.*key.field = json[key.name].Int(isUsed ? key.bounds : AnyInt);
    }
  };
  read(HeroKeys, hasHero);
  // Has to come before the rank keys are read: chara_star is optional, and where the file has it,
  // it replaces the hero's star set here.
  if (hasHero) troop.CharacterStar = troop.HeroStar;
  read(SoldierKeys, hasSoldiers);
  read(SoldierRankKeys, hasSoldiers && !hasHero);
  // Just a tower may have the formation None, so units go through the stricter reader.
  troop.FormationType = (hasTower ? ReadFormation : ReadFormationOfUnits)(json["formation_type"]);
  read(SoldierFactorKeys, hasSoldiers);
  read(TowerKeys, hasTower);

  // A hero with 0 soldiers is still a troop, but soldiers without a hero need at least one member.
  if (hasSoldiers && !hasHero && troop.CharacterNum == 0) json["chara_num"].Fail("the troop has nobody");
  return troop;
}

// Writes every key, even for parts the troop lacks, because FromJsonObject demands the required
// ones in any case.
JSONObject MapTroop::ToJsonObject() const {
  JSONObject json = JsonMembers({{"id", Id}});
  const auto write = [&](std::span<const TroopKey> keys) {
    for (const TroopKey& key : keys) json.Add(key.name, this->*key.field);
  };
  write(HeroKeys);
  write(SoldierKeys);
  write(SoldierRankKeys);
  json.Add("formation_type", std::string(FormationNames[static_cast<int>(FormationType)]));
  write(SoldierFactorKeys);
  write(TowerKeys);
  return json;
}

BattleMapJsonTowerData BattleMapJsonTowerData::FromJsonObject(const JsonReader& json) {
  // The map's own size is not known here, so the position is checked against the largest side a
  // map can have.
  const BattleMapSlot slot = ReadSlot(json, MapSettings::MaxSize, MapSettings::MaxSize);
  return {json["tower_type"].Row<data::TowersCsvData>(), json["id"].Int(), json["level"].Int(limits::Level),
          slot.StartPosition, slot.StartDirection};
}

JSONObject BattleMapJsonTowerData::ToJsonObject() const {
  JSONObject json = JsonMembers({{"tower_type", TowerType}, {"id", Id}, {"level", Level}});
  AddSlotKeys(json, Position, Direction);
  return json;
}

// Width and height come before the waves, whose slots are checked against them, and enemy_army
// before the weights and waves, which refer to its ids. Changing this order would make valid files
// fail.
BattleMapJsonData BattleMapJsonData::Read(const BattleFile& file) {
  const JsonReader json(file);
  BattleMapJsonData map = {.FileName = file.Name, .Version = json["version"].Int()};
  // The least width and height are those of the player's grid of cells, so that it fits on the
  // map.
  map.Width = limits::ReadMapSide(json["width"], MapSettings::PrepareGridNumX * MapSettings::PrepareGridLen);
  map.Height = limits::ReadMapSide(json["height"], MapSettings::PrepareGridNumY * MapSettings::PrepareGridLen);
  map.IsBossBattle = json["boss_battle"].Flag();
  map.MaxFightingHeroNum = json.IntOr("max_fighting_hero_num", 5, {1, MapSettings::PrepareGridCells});
  map.AvaliableGrid = ReadOpenCells(json);
  if (map.AvaliableGrid.empty()) json["avaliable_grids"].Fail("the player has nowhere to stand");
  // The set drops repeated cells: a list of 3, 3, 4 counts as 2 open cells, too few for the
  // default of 5 heroes.
  if (const auto cells = std::ssize(std::set(map.AvaliableGrid.begin(), map.AvaliableGrid.end()));
      cells < map.MaxFightingHeroNum)
    json["avaliable_grids"].Fail(
        fmt::format("{} heroes may fight, but only {} cells are open", map.MaxFightingHeroNum, cells));
  map.FightPower = json["fight_power"].Int();

  for (const JsonReader& troop : json["enemy_army"].Elements(limits::Troops)) {
    ExpectNewId(troop["id"], map.EnemyTroopsData);
    map.EnemyTroopsData.push_back(MapTroop::FromJsonObject(troop));
  }
  for (const JsonReader& hero : json["hero_cast_skill_weight"].Elements(limits::Troops)) {
    const int id = ReadEnemyId(hero["id"], map);
    // try_emplace leaves an existing entry alone and returns false as its second value, which is
    // how a repeated id shows.
    if (!map.EnemyHeroesCastSkillWeight.try_emplace(id, hero["weight"].Int(limits::CastWeight)).second)
      hero["id"].Fail(fmt::format("{} comes twice", id));
  }
  for (const JsonReader& wave : json["waves"].Elements(100)) map.WavesData.push_back(ReadWave(wave, map));

  // Progress in a tree is one running count of steps over all stages: with 4 stages of 5 steps it
  // would go from 0 to 20.
  constexpr Bounds<int> Steps = {0, state::SkillTreeData::MaxStage * state::SkillTreeData::StepsPerStage};
  map.SkillTreeInfantry = json["skill_tree"]["infantry"].Int(Steps);
  map.SkillTreeKnight = json["skill_tree"]["knight"].Int(Steps);
  map.SkillTreeArcher = json["skill_tree"]["archer"].Int(Steps);
  return map;
}

// The keys are those that Read() asks for. FileName is not among them, as it comes from the file
// and not from its text.
JSONObject BattleMapJsonData::ToJsonObject() const {
  const auto weightToJson = [](const auto& hero) { return JsonMembers({{"id", hero.first}, {"weight", hero.second}}); };
  return JsonMembers({
      {"version", Version},
      {"avaliable_grids", JsonArray(AvaliableGrid)},
      {"width", Width},
      {"height", Height},
      {"boss_battle", IsBossBattle},
      {"fight_power", FightPower},
      {"max_fighting_hero_num", MaxFightingHeroNum},
      {"hero_cast_skill_weight", JsonArray(EnemyHeroesCastSkillWeight, weightToJson)},
      {"waves", JsonArray(WavesData, WaveToJson)},
      {"enemy_army", JsonArray(EnemyTroopsData, &MapTroop::ToJsonObject)},
      {"skill_tree",
       JsonMembers({{"infantry", SkillTreeInfantry}, {"knight", SkillTreeKnight}, {"archer", SkillTreeArcher}})},
  });
}

// The caller picks by `key` which field of a hero the numbers in fighting_heroes refer to, for
// example Id or HeroType.
BattleMapPlayerJsonData BattleMapPlayerJsonData::Read(const BattleFile& file, int BattleMapPlayerHeroData::* key) {
  const JsonReader json(file);
  BattleMapPlayerJsonData player = {.FileName = file.Name};
  for (const JsonReader& hero : json["heroes"].Elements(limits::Troops)) {
    ExpectNewId(hero["id"], player.heroes);
    player.heroes.push_back(ReadPlayerHero(hero));
  }
  const std::vector<int> fighters = json["fighting_heroes"].Ints(limits::Troops);
  for (const int id : fighters) {
    // Each number is counted over the whole list, which is quadratic but bounded by
    // limits::Troops. A repeat would otherwise put the same hero into the battle twice.
    if (std::ranges::count(fighters, id) > 1) json["fighting_heroes"].Fail(fmt::format("Duplicated hero rid {}", id));
  }
  for (const int id : fighters) {
    const auto isNamed = [&](const BattleMapPlayerHeroData& hero) { return hero.*key == id; };
    // The fighters follow the order of fighting_heroes, not that of heroes. Only Id is known to be
    // unique, so with another key one number can bring in several heroes: two entries of HeroType
    // 7 are both copied for a 7.
    std::ranges::copy_if(player.heroes, std::back_inserter(player.fighting_heroes), isNamed);
    // A number that matches nobody is logged and skipped, so the list of fighters can end up
    // shorter than the file's, or empty.
    if (std::ranges::none_of(player.heroes, isNamed)) engine::Log::Error("Can not find hero id {}", id);
  }
  return player;
}

JSONObject BattleMapOverview::ToJsonObject() const {
  const auto enemyToJson = [&](const BattleMapOverviewObject& enemy) {
    return JsonMembers({{"hero", enemy.HeroId},
                        {"level", enemy.Level},
                        {"star", enemy.Stars},
                        {"break", enemy.BreakCount},
                        {"leader", enemy.HeroId > 0 && enemy.HeroId == Leader},
                        {"character", enemy.CharacterId},
                        {"tower", enemy.TowerId},
                        {"count", enemy.Count}});
  };
  return JsonMembers(
      {{"map_id", MapId}, {"enemy", JsonArray(overviewObjects, enemyToJson)}, {"fight_power", FightPower}});
}

}  // namespace battle
