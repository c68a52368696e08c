/*
 * Fills the hero info popup and the hero tooltip from the data tables and puts both, together with
 * the new-hero popup, behind ui::HeroPort. HeroPopups is installed as the port's instance while
 * static objects are initialised, and its methods show a view first and then hand the hero id to
 * that view's SetInfo. Both SetInfo methods look everything up by id, so they need no
 * state::HeroData.
 */
#include "features/heroes/roster/hero_popups.h"

#include "data/localisation.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "data/tables/Skill.h"
#include "engine/base/log.h"
#include "features/guides/view_goto_get.h"
#include "features/heroes/models/view_new_hero.h"
#include "ui/items/icons.h"
#include "ui/ports/hero_port.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using ui::ViewManager;
using namespace data::ERId;
namespace UIHelper = ui::UIHelper;

VIEW(features::ViewHeroInfoPopup, ui::View, "View/Hero/ViewHeroInfoPopup")
VIEW(features::WidgetHeroTooltip, ui::Tooltip, "Widget/Hero/Tooltip")

namespace {

class HeroPopups : public ui::HeroPort {
 public:
  void ShowToolTip(engine::Object& slot, int hero, int level, int character) override {
    ViewManager::ShowTooltip<WidgetHeroTooltip>(slot).SetInfo(hero, level, character);
  }
  void ShowInfo(int hero) override {
    auto& popup = ViewManager::Show<ViewHeroInfoPopup>();
    popup.SetInfo(hero);
    // SetInfo wires the button's click but leaves its visibility alone, so callers through the
    // port hide it here. ViewHeroList opens the same popup without this step.
    popup.buttonGoto->Show(false);
  }
  void ShowNewHero(int hero, int pennants, std::function<void()> closed) override {
    if (!data::HeroesCsvData::Data.contains(hero)) {
      engine::Log::Warning("The unknown hero {} cannot be shown", hero);
      // The callback runs at once, so a caller that waits for the popup to close still goes on
      // when the hero has no row.
      return closed();
    }
    auto& popup = ViewManager::Show<ViewNewHero>();
    popup.SetInfo(hero, pennants > 0, pennants);
    popup.afterClose.Add(engine::Unowned(std::move(closed)));
  }
};

// The constant exists for its initialiser: the assignment installs the port, and bool() turns the
// assigned pointer into a value to store.
const bool heroPopupsInstalled = bool(ui::HeroPort::instance = std::make_unique<HeroPopups>());

}  // namespace

void ViewHeroInfoPopup::SetInfo(int heroId) {
  const data::HeroesRecord& row = data::HeroesCsvData::At(heroId);
  const bool hasAd = !row.UISpriteAdsName.empty();
  // A hero with an advert picture shows that alone, so the face is blanked and hidden. Without
  // one, the pose is the body and the face shows if it has a name.
  spriteHeroFace->name = hasAd ? "" : row.UISpriteFaceName;
  spriteHeroFace->Show(!spriteHeroFace->name.empty());
  const std::string& body = hasAd ? row.UISpriteAdsName : row.UISpritePoseName;
  if (!body.empty()) textureHeroBody->SetPath("Portrait/" + body);
  spriteHeroRank->name = UIHelper::GetHeroRankIcon(heroId);
  spriteHeroIcon->name = row.UISpriteIconName;
  spriteCharacterIcon->name = UIHelper::GetCharacterTypeSmallSpriteIcon(heroId);
  spriteSkillIcon->name = data::SkillCsvData::IconResName(row.Skill);
  labelHeroName->text = Loc::Str(row.NameKey);
  labelHeroDes->text = Loc::Str(row.DesKey);
  labelCharacterName->text = Loc::Str(data::CharactersCsvData::NameKey(row.CharacterType));
  labelSkillName->text = Loc::Str(data::SkillCsvData::NameKey(row.Skill));
  labelSkillDes->text = Loc::Str(data::SkillCsvData::DesKeyFromArray(row.Skill, 0));
  labelQualification->text = Loc::Str(LOC_HERO_QUALIFICATION, row.Qualification);

  // The bars are covers, so the value is the missing share: a base of 30 gives 1 - 30 / 40 = 0.25,
  // and 40 gives 0, no cover at all.
  constexpr float HighestBase = 40;
  progressSTR->SetValue(1 - float(row.Str_Base) / HighestBase);
  progressCMD->SetValue(1 - float(row.Cmd_Base) / HighestBase);
  progressINT->SetValue(1 - float(row.Int_Base) / HighestBase);
  buttonGoto->click.Set(this, [this, heroId] {
    Close();
    ViewGotoGetEmblem::OpenForHero(heroId);
  });
}

void WidgetHeroTooltip::SetInfo(int heroId, int level, int character) {
  labelName->text = Loc::Str(data::HeroesCsvData::NameKey(heroId));
  labelLevel->text = std::to_string(level);
  // Character 0 stands for none and has to skip the table lookup.
  labelCharcter->text = Loc::Str(character == 0 ? LOC_TXT_NONE : data::CharactersCsvData::NameKey(character));
  labelDesc->text = Loc::Str(data::HeroesCsvData::DesKey(heroId));
}

}  // namespace features
