/*
 * Builds the troops of a battle from three sources: entries of a map file, heroes of a scripted
 * player, and enemies of a guild battle. In each case a model from the game's state or a tower is
 * made or given, turned into battle parameters, and joined into one troop under the entry's id.
 * Percentages are applied to the parameters and not to the models. They multiply the values in
 * place, so each part may go through them only once. Entries that make no valid troop throw.
 */
#include "battle/setup/troop_builders.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "battle/setup/files/map_file.h"
#include "battle/units/unit_helper.h"
#include "data/tables/Boss.h"
#include "data/tables/Heroes.h"
#include "state/data_helper.h"
#include "state/guild/guild_battle_data.h"
#include "state/heroes/skill_tree_data.h"

namespace battle {
namespace {

// 100 leaves a value as it is. Callers that list the values without names depend on this order;
// GuildTroop() names its own and so leaves the scale at 100.
struct Percentages {
  int scale = 100, hitPoint = 100, damage = 100, armor = 100, magicDef = 100;
};

FInt FactorOf(int percent) { return FInt(percent) / 100; }

// A factor of 1 returns the value untouched, even a negative one. Any other factor stops at 0: -5
// stays -5 at 100 percent but becomes 0 at 150.
FInt ScaledValue(FInt value, FInt factor) { return factor == 1 ? value : std::max<FInt>(value * factor, 0); }

// Stores the factors beside the scaled values. A second call would scale the values again but keep
// only the later factors.
void ApplyPercentages(BattleObjectParam& param, const Percentages& percent) {
  param.ScaleFactor = FactorOf(percent.scale);
  param.HPFactor = FactorOf(percent.hitPoint);
  param.DamageFactor = FactorOf(percent.damage);
  param.ArmorFactor = FactorOf(percent.armor);
  param.MagicDefFactor = FactorOf(percent.magicDef);

  // Computed in 64 bits, so that the limit is checked before the number is narrowed to int. 1000
  // hit points at 150 percent give 1500. At 0 percent the result is 0, which is raised to 1, so no
  // unit starts without hit points.
  const std::int64_t hitPoint = (param.HitPoint * param.HPFactor).ToLong();
  if (hitPoint > BattleObjectParam::MaxHitPoint)
    throw std::runtime_error(fmt::format("{} hit points are too many", hitPoint));
  param.HitPoint = static_cast<int>(std::max<std::int64_t>(hitPoint, 1));
  param.Damage = ScaledValue(param.Damage, param.DamageFactor);
  param.Armor = ScaledValue(param.Armor, param.ArmorFactor);
  param.MagicDef = ScaledValue(param.MagicDef, param.MagicDefFactor);
}

// Kept apart from ApplyPercentages(), which also serves soldiers and towers: the magic damage
// scaled here is a hero's.
void ApplyMagicPercentage(BattleHeroParam& hero, int percent) {
  hero.MagicFactor = FactorOf(percent);
  hero.MagicDamage = ScaledValue(hero.MagicDamage, hero.MagicFactor);
}

struct Piece {
  int level, evolve;
};

// The pieces are armour, weapon, helmet and boots.
state::HeroData::Equipments EquipmentsOf(int heroType, const std::array<Piece, 4>& pieces) {
  const data::HeroesRecord& row = data::HeroesCsvData::At(heroType);
  // The ids are paired with `pieces` by index, so both must keep the order armour, weapon, helmet,
  // boots.
  const std::array ids = {row.EqpArmor, row.EqpWeapon, row.EqpHelmet, row.EqpBoots};
  state::HeroData::Equipments equipments;
  for (std::size_t i = 0; i < ids.size(); ++i)
    equipments.push_back(std::make_shared<state::EquipmentData>(ids[i], pieces[i].level, pieces[i].evolve));
  return equipments;
}

// Returns null for soldiers without a skill tree.
std::shared_ptr<state::SkillTreeData> SkillTreeOf(int characterType, const BattleMapJsonData& map) {
  const std::array steps = {map.SkillTreeInfantry, map.SkillTreeKnight, map.SkillTreeArcher};
  const int tree = state::DataHelper::GetSkillTreeIdByCharacterId(characterType);
  // Trees are numbered from 1 and the array from 0: tree 2 takes steps[1], the riders' steps. Tree
  // 0 or 4 has no steps and gives null.
  if (tree < 1 || tree > std::ssize(steps)) return nullptr;
  return state::SkillTreeData::CreateSkillTreeDataFromJson(tree, steps[tree - 1]);
}

template <class Fighter>
BattleUnitParam ParamOfFresh(Fighter fighter) {
  // Must come before the parameters are read from the fighter. It works on the function's own
  // copy.
  fighter.UpdateAttributes();
  return BattleUnitParam(fighter);
}

BattleUnitParam ScaledSoldiers(BattleUnitParam soldiers, const BattleMapJsonTroopData& entry) {
  ApplyPercentages(soldiers, {entry.CharacterScaleFactor, entry.CharacterHpFactor, entry.CharacterDamageFactor,
                              entry.CharacterArmorFactor, entry.CharacterMagicDefFactor});
  return soldiers;
}

// A hero who stands alone still counts as the leader of his usual soldiers.
int SoldierKindOf(const BattleMapJsonTroopData& entry) {
  return entry.CharacterType > 0 ? entry.CharacterType : data::HeroesCsvData::CharacterType(entry.HeroType);
}

// Hero and soldiers are scaled by separate percentages of the entry, each before the troop is
// joined.
BattleTroopParam HeroOfMap(const BattleMapJsonTroopData& entry, const BattleMapJsonData& map) {
  const bool hasSoldiers = entry.CharacterType > 0;
  const int kind = SoldierKindOf(entry);
  const state::HeroData model = CreateHeroData(entry, map);

  BattleHeroParam hero(model);
  hero.DId = entry.Id;
  hero.AuraEffect = entry.HeroAuraEffect;
  // Derived from the soldier kind and not from the soldiers themselves, so that a hero without any
  // still gets an army type.
  hero.ArmyType = UnitHelper::GetUnitArmyType(kind);
  ApplyPercentages(hero, {entry.HeroScaleFactor, entry.HeroHpFactor, entry.HeroDamageFactor, entry.HeroArmorFactor,
                          entry.HeroMagicDefFactor});
  ApplyMagicPercentage(hero, entry.HeroMagicFactor);

  std::optional<BattleUnitParam> soldiers;
  // The soldiers come from the hero's model. The entry's own level, star and break for soldiers
  // aren't read here; of its soldier values only the type, the percentages, the number and the
  // formation count.
  if (hasSoldiers) soldiers = ScaledSoldiers(BattleUnitParam(*model.Character), entry);
  BattleTroopParam troop(std::move(hero), std::move(soldiers), std::nullopt, entry.CharacterNum, entry.FormationType);
  // The troop is joined from parts and not from the model, so the passive skills are handed over
  // separately.
  troop.PassiveSkills = model.GetPassiveSkills();
  return troop;
}

BattleTroopParam SoldiersOfMap(const BattleMapJsonTroopData& entry, const BattleMapJsonData& map) {
  const int type = entry.CharacterType;
  // The boss table decides which model is built: a type with a row there becomes a boss, any other
  // becomes ordinary soldiers with the skill tree of the map.
  BattleUnitParam soldiers = data::BossCsvData::Data.contains(type)
                                 ? ParamOfFresh(state::BossData(type, entry.CharacterLevel, entry.CharacterStar, 0))
                                 : ParamOfFresh(CreateCharacterData(entry, map));
  return {std::nullopt, ScaledSoldiers(std::move(soldiers), entry), std::nullopt, entry.CharacterNum,
          entry.FormationType};
}

BattleTroopParam TowerOfMap(const BattleMapJsonTroopData& entry) {
  BattleTowerParam tower(entry.TowerType, entry.TowerLevel, entry.TowerStar);
  ApplyPercentages(tower, {entry.TowerScaleFactor, entry.TowerHpFactor, entry.TowerDamageFactor, entry.TowerArmorFactor,
                           entry.TowerMagicDefFactor});
  return BattleTroopParam(std::move(tower));
}

// The rate changes the hero alone, not his soldiers.
BattleTroopParam GuildTroop(const state::HeroData& model, const state::BattleLossGuildEnemyData& enemy) {
  BattleTroopParam troop(model);
  // A reference into `troop`, so the changes below end up in the troop that is returned.
  BattleHeroParam& hero = *troop.HeroParam;
  const int rate = enemy.AttrRate;
  const FInt factor = FactorOf(rate);
  hero.DId = enemy.Id;
  // The scale isn't named and stays at 100, so a stronger hero is no bigger. At a rate of 150,
  // 1000 hit points become 1500 and a critical damage of 200 becomes 300.
  ApplyPercentages(hero, {.hitPoint = rate, .damage = rate, .armor = rate, .magicDef = rate});
  ApplyMagicPercentage(hero, rate);
  hero.CriticalHit *= factor;
  hero.CriticalDamage = (hero.CriticalDamage * factor).ToInt();
  hero.ArmorPenetration *= factor;
  hero.MagicPenetration *= factor;
  return troop;
}

BattleTroopParam GuildTroop(const state::CharacterData& soldiers, const state::BattleLossGuildEnemyData& enemy) {
  // Checked here because the number comes from the guild's data: none at all is refused as well as
  // too many. The rate isn't applied to soldiers without a hero, nor to bosses and towers.
  if (enemy.CharacterCount < 1 || enemy.CharacterCount > BattleTroopParam::MaxCharacterNum)
    throw std::runtime_error(fmt::format("Guild enemy {} can't have {} soldiers", enemy.Id, enemy.CharacterCount));
  return {std::nullopt, BattleUnitParam(soldiers), std::nullopt, enemy.CharacterCount, EFormationType::Square};
}

BattleTroopParam GuildTroop(const state::BossData& boss, const state::BattleLossGuildEnemyData&) {
  return {std::nullopt, BattleUnitParam(boss), std::nullopt, 1, EFormationType::Square};
}

BattleTroopParam GuildTroop(const state::TowerData& tower, const state::BattleLossGuildEnemyData&) {
  return BattleTroopParam(BattleTowerParam(tower.Id, tower.Level, tower.Star));
}

}  // namespace

state::HeroData CreateHeroData(const BattleMapJsonTroopData& entry, const BattleMapJsonData& map) {
  // The kind also picks the skill tree, so a hero who stands alone has the one that belongs to his
  // usual soldiers.
  const int kind = SoldierKindOf(entry);
  auto equipments = EquipmentsOf(entry.HeroType, {{{entry.HeroArmorLevel, entry.HeroArmorEvolve},
                                                   {entry.HeroWeaponLevel, entry.HeroWeaponEvolve},
                                                   {entry.HeroHelmetLevel, entry.HeroHelmetEvolve},
                                                   {entry.HeroBootsLevel, entry.HeroBootsEvolve}}});
  return state::HeroData({.id = entry.HeroType,
                          .characterId = kind,
                          .level = entry.HeroLevel,
                          .star = entry.HeroStar,
                          .breakLevel = entry.HeroBreak,
                          .equipments = std::move(equipments),
                          .skillTree = SkillTreeOf(kind, map)});
}

state::CharacterData CreateCharacterData(const BattleMapJsonTroopData& entry, const BattleMapJsonData& map) {
  const int type = entry.CharacterType;
  // A boss gets no skill tree, whatever steps the map sets.
  return {type, entry.CharacterLevel, entry.CharacterStar, entry.CharacterBreak,
          data::BossCsvData::Data.contains(type) ? nullptr : SkillTreeOf(type, map)};
}

BattleTroopData CreateTroopDataByGameData(const BattleMapJsonTroopData& entry, const BattleMapJsonData& map) {
  const bool hasUnits = entry.HeroType > 0 || entry.CharacterType > 0;
  // An entry is either units or a tower. The comparison catches both errors at once: hero and
  // tower together give true on both sides, and an entry without any type gives false on both.
  if (hasUnits == (entry.TowerType > 0)) throw std::runtime_error("Can not handle");
  if (!hasUnits) return {entry.Id, TowerOfMap(entry)};
  // The hero is asked first, because an entry with hero and soldiers is one troop, and HeroOfMap()
  // builds both parts.
  return {entry.Id, entry.HeroType > 0 ? HeroOfMap(entry, map) : SoldiersOfMap(entry, map)};
}

BattleTroopData CreateTroopDataByOfflineHeroData(const BattleMapPlayerHeroData& entry) {
  // The file gives one level and one evolve step, which count for all four pieces.
  const Piece piece = {entry.EquipmentLv, entry.EquipmentEvolve};
  const state::HeroData model({.id = entry.HeroType,
                               .level = entry.Level,
                               .star = entry.Star,
                               .breakLevel = entry.Break,
                               .equipments = EquipmentsOf(entry.HeroType, {piece, piece, piece, piece})});
  BattleUnitParam soldiers =
      ParamOfFresh(state::CharacterData(entry.CharacterType, entry.Level, entry.Star, entry.Break, nullptr));
  BattleHeroParam hero(model);
  hero.DId = entry.Id;
  hero.ArmyType = soldiers.ArmyType;
  BattleTroopParam troop(std::move(hero), std::move(soldiers), std::nullopt, entry.CharacterNum, entry.FormationType);
  troop.PassiveSkills = model.GetPassiveSkills();
  return {entry.Id, std::move(troop)};
}

BattleTroopData CreateTroopDataByGuildEnemy(const state::BattleLossGuildEnemyData& enemy) {
  // The type of the model held in the variant picks the GuildTroop() overload. A further
  // alternative in it needs an overload of its own, or this line doesn't compile.
  BattleTroopParam troop = std::visit([&](const auto& model) { return GuildTroop(*model, enemy); }, enemy.Troop);
  // Set on each part that the troop has, after it is built, so the four overloads needn't care
  // about it.
  if (troop.HeroParam) troop.HeroParam->DifferentLevel = enemy.DifferentLevel;
  if (troop.CharacterParam) troop.CharacterParam->DifferentLevel = enemy.DifferentLevel;
  if (troop.TowerParam) troop.TowerParam->DifferentLevel = enemy.DifferentLevel;
  return {enemy.Id, std::move(troop)};
}

}  // namespace battle
