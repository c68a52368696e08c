/*
 * Turns lists of rule entries in JSON into typed rules for a battle. JammingRuleManager::Init()
 * chooses the list: a file that comes with the battle, or one built in memory for a drill or a
 * guild tower. BattleRules::Read() hands each entry to AddEntry(), which finds the rule's word and
 * registers a rule with its checked values through RuleEntry. Words that merely raise or lower a
 * percentage are looked up in the Changes table instead of having a case of their own.
 */
#include "battle/rules/jamming_rule.h"

#include <algorithm>
#include <array>

#include "battle/core/battle_helper.h"
#include "battle/map/map_settings.h"
#include "battle/setup/battle_init_data.h"
#include "battle/setup/files/json_reader.h"
#include "core/utils.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/PlayModeAttackOn.h"
#include "state/game_data.h"
#include "state/guild/guild_team_data.h"
#include "state/levels/jamming_rule.h"

namespace battle {
namespace {

using RuleWord = state::EJamRuleWarpper;

// The most entries that one list may have.
constexpr int MaxRules = 100;
constexpr int MaxPercent = 1000;

// One rule as the designers write it. They write changes: a "factor" of 20 turns 100 per cent into 120 or 80.
struct RuleEntry {
  // Both are references, so a RuleEntry must not outlive the AddEntry() call that it is made for.
  const JsonReader& json;
  BattleRules& rules;

  template <class Rule, class... Fields>
  void Register(ETeamSide side, Fields... fields) const {
    // The side fills the rule's first part and the fields follow by position. The arguments of
    // each Register() call must therefore stand in the order in which the rule declares its
    // members.
    rules.Add(Rule{{side}, fields...});
  }

  ETeamSide NamedSide() const {
    const std::optional<ETeamSide> side = Side::TeamSide(json["side"].Text());
    // Fail() must not return, since an unknown side leaves nothing to dereference below.
    if (!side) json["side"].Fail(R"(must be "Player", "AI" or "All")");
    return *side;
  }
  int Factor(Bounds<int> bounds) const { return json["factor"].Int(bounds); }
  // A negative factor turns the change round: -30 gives 70 here and 130 in Lowered(). The bounds
  // of the two mirror each other, so that neither result falls below 0 or rises above 1100.
  int Raised() const { return 100 + Factor({-100, MaxPercent}); }
  int Lowered() const { return 100 - Factor({-MaxPercent, 100}); }
  int Groups() const { return Factor({1, MapSettings::PrepareGridCells}); }
  int Seconds() const { return Factor({1, 3600}); }
  // The number is a set of flags, so one entry can name several army types together.
  EArmyType Army() const { return EArmyType(json["army"].Int({1, static_cast<int>(EArmyType::All)})); }
  // Flips each flag within All. If All were 7, army 1 would leave 6, and naming all armies would
  // leave none.
  EArmyType OtherArmies() const { return EArmyType(static_cast<int>(Army()) ^ static_cast<int>(EArmyType::All)); }
  int Character() const { return json["character"].RowByName<data::CharactersCsvData>(); }

