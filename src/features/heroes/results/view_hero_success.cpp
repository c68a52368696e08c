/*
 * Drives two result views. The first sets the hero's state beside the one from before, fills two
 * lists and plays the stars; its closing is connected a second after the start. It must be filled
 * before OnStart(), which reads the star count that SetInfo() stores. The second writes the new
 * rank on the portrait shortly after its opening tween.
 */
#include "features/heroes/results/view_hero_success.h"

#include "data/localisation.h"
#include "data/tables/Characters.h"
#include "data/tables/Localization.h"
#include "features/heroes/results/attribute_rows.h"
#include "ui/items/icons.h"
#include "ui/ui_helper.h"

namespace features {

using data::Loc;
using namespace data::ERId;
namespace UIHelper = ui::UIHelper;

VIEW(features::ViewHeroEvolveSuccess, ui::View, "View/Hero/ViewHeroEvolveSuccess")
VIEW(features::ViewHeroBreakSuccess, ui::View, "View/Hero/ViewHeroBreakSuccess")

static AttributeLines StarLinesOfHero(const state::HeroData& hero) {
  AttributeLines lines = MainAttributes(hero);
  for (const auto& [text, growth] :
       {std::pair(LOC_PAN_HERO_EVOLVE_SUCCESS_COMMAND_POTENTIAL, hero.CommandPotential),
        std::pair(LOC_PAN_HERO_EVOLVE_SUCCESS_STRENGTH_POTENTIAL, hero.StrengthPotential),
        std::pair(LOC_PAN_HERO_EVOLVE_SUCCESS_INTELLIGENCE_POTENTIAL, hero.IntelligencePotential)})
    lines.push_back({Loc::Str(text), UIHelper::GetFloatString(growth)});
  return lines;
}

static AttributeLines StarLinesOfTroop(const state::HeroData& hero) {
  AttributeLines lines = TroopAttributes(*hero.Character);
  // Relies on TroopAttributes() putting HP, damage, armor and magic defence first.
  lines.resize(4);  // pace and reach never change
  lines.push_back({Loc::Str(LOC_PAN_HERO_EVOLVE_SUCCESS_TROOP_NUM), std::to_string(hero.CharacterCount)});
  return lines;
}

void ViewHeroEvolveSuccess::SetInfo(const state::HeroData& hero, const state::HeroData& before) {
  mStars = hero.Star;
  spriteHero->name = UIHelper::GetHeroIcon(hero.Id);
  spriteHeroColor->name = UIHelper::GetHeroBreakColorSprite(hero.Break);
  spriteCharacter->name = data::CharactersCsvData::UISpritePose(hero.Character->Id);
  WidgetAttributeRow::Fill(*heroRows, Compared(StarLinesOfHero(before), StarLinesOfHero(hero)), 0.1f);
  // The six hero rows wait 0.18 to 0.58 seconds, so the troop's first row, at 0.68, follows on
  // from them.
  WidgetAttributeRow::Fill(*troopRows, Compared(StarLinesOfTroop(before), StarLinesOfTroop(hero)), 0.6f);
}

void ViewHeroEvolveSuccess::OnStart() {
  for (int i = 0; i < std::ssize(tweenStars); ++i) {
    tweenStars[i]->Show(i < mStars);
    // With mStars at 3, stars 0 and 1 play group 400, star 2 plays 500, and the rest are hidden.
    if (i < mStars) tweenStars[i]->Play(i == mStars - 1 ? 500 : 400);
  }
  After(1, {this, &ViewHeroEvolveSuccess::Continue});
}

void ViewHeroEvolveSuccess::Continue() {
  dismissHint->SetActive(true);
  buttonDismiss->click.Set(this, &ViewHeroEvolveSuccess::Close);
}

void ViewHeroBreakSuccess::OnStartTweenFinished() { After(0.1f, {this, &ViewHeroBreakSuccess::UpgradeBreakLabel}); }

void ViewHeroBreakSuccess::UpgradeBreakLabel() {
  // Needs a hero from SetInfo() and a portrait template that has labelBreak, which is an optional
  // part of WidgetHeroInfo.
  heroInfo->labelBreak->text = fmt::format("+{}", heroInfo->Hero()->Break);
  ScaleTo(heroInfo->labelBreak->GetObject(), 1, 0.3f).From(engine::Vec3(2.5f)).Eased(engine::Ease::OutBack);
}

}  // namespace features
