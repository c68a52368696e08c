#include "features/heroes/info/widget_hero_info.h"

#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "ui/items/icons.h"

namespace features {

namespace UIHelper = ui::UIHelper;

COMPONENT(features::WidgetHeroInfo, engine::Component)

void WidgetHeroInfo::SetInfo(HeroPtr data, bool largePortrait) {
  mHeroData = std::move(data);
  mLargePortrait = largePortrait;
  UpdateInfo();
}

void WidgetHeroInfo::UpdateInfo() {
  const state::HeroData& hero = *mHeroData;
  const data::HeroesRecord& row = data::HeroesCsvData::At(hero.Id);
  spriteHead->name = mLargePortrait ? row.UISpriteIconLargeName : row.UISpriteIconName;
  spriteColor->name = UIHelper::GetHeroBreakColorSprite(hero.Break);
  labelLevel->text = std::to_string(hero.Level);
  if (spriteType) spriteType->name = UIHelper::GetHeroTypeSmallIcon(hero.Id);
  if (spriteStars) spriteStars->name = UIHelper::GetHeroSmallStars(hero.Star);
  if (spriteRank) spriteRank->name = UIHelper::GetHeroRankSmallIconLeft(hero.Id);
  if (spriteCharacter && hero.Character)
    spriteCharacter->name = data::CharactersCsvData::UISpritePose(hero.Character->Id);
  if (sliderExp) sliderExp->SetPart(hero.Exp, hero.NextLevelExp());
  if (labelBreak) {
    labelBreak->text = UIHelper::GetDisplayBreak(hero.Break);
    labelBreak->colour = UIHelper::GetBreakColor(hero.Break);
  }
  if (labelName) {
    labelName->text = hero.Name();
    labelName->colour = UIHelper::GetBreakColor(hero.Break);
  }
}

}  // namespace features
