/*
 * Sums up the attributes of a kind of soldier: growth by level and star, corps breaks, with a hero
 * also his fitted items, badges and passive skills, and last the skill tree.
 * CharacterData::UpdateAttributes runs the whole sum from zero, so repeated calls don't pile up.
 * The functions for the single gains read the stored fields of the troop or hero, so those must be
 * current first. The constructors and SetHero just store values; the attributes follow with the
 * next UpdateAttributes.
 */
#include "data/tables/CharacterSkillTree.h"
#include "data/tables/Characters.h"
#include "data/tables/CorpsBreakCharacterAttribute.h"
#include "state/data_helper.h"
#include "state/heroes/attribute_steps.h"
#include "state/heroes/character_data.h"
#include "state/heroes/hero_data.h"
#include "state/heroes/skill_tree_data.h"

namespace state {

using enum AttributeType;

CharacterData::CharacterData(int id, HeroData* hero, std::shared_ptr<SkillTreeData> skillTree)
    : Id(id), Hero(hero), SkillTree(std::move(skillTree)) {}

CharacterData::CharacterData(int id, int level, int star, int breakCount, std::shared_ptr<SkillTreeData> skillTree)
    : Id(id), Level(level), Break(breakCount), Star(star), SkillTree(std::move(skillTree)) {}

void CharacterData::SetHero(HeroData* hero) { Hero = hero; }

AttributeGains CorpsBreakGains(const CharacterData& troop) {
  int attributes = data::CharactersCsvData::BreakAttribute(troop.Id);
  // Row 0 means that the troop has no break bonuses, so the table is not asked for it.
  if (troop.Break <= 0 || attributes == 0) return {};
  const auto& row = data::CorpsBreakCharacterAttributeCsvData::At(attributes);
  return {{HP, SumOfFirst(row.HitpointsPerBreak, troop.Break)},
          {Damage, SumOfFirst(row.DamagePerBreak, troop.Break)},
          {Armor, SumOfFirst(row.ArmorPerBreak, troop.Break)},
          {MagicDef, SumOfFirst(row.MagicDefPerBreak, troop.Break)}};
}

std::vector<FittedCorpsItem> FittedCorpsItems(const HeroData& hero) {
  const data::CorpsBreakRecord& row = DataHelper::GetCorpsBreakRecord(hero.Id);
  std::vector<FittedCorpsItem> fitted;
  int place = 0;
  for (const CorpsBreakSlot& slot : CorpsBreakSlots) {
    // Goes up before the check, so an empty slot still uses up its number: items in the first and
    // third slots alone give places 1 and 3.
    ++place;
    if (!hero.HasCorpsItem((row.*slot.item).at(hero.Break))) continue;
    fitted.push_back({place, ParseAttributeType((row.*slot.troopAttribute).at(hero.Break)),
                      (row.*slot.troopAttributeNum).at(hero.Break)});
  }
  return fitted;
}

AttributeGains SkillTreeGains(const CharacterData& troop) {
  int row = data::CharactersCsvData::CharacterSkillTree(troop.Id);
  if (!troop.SkillTree || row == 0) return {};
  return {{HP, troop.SkillTree->GetAddHPAttrbuteValue(row)},
          {Damage, troop.SkillTree->GetAddDamageAttrbuteValue(row)},
          {Armor, troop.SkillTree->GetAddArmorAttrbuteValue(row)},
          {MagicDef, troop.SkillTree->GetAddMagicAttrbuteValue(row)}};
}

namespace {

void AddBadges(AttributeTotals& totals, const HeroData& hero) {
  core::Decimal factor = SparFactorOf(hero);
  for (const data::BadgeRecord* badge : BadgesOf(hero)) {
    if (badge->Type == "CharacterAttribute") AddScaled(totals, *badge, factor);
  }
}

}  // namespace

void CharacterData::UpdateAttributes() {
  // The hero's values replace the troop's own, and must do so before SetGrown and CorpsBreakGains
  // use them. A troop without a hero keeps the values it has.
  if (Hero) {
    Level = Hero->Level;
    Break = Hero->Break;
    Star = Hero->Star;
  }
  const data::CharactersRecord& row = data::CharactersCsvData::At(Id);
  AttributeTotals totals;
  SetGrown(totals, row, Level, Star);
  totals.Set(MoveSpeed, row.Speed);
  totals.Add(CorpsBreakGains(*this));
  if (Hero) {
    for (const FittedCorpsItem& item : FittedCorpsItems(*Hero)) totals.Add(item.type, item.amount);
    AddBadges(totals, *Hero);
    AddPassiveSkills(totals, *Hero);
  }
  totals.Add(SkillTreeGains(*this));

  SetValues(totals, totals[MoveSpeed], row);
}

// A null tree is allowed and takes the gains of the old one away.
void CharacterData::UpdateSkillTreeData(std::shared_ptr<SkillTreeData> skillTree) {
  SkillTree = std::move(skillTree);
  UpdateAttributes();
}

}  // namespace state
