/*
 * Builds one fixed scene and turns what a skill does to it into a line of text. The constructor
 * places groups and buildings and enrols their members as named actors. While FinishSkills or
 * Settle steps the field, Observe collects words for the states and modifiers of the living units,
 * and Outcome joins them with the change in hit points since the set-up. Round records and
 * settings are written into the shared skill data, so they hold until their RoundSkill is replaced
 * or destroyed.
 */
#include "tests/battle/hero_skills/skirmish.h"

#include <gtest/gtest.h>

#include <cmath>
#include <regex>

#include "battle/projectiles/projectile_manager.h"
#include "data/tables/Heroes.h"
#include "tests/battle/hit_points.h"

namespace battle {
namespace {

constexpr int CasterRid = 101;
constexpr int CaptainRid = 100;  // has more command than the caster

std::vector<std::string> StatesOf(const Unit& unit) {
  using Abnormal = EUnitAbnormalStateKind;
  using State = EUnitStateModiferType;
  constexpr std::pair<Abnormal, const char*> Abnormals[] = {{Abnormal::Knockback, "knocked"},
                                                            {Abnormal::BlowOffAndStun, "thrown"},
                                                            {Abnormal::BlowAndStepBack, "pushed"},
                                                            {Abnormal::BlowHelix, "whirled"},
                                                            {Abnormal::Stun, "stun"}};
  constexpr std::pair<State, const char*> States[] = {{State::AttackImmune, "immune"}, {State::Poision, "poison"},
                                                      {State::Cure, "cure"},           {State::FlameShield, "flames"},
                                                      {State::SprayAttack, "spray"},   {State::ManaShield, "mana"},
                                                      {State::HealthSteal, "steal"},   {State::SoulLink, "link"}};
  std::vector<std::string> words;
  for (const auto& [kind, word] : Abnormals)
    if (unit.ContainsAbnormalState(kind)) words.push_back(word);
  for (const auto& [type, word] : States)
    if (unit.StateBuff.Contains(type)) words.push_back(word);
  return words;
}

// A share becomes a percentage and a constant a whole number: a share of -0.3 on MoveSpeed gives
// "speed-30%", and a constant of 50 on Armor gives "armor+50". An attribute with both gives two
// words.
std::vector<std::string> ModifiersOf(const Unit& unit) {
  using enum EAttributeType;
  constexpr std::pair<EAttributeType, const char*> Attributes[] = {
      {MoveSpeed, "speed"}, {Damage, "damage"}, {AttackSpeed, "swing"}, {MadeDamage, "taken"},
      {Armor, "armor"},     {MagicDef, "ward"}, {Magic, "magic"}};
  std::vector<std::string> words;
  for (const auto& [type, word] : Attributes) {
    const FInt share = unit.AttributeModifier.GetPercentageAmount(type);
    const FInt constant = unit.AttributeModifier.GetConstantAmount(type);
    // Rounds instead of cutting off, so that a fixed-point share just below 0.3 still reads 30 and
    // not 29.
    if (share != 0) words.push_back(fmt::format("{}{:+}%", word, std::lround(share.ToDouble() * 100)));
    if (constant != 0) words.push_back(fmt::format("{}{:+}", word, constant.ToInt()));
  }
  return words;
}

// Projectiles count too, so a shot that is still flying after its skill has ended keeps the scene
// running.
bool AreSkillsAtWork() { return !SkillManager::FindAll().empty() || !ProjectileManager::FindAll().empty(); }

}  // namespace

// Refers to the table's own record, with its constness cast away. The copy in mReal is taken
// before the body changes anything, because members are initialized before the body runs.
RoundSkill::RoundSkill(int rid, std::string_view settings)
    : record(const_cast<data::SkillRecord&>(data::SkillCsvData::At(rid))), mReal(record) {
  record.PhysicalFactor = 0;
  record.MagicFactor = 0;
  record.AdjustFactor = 0;
  record.BaseDamage = {600};
  record.Parameter1 = {20};
  record.Parameter2 = {50};
  // Quotes each word that stands right before a colon: "Key:1, Other:2" becomes {"Key":1,
  // "Other":2}. A word before a colon inside a string value would be quoted as well. Empty
  // settings give {}.
  static const std::regex Key("(\\w+):");
  SkillConfig::Replace(rid, "{" + std::regex_replace(std::string(settings), Key, "\"$1\":") + "}");
}

// The record comes back from its copy. No copy of the settings was kept, so they are read anew.
RoundSkill::~RoundSkill() {
  record = mReal;
  SkillConfig::ReadAllConfig();
}

Skirmish::Skirmish() {
  // Reads the real table, so a change of the data that upsets the order of the two heroes is
  // reported here and not only as a strange outcome.
  EXPECT_GT(data::HeroesCsvData::Cmd_Base(CaptainRid), data::HeroesCsvData::Cmd_Base(CasterRid));
  // The troops have 85, 50, 60 and 95 percent of their hit points.
  AddGroup(Side::Player, Role{"guard", chara::Swordman, {104, 48}, 8000}, Role{"caster", CasterRid, {100, 48}, 9000});
  AddGroup(Side::Player, Role{"rider", chara::MaceKnight, {110, 48}, 5000});
  AddGroup(Side::Player, Role{"shield", chara::HeavyWarrior, {132, 20}, 9000},
           Role{"captain", CaptainRid, {130, 20}, 3000});
  AddGroup(Side::Player, Role{"scout", chara::Archer, {150, 80}, 9500});
  AddBuilding(Side::Player, {"keep", AnyTower, {100, 58}, 5000});

  AddGroup(Side::Ai, Role{"spear", chara::Swordman, {92, 48}});
  AddGroup(Side::Ai, Role{"knight", chara::MaceKnight, {88, 55}});
  AddGroup(Side::Ai, Role{"pike", chara::HeavyWarrior, {78, 48}}, Role{"lord", AnyHero, {80, 48}, 5000});
  AddGroup(Side::Ai, Role{"rear", chara::Swordman, {106, 42}});
  AddGroup(Side::Ai, Role{"bow", chara::Archer, {60, 70}});
  AddGroup(Side::Ai, std::nullopt, Role{"duke", AnyHero, {50, 48}});
  AddBuilding(Side::Ai, {"tower", AnyTower, {90, 42}});

  caster = static_cast<Hero*>(&(*this)["caster"]);
  // Drops the draws and cues of the set-up, so that a test sees only its own.
  TakeDraws();
  ClearCues();
}

// At least one of the two roles must be given, because the group takes its place from the hero or,
// without one, from the soldier.
void Skirmish::AddGroup(ETeamSide side, std::optional<Role> soldier, std::optional<Role> hero) {
  std::optional<BattleUnitParam> soldierParam;
  std::optional<BattleHeroParam> heroParam;
  const auto makeRound = [](BattleUnitParam& param) {
    param.ColliderRadius = 1;
    param.HitPoint = DummyHitPoints;
  };
  if (soldier) makeRound(soldierParam.emplace(soldier->rid));
  if (hero) makeRound(heroParam.emplace(hero->rid));
  const BattleTroopParam param(heroParam, soldierParam, std::nullopt, soldier ? 1 : 0, EFormationType::Square);
  UnitGroup& troop = *Add(side, param, (hero ? hero : soldier)->position).AsUnitGroup();
  if (soldier) Enrol(*troop.CharacterList().at(0), *soldier);
  if (hero) Enrol(*troop.Hero, *hero);
  // Enrol has moved the members to their own places after the group was made, so the centres must
  // be worked out again.
  troop.UpdateCharacterAndHeroCenter();
}

void Skirmish::AddBuilding(ETeamSide side, const Role& role) {
  BattleTowerParam param(role.rid, 1, 1);
  param.ColliderRadius = 1;
  Enrol(*Add(side, BattleTroopParam(param), role.position).MemberList().at(0), role);
}

// The role's hit points are also the start from which Outcome counts, so they must be what
// SetHitPoints really sets, which is at least 1. A building keeps the place that it was added at,
// as only units are moved here.
void Skirmish::Enrol(BattleObject& object, const Role& role) {
  MakeDummy(object);
  SetHitPoints(object, role.hitPoints);
  if (object.IsUnit()) object.SetMapPos(role.position);
  mActors.push_back({role.name, &object, role.hitPoints});
}

// Replacing the old RoundSkill destroys it first, which restores the real data before the new one
// takes its copy. Otherwise a second call for the same skill would keep round numbers as the real
// ones.
data::SkillRecord& Skirmish::MakeRound(int rid, std::string_view settings) {
  return mRound.emplace(rid, settings).record;
}

BaseSkill* Skirmish::Cast(int rid, std::string_view settings) {
  MakeRound(rid, settings);
  return Cast(rid);
}

// Observes at each check, so a state that begins and ends while the skill works is still reported.
// States may be left at the end.
void Skirmish::FinishSkills() {
  EXPECT_TRUE(StepUntil([&] {
    Observe();
    return !AreSkillsAtWork();
  })) << "a skill or projectile never ends";
}

void Skirmish::Settle() {
  // Observe comes first because && would skip it while skills are at work, and their short states
  // would be missed.
  EXPECT_TRUE(StepUntil([&] { return !Observe() && !AreSkillsAtWork(); })) << "a skill or state never ends";
}

// Modifiers are noted but do not count for the result, so a lasting one does not keep Settle
// waiting. The dead are skipped and keep the words that they had before.
bool Skirmish::Observe() {
  bool hasStates = false;
  for (Actor& actor : mActors) {
    if (!actor.object->IsUnit() || actor.object->IsDead()) continue;
    const Unit& unit = static_cast<Unit&>(*actor.object);
    const std::vector<std::string> states = StatesOf(unit);
    hasStates |= !states.empty();
    for (const std::vector<std::string>& words : {states, ModifiersOf(unit)}) {
      // Each word is kept once, in the order of its first sight. A speed that goes from -20% to
      // -40% leaves two words.
      for (const std::string& word : words)
        if (std::ranges::count(actor.seen, word) == 0) actor.seen.push_back(word);
    }
  }
  return hasStates;
}

BattleObject& Skirmish::operator[](std::string_view name) {
  const auto found = std::ranges::find(mActors, name, &Actor::name);
  if (found == mActors.end()) throw std::runtime_error(fmt::format("Nobody is called {}", name));
  return *found->object;
}

// Takes the victims out of the actors, so Outcome does not report deaths that the test itself has
// caused. From then on their names are unknown to operator[], which throws.
void Skirmish::Kill(std::initializer_list<std::string_view> names) {
  for (const std::string_view name : names) (*this)[name].MadeDamage(DebugDamageSource(), DummyHitPoints, true, false);
  std::erase_if(mActors, [&](const Actor& actor) { return std::ranges::count(names, actor.name) > 0; });
}

// Walks over a copy, because Kill erases from mActors. The copy also keeps each name alive while
// Kill still compares with it.
void Skirmish::KillSide(ETeamSide side) {
  for (const Actor& actor : std::vector(mActors))
    if (actor.object->Side == side) Kill({actor.name});
}

// Names the actors in the order of their enrolment and leaves out those with neither a change nor
// a word. A caster who goes from 9000 to 9600 reads "caster +600".
std::string Skirmish::Outcome() {
  Observe();
  std::string outcome;
  for (const Actor& actor : mActors) {
    const int change = actor.object->CurHitPoint - actor.startHitPoints;
    if (change == 0 && actor.seen.empty()) continue;
    outcome += (outcome.empty() ? "" : ", ") + actor.name;
    if (change != 0) outcome += fmt::format(" {:+}", change);
    for (const std::string& word : actor.seen) outcome += " " + word;
  }
  return outcome;
}

}  // namespace battle