  // Returns the flags under `key`, or `implied`, those of the rule's word, if the entry has none.
  template <class Flags>
  Flags Implied(std::string_view key, Flags implied) const {
    return Flags(json.IntOr(key, static_cast<int>(implied), {0, static_cast<int>(Flags::All)}));
  }
  std::vector<int> Heroes() const {
    // Without a "hero" list, "factor" names a single hero, and the braces make a list with that
    // one id in it.
    if (!json.Has("hero")) return {json["factor"].RowByName<data::HeroesCsvData>()};
    std::vector<int> heroes;
    for (const JsonReader& hero : json["hero"].Elements(MapSettings::PrepareGridCells))
      heroes.push_back(hero.Row<data::HeroesCsvData>());
    return heroes;
  }
};

template <ESkillDamageType Kind>
void AddSkillDamage(const RuleEntry& entry, int percent) {
  // The word gives the kind of damage, but an "apply_type" in the entry takes its place.
  entry.Register<DamageSkillJammingRule>(entry.NamedSide(), entry.Implied("apply_type", Kind), percent);
}
template <class Rule>
void AddForSide(const RuleEntry& entry, int percent) {
  entry.Register<Rule>(entry.NamedSide(), percent);
}
template <class Rule>
void AddForArmy(const RuleEntry& entry, int percent) {
  entry.Register<Rule>(entry.NamedSide(), entry.Army(), percent);
}
template <class Rule>
void AddForCharacter(const RuleEntry& entry, int percent) {
  entry.Register<Rule>(entry.NamedSide(), entry.Character(), percent);
}
// Only the enemy has towers.
template <class Rule, ETeamSide Attacker>
void AddForTowers(const RuleEntry& entry, int percent) {
  // The side comes from the table and not from the entry, so a "side" written there has no effect.
  entry.Register<Rule>(Attacker, entry.Army(), percent);
}

// The two words of a rule that raise and lower a percentage.
struct Change {
  // None stands for a direction that has no word. It can't match by accident, because AddEntry()
  // refuses None before it gets to the table.
  RuleWord increase, decrease;
  // The Add templates share this signature, so that one table can hold rules with quite different
  // fields.
  void (*add)(const RuleEntry& entry, int percent);
};
constexpr auto Changes = [] {
  using enum RuleWord;
  return std::to_array<Change>({
      {IncreaseCuringSkillEffectRule, DecreaseCuringSkillEffectRule, AddForSide<CuringSkillJammingRule>},
      {IncreaseAOESkillEffectRule, DecreaseAOESkillEffectRule, AddSkillDamage<ESkillDamageType::AOE>},
      {IncreaseDOTSkillEffectRule, DecreaseDOTSkillEffectRule, AddSkillDamage<ESkillDamageType::DOT>},
      {IncreaseSDTSkillEffectRule, DecreaseSDTSkillEffectRule, AddSkillDamage<ESkillDamageType::SDT>},
      {IncreaseSkillCooldownRule, DecreaseSkillCooldownRule, AddForSide<SkillCooldownJammingRule>},
      {IncreaseSkillCostManaRule, DecreaseSkillCostManaRule, AddForSide<SkillManaCostJammingRule>},
      {IncreaseArmyAttackDamageRule, DecreaseArmyAttackDamageRule, AddForArmy<ArmyTypeAttackDamageJammingRule>},
      {IncreaseCharacterAttackDamageRule, DecreaseCharacterAttackDamageRule,
       AddForCharacter<UnitTypeAttackDamageJammingRule>},
      {IncreaseArmyDamageTakenRule, DecreaseArmyDamageTakenRule, AddForArmy<ArmyTypeMadeDamageJammingRule>},
      {IncreaseCharacterDamageTakenRule, DecreaseCharacterDamageTakenRule,
       AddForCharacter<UnitTypeMadeDamageJammingRule>},
      {IncreaseArmyAttackDamageToTowerRule, DecreaseArmyAttackDamageToTowerRule,
       AddForTowers<UnitAttackTowerJammingRule, Side::Player>},
      {IncreaseTowerAttackDamageToArmyRule, DecreaseTowerAttackDamageToArmyRule,
       AddForTowers<TowerAttackUnitJammingRule, Side::Ai>},
      {None, DecreaseArmyMoveSpeedRule, AddForArmy<ArmyTypeMoveSpeedJammingRule>},
      {IncreaseArmyRestrainEffectRule, None, AddForArmy<TroopRestrictionJammingRule>},
  });
}();

void AddChange(RuleWord word, const RuleEntry& entry) {
  // A word without a row registers nothing, so a new word of this sort needs its row in Changes.
  // IncreaseCuringSkillEffectRule with a factor of 20 finds the first row and registers 120.
  for (const Change& change : Changes) {
    if (word == change.increase) change.add(entry, entry.Raised());
    if (word == change.decrease) change.add(entry, entry.Lowered());
  }
}

void AddEntry(const RuleEntry& entry) {
  using enum RuleWord;
  using RecoverSpeed = BattleManaRecoverSpeedJammingRule;
  constexpr ETeamSide Player = Side::Player;
  const RuleWord word = core::Utils::ParseEnum(entry.json["rule"].Text(), None);
  // Unknown text has become None and is refused along with it. The check relies on the order of
  // the enum: a word added after NoCharacterRule is refused until this limit moves.
  if (word <= None || word > NoCharacterRule) entry.json["rule"].Fail("Can not handle " + entry.json["rule"].Text());
  switch (word) {
    case GroupNumberRule:
      return entry.Register<BattleGroupNumberJammingRule>(Player, entry.Groups());
    case GroupMaxNumberRule:
      return entry.Register<BattleLimitGroupNumberJammingRule>(Player, entry.Groups());
    case OnlyOneArmyOnBattleRule:
      return entry.Register<BattleLimitArmyTypeJammingRule>(Player, entry.Army());
    case OnlyOneArmyNotOnBattleRule:
      // Shares the rule type of the case above. Forbidding one army is the same as allowing the
      // others.
      return entry.Register<BattleLimitArmyTypeJammingRule>(Player, entry.OtherArmies());
    case OnlyFemaleHeroOnBattleRule:
      // "factor" holds gender flags here and no percentage; without it the rule asks for female
      // heroes.
      return entry.Register<BattleLimitHeroGenderJammingRule>(Player, entry.Implied("factor", EGender::Female));
    case OneHeroMustOnBattleRule:
      return entry.Register<BattleMustHeroOnBattleJammingRule>(Player, entry.Heroes());
    case StartBattleSkillManaPointRule:
      // A plain number of points, not a change to a percentage.
      return entry.Register<BattleBeginManaCountJammingRule>(entry.NamedSide(), entry.Factor({0, 100}));
    case IncreaseManaPointRecoverSpeed:  // the rule scales the time that a point takes
      // A speed 25 per cent higher means 10000 / 125, so 80 per cent of the time; fractions are
      // cut off, so 50 gives 66. The lower bound of -99 keeps the divisor at 1 or more.
      return entry.Register<RecoverSpeed>(entry.NamedSide(), 10'000 / (100 + entry.Factor({-99, MaxPercent})));
    case DecreaseManaPointRecoverSpeed:
      // Slower recovery means more time, hence Raised() in a word that decreases: 25 gives 125.
      return entry.Register<RecoverSpeed>(entry.NamedSide(), entry.Raised());
    case StopRecoverintManaPoint:
      // The factor is taken as it stands and not as a change to 100, with 0 if the entry has none.
      return entry.Register<RecoverSpeed>(entry.NamedSide(), entry.json.IntOr("factor", 0, {0, MaxPercent}));
    case WinBattleTroopHealthRule:
      return entry.Register<WinBattleTroopHealthJammingRule>(Player, entry.Factor({0, 100}));
    case WinBattleTimeLimitedRule:
      return entry.Register<WinBattleTimeJammingRule>(Player, entry.Seconds());
    case WinBattleSurviveRule:
      return entry.Register<WinBattleSurviveJammingRule>(Player, entry.Seconds());
    case NoCharacterRule:
      return entry.Register<NoCharacterJammingRule>(Player);
    default:
      return AddChange(word, entry);
  }
}

// A drill lets only one army type fight.
JsonReader TroopsRules(const StartByHomeData& start) {
  // Sublevels count from 1 and the array from 0.
  const int army =
      data::PlayModeAttackOnCsvData::LimitedArmyTypeFromArray(start.AttackOnId, start.AttackOnSubLevelId - 1);
  core::JSONObject rules(core::JSONObject::Type::Array);
  // Written with the same word and keys as a designer's entry, so it passes through the checks of
  // AddEntry() too.
  rules.Add(JsonMembers(
      {{"rule", "OnlyOneArmyOnBattleRule"}, {"army", static_cast<int>(BattleHelper::ArmyTypeId2ArmyType(army))}}));
  return {std::move(rules), fmt::format("army of troops challenge {}", start.AttackOnId)};
}

JsonReader GuildTowerRules() {
  const state::GuildTeamBattleData& battle = state::GameData::GetGuildCurrentTeamData().Battle;
  core::JSONObject rules = JsonArray(battle.BattleBuffs);
  // Buffs and debuffs end up in one list. What an entry does depends on its word alone, not on
  // which of the two it came from.
  for (const core::JSONObject& debuff : battle.BattleDebuffs) rules.Add(debuff);
  return {std::move(rules), fmt::format("TeamBuff of tour {}", battle.TourId)};
}

}  // namespace

BattleRules BattleRules::Read(const JsonReader& list) {
  // The rules grow in a local that callers assign once the whole list is read, so an entry that
  // throws does not leave half a list in Current.
  BattleRules rules;
  for (const JsonReader& entry : list.Elements(MaxRules)) AddEntry({entry, rules});
  rules.mWords = list.Tree();
  return rules;
}

bool BattleRules::Has(EJamRule type, ETeamSide side) const {
  // Sides are compared by shared bits, so a rule for both sides is found when either is asked for.
  return std::ranges::any_of(mRules,
                             [&](const Entry& rule) { return rule.type == type && SharesBit(rule.side, side); });
}

void JammingRuleManager::Init(const BattleInitData& input) {
  // Comes first, so that a battle without rules does not inherit those of the last one.
  Clear();
  if (input.JammingRuleDataFile) Read(*input.JammingRuleDataFile);
  // Without loaded game data the rules from the file, if there was one, are final.
  if (!state::GameData::IsLoaded()) return;
  const ELevelType type = startByHomeData.LevelType();
  // A drill or a guild tower replaces the rules from the file and does not add to them; other
  // level types keep them.
  if (type == ELevelType::Troops) Current = BattleRules::Read(TroopsRules(startByHomeData));
  if (type == ELevelType::GuildTower) Current = BattleRules::Read(GuildTowerRules());
}

void JammingRuleManager::Read(const BattleFile& file) { Current = BattleRules::Read(JsonReader(file)); }

}  // namespace battle
