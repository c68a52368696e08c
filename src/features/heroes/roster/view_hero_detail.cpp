/*
 * Fills the sheet of one hero from the state::HeroData it is given and from the hero's table row.
 * SetInfo writes the head of the sheet first, then the attributes, then the spars, and last the
 * emblem part, where it returns early for a hero without emblem levels. EmblemGainLines adds up
 * the emblem's gains for that last part.
 */
#include "features/heroes/roster/view_hero_detail.h"

#include "data/localisation.h"
#include "data/tables/Badge.h"
#include "data/tables/Characters.h"
#include "data/tables/HeroBadge.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_hero_screens.h"
#include "features/heroes/results/attribute_rows.h"
#include "features/heroes/spar/spar_displays.h"
#include "ui/items/icons.h"

namespace features {

using data::Loc;
using namespace data::ERId;
namespace UIHelper = ui::UIHelper;

VIEW(features::ViewHeroDetailInfomation, ui::View, "View/Hero/ViewHeroDetailInfomation")

// What all levels of his emblem add up to.
static AttributeLines EmblemGainLines(const state::HeroData& hero) {
  using Row = data::BadgeRecord;
  // Each attribute name is paired with a pointer to its column, so one loop can sum them all. The
  // order here is the order of the lines on the sheet.
  constexpr std::pair<const char*, int Row::*> Columns[] = {{"HP", &Row::Hitpoints},
                                                            {"Damage", &Row::Damage},
                                                            {"Armor", &Row::Armor},
                                                            {"Magic", &Row::Magic},
                                                            {"MagicDef", &Row::MagicDef}};
  const auto& steps = data::HeroBadgeCsvData::AddBadgeAttributeArray(data::HeroesCsvData::HeroBadge(hero.Id));
  AttributeLines lines;
  for (const auto& [attribute, column] : Columns) {
    int sum = 0;
    // steps[0] belongs to level 1, so level 5 sums entries 0 to 4. The smaller of level and table
    // size keeps a level beyond the table from reading past its end. Steps of a type other than
    // HeroAttribute add nothing.
    for (int level = 0; level < std::min<int>(hero.BadgeLevel, steps.size()); ++level)
      if (const Row& step = data::BadgeCsvData::At(steps[level]); step.Type == "HeroAttribute") sum += step.*column;
    // A sum of zero still gets its line, "+0", so the list has the same rows for every hero.
    lines.push_back({UIHelper::GetAttributeName(attribute), fmt::format("+{}", sum)});
  }
  return lines;
}

void ViewHeroDetailInfomation::SetInfo(const state::HeroData& data, int fightPower) {
  closeCollider->click.Set(this, &ViewHeroDetailInfomation::Close);
  const data::HeroesRecord& row = data::HeroesCsvData::At(data.Id);
  heroStar->name = UIHelper::GetHeroSmallStars(data.Star);
  heroColor->name = UIHelper::GetHeroBreakColorSprite(data.Break);
  heroRank->name = UIHelper::GetHeroRankSmallIconLeft(data.Id);
  heroIcon->name = UIHelper::GetHeroIcon(data.Id);
  heroType->name = UIHelper::GetHeroTypeSmallIcon(data.Id);
  heroName->text = data.Name();
  heroBreak->text = UIHelper::GetDisplayBreak(data.Break);
  heroName->colour = heroBreak->colour = UIHelper::GetBreakColor(data.Break);
  heroLevel->text = std::to_string(data.Level);
  heroFightPower->text = std::to_string(fightPower);
  heroCharacterType->text = Loc::Str(data::CharactersCsvData::NameKey(row.CharacterType));
  masterPowerLevel->text = Loc::Str(LOC_HERO_SHEET_LEVEL, data.Master);
  labelQualification->text = Loc::Str(LOC_HERO_QUALIFICATION, row.Qualification);
  WidgetAttributeRow::Fill(*attributes, HeroAttributes(data));

  // This is a copy, so dropping the empty slots leaves the hero's own spars alone. It closes gaps:
  // {a, null, b} fills the first two widgets and hides the others.
  auto spars = data.GetSpar();
  std::erase(spars, nullptr);
  for (size_t i = 0; i < sparsInfo.size(); ++i) {
    sparsInfo[i]->Show(i < spars.size());
    if (i < spars.size()) sparsInfo[i]->SetInfo(*spars[i]);
  }
  SparRoot->SetActive(!spars.empty());
  noSpar->SetActive(spars.empty());

  EmblemRoot->SetActive(data.BadgeLevel > 0);
  noEmblem->SetActive(data.BadgeLevel == 0);
  // The emblem widgets below keep their old content, which is out of sight because EmblemRoot was
  // switched off above.
  if (data.BadgeLevel == 0) return;
  emblemLevel->text = Loc::Str(LOC_JINGLIAN_NUM, data.BadgeLevel);
  WidgetAttributeRow::Fill(*emblemAttributes, EmblemGainLines(data));
  for (int i = 0; i < std::ssize(milestoneCheckers); ++i) {
    // Milestones lie three levels apart. At level 7 the first two (3 and 6) are ticked and the
    // third (9) is not.
    const bool reached = data.BadgeLevel >= 3 * (i + 1);
    milestoneCheckers[i]->name = reached ? "ui_CheckBox3_s_on" : "ui_CheckBox3_s_off";
    if (reached) milestoneTexts[i]->colour = UIHelper::ColorFromHex("#5eee4b");
  }
}

}  // namespace features
