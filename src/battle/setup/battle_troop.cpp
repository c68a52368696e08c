/*
 * Builds troop records, either from a hero's state or from ready-made parameters, and puts them in
 * order. The constructors end in the five-argument one, which sorts out who is in the troop and
 * copies formation, speed, reach and charge up from the members' parameters. InitFromHeroData
 * fills those parameters by hand from the hero's finished values before it takes the same way.
 */
#include "battle/setup/battle_troop.h"

#include <stdexcept>
#include <tuple>

#include "battle/units/unit_helper.h"
#include "data/tables/Boss.h"
#include "data/tables/BossType.h"
#include "data/tables/Characters.h"
#include "state/heroes/hero_data.h"

namespace battle {
namespace {

void TakeWayOfFighting(BattleTroopParam& troop, const BattleObjectParam& fighter) {
  troop.ArmyType = fighter.ArmyType;
  troop.IsRanged = fighter.IsRanged;
  troop.AttackRadius = fighter.AttackRadius;
}

// A boss's charge values stand in the row of his boss type, so his id is translated first. An id
// that neither table has leaves both values as they were, and a boss row wins over a character row
// of the same id.
void TakeCharge(BattleTroopParam& troop, int rid) {
  const auto take = [&](const auto& row) {
    troop.ChargeAccele = FInt(row.ChargeAcc);
    troop.ChargeMaxSpeed = FInt(row.ChargeMaxSpeed);
  };
  if (data::CharactersCsvData::Data.contains(rid)) take(data::CharactersCsvData::At(rid));
  if (data::BossCsvData::Data.contains(rid)) take(data::BossTypeCsvData::At(data::BossCsvData::BossType(rid)));
}

std::optional<BattleUnitParam> SoldiersOf(const state::HeroData& hero) {
  if (!hero.Character) return std::nullopt;
  return BattleUnitParam(*hero.Character);
}

// Overwrites just these four values; everything else stays as the parameter's constructor left it.
void TakeMainValues(BattleUnitParam& param, const state::FighterValues& fighter) {
  param.HitPoint = fighter.HP;
  param.Damage = fighter.Damage;
  param.Armor = fighter.Armor;
  param.MagicDef = fighter.MagicDef;
}

}  // namespace

BattleTroopParam::BattleTroopParam(std::optional<BattleHeroParam> hero, std::optional<BattleUnitParam> character,
                                   std::optional<BattleTowerParam> tower, int characterNum,
                                   EFormationType formationType)
    : HeroParam(std::move(hero)), CharacterParam(std::move(character)), TowerParam(std::move(tower)) {
  const bool hasUnits = HeroParam || CharacterParam;
  // The two flags are equal in both bad cases: nobody at all (false, false) and a tower together
  // with units (true, true).
  if (hasUnits == TowerParam.has_value()) throw std::runtime_error("Can not handle");
  if (TowerParam) {
    TakeWayOfFighting(*this, *TowerParam);
    return;
  }

  // The soldiers set the pace; a hero does only when he has none.
  const BattleUnitParam& model = CharacterParam ? *CharacterParam : *HeroParam;
  // The model refers to this troop's own members, since the constructor's arguments have been
  // moved from by now.
  TakeWayOfFighting(*this, model);
  FormationType = formationType;
  FormationSpaceX = UnitHelper::GetFormationSpaceX(model.RId);
  FormationSpaceY = UnitHelper::GetFormationSpaceY(model.RId);
  MoveSpeed = model.MoveSpeed;
  MoveSpeedAccele = model.MoveSpeedAccele;
  if (HeroParam) HeroType = HeroParam->RId;
  if (CharacterParam) {
    // A count given without soldiers is dropped: a lone hero passed with 30 keeps CharacterNum 0.
    CharacterNum = characterNum;
    CharacterType = model.RId;
    IsBoss = model.IsBoss;
    TakeCharge(*this, model.RId);
  }
}

BattleTroopParam::BattleTroopParam(BattleTowerParam tower)
    : BattleTroopParam(std::nullopt, std::nullopt, std::move(tower), 0, EFormationType::None) {}

BattleTroopParam::BattleTroopParam(const state::HeroData& hero)
    : BattleTroopParam(BattleHeroParam(hero), SoldiersOf(hero), std::nullopt, hero.CharacterCount,
                       EFormationType::Square) {
  PassiveSkills = hero.GetPassiveSkills();
}

BattleTroopParam BattleTroopParam::InitFromHeroData(const state::HeroData& hero) {
  std::optional<BattleUnitParam> soldiers;
  // The soldiers are made from their record id alone, then get their four main values from the
  // state.
  if (hero.Character) TakeMainValues(soldiers.emplace(hero.Character->Id), *hero.Character);

  BattleHeroParam leader(hero.Id, hero.Id, hero.Level);
  TakeMainValues(leader, hero);
  leader.MoveSpeed = FInt(hero.Speed);
  leader.AttackSpeed = FInt(hero.AttackSpeed);
  leader.AttackRadius = FInt(hero.AttackRadius);
  leader.MagicDamage = hero.Magic;
  leader.CriticalHit = FInt(hero.Critical);
  leader.ArmorPenetration = hero.ArmorPenetration;
  leader.MagicPenetration = hero.MagicPenetration;
  // PassiveSkills stays empty on this path, whereas the constructor from a hero fills it.
  return {std::move(leader), std::move(soldiers), std::nullopt, hero.CharacterCount, EFormationType::Square};
}

int CompareTo(const BattleTroopData& a, const BattleTroopData& b) {
  const auto rank = [](const BattleHeroParam& hero) {
    // Earlier members outweigh later ones: a hero with 2 promotions at level 10 comes after one
    // with 1 promotion at level 90.
    return std::tuple(hero.BreakCount, hero.Level, hero.Stars, hero.RId);
  };
  // Ranks are compared only when both troops have a hero; a hero against a troop without one goes
  // by id.
  const auto order =
      a.Param.HeroParam && b.Param.HeroParam ? rank(*a.Param.HeroParam) <=> rank(*b.Param.HeroParam) : a.Id <=> b.Id;
  return (order > 0) - (order < 0);
}

}  // namespace battle
