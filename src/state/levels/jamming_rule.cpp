/*
 * Turns a rule object into the sentence a player reads, and one entry of a TeamBuff row into such
 * a rule object. GetDescription parses the rule's word to an enum value, takes the table row at
 * that position, and has Argument produce one string for each letter of the row to fill the
 * placeholders of the text. ToJsonObject writes the keys that these two read, so its result can be
 * passed to GetDescription. Words, sides and armies that have no text end in a std::runtime_error.
 */
#include "state/levels/jamming_rule.h"

#include <array>
#include <stdexcept>
#include <string_view>

#include "core/utils.h"
#include "data/localisation.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "state/heroes/army_type.h"

namespace state {

using namespace data::ERId;

namespace {

// The text of each rule, and what fills its placeholders: a letter for each, see Argument().
struct Description {
  int text;
  std::string_view arguments;
};
// The position in this table is the value of the enum, so the rows must keep the order of
// EJamRuleWarpper. IncreaseArmyAttackDamageRule, for example, is 19 and finds LOC_DAMAGE_UP with
// "saf". The order of the letters is the order in which the text receives its arguments.
constexpr Description Descriptions[] = {
    {LOC_TXT_NONE, ""},
    {LOC_CORPS_ON_NUM_LIMIT, "f"},
    {LOC_CORPS_ON_NUM_MAX, "f"},
    {LOC_CORPS_ON_TYPE_LIMIT, "a"},
    {LOC_CORPS_ON_TYPE_BAN_LIMIT, "a"},
    {LOC_CORPS_ON_FEMALE_ONLY, ""},
    {LOC_CORPS_ON_HERO_LIMIT, "h"},
    {LOC_HEAL_SKILL_UP, "sf"},
    {LOC_HEAL_SKILL_DOWN, "sf"},
    {LOC_AOE_SKILL_UP, "sf"},
    {LOC_AOE_SKILL_DOWN, "sf"},
    {LOC_DOT_SKILL_UP, "sf"},
    {LOC_DOT_SKILL_DOWN, "sf"},
    {LOC_SINGLE_SKILL_UP, "sf"},
    {LOC_SINGLE_SKILL_DOWN, "sf"},
    {LOC_COLD_TIME_UP, "sf"},
    {LOC_COLD_TIME_DOWN, "sf"},
    {LOC_SKILL_CONSUMPTION_UP, "sf"},
    {LOC_SKILL_CONSUMPTION_DOWN, "sf"},
    {LOC_DAMAGE_UP, "saf"},
    {LOC_DAMAGE_DOWN, "saf"},
    {LOC_DAMAGE_UP, "scf"},
    {LOC_DAMAGE_DOWN, "scf"},
    {LOC_HURT_UP, "saf"},
    {LOC_HURT_DOWN, "saf"},
    {LOC_HURT_UP, "scf"},
    {LOC_HURT_DOWN, "scf"},
    {LOC_TOWER_DAMAGE_UP, "paf"},
    {LOC_TOWER_DAMAGE_DOWN, "paf"},
    {LOC_TOWER_HURT_UP, "paf"},
    {LOC_TOWER_HURT_DOWN, "paf"},
    {LOC_SPEED_DOWN, "saf"},
    {LOC_RESTRAINT_UP, "sarf"},
    {LOC_ORIGIN_MANA_UP, "sf"},
    {LOC_MANA_RECOVERY_UP, "sf"},
    {LOC_MANA_RECOVERY_DOWN, "sf"},
    {LOC_MANA_KEEP_STILL, ""},
    {LOC_WIN_BY_UNITS_NUM, "f"},
    {LOC_WIN_IN_TIME, "f"},
    {LOC_WIN_BY_SURVIVE, "f"},
    {LOC_HERO_ONLY, ""},
};
// Stops the build when a rule is added to the enum without a row here, or the reverse. It compares
// only the counts: two swapped rows still compile and show the wrong text.
static_assert(std::size(Descriptions) == static_cast<int>(EJamRuleWarpper::NoCharacterRule) + 1);

int SideText(std::string_view side) {
  if (side == "Player") return LOC_TXT_PLAYER;
  if (side == "AI") return LOC_TXT_ENERMY;
  if (side == "All") return LOC_TXT_BOTH;
  throw std::runtime_error(fmt::format("Battle rule: no side is called \"{}\"", side));
}

struct ArmyTexts {
  int name;
  int prey;  // the army that it is strong against
};
// The three armies form a circle: infantry beats knights, knights beat archers, archers beat
// infantry.
ArmyTexts TextsOf(int army) {
  switch (EArmyType(army)) {
    case EArmyType::Melee:
      return {LOC_TXT_INFANTRY, LOC_TXT_KNIGHT};
    case EArmyType::Ranged:
      return {LOC_TXT_ARCHER, LOC_TXT_INFANTRY};
    case EArmyType::Rider:
      return {LOC_TXT_KNIGHT, LOC_TXT_ARCHER};
    default:
      throw std::runtime_error(fmt::format("Battle rule: {} is not one army", army));
  }
}

std::string Argument(char kind, const core::JSONObject& rule) {
  using data::CharactersCsvData, data::HeroesCsvData, data::Loc;
  switch (kind) {
    case 's':
      return Loc::Str(SideText(rule["side"].str));
    case 'p':
      return Loc::Str(LOC_TXT_PLAYER);
    case 'a':
      return Loc::Str(TextsOf(rule["army"].i()).name);
    case 'r':
      // Reads the same field as 'a' but names the opponent: for Melee, 'a' gives infantry and 'r'
      // gives knights.
      return Loc::Str(TextsOf(rule["army"].i()).prey);
    case 'c':
      return Loc::Str(CharactersCsvData::NameKey(CharactersCsvData::IdRecordValue.at(rule["character"].str)));
    case 'h':
      return Loc::Str(HeroesCsvData::NameKey(HeroesCsvData::IdRecordValue.at(rule["factor"].str)));
    default:
      // Takes 'f' and any other letter without a case of its own. The factor is a number here,
      // while 'h' reads the same field as the name of a hero.
      return std::to_string(rule["factor"].i());
  }
}

}  // namespace

std::string JammingRules::GetDescription(const core::JSONObject& rule) {
  const std::string& name = rule["rule"].str;
  auto word = core::Utils::ParseEnum(name, EJamRuleWarpper::None);
  // Keeps the index below inside the table. None is refused although it has a row.
  if (word <= EJamRuleWarpper::None || word > EJamRuleWarpper::NoCharacterRule) {
    throw std::runtime_error("Can not handle " + name);
  }
  const Description& description = Descriptions[static_cast<int>(word)];
  // Four slots suit the longest row, "sarf"; a row with more letters would write past the end.
  // Slots without a letter stay empty and are passed on all the same.
  std::array<std::string, 4> arguments;
  std::ranges::transform(description.arguments, arguments.begin(), [&](char kind) { return Argument(kind, rule); });
  return data::Loc::Str(description.text, arguments[0], arguments[1], arguments[2], arguments[3]);
}

// The entries at one index of the five columns belong together and make up one rule.
core::JSONObject JammingRules::ToJsonObject(const data::TeamBuffRecord& row, int index) {
  core::JSONObject rule(core::JSONObject::Type::Object);
  rule.Add("rule", row.Rule.at(index));
  rule.Add("side", row.Side.at(index));
  rule.Add("factor", row.Factor.at(index));
  rule.Add("army", row.ArmyParam.at(index));
  rule.Add("character", row.CharacterParam.at(index));
  return rule;
}

}  // namespace state
