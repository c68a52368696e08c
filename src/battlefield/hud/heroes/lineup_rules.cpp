/*
 * Decides which troops the change-hero menu lists, in what order, and whether one more may join.
 * The menu gets its rows from InMenuOrder() and asks JoinRefusal() before it adds a troop. The
 * smaller functions give rows and dock the same view of levels and losses. What they answer
 * depends on the battle type in battle::startByHomeData, which is read afresh at each call.
 */
#include "battlefield/hud/heroes/lineup_rules.h"

#include <algorithm>

#include "battle/core/battle_helper.h"
#include "battle/setup/start_by_home_data.h"
#include "data/localisation.h"
#include "data/tables/Feature.h"
#include "data/tables/Localization.h"

namespace battlefield {

using battle::BattleTroopData;
using battle::BattleTroopParam;
using battle::ELevelType;

std::vector<BattleTroopData> InMenuOrder(std::vector<BattleTroopData> troops) {
  // Heroless troops go first, because the level and hit point rules below read the hero with
  // value(), which throws when there is none.
  std::erase_if(troops, [](const BattleTroopData& troop) { return !troop.Param.HeroParam; });
  // Troops that compare as equal keep the order in which they were given.
  std::ranges::stable_sort(troops, [](const auto& a, const auto& b) { return CompareTo(a, b) > 0; });
  return troops;
}

std::optional<std::string> JoinRefusal(const BattleTroopData& troop, std::span<const BattleTroopData> fighting,
                                       int maxHeroNum) {
  if (std::ssize(fighting) >= maxHeroNum) return data::Loc::Str(data::ERId::LOC_FULL_CORPS);
  // In the guild tower, several members may bring the same hero.
  const auto hasSameHero = [&](const BattleTroopData& other) { return other.Param.HeroType == troop.Param.HeroType; };
  if (std::ranges::any_of(fighting, hasSameHero))
    return data::Loc::Str(data::ERId::LOC_PAN_GUILD_BATTLE_CANT_ASSIGN_SAME_HERO);
  if (std::string tips; !battle::BattleHelper::CanAssignTroopOnBattleByJammingRule(troop, battle::Side::Player, tips))
    return tips;
  // An empty text is still a refusal: the caller must test the optional itself, not the string.
  if (troop.Param.IsTroopDead || IsBelowCrusadeLevel(troop.Param)) return "";
  return std::nullopt;
}

bool CarriesLosses() {
  const ELevelType type = battle::startByHomeData.LevelType();
  return type == ELevelType::Crusade || type == ELevelType::GuildTower;
}

// Outside the crusade the hero is not read at all. A hero exactly at the required level is
// allowed.
bool IsBelowCrusadeLevel(const BattleTroopParam& troop) {
  return battle::startByHomeData.LevelType() == ELevelType::Crusade &&
         troop.HeroParam.value().Level < data::FeatureCsvData::Param(data::ERId::FEATURE_CRUSADE_HERO_LEVEL);
}

float HeroHpShare(const BattleTroopParam& troop) {
  const battle::BattleHeroParam& hero = troop.HeroParam.value();
  // Without the test for hit points, a hero with a maximum of 0 would cause a division by zero.
  // Otherwise 1000 hit points with 250 lost give 0.75.
  if (troop.IsHeroDead || troop.IsTroopDead || hero.HitPoint <= 0) return 0;
  return float(hero.HitPoint - hero.InitHPLose) / float(hero.HitPoint);
}

int AliveUnits(const BattleTroopParam& troop) { return troop.CharacterNum - troop.DeadCharacterNum; }

}  // namespace battlefield
