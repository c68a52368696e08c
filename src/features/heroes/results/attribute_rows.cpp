/*
 * Turns the values of heroes and troops into lines of text and puts such lines into the rows of a
 * list. Lines carry no key: Compared() pairs old and new by position, and StarLinesOfTroop() cuts
 * the troop's lines by count, so the order in which they are added matters. Fill() sets a row's
 * texts, colours and delay before it starts the row's tweens.
 */
#include "features/heroes/results/attribute_rows.h"

#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "engine/widgets/play_tween.h"
#include "ui/items/icons.h"
#include "ui/ui_helper.h"

namespace features {

using data::Loc;
using ui::UIHelper::GetAttributeName;
using ui::UIHelper::GetFloatString;
using namespace data::ERId;

COMPONENT(features::WidgetAttributeRow, engine::Component)

static AttributeLine WholeLine(std::string_view attribute, int value) {
  return {GetAttributeName(attribute), std::to_string(value)};
}

static void AddPaceAndReach(AttributeLines& lines, const state::FighterValues& values) {
  lines.push_back({Loc::Str(LOC_PAN_HERO_INFORMATION_ATTRIBUTE_SPEED), GetFloatString(values.Speed)});
  lines.push_back({Loc::Str(LOC_PAN_HERO_INFORMATION_ATTRIBUTE_ATTACKSPEED), GetFloatString(values.AttackSpeed)});
  lines.push_back({Loc::Str(LOC_PAN_HERO_INFORMATION_ATTRIBUTE_ATTACK_RADIUS), GetFloatString(values.AttackRadius)});
}

AttributeLines MainAttributes(const state::HeroData& hero) {
  const std::string& type = data::HeroesCsvData::HeroType(hero.Id);
  // Checked up front, since an unknown type would otherwise give three lines with none marked.
  if (type != "Command" && type != "Strength" && type != "Intelligence")
    throw std::runtime_error("Can not parse hero type: " + type);
  return {
      {Loc::Str(LOC_PAN_HEROINFO_POPUP_COMMAND), std::to_string(hero.Command), {}, type == "Command"},
      {Loc::Str(LOC_PAN_HEROINFO_POPUP_STRENGTH), std::to_string(hero.Strength), {}, type == "Strength"},
      {Loc::Str(LOC_PAN_HEROINFO_POPUP_INTELLIGENCE), std::to_string(hero.Intelligence), {}, type == "Intelligence"}};
}

AttributeLines HeroAttributes(const state::HeroData& hero) {
  AttributeLines lines = MainAttributes(hero);
  lines.insert(lines.end(),
               {WholeLine("HP", hero.HP),
                WholeLine("Damage", hero.Damage),
                WholeLine("Armor", hero.Armor),
                WholeLine("Magic", hero.Magic),
                WholeLine("MagicDef", hero.MagicDef),
                WholeLine("CriticalHit", hero.CriticalHit),
                {Loc::Str(LOC_PAN_HERO_INFORMATION_ATTRIBUTE_CRITICAL_DMG_LV), std::to_string(hero.CriticalDamage)},
                WholeLine("ArmorPenetration", hero.ArmorPenetration),
                WholeLine("MagicPenetration", hero.MagicPenetration)});
  AddPaceAndReach(lines, hero);
  return lines;
}

AttributeLines TroopAttributes(const state::CharacterData& troop) {
  // These four must stay in front: StarLinesOfTroop() keeps the first four lines and drops pace
  // and reach.
  AttributeLines lines = {WholeLine("HP", troop.HP), WholeLine("Damage", troop.Damage), WholeLine("Armor", troop.Armor),
                          WholeLine("MagicDef", troop.MagicDef)};
  AddPaceAndReach(lines, troop);
  return lines;
}

AttributeLines Compared(const AttributeLines& before, AttributeLines after) {
  // Names are not compared. With HP 110 before and 125 after, the line keeps the value "125" and
  // gets "110" as the old one; lines beyond the shorter list keep the old value they had.
  for (size_t i = 0; i < std::min(before.size(), after.size()); ++i) after[i].old = before[i].value;
  return after;
}

void WidgetAttributeRow::Fill(engine::List& list, const AttributeLines& lines, float delay) {
  list.Fill<WidgetAttributeRow>(lines, [&](WidgetAttributeRow& row, const AttributeLine& line) {
    row.labelName->text = line.name;
    row.labelValue->text = line.value;
    // Rows that have a label for the old value do not take the main attribute's colour.
    if (row.labelOld)
      row.labelOld->text = line.old;
    else if (line.isMain)
      row.labelName->colour = row.labelValue->colour = MainAttributeColour;
    // An unchanged number gives up its own colour for that of its name.
    if (line.old == line.value) row.labelValue->colour = row.labelName->colour;
    // The delay grows from row to row, as the lambda holds the parameter by reference: from 0.3,
    // the first row waits 0.38 seconds and the second 0.46.
    delay += 0.08f;
    for (engine::InterfaceTween* tween : row.GetObject().AllBelow<engine::InterfaceTween>()) tween->delay = delay;
    engine::PlayTweens(row.GetObject(), 700);
  });
}

}  // namespace features
