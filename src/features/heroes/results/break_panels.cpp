/*
 * Fills the four result panels and finds the skill texts that they show. Values travel as maps of
 * plain numbers, which a caller can take before a promotion and hand in afterwards.
 * LinesOfValues() turns them into lines in a fixed order, Compared() joins old and new where a
 * panel shows both, and WidgetAttributeRow::Fill() puts them on screen.
 */
#include "features/heroes/results/break_panels.h"

#include "data/localisation.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "data/tables/PassiveSkill.h"
#include "data/tables/Skill.h"
#include "data/tables/texts_hero_screens.h"
#include "features/heroes/results/attribute_rows.h"
#include "ui/items/icons.h"

namespace features {

using data::Loc;
using namespace data::ERId;
namespace UIHelper = ui::UIHelper;

COMPONENT(features::WidgetHeroAndCharacterBreakSuccess, engine::Component)
COMPONENT(features::WidgetSkillBreakSuccess, engine::Component)
COMPONENT(features::WidgetHeroUnlockNewPassiveSkill, engine::Component)
COMPONENT(features::WidgetCharacterEvolveSuccess, engine::Component)

AttributeValues ValuesOf(const state::HeroData& hero) {
  // A copy of the numbers, which stays as it is when the hero changes later. The keys must match
  // those in LinesOfValues(), or a value gets no line.
  return {{"hp", hero.HP},
          {"damage", hero.Damage},
          {"armor", hero.Armor},
          {"magic", hero.Magic},
          {"magicdef", hero.MagicDef}};
}

AttributeValues ValuesOf(const state::CharacterData& troop) {
  return {{"hp", troop.HP}, {"damage", troop.Damage}, {"armor", troop.Armor}, {"magicdef", troop.MagicDef}};
}

static AttributeLines LinesOfValues(const AttributeValues& values, const char* sign = "") {
  // The map sorts its keys by letter, "armor" first; this table gives the rows their order
  // instead, and pairs each key with the attribute whose name is shown.
  constexpr std::pair<const char*, const char*> Keys[] = {
      {"HP", "hp"}, {"Damage", "damage"}, {"Armor", "armor"}, {"Magic", "magic"}, {"MagicDef", "magicdef"}};
  AttributeLines lines;
  // A missing key gives no line, so a troop gets four. For a comparison both maps need the same
  // keys: if the old one alone lacked "magic", the new magic line would be paired with the old
  // "magicdef".
  for (const auto& [attribute, key] : Keys)
    if (values.contains(key))
      lines.push_back({UIHelper::GetAttributeName(attribute), sign + std::to_string(values.at(key))});
  return lines;
}

std::string PassiveSkillText(int passiveSkillId) {
  const data::PassiveSkillRecord& row = data::PassiveSkillCsvData::At(passiveSkillId);
  return Loc::Str(row.DesLocKey, row.Attribute1Num, row.Attirbute1Max, row.Attribute2Num, row.Attirbute2Max);
}

// The sheet may leave the later levels without a text of their own.
std::string SkillText(int skillId, int level) {
  const std::vector<int>& texts = data::SkillCsvData::DesKeyArray(skillId);
  // Goes back from the level's own text to the nearest one that exists. With texts {11, 0, 13},
  // level 2 finds 0 and takes 11, and level 5 is cut to the third and takes 13; level 0 gives an
  // empty string.
  for (int i = std::min<int>(level, texts.size()) - 1; i >= 0; --i)
    if (texts[i] > 0) return Loc::Str(texts[i]);
  return {};
}

void WidgetHeroAndCharacterBreakSuccess::Init(const state::HeroData& newHeroData, const AttributeValues& oldHeroData) {
  // Both Init() forms work on the same parts, so each sets both roots.
  heroRoot->SetActive(true);
  characterRoot->SetActive(false);
  heroColor->name = UIHelper::GetHeroBreakColorSprite(newHeroData.Break);
  heroIcon->name = UIHelper::GetHeroIcon(newHeroData.Id);
  titleName->text = Loc::Str(LOC_HERO_PROPERTY);
  WidgetAttributeRow::Fill(*attributes, Compared(LinesOfValues(oldHeroData), LinesOfValues(ValuesOf(newHeroData))),
                           0.3f);
}

void WidgetHeroAndCharacterBreakSuccess::Init(const state::CharacterData& newCharaData,
                                              const AttributeValues& oldCharaData) {
  heroRoot->SetActive(false);
  characterRoot->SetActive(true);
  characterIcon->name = data::CharactersCsvData::UISpritePose(newCharaData.Id);
  titleName->text = Loc::Str(LOC_UNITS_PROPERTY);
  WidgetAttributeRow::Fill(*attributes, Compared(LinesOfValues(oldCharaData), LinesOfValues(ValuesOf(newCharaData))),
                           0.4f);
}

void WidgetSkillBreakSuccess::Init(const state::HeroData& newHeroData) {
  const data::SkillRecord& row = data::SkillCsvData::At(newHeroData.SkillId);
  const int level = newHeroData.SkillLevel();
  skillIcon->name = row.IconResName;
  skillName->text = Loc::Str(row.NameKey);
  skillDesc->text = SkillText(newHeroData.SkillId, level);
  // The hero comes with his new level, and the panel takes it that he rose by exactly one.
  AttributeLines lines = {{Loc::Str(LOC_HERO_SKILL_LEVEL_NAME), std::to_string(level), std::to_string(level - 1)}};
  const auto add = [&](int tips, const std::vector<std::string>& values) {
    // Values are counted from level 1: at level 3, {"5", "8", "12"} gives "12" with "8" as the old
    // one. Level 1 has no earlier value and a level past the array has none of its own, so neither
    // gets a line.
    if (tips > 0 && level >= 2 && level <= std::ssize(values))
      lines.push_back({Loc::Str(tips), values[level - 1], values[level - 2]});
  };
  add(row.AttributeBoostTips1, row.AttributeFromTo1);
  add(row.AttributeBoostTips2, row.AttributeFromTo2);
  WidgetAttributeRow::Fill(*attributes, lines, 0.5f);
}

void WidgetHeroUnlockNewPassiveSkill::Init(int passiveSkillId) {
  skillIcon->name = data::PassiveSkillCsvData::IconSprite(passiveSkillId);
  skillName->text = Loc::Str(data::PassiveSkillCsvData::NameLocKey(passiveSkillId));
  skillDesc->text = PassiveSkillText(passiveSkillId);
}

void WidgetCharacterEvolveSuccess::Init(int charaId, const AttributeValues& gains) {
  characterIcon->name = data::CharactersCsvData::UISpritePose(charaId);
  characterName->text = Loc::Str(data::CharactersCsvData::NameKey(charaId));
  // Gains are not totals: 35 becomes "+35", and no old value is set.
  WidgetAttributeRow::Fill(*attributes, LinesOfValues(gains, "+"), 0.3f);
}

}  // namespace features
