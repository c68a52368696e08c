/*
 * Fills and serves two static stores of troops, one for each side, with the troop id as key. The
 * Init functions all go through Store(), which empties the side and builds one troop from each
 * source entry; losses are put in during the build, while bonuses, the rule against soldiers and
 * changed hero ids are applied to the stored troops afterwards. Readers get copies, so what they
 * do to a troop does not come back here. The functions that make records from the tables do not
 * touch the stores.
 */
#include "battle/setup/battle_database.h"

#include <algorithm>
#include <stdexcept>

#include "battle/rules/jamming_rule.h"
#include "battle/setup/files/map_file.h"
#include "battle/setup/troop_builders.h"
#include "data/tables/ArenaWinBuff.h"
#include "data/tables/Characters.h"
#include "data/tables/GuildAthletic.h"
#include "data/tables/Heroes.h"
#include "state/game_data.h"
#include "state/guild/guild_battle_data.h"

namespace battle {
namespace {

using StoredTroops = core::OrderedMap<int, BattleTroopData>;

// The stores live as long as the program, so a side keeps its troops from one battle to the next
// until Store() or Clear() empties it.
StoredTroops& Stored(ETeamSide side) {
  static StoredTroops team1, team2;
  if (side == ETeamSide::Team1) return team1;
  if (side == ETeamSide::Team2) return team2;
  throw std::runtime_error("can not handle side");
}

// Empties the side first, so a build that throws, or an id that comes twice, leaves it with only
// the entries before the bad one.
template <class Sources, class Build>
void Store(ETeamSide side, const Sources& sources, Build build) {
  StoredTroops& troops = Stored(side);
  troops.clear();
  for (const auto& source : sources) {
    BattleTroopData troop = build(source);
    // Read before the move below, because the error message needs the id when the troop is
    // refused.
    const int id = troop.Id;
    if (!troops.try_emplace(id, std::move(troop)).second)
      throw std::runtime_error(fmt::format("{} has two troops with id {}", NameOf(side), id));
  }
}

// Like Store(), for the entries of a file's list. An entry that does not fit the tables fails only here, so the error
// names the file and the entry.
template <class Entries, class Build>
void StoreFromFile(ETeamSide side, std::string_view file, std::string_view key, const Entries& entries, Build build) {
  Store(side, entries, [&](const auto& entry) {
    try {
      return build(entry);
    } catch (const std::exception& error) {
      // The index comes from the entry's address. This works only because Store() hands on a
      // reference to the element itself and the entries lie in one contiguous block; a copy on the
      // way would give a meaningless number.
      throw std::runtime_error(fmt::format("{}: {}[{}]: {}", file, key, &entry - entries.data(), error.what()));
    }
  });
}

// Has to run after Store(), which builds the soldiers anew. Only the number is set to 0;
// CharacterParam stays in the troop. Troops on the other side keep their soldiers even when the
// rule is in force.
void ApplyNoCharacterRule(ETeamSide side) {
  if (side != Side::Player || !JammingRuleManager::Find<NoCharacterJammingRule>(side)) return;
  for (auto& [id, troop] : Stored(side)) troop.Param.CharacterNum = 0;
}

// The hero's id becomes the troop id, so a list that names one hero twice is refused by Store().
// The pointer must not be null.
BattleTroopData TroopOfHero(const std::shared_ptr<state::HeroData>& hero) {
  return {hero->Id, BattleTroopParam(*hero)};
}

// Only whole points are added.
void RaiseBy(FInt& value, int percent) { value += (value * percent / 100).ToInt(); }

// Each bonus is a percentage of the value itself: damage 153 with a bonus of 10 gives 15.3, of
// which 15 is added, making 168. The troop must have a hero; soldiers may be missing.
void ApplyWinningStreak(BattleTroopParam& troop, const data::ArenaWinBuffRecord& bonus) {
  RaiseBy(troop.HeroParam->Damage, bonus.HeroDamage);
  RaiseBy(troop.HeroParam->Armor, bonus.HeroArmor);
  RaiseBy(troop.HeroParam->MagicDef, bonus.HeroMagicDef);
  RaiseBy(troop.HeroParam->MagicDamage, bonus.HeroMagic);
  if (!troop.CharacterParam) return;
  RaiseBy(troop.CharacterParam->Damage, bonus.CharacterDamage);
  RaiseBy(troop.CharacterParam->Armor, bonus.CharacterArmor);
  RaiseBy(troop.CharacterParam->MagicDef, bonus.CharacterMagicDef);
}

// The percentage is in the first condition parameter of the given row. It is an FInt, so dividing
// by 100 keeps the fraction: 50 percent on 1500 hit points gives 1.5 * 1500 = 2250.
void RaiseHitPoints(BattleUnitParam& defender, int guildAthleticRow) {
  const FInt percent = data::GuildAthleticCsvData::ConditionParam1FromArray(guildAthleticRow, 0);
  defender.HitPoint = ((1 + percent / 100) * defender.HitPoint).ToInt();
}

// Carries the result of earlier battles into a freshly built troop. A tower has only its own loss
// and returns early; for other troops the hero and the soldiers are counted separately, and
// together they decide whether the troop is dead.
void ApplyLosses(BattleTroopData& troop, const state::BattleLossTroopDataExtra& lost) {
  BattleTroopParam& param = troop.Param;
  param.DId = troop.Id;
  if (param.TowerParam) {
    param.TowerParam->IsDead = lost.AllDead;
    // A report lists a tower's loss second, after the 0 of the hero that it lacks.
    const auto& others = lost.CharactersHitPointLose;
    // Taking the larger value covers both ways of reporting: a HitPointLose of 0 with a list that
    // starts with 350 gives 350, and an empty list leaves HitPointLose as it is.
    param.TowerParam->InitHPLose = std::max<int>(lost.HitPointLose, others.empty() ? 0 : others.front());
    return;
  }
  if (param.HeroParam) {
    param.IsHeroDead = lost.HeroDead;
    param.HeroParam->InitHPLose = lost.HitPointLose;
  }
  // A troop can have shrunk since its losses were counted. With nobody left it must not take the field.
  param.DeadCharacterNum = std::clamp(lost.DeadNum, 0, param.CharacterNum);
  // If 10 soldiers were counted dead but the troop now has 8, the number above becomes 8. With the
  // hero dead too, the troop is then dead even if the record does not say AllDead. A troop without
  // soldiers has 0 of 0 dead, so its hero alone decides.
  const bool hasHero = param.HeroParam && !param.IsHeroDead;
  param.IsTroopDead = lost.AllDead || (!hasHero && param.DeadCharacterNum == param.CharacterNum);
}

// Its living soldiers start unhurt.
BattleTroopData TroopWithLosses(const state::BattleLossTroopData& record) {
  // The troop takes the id of the record, not that of the hero, so two records may hold the same
  // hero. std::get throws when the record holds another kind of troop.
  BattleTroopData troop = {record.Id, BattleTroopParam(*std::get<std::shared_ptr<state::HeroData>>(record.Troop))};
  ApplyLosses(troop, record.LossData);
  return troop;
}

}  // namespace

void BattleDatabase::Clear() {
  for (const ETeamSide side : BothTeams) Stored(side).clear();
}

void BattleDatabase::InitByGameData(ETeamSide side) {
  Store(side, state::GameData::GetHeroes(state::HeroData::HeroType::None), TroopOfHero);
  ApplyNoCharacterRule(side);
}

void BattleDatabase::InitByBattleMapJsonData(const BattleMapJsonData& map, ETeamSide side) {
  StoreFromFile(side, map.FileName, "enemy_army", map.EnemyTroopsData,
                [&](const BattleMapJsonTroopData& entry) { return CreateTroopDataByGameData(entry, map); });
  ApplyNoCharacterRule(side);
}

void BattleDatabase::InitByPlayerJsonData(const BattleMapPlayerJsonData& player, ETeamSide side) {
  StoreFromFile(side, player.FileName, "heroes", player.heroes, CreateTroopDataByOfflineHeroData);
  ApplyNoCharacterRule(side);
}

// The bonus goes into troops just built from the heroes, so it does not add up when the same side
// is set up again.
void BattleDatabase::InitByArenaMode(const Heroes& heroes, int winningStreak, ETeamSide side) {
  Store(side, heroes, TroopOfHero);
  const auto& bonuses = data::ArenaWinBuffCsvData::Data;
  // Row 0 belongs to a streak of 1. A streak below 1 or beyond the last row gets no bonus; with 10
  // rows, 11 wins count like none.
  if (winningStreak < 1 || winningStreak > std::ssize(bonuses)) return;
  for (auto& [id, troop] : Stored(side)) ApplyWinningStreak(troop.Param, bonuses[winningStreak - 1]);
}

void BattleDatabase::InitGuildArenaBattleMode(const Heroes& heroes, ETeamSide side) {
  Store(side, heroes, TroopOfHero);
  // Only the defending side has its hit points raised; the player's troops stay as Store() built
  // them.
  if (side != Side::Ai) return;
  for (auto& [id, troop] : Stored(side)) {
    RaiseHitPoints(*troop.Param.HeroParam, data::ERId::GUILD_ATHLETIC_DEFENSE_HERO_HP_PLUS);
    if (troop.Param.CharacterParam)
      RaiseHitPoints(*troop.Param.CharacterParam, data::ERId::GUILD_ATHLETIC_DEFENSE_CHARACTER_HP_PLUS);
  }
}

void BattleDatabase::InitGuildTowerBattleMode(const std::vector<state::BattleLossGuildEnemyData>& enemies,
                                              ETeamSide side) {
  Store(side, enemies, [](const state::BattleLossGuildEnemyData& enemy) {
    BattleTroopData troop = CreateTroopDataByGuildEnemy(enemy);
    ApplyLosses(troop, enemy.LossData);
    // Here the soldiers' losses are kept one by one, so they start hurt. Troops built by
    // TroopWithLosses() only lose their dead.
    if (troop.Param.CharacterParam) troop.Param.CharacterParam->CharacterHPLose = enemy.LossData.CharactersHitPointLose;
    return troop;
  });
}

void BattleDatabase::InitGuildTowerBattleMode(const std::vector<state::BattleLossTroopData>& troops, ETeamSide side) {
  // Each hero's DId is still the id of the hero at this point, and two troops with the same hero
  // would share it. The troop id, which Store() has checked to be unique on this side, replaces
  // it.
  Store(side, troops, TroopWithLosses);
  // Two members of a team may bring the same hero.
  for (auto& [id, troop] : Stored(side)) troop.Param.HeroParam->DId = id;
}

void BattleDatabase::InitByCrusadeChallengeMode(const std::vector<state::BattleLossTroopData>& troops, ETeamSide side) {
  Store(side, troops, TroopWithLosses);
}

bool BattleDatabase::ContainTroopDataById(int id, ETeamSide side) { return Stored(side).contains(id); }

BattleTroopData BattleDatabase::GetTroopDataById(int id, ETeamSide side) {
  // Checked first so that the error names the side and the id.
  if (!ContainTroopDataById(id, side)) throw std::runtime_error(fmt::format("{} has no troop {}", NameOf(side), id));
  return Stored(side).at(id);
}

std::vector<BattleTroopData> BattleDatabase::GetTroopData(ETeamSide side) {
  std::vector<BattleTroopData> troops;
  for (const auto& [id, troop] : Stored(side)) troops.push_back(troop);
  return troops;
}

std::optional<BattleHeroParam> BattleDatabase::CreateHeroParamByCsvInfo(int heroRId) {
  return CreateHeroParamByCsvInfo(0, heroRId, 1);
}

std::optional<BattleHeroParam> BattleDatabase::CreateHeroParamByCsvInfo(int id, int heroRId, int level) {
  // BattleHeroParam would also accept the id of a soldier or a boss and throw for one it does not
  // know. Looking in the hero table first turns both cases into an empty result.
  if (!data::HeroesCsvData::Data.contains(heroRId)) return std::nullopt;
  BattleHeroParam hero(heroRId);
  hero.DId = id;
  hero.Level = level;
  return hero;
}

std::optional<BattleUnitParam> BattleDatabase::CreateCharacterParamByCsvInfo(int charaRId) {
  if (!data::CharactersCsvData::Data.contains(charaRId)) return std::nullopt;
  return BattleUnitParam(charaRId);
}

// An unknown id gives an empty optional, which the troop takes as a missing part, so a wrong hero
// id still yields a troop of soldiers alone.
BattleTroopParam BattleDatabase::GetTroopParamByCsvHeroAndCharadterInfo(int heroRId, int charaRId, int charaNum,
                                                                        EFormationType formationType) {
  return {CreateHeroParamByCsvInfo(heroRId), CreateCharacterParamByCsvInfo(charaRId), std::nullopt, charaNum,
          formationType};
}

// Unlike CreateHeroParamByCsvInfo(), this keeps the constructor's default level of 99 and has no
// empty result.
BattleTroopParam BattleDatabase::GetTroopParamByCsvHeroInfo(int heroRId) {
  data::HeroesCsvData::At(heroRId);  // throws for an id that is no hero's
  return {BattleHeroParam(heroRId), std::nullopt, std::nullopt, 0, EFormationType::Square};
}

BattleTroopParam BattleDatabase::GetTroopParamByCsvCharacterInfo(int charaRId, int charaNum,
                                                                 EFormationType formationType) {
  return {std::nullopt, CreateCharacterParamByCsvInfo(charaRId), std::nullopt, charaNum, formationType};
}

}  // namespace battle
