/*
 * Writing and reading a battle record run the same key functions, so the two directions share key
 * names, order and format. ToJsonObject() passes a const record with a writer, FromJsonObject() a
 * fresh record with a reader, and nested parts come back through these two functions. A troop's
 * hero, soldiers or tower is therefore read and checked before the troop is. CheckRecord() then
 * compares the keys with the data tables and with each other. CompleteForBattle() is a later step,
 * for troops that are to fight.
 */
#include "battle/setup/files/record_json.h"

#include "battle/setup/files/limits.h"
#include "core/json_fixed.h"
#include "data/tables/Boss.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/PassiveSkill.h"
#include "data/tables/Projectiles.h"
#include "data/tables/Skill.h"
#include "data/tables/Towers.h"

namespace battle {
namespace {

// Each record lists its keys once, in a Keys() function. A KeyWriter or a KeyReader goes through that list.
struct KeyWriter {
  core::JSONObject json;

  void operator()(std::string_view key, bool value) { json.Add(key, value); }
  // Bounds may be left out for ids. The writer ignores them altogether: a value outside them is
  // written, and refused only when it is read.
  void operator()(std::string_view key, int value, Bounds<int> = {}) { json.Add(key, value); }
  // The type of the bounds picks the form of an FInt: Bounds<FInt> goes through core::ToJson(),
  // Bounds<float> gives a plain number. KeyReader has the same pair, so another type of bounds in
  // a key list changes the format both ways.
  void operator()(std::string_view key, FInt value, Bounds<FInt>) { json.Add(key, core::ToJson(value)); }
  void operator()(std::string_view key, FInt value, Bounds<float>) { json.Add(key, double{value.ToFloat()}); }
  void operator()(std::string_view key, const std::vector<int>& list, Bounds<int>) { json.Add(key, JsonArray(list)); }
  template <class Enum>
  void Enumerator(std::string_view key, Enum value, Enum) {
    json.Add(key, static_cast<int>(value));
  }
  void Optional(std::string_view key, int value) { json.Add(key, value); }
  template <class Record>
  void Optional(std::string_view key, const std::optional<Record>& part) {
    if (part) Part(key, *part);
  }
  template <class Record>
  void Part(std::string_view key, const Record& part) {
    json.Add(key, ToJsonObject(part));
  }
};

struct KeyReader {
  const JsonReader& json;

