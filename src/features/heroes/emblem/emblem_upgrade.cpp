/*
 * Shows what the next emblem level costs and risks, sends the refining, and tells its result.
 * UpdateInfo() draws the hero's level and passes its Step to ShowCosts(), which also decides
 * whether the chosen protection still holds. A tap on refining goes through Ask to
 * ApplyRefining(), which updates the player and the hero, and then to ShowResult(). The tutorial
 * joins at that last point with a level set locally. mHeroData and mProtected are the state that
 * these steps share, and SetInfo() must have set the hero first.
 */
#include "features/heroes/emblem/emblem_upgrade.h"

#include "app/services/analytics.h"
#include "data/localisation.h"
#include "data/tables/Badge.h"
#include "data/tables/HeroBadge.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/Tutorial.h"
#include "data/tables/texts_hero_screens.h"
#include "features/heroes/emblem/view_emblem_inheritance.h"
#include "features/heroes/emblem/view_refining_result.h"
#include "features/heroes/equipment/equipment_panels.h"
#include "features/heroes/info/view_hero_info.h"
#include "features/heroes/spar/spar_panels.h"
#include "features/shops/premium/view_recharge_shop.h"
#include "proto/tutorial.sproto.h"
#include "state/ask.h"
#include "state/each.h"
#include "state/heroes/fight_power.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using emblem::Step;
using state::FightPowerHelper;
using state::GameData;
using state::wire::BadgeUpgrade;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetStoneCost, engine::Component)
COMPONENT(features::WidgetSparEmblemUpgrade, ui::WidgetPlayTween)

namespace {

// Takes the server's answer into the game data. The stones are reported at the prices of the level
// the hero had before.
void ApplyRefining(const BadgeUpgrade::response& response, const HeroPtr& hero, const bool& isProtected) {
  using enum app::ConsumeItemEventType;
  // Read before the level changes below; afterwards it would give the prices of another step.
  const Step step = Step::From(hero->BadgeLevel);
  app::AnalyticsMgr::ItemUse(Consume_High_Stone_EmblemRefined, step.highStones);
  app::AnalyticsMgr::ItemUse(Consume_Normal_Stone_EmblemRefined, step.normalStones);
  if (isProtected)
    app::AnalyticsMgr::ItemUse(
        step.protectItem == ITEM_STONE_APOCALYPSE ? Consume_Apocalypse_EmblemRefined : Consume_Blessing_EmblemRefined,
        step.protectCount);
  GameData::Update(response);
  // An answer without a level leaves the emblem as it is; the items have been updated by then.
  if (!response.badgeLevel.Has()) return;
  const int level = state::CheckRange("emblem level", response.badgeLevel, 0, emblem::MaxLevel());
  hero->UpdateBadgeLevel(level, level != hero->BadgeLevel);
}

// When no answer comes, the next successful refining tries again.
engine::Routine<> ReportEmblemTutorial() {
  const int tutorial = TUTORIAL_UNLOCK_HERO_EMBLEM;
  co_await state::Ask<state::wire::CompleteTutorial>({.tutorialId = tutorial}, tutorial).InBackground();
}

}  // namespace

void WidgetStoneCost::SetInfo(int item, int price) {
  const int held = GameData::ItemCount(item);
  spriteIcon->name = data::ItemCsvData::UISpriteIcon(item);
  labelName->text = Loc::Str(data::ItemCsvData::NameKey(item));
  labelPrice->text = price > 0 ? std::to_string(price) : "--";
  // The label's text is set after this call, so the localised sentence is what remains. A price of
  // 0 counts as covered.
  ShowAmount(*labelOwn, held, held >= price);
  labelOwn->text = Loc::Str(LOC_OWN_TICKET_TIMES, held);
}

// --- What the panel shows ---

