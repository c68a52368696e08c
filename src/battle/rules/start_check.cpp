/*
 * Tests a line-up against the player's rules and words the refusal. The check and the messages
 * look the rules up separately at each call, so both have to run while the same rules are in
 * force. Limits on army, gender and range are sets of bits, and the number that the bits form also
 * picks the text shown to the player.
 */
#include "battle/rules/start_check.h"

#include <algorithm>
#include <boost/describe/enum.hpp>

#include "battle/rules/jamming_rule.h"
#include "core/utils.h"
#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"

namespace battle {

BOOST_DESCRIBE_ENUM(EGender, None, Male, Female, All)

namespace {

template <class Rule>
const Rule* PlayerRule() {
  return JammingRuleManager::Find<Rule>(Side::Player);
}

// The texts stand by the value of the bits, from 1 on.
std::string TextOfBits(auto allowed, std::initializer_list<int> texts) {
  // The number is a position, not a set of texts to join. With two texts, bits 2 gives the second
  // text, while 0 and 3 lie outside the list and give an empty string.
  const int bits = static_cast<int>(allowed);
  return bits >= 1 && bits <= std::ssize(texts) ? data::Loc::Str(texts.begin()[bits - 1]) : "";
}

// An empty limit leaves the whole message empty, so no sentence ends in a bare comma.
std::string CannotStartBecause(const std::string& limit) {
  return limit.empty() ? "" : data::Loc::Str(data::ERId::LOC_CANT_START_BATTLE) + "," + limit;
}

}  // namespace

EGender GenderOf(int heroRId) { return core::Utils::ParseEnum(data::HeroesCsvData::Genda(heroRId), EGender::None); }

std::string AllowedText(EArmyType allowed) {
  using namespace data::ERId;
  return TextOfBits(allowed, {LOC_ONLY_INFANTRY_ON, LOC_ONLY_ARCHER_ON, LOC_NO_KNIGHT_ON, LOC_ONLY_KNIGHT_ON,
                              LOC_NO_ARCHER_ON, LOC_NO_INFANTRY_ON});
}

std::string AllowedText(EGender allowed) {
  return TextOfBits(allowed, {data::ERId::LOC_ONLY_MALE_HERO_ON, data::ERId::LOC_ONLY_FEMALE_HERO_ON});
}

std::string AllowedText(EUnitFlag allowed) {
  return TextOfBits(allowed, {data::ERId::LOC_ONLY_MELEE_ON, data::ERId::LOC_ONLY_REMOTE_ON});
}

bool CanStartBattleByJammingRule(std::span<const BattleTroopData> fightingHeroes) {
  if (const auto* const rule = PlayerRule<BattleMustHeroOnBattleJammingRule>()) {
    // Each hero on the list has to lead some troop; the order does not matter, and an empty list
    // demands nobody.
    for (const int hero : rule->MustOnBattleHero) {
      const auto isLedByHim = [&](const BattleTroopData& troop) { return troop.Param.HeroType == hero; };
      if (std::ranges::none_of(fightingHeroes, isLedByHim)) return false;
    }
  }
  // The number has to match exactly: with GroupNum 3, both two and four groups are refused.
  const auto* const number = PlayerRule<BattleGroupNumberJammingRule>();
  if (number && std::ssize(fightingHeroes) != number->GroupNum) return false;

  const auto* const army = PlayerRule<BattleLimitArmyTypeJammingRule>();
  const auto* const gender = PlayerRule<BattleLimitHeroGenderJammingRule>();
  // One shared bit is enough to pass, and a missing limit lets the troop through. An empty line-up
  // passes this part, since there is no troop to object to.
  return std::ranges::all_of(fightingHeroes, [&](const BattleTroopData& troop) {
    if (army && !SharesBit(troop.Param.ArmyType, army->AllowedArmyType)) return false;
    return !gender || SharesBit(GenderOf(troop.Param.HeroType), gender->AllowedHeroGender);
  });
}

std::vector<std::string> StartRefusalMessages() {
  using data::Loc;
  std::vector<std::string> messages;
  if (const auto* const rule = PlayerRule<BattleMustHeroOnBattleJammingRule>()) {
    std::string names;
    // The comma comes before each name but the first, so two heroes read as "A,B".
    for (const int hero : rule->MustOnBattleHero)
      names += (names.empty() ? "" : ",") + Loc::Str(data::HeroesCsvData::NameKey(hero));
    messages.push_back(Loc::Str(data::ERId::LOC_NO_SOMEONE_HERO, names));
  }
  if (const auto* const rule = PlayerRule<BattleGroupNumberJammingRule>())
    messages.push_back(Loc::Str(data::ERId::LOC_NO_ENOUGH_HERO_NUM, rule->GroupNum));
  if (const auto* const rule = PlayerRule<BattleLimitArmyTypeJammingRule>())
    messages.push_back(CannotStartBecause(AllowedText(rule->AllowedArmyType)));
  if (const auto* const rule = PlayerRule<BattleLimitHeroGenderJammingRule>())
    messages.push_back(CannotStartBecause(AllowedText(rule->AllowedHeroGender)));
  return messages;
}

}  // namespace battle