  void operator()(std::string_view key, bool& value) { value = json[key].Flag(); }
  void operator()(std::string_view key, int& value, Bounds<int> bounds = AnyInt) { value = json[key].Int(bounds); }
  void operator()(std::string_view key, FInt& value, Bounds<FInt> bounds) { value = json[key].Fixed(bounds); }
  void operator()(std::string_view key, FInt& value, Bounds<float> bounds) { value = FInt(json[key].Float(bounds)); }
  void operator()(std::string_view key, std::vector<int>& list, Bounds<int> bounds) {
    list = json[key].Ints(BattleTroopParam::MaxCharacterNum, bounds);
  }
  template <class Enum>
  void Enumerator(std::string_view key, Enum& value, Enum last) {
    // The key list passes the highest enumerator as `last`, and anything above it is refused. An
    // enumerator added beyond it can't be read back until the list names the new one.
    value = Enum(json[key].Int({0, static_cast<int>(last)}));
  }
  void Optional(std::string_view key, int& value) { value = json.IntOr(key, value); }
  template <class Record>
  void Optional(std::string_view key, std::optional<Record>& part) {
    // emplace() makes an empty record for Part() to overwrite. Without the key, `part` stays as it
    // was.
    if (json.Has(key)) Part(key, part.emplace());
  }
  template <class Record>
  void Part(std::string_view key, Record& part) {
    part = FromJsonObject<Record>(json[key]);
  }
};

constexpr Bounds<FInt> PointBounds = {0, 10'000'000};
constexpr Bounds<FInt> LengthBounds = {0, 1000};  // speeds too
constexpr Bounds<int> CountBounds = {0, 10'000'000};
constexpr Bounds<int> FrameBounds = {0, 10'000};
constexpr Bounds<int> LossBounds = {-BattleObjectParam::MaxHitPoint, BattleObjectParam::MaxHitPoint};

// The keys that towers and units share. `param` is const when writing and not when reading, so
// each entry must name a member itself: the reader could not store into a computed value.
void ObjectKeys(auto& key, auto& param) {
  key("rid", param.RId);
  key("hit_point", param.HitPoint, Bounds{1, BattleObjectParam::MaxHitPoint});
  key("damage", param.Damage, PointBounds);
  key("armor", param.Armor, PointBounds);
  key("magic_def", param.MagicDef, PointBounds);
  key("attack_speed", param.AttackSpeed, Bounds<FInt>{0.04_fi, 1000});
  key("attack_radius", param.AttackRadius, LengthBounds);
  key("damage_radius", param.DamageRadius, LengthBounds);
  key("is_ranged", param.IsRanged);
  key("collider_radius", param.ColliderRadius, LengthBounds);
  // Army types are bits that can be combined, so each number from 0 up to All passes, not just the
  // named ones.
  key.Enumerator("army_type", param.ArmyType, EArmyType::All);
  key("height", param.Height, LengthBounds);
  key("projectile_rid", param.ProjectileRId);
  key("level", param.Level, limits::Level);
  key("stars", param.Stars, limits::Star);
}

void UnitKeys(auto& key, auto& param) {
  ObjectKeys(key, param);
  // A clip lasts at least one frame, while its damage may come at frame 0. Both keys are lists
  // with one entry per attack clip, and CheckUnit() holds them to equal length.
  key("total_attack_animation_frame", param.TotalAttackAnimationFrame, Bounds{1, FrameBounds.max});
  key("attack_animation_damage_frame", param.AttackAnimationDamageFrame, FrameBounds);
  key("move_speed", param.MoveSpeed, LengthBounds);
  key("move_speed_accele", param.MoveSpeedAccele, LengthBounds);
  key("perception_radius", param.PerceptionRadius, LengthBounds);
  key("skill_rid", param.SkillRId);
  key("skill_animation_damage_frame", param.SkillAnimationDamageFrame, FrameBounds);
  key("total_skill_animation_frame", param.TotalSkillAnimationFrame, FrameBounds);
  key("slow_skill_animation_frame", param.BeginSlowSkillAnimationFrame, FrameBounds);
  key("end_slow_skill_animation_frame", param.EndSlowSkillAnimationFrame, FrameBounds);
  // The float bounds make this the one FInt in these lists that is stored as a plain number.
  key("scale_factor", param.ScaleFactor, Bounds<float>{0, 10});
  key("is_boss", param.IsBoss);
  key("break_count", param.BreakCount, limits::Stage);
  key("character_hp_lose", param.CharacterHPLose, LossBounds);
}

void HeroKeysOf(auto& key, auto& param) {
  UnitKeys(key, param);
  key.Optional("did", param.DId);
  key("magic_damage", param.MagicDamage, PointBounds);
  key("critical_hit", param.CriticalHit, PointBounds);
  key("critical_damage", param.CriticalDamage, CountBounds);
  key("armor_penetration", param.ArmorPenetration, PointBounds);
  key("magic_penetration", param.MagicPenetration, PointBounds);
  key("command", param.Command, CountBounds);
  key("strength", param.Strength, CountBounds);
  key("intelligence", param.Intelligence, CountBounds);
  key("armor_level", param.ArmorLevel, limits::Level);
  key("armor_evolve", param.ArmorEvolve, limits::Stage);
  key("weapon_level", param.WeaponLevel, limits::Level);
  key("weapon_evolve", param.WeaponEvolve, limits::Stage);
  key("boots_level", param.BootsLevel, limits::Level);
  key("boots_evolve", param.BootsEvolve, limits::Stage);
  key("helmet_level", param.HelmetLevel, limits::Level);
  key("helmet_evolve", param.HelmetEvolve, limits::Stage);
  key("skill_level", param.SkillLevel, limits::Level);
  key("aura_effect", param.AuraEffect);
  key("init_mana", param.InitMana, Bounds<FInt>{0, 1000});
}

void TroopKeys(auto& key, auto& troop) {
  key.Optional("hero_param", troop.HeroParam);
  key.Optional("character_param", troop.CharacterParam);
  key.Optional("tower_param", troop.TowerParam);
  key("passive_skill", troop.PassiveSkills, AnyInt);
  key("character_num", troop.CharacterNum, limits::Members);
  key.Enumerator("formation_type", troop.FormationType, EFormationType::Wings);
  key("formation_space_x", troop.FormationSpaceX, Bounds<FInt>{0, 100});
  key("formation_space_y", troop.FormationSpaceY, Bounds<FInt>{0, 100});
  key("move_speed", troop.MoveSpeed, LengthBounds);
  key("move_speed_accele", troop.MoveSpeedAccele, LengthBounds);
  key("charge_max_speed", troop.ChargeMaxSpeed, LengthBounds);
  key("charge_accele", troop.ChargeAccele, LengthBounds);
  key.Enumerator("army_type", troop.ArmyType, EArmyType::All);
  key("is_ranged", troop.IsRanged);
  key("attack_radius", troop.AttackRadius, LengthBounds);
  key("character_type", troop.CharacterType);
  key("hero_type", troop.HeroType);
  key("is_boss", troop.IsBoss);
  key("is_hero_dead", troop.IsHeroDead);
  key("is_troop_dead", troop.IsTroopDead);
  key("dead_character_num", troop.DeadCharacterNum, limits::Members);
}

template <class Record>
void Keys(auto& key, Record& record) {
  using Plain = std::remove_const_t<Record>;
  // The exact type is compared, with const taken off because the writer comes with const records.
  // A hero is a BattleUnitParam too, so a test for the base class would lose the hero's own keys.
  if constexpr (std::same_as<Plain, BattleTowerParam>) {
    ObjectKeys(key, record);
  } else if constexpr (std::same_as<Plain, BattleUnitParam>) {
    UnitKeys(key, record);
  } else if constexpr (std::same_as<Plain, BattleHeroParam>) {
    HeroKeysOf(key, record);
  } else if constexpr (std::same_as<Plain, BattleTroopParam>) {
    TroopKeys(key, record);
  } else {
    key("id", record.Id);
    key.Part("param", record.Param);
  }
}

// These check what bounds cannot: that ids name rows, and that the keys agree with each other.
void CheckUnit(const BattleUnitParam& unit, const JsonReader& json) {
  json["projectile_rid"].RowOrNone<data::ProjectilesCsvData>();
  json["skill_rid"].RowOrNone<data::SkillCsvData>();
  const std::size_t clips = unit.TotalAttackAnimationFrame.size();
  if (clips == 0) json["total_attack_animation_frame"].Fail("is empty");
  // Entries pair up by index. Three clips of 30, 28 and 35 frames need three damage frames; a file
  // with two is refused.
  if (unit.AttackAnimationDamageFrame.size() != clips)
    json["attack_animation_damage_frame"].Fail("needs an entry for each attack clip");
}

void CheckRecord(const BattleUnitParam& unit, const JsonReader& json) {
  // Bosses and common soldiers share a record type but not a table, so is_boss decides where rid
  // is looked up.
  unit.IsBoss ? json["rid"].Row<data::BossCsvData>() : json["rid"].Row<data::CharactersCsvData>();
  CheckUnit(unit, json);
}

void CheckRecord(const BattleHeroParam& hero, const JsonReader& json) {
  json["rid"].Row<data::HeroesCsvData>();
  if (hero.IsBoss) json["is_boss"].Fail("a hero is no boss");
  CheckUnit(hero, json);
}

void CheckRecord(const BattleTowerParam&, const JsonReader& json) {
  json["rid"].Row<data::TowersCsvData>();
  json["projectile_rid"].RowOrNone<data::ProjectilesCsvData>();
}

void CheckRecord(const BattleTroopParam& troop, const JsonReader& json) {
  const auto& soldiers = troop.CharacterParam;
  const bool hasUnits = troop.HeroParam || soldiers;
  // Equal means wrong: true and true is a tower along with units, false and false an empty troop.
  // A hero and soldiers may come together or singly.
  if (hasUnits == troop.TowerParam.has_value()) json.Fail("must have tower_param, or else a hero or soldiers");
  // The troop repeats facts of its parts, and these lines refuse a file where the two disagree.
  // For a tower this leaves hero_type, character_type and character_num 0, is_boss false and
  // formation_type None.
  const auto expect = [&](bool holds, std::string_view key) {
    if (!holds) json[key].Fail("does not fit the rest of the troop");
  };
  expect(troop.HeroType == (troop.HeroParam ? troop.HeroParam->RId : 0), "hero_type");
  expect(troop.CharacterType == (soldiers ? soldiers->RId : 0), "character_type");
  expect(troop.IsBoss == (soldiers && soldiers->IsBoss), "is_boss");
  expect(soldiers || troop.CharacterNum == 0, "character_num");
  // All may be dead: 5 of 5 pass, 6 of 5 don't.
  expect(troop.DeadCharacterNum <= troop.CharacterNum, "dead_character_num");
  expect(hasUnits == (troop.FormationType != EFormationType::None), "formation_type");
  for (const JsonReader& skill : json["passive_skill"].Elements(AnyInt.max))
    skill.RowOrNone<data::PassiveSkillCsvData>();
}

}  // namespace

template <class Record>
core::JSONObject ToJsonObject(const Record& record) {
  KeyWriter writer;
  Keys(writer, record);
  return std::move(writer.json);
}

template <class Record>
Record FromJsonObject(const JsonReader& json) {
  Record record;
  KeyReader reader{json};
  Keys(reader, record);
  // The Data records have no CheckRecord() and skip this; their param was checked when Part() read
  // it. An overload must be declared above this template, or its record goes unchecked without a
  // compile error.
  if constexpr (requires { CheckRecord(record, json); }) CheckRecord(record, json);
  return record;
}

// The templates are defined here and not in the header, so other files can use them just for the
// types listed below. A new record type needs a line here and a branch in Keys().
#define BATTLE_RECORD_HAS_JSON(Record)                   \
  template core::JSONObject ToJsonObject(const Record&); \
  template Record FromJsonObject(const JsonReader&);
BATTLE_RECORD_HAS_JSON(BattleUnitParam)
BATTLE_RECORD_HAS_JSON(BattleHeroParam)
BATTLE_RECORD_HAS_JSON(BattleTowerParam)
BATTLE_RECORD_HAS_JSON(BattleTroopParam)
BATTLE_RECORD_HAS_JSON(BattleUnitData)
BATTLE_RECORD_HAS_JSON(BattleHeroData)
BATTLE_RECORD_HAS_JSON(BattleTroopData)
#undef BATTLE_RECORD_HAS_JSON

void CompleteForBattle(BattleTroopParam& troop) {
  if (troop.HeroParam) troop.HeroParam->DifferentLevel = troop.HeroParam->Level;
  if (troop.CharacterParam) troop.CharacterParam->DifferentLevel = troop.CharacterParam->Level;
  if (!troop.TowerParam) return;

  // The tower is built in two layers: the constructor starts from the table row, then the recorded
  // values are read over it. What has a key, such as hit_point, ends up as recorded, and what has
  // none keeps the constructor's value.
  BattleTowerParam whole(troop.TowerParam->RId, troop.TowerParam->Level, troop.TowerParam->Stars);
  const JsonReader recorded(ToJsonObject(*troop.TowerParam), "tower_param");
  KeyReader reader{recorded};
  // Keys() is called directly, as FromJsonObject() would start from an empty record and lose the
  // table's values.
  Keys(reader, whole);
  troop.TowerParam = std::move(whole);
}

}  // namespace battle