void WidgetSparEmblemUpgrade::SetInfo(HeroPtr heroData, engine::Callback<> confirmed) {
  mHeroData = std::move(heroData);
  // A choice made for the hero before must not carry over, nor must a jump to the shop that
  // OnTapGotoShop() left in OnClose.
  mProtected = false;
  OnClose = {};
  labelHeroName->text = mHeroData->Name();

  std::vector<int> entries =
      data::HeroBadgeCsvData::At(data::HeroesCsvData::HeroBadge(mHeroData->Id)).AddBadgeAttribute;
  // Filtered before the rows are numbered, so the numbers shown run from 1 without gaps.
  std::erase_if(entries, [](int id) { return !WidgetEmblemProperty::CanShow(data::BadgeCsvData::At(id)); });
  int index = 0;
  properties->Fill<WidgetEmblemProperty>(
      entries, [&](WidgetEmblemProperty& row, int id) { row.SetInfo(++index, data::BadgeCsvData::At(id)); });
  UpdateInfo();

  WidgetPlayTween::SetInfo({});
  buttonRefining->click.Set(this, &WidgetSparEmblemUpgrade::OnTapRefining);
  buttonGotoShop->click.Set(this, &WidgetSparEmblemUpgrade::OnTapGotoShop);
  buttonBlessing->click.Set(this, &WidgetSparEmblemUpgrade::OnTapToggleStone);
  btnInheritance->click.Set(this, &WidgetSparEmblemUpgrade::OnTapInherit);
  buttonRule->click.Set(this, [this] { widgetRule->SetInfo(); });
  buttonConfirm->click.Add(std::move(confirmed));
}

void WidgetSparEmblemUpgrade::UpdateInfo() {
  const int level = mHeroData->BadgeLevel;
  emblemShow->SetLevel(level);
  labelCurrentAttriLevel->text = std::to_string(level);
  btnInheritance->SetEnabled(level != 0);

  // The array holds three levels, and at() throws if the template has more labels than that.
  const auto milestones = emblem::Milestones();
  for (size_t i = 0; i < labelLevelDes.size(); ++i)
    labelLevelDes[i]->colour = *engine::Colour::Parse(level >= milestones.at(i) ? "#57be82" : "#8f8582");
  int index = 0;
  // Rows count from 0, so at level 3 the first three are checked.
  for (WidgetEmblemProperty* row : properties->Rows<WidgetEmblemProperty>()) row->SetCheckState(index++ < level);
  Run(ScrollToLevel());

  const bool isFull = level >= emblem::MaxLevel();
  mainThings->SetActive(!isFull);
  refiningFullLevel->SetActive(isFull);
  // At the top level the step is empty, and its zeros would read as prices.
  if (!isFull) ShowCosts(Step::From(level));
}

engine::Routine<> WidgetSparEmblemUpgrade::ScrollToLevel() {
  constexpr int RowsInView = 5;
  co_await engine::Frames(2);  // the rows have been laid out by then
  // Just two positions are used: level 5 leaves the bar at 0, level 6 puts it at 1. The level is
  // read after the wait, so it is the current one.
  progressBar->SetValue(mHeroData->BadgeLevel > RowsInView ? 1 : 0);
}

void WidgetSparEmblemUpgrade::ShowCosts(const Step& step) {
  normalStone->SetInfo(ITEM_NORMAL_REFINED_STONE, step.normalStones);
  highStone->SetInfo(ITEM_HIGH_REFINED_STONE, step.highStones);
  highStone->Show(step.highStones != 0);
  // Exactly one of the two buttons shows: refining if the stones suffice, otherwise the way to the
  // shop.
  buttonRefining->Show(step.Lack() == 0);
  buttonGotoShop->Show(step.Lack() != 0);
  labelSuccessRatio->text = Loc::Str(LOC_EMBLEMS_UPGRADE_PERSENTAGE, step.percent);

  const bool isOffered = step.protectCount != 0, isApocalypse = step.protectItem == ITEM_STONE_APOCALYPSE;
  // Drops the choice once this level's protection can't be paid. It has to come before the check
  // box and the failure text, which both read it.
  mProtected = mProtected && step.CanProtect();
  // A level that offers no protection shows the blessing stone with "--" for its price.
  assistStone->SetInfo(isApocalypse ? ITEM_STONE_APOCALYPSE : ITEM_STONE_BLESSING, step.protectCount);
  buttonBlessing->SetEnabled(isOffered);
  blessingCheckBox->SetActive(mProtected);
  const int use = isApocalypse ? LOC_PAN_HERO_INFORMATION_USE_SKY_STONE : LOC_PAN_HERO_INFORMATION_USE_PRAY_STONE;
  labelRefinedAssistStoneTips->text = Loc::Str(isOffered ? use : int(LOC_GEAR_NO_CHARM));
  labelRefinedAssistStoneTips->Show(mHeroData->BadgeLevel != 0);
  labelRefiningTip->text = Loc::Str(emblem::FailureTip(mHeroData->BadgeLevel, mProtected));
  // With a certain success there is no failure to describe.
  labelRefiningTip->Show(step.percent < 100);
}

