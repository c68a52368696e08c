/*
 * Lists the heroes of one drop group and shows the chosen one in detail. SetInfo() fills the list
 * and ties each entry to its position; a pick then reports that position to the caller and passes
 * the hero to ShowHero(), which rewrites the detail side from the hero and skill tables. The view
 * remembers the hero on display, so showing him twice costs nothing.
 */
#include "features/explore/treasure/draw_list.h"

#include "data/localisation.h"
#include "data/tables/Characters.h"
#include "data/tables/DropGroup.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "data/tables/Skill.h"
#include "features/explore/treasure/cards.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using namespace data::ERId;

COMPONENT(features::WidgetTreasureDrawListUnit, engine::Component)
VIEW(features::ViewExploreTreasureDrawList, ui::View, "View/Explore/ViewExploreTreasureDrawList")

void WidgetTreasureDrawListUnit::SetInfo(int heroId, engine::Callback<> chosen) {
  spriteIcon->name = ui::UIHelper::GetHeroIcon(heroId);
  spriteHeroRank->name = ui::UIHelper::GetHeroRankSmallIconLeft(heroId);
  labelCharacterType->text = explore::TroopNameOf(heroId);
  // The toggle also reports being switched off, as when another entry is picked; that must not
  // count as a choice.
  toggleHero->changed.Set(this, [chosen](bool on) {
    if (on) chosen();
  });
}

void ViewExploreTreasureDrawList::SetInfo(int index, engine::Callback<int> chosen) {
  const std::vector<int>& heroes = data::DropGroupCsvData::At(HERO_DROP).ItemID;
  // Counts along as Fill() goes through the heroes, so that each entry knows its index in the drop
  // group.
  int position = 0;
  drawGrid->Fill<WidgetTreasureDrawListUnit>(heroes, [&](WidgetTreasureDrawListUnit& unit, int hero) {
    // Position and hero are captured by value: the counter moves on, and the tap comes long after
    // this method has returned.
    unit.SetInfo(hero, {this, [this, chosen, position, hero] {
                          chosen(position);
                          ShowHero(hero);
                        }});
    unit.toggleHero->SetOn(position == index);
    ++position;
  });
  // The index has to lie within the list; at() throws if it does not, or if the group is empty.
  ShowHero(heroes.at(size_t(index)));
}

void ViewExploreTreasureDrawList::ShowHero(int hero) {
  constexpr float FullBar = 40;
  if (std::exchange(mHero, hero) == hero) return;
  const data::HeroesRecord& row = data::HeroesCsvData::At(hero);
  const bool hasPoster = !row.UISpriteAdsName.empty();
  // A poster stands in for both pose and face, so the separate face is blanked when there is one.
  spriteHeroFace->name = hasPoster ? "" : row.UISpriteFaceName;
  const std::string& body = hasPoster ? row.UISpriteAdsName : row.UISpritePoseName;
  if (!body.empty()) textureHeroBody->SetPath("Portrait/" + body);

  const data::SkillRecord& skill = data::SkillCsvData::At(row.Skill);
  spriteHeroRank->name = ui::UIHelper::GetHeroRankIcon(hero);
  spriteCharacterIcon->name = ui::UIHelper::GetCharacterTypeSmallSpriteIcon(hero);
  spriteSkillIcon->name = skill.IconResName;
  labelHeroName->text = Loc::Str(row.NameKey);
  labelHeroDes->text = Loc::Str(row.DesKey);
  labelCharacterName->text = explore::TroopNameOf(hero);
  labelSkillName->text = Loc::Str(skill.NameKey);
  labelSkillDes->text = Loc::Str(skill.DesKey.at(0));
  labelQualification->text = Loc::Str(LOC_HERO_QUALIFICATION, row.Qualification);
  // The bar wants the covered share, hence the subtraction: a base value of 30 gives 1 - 30 / 40 =
  // 0.25, which leaves three quarters visible. At 40 nothing is covered.
  progressSTR->SetValue(1 - float(row.Str_Base) / FullBar);
  progressCMD->SetValue(1 - float(row.Cmd_Base) / FullBar);
  progressINT->SetValue(1 - float(row.Int_Base) / FullBar);
}

}  // namespace features
