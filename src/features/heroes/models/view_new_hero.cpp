/*
 * Fills the announcement of a hero from the tables and then plays his entrance in timed steps. The
 * SetInfo() overloads build on one another: the one with emblems first fills the usual panel, then
 * swaps parts of it for the pennants. Enter() uses the hero id that they store, so the view must
 * be filled before its opening tween ends.
 */
#include "features/heroes/models/view_new_hero.h"

#include "data/localisation.h"
#include "data/tables/Characters.h"
#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "data/tables/Skill.h"
#include "data/tables/texts_hero_screens.h"
#include "features/heroes/models/hero_presenter.h"
#include "state/game_data.h"
#include "ui/items/icons.h"
#include "ui/sound/sfx_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using namespace data::ERId;
namespace UIHelper = ui::UIHelper;

VIEW(features::ViewNewHero, ui::View, "View/Hero/ViewNewHero")

void ViewNewHero::SetInfo(int heroId) {
  const auto hero = GameData::Hero(heroId);
  // A hero whom the player lacks has no data here, so the stars he begins with come from the
  // table.
  SetInfo(heroId, hero ? hero->Star : data::HeroesCsvData::DefaultStar(heroId));
}

void ViewNewHero::SetInfo(int heroId, int heroStar) {
  mHeroId = heroId;
  const data::HeroesRecord& row = data::HeroesCsvData::At(heroId);
  labelHeroName->text = Loc::Str(row.NameKey);
  labelHeroDescription->text = Loc::Str(row.DesKey);
  spriteHero->name = row.UISpriteIconName;
  spriteHeroType->name = UIHelper::GetHeroTypeSmallIcon(heroId);
  spriteRank->name = UIHelper::GetHeroRankIcon(heroId);
  labelCharacterName->text = Loc::Str(data::CharactersCsvData::NameKey(row.CharacterType));
  spriteCharacter->name = data::CharactersCsvData::UISpritePose(row.CharacterType);
  labelSkillName->text = Loc::Str(data::SkillCsvData::NameKey(row.Skill));
  spriteSkill->name = data::SkillCsvData::IconResName(row.Skill);
  // Sets every star either way, so a view filled again with fewer stars shows no old ones.
  for (int i = 0; i < std::ssize(stars); ++i) stars[i]->SetActive(i < heroStar);
}

void ViewNewHero::SetInfo(int heroId, bool isHas, int emblemCount) {
  SetInfo(heroId);
  // A new hero keeps the usual panel, and emblemCount is ignored.
  if (!isHas) return;
  const int defaultStar = data::HeroesCsvData::DefaultStar(heroId);
  for (int i = 0; i < std::min<int>(defaultStar, stars.size()); ++i) stars[i]->SetActive(true);
  labelHeroDescription->Show(false);
  labelHeroExchageEmblem->Show(true);
  labelHeroExchageEmblem->text = Loc::Str(LOC_ALREADY_HAD_HERO, defaultStar, emblemCount);
  labelExchageEmblemNum->text = Loc::Str(LOC_CONSUME_ITEM_NUM, emblemCount);
  // The pennant's picture is reached in three steps: the hero's evolve row, the item which that
  // row costs, the item's icon.
  spritePennant->name =
      data::ItemCsvData::UISpriteIcon(data::HeroEvolveCsvData::ItemCost1(data::HeroesCsvData::EvolveId(heroId)));
  objCharacterSkillParent->SetActive(false);
  objExChangeEmblemParent->SetActive(true);
  spriteGradientBar->colour = UIHelper::ColorFromHex("#51ff76");
  labelReceived->text = Loc::Str(LOC_MAP_HERO_UNLOCK_TIPS_GET_HERO);
  labelReceivedEn->text = Loc::Str(LOC_HERO_AGAIN_SUBTITLE);
}

// The subtitle is English in every language, so English has no need of it.
void ViewNewHero::OnCreate() { labelReceivedEn->Show(data::LocalizationMgr::CurrentLanguage() != data::Language::EN); }

void ViewNewHero::OnStartTweenFinished() { Run(Enter()); }

// One sequence: half a second, the tween, the figure with burst and sound, a second later the
// details and the cheer, and after one more second the way to close. The cheer needs the figure
// that Present() loads, so it cannot move ahead of it.
engine::Routine<> ViewNewHero::Enter() {
  co_await engine::Seconds(0.5f);
  getNewHeroTween->Play();
  co_await Next(getNewHeroTween->finished);
  heroPresenter->Present(mHeroId);
  ScaleTo(heroPresenter->GetObject(), 1, 0.4f).From(engine::Vec3(0.2f)).Eased(engine::Ease::OutBack);
  engine::Templates::Make("Widget/Hero/Burst", heroPresenter->GetObject().Parent());
  ui::SFXManager::Instance().Play(SFX_HERO_EVOLVE);

  co_await engine::Seconds(1);
  heroInfoTween->Show(true);
  heroInfoTween->Play();
  heroPresenter->PlayAnimWhenGetNewHero();

  co_await engine::Seconds(1);
  dismissHint->SetActive(true);
  // Connected last, so a press during the entrance does not close the view.
  buttonDismiss->click.Set(this, &ViewNewHero::Close);
}

}  // namespace features