// --- Taps ---

void WidgetSparEmblemUpgrade::OnTapToggleStone() {
  const Step step = Step::From(mHeroData->BadgeLevel);
  if (!step.CanProtect())
    return ViewManager::RedMessage(
        Loc::Str(step.protectItem == ITEM_STONE_APOCALYPSE ? LOC_USE_APOCALYPSE : LOC_USE_BLESSING));
  mProtected = !mProtected;
  // Redraws the failure text along with the check box, since protection changes what a failure
  // does.
  ShowCosts(step);
}

engine::Routine<> WidgetSparEmblemUpgrade::OnTapRefining() {
  // Hero and level are kept from before the wait: the answer changes the level, and the panel may
  // have moved on to another hero.
  const HeroPtr hero = mHeroData;
  const int level = hero->BadgeLevel;
  if (level >= emblem::MaxLevel()) co_return;
  if (const int lack = Step::From(level).Lack()) co_return ViewManager::RedMessage(Loc::Str(lack));

  const int power = FightPowerHelper::CalculateTotalFightPower();
  // Both flags carry the same choice; which stone it stands for follows from the level's row in
  // the table.
  const auto answer = co_await state::Ask<BadgeUpgrade>(
      {.heroId = hero->Id, .currentBadgeLevel = level, .isUsingApocalypse = mProtected, .isUsingBlessing = mProtected},
      &ApplyRefining, hero, mProtected);
  // If the panel shows another hero by now, the result isn't told.
  if (!answer || hero != mHeroData) co_return;
  ShowResult(level, power);
  // Only a gained level completes the tutorial. The running check keeps a second report from
  // starting beside the first.
  if (hero->BadgeLevel > level && !GameData::IsTutorialShowed(TUTORIAL_UNLOCK_HERO_EMBLEM) &&
      !mTutorialReport.Running())
    mTutorialReport = Run(ReportEmblemTutorial());
}

void WidgetSparEmblemUpgrade::TutorialRefining() {
  const int power = FightPowerHelper::CalculateTotalFightPower();
  // The level is set on the local hero alone, after the power was taken, so that the result can
  // show the gain.
  mHeroData->UpdateBadgeLevel(1, true);
  ShowResult(0, power);
}

// The panel keeps the old level until the result has been told.
void WidgetSparEmblemUpgrade::ShowResult(int oldLevel, int oldFightPower) {
  const emblem::RefiningResult result = emblem::ResultOf(oldLevel, mHeroData->BadgeLevel);
  // The next level may take a different stone, so protection has to be chosen anew. After a
  // failure or a draw the choice stays, as long as ShowCosts() finds it can be paid.
  if (result == emblem::RefiningResult::SUCCESS) mProtected = false;
  // The gain in power is shown when the result view calls back, measured against the power from
  // before the refining.
  const auto resultContinue = [oldFightPower] { ShowPowerSince(oldFightPower); };
  ViewManager::Show<ViewEmblemRefiningResult>().SetInfo(data::HeroesCsvData::HeroBadge(mHeroData->Id), oldLevel,
                                                        mHeroData->BadgeLevel, result, {this, resultContinue});
}

void WidgetSparEmblemUpgrade::OnTapGotoShop() {
  ViewHeroInfo* screen = ViewManager::GetView<ViewHeroInfo>();
  if (!screen) return;
  // Set before Close(), so that closing leads on to the shop. The callback is tied to the hero
  // screen instead of this panel.
  OnClose = {screen, [] { ViewManager::Show<ViewRechargeShop>().SetStartPage(ViewRechargeShop::ITEM); }};
  Close();
}

void WidgetSparEmblemUpgrade::OnTapInherit() { ViewManager::Show<ViewEmblemInheritance>().SetInfo(mHeroData->Id); }

}  // namespace features
