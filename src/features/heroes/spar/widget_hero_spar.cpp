/*
 * Runs the page on which a hero's spars are set, swapped and broken down. Setting and swapping
 * send a request whose answer changes the data; then ShowChange redraws the screen and Celebrate
 * shows what the fight power has gained. TutorialPutIn ends with the same two steps but sends
 * nothing. Outside break mode a tapped spar opens its detail, inside it the tap ticks the spar
 * into mBreakItems, the list that BreakDown is later given. Whatever asks the player or the server
 * is a coroutine, so the page may have changed by the time it goes on.
 */
#include "features/heroes/spar/widget_hero_spar.h"

#include "data/localisation.h"
#include "data/tables/Feature.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "features/explore/view_explore_treasure.h"
#include "features/heroes/emblem/emblem_upgrade.h"
#include "features/heroes/info/view_hero_info.h"
#include "features/heroes/spar/spar_detail.h"
#include "features/heroes/spar/spar_panels.h"
#include "features/home/hud/home_hud.h"
#include "proto/heroes.sproto.h"
#include "state/ask.h"
#include "state/heroes/fight_power.h"
#include "ui/items/icons.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::FightPowerHelper;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetHeroSpar, features::WidgetHeroSubInfo)

void WidgetHeroSpar::Created() {
  buttonGotoShop->click.Set(this, &WidgetHeroSpar::OnTapGotoShop);
  buttonRules->click.Set(this, &WidgetHeroSpar::OnTapRules);
  buttonEmblemRefining->click.Set(this, &WidgetHeroSpar::OnTapEmblemRefining);
  buttonSparSuit->click.Set(this, &WidgetHeroSpar::OnTapSparSuit);
  buttonSparBreakDown->click.Set(this, &WidgetHeroSpar::OnTapSparBreakDown);
  buttonBreakDownCancel->click.Set(this, &WidgetHeroSpar::OnTapSparBreakDownCancel);
  buttonBreakDownConfirm->click.Set(this, &WidgetHeroSpar::OnTapSparBreakDownConfirm);
  buttonBreakDownOneKey->click.Set(this, &WidgetHeroSpar::OnTapSparBreakDownOneKey);
  for (const auto& slot : refiningItems)
    slot->buttonRefiningItem->click.Set(this, [this, slot] {
      // A tap on a locked or an empty slot does nothing, as there is no spar to show.
      if (slot->Unlock() && slot->CurrentSpar()) OpenDetail(slot->CurrentSpar(), slot->Index());
    });
}

// The base class takes the hero first, because everything below reads him through Hero(). The
// backpack is set up before SetBreakMode, which ends by updating the backpack's items. A break
// that was begun for the hero shown before is dropped here.
void WidgetHeroSpar::SetInfo(ViewHeroInfo* view, HeroPtr heroData) {
  WidgetHeroSubInfo::SetInfo(view, std::move(heroData));
  labelHeroName->text = Hero()->Name();
  buttonEmblemRefining->Show(GameData::IsEmblemUnlock());
  unlockTips->SetActive(!GameData::IsEmblemUnlock());
  labelUnlockTipsDes->text = Loc::Str(LOC_KNIGHTS_LEVEL_UNLOCK, data::FeatureCsvData::Param(FEATURE_UNLOCK_BADGE));
  widgetSparBackPack->SetInfo(*this);
  SetBreakMode(false);
  ShowSlots();
}

// Redraws in place and leaves break mode and its ticks alone, unlike SetInfo. The emblem panel is
// null before its first opening, hence the check before Running().
void WidgetHeroSpar::UpdateInfo() {
  ShowSlots();
  widgetSparBackPack->UpdateItems();
  if (widgetSparEmblemUpgrade && widgetSparEmblemUpgrade->Running()) widgetSparEmblemUpgrade->UpdateInfo();
}

void WidgetHeroSpar::ShowSlots() {
  const int badge = Hero()->BadgeLevel;
  spriteEmblemRomanLevel->Show(badge > 0);
  // There is no icon for level 0: the sprite is hidden then, while the number still shows 0.
  if (badge > 0) spriteEmblemRomanLevel->name = ui::UIHelper::GetRomanIndexIcon(badge);
  labelEmblemLevelNum->text = std::to_string(badge);

  const auto& worn = Hero()->SparsData();
  for (int slot = 1; slot <= state::HeroData::SparSlots; ++slot) {
    // The worn spars are keyed by slot number from 1 and hold only the filled slots, so their size
    // is the number of filled slots. With spars in 1 and 3 the size is 2: links 1 and 3 are lit, 2
    // and 4 dark, and none shines until the size is 4.
    const SparPtr spar = worn.contains(slot) ? worn.at(slot) : nullptr;
    GetRefiningSlot(slot).SetInfo(slot, spar);
    widgetRefiningSlotProgresses.at(slot - 1)->SetValue(spar != nullptr, worn.size() == state::HeroData::SparSlots);
  }
}

void WidgetHeroSpar::ShowChange(bool toFirstPage) {
  if (toFirstPage) widgetSparBackPack->SetInfo(*this);
  ContextView()->UpdateInfo();
}

// --- Panels ---

template <class Panel>
Panel& WidgetHeroSpar::Need(engine::Ref<Panel>& panel, std::string_view path) {
  // The reference is to the page's own member, so the panel made here is kept and the next call
  // returns the same one. The caller must fill it with SetInfo each time, as it still holds what
  // it showed last.
  if (!panel) panel = &engine::Templates::Make<Panel>(path, &GetObject());
  return *panel;
}

// Slot 0 stands for a spar tapped in the backpack; real slots count from 1.
void WidgetHeroSpar::OnTapSpar(SparPtr spar) {
  if (OpenBreak())
    Run(Tick(std::move(spar)));
  else
    OpenDetail(std::move(spar), 0);
}

void WidgetHeroSpar::OpenDetail(SparPtr spar, int slot) {
  Need(widgetSparDetail, "Widget/Spar/Detail").SetInfo(*this, std::move(spar), slot);
}

void WidgetHeroSpar::OnTapRules() { Need(widgetSparRules, "Widget/Spar/Rules").SetInfo(); }
void WidgetHeroSpar::OnTapSparSuit() { Need(widgetSparSuit, "Widget/Spar/Suits").SetInfo(Hero()->GetSpar()); }

void WidgetHeroSpar::OnTapEmblemRefining() {
  // The panel gets UpdateInfo as its callback, and UpdateInfo in turn refreshes the panel while it
  // is running.
  Need(widgetSparEmblemUpgrade, "Widget/Emblem/Upgrade").SetInfo(Hero(), {this, &WidgetHeroSpar::UpdateInfo});
}

void WidgetHeroSpar::OnTapGotoShop() {
  ViewHeroInfo* screen = ContextView();
  HomeHUD* hud = HomeHUD::Find();
  if (!screen || !hud) return;
  // The rest waits until this screen has closed. The handler is tied to the HUD and captures
  // nothing else, because this page goes away with its screen.
  screen->afterCloseTween.Add(hud, [hud] {
    if (ui::View* roster = Screens::Find<screen::HeroList>()) roster->Close();
    hud->OnTapExploreTreasure();
    // The view is looked up only after the HUD was told to open it, and may still be absent. The
    // spar section is entered once the view's opening tween is over.
    if (auto* inn = ViewManager::GetView<ViewExploreTreasure>())
      inn->afterStartTween.Add(inn, &ViewExploreTreasure::EnterSpar);
  });
  screen->Close();
}

// --- Setting and swapping ---

void WidgetHeroSpar::DragStartCheckRefiningItem(HeroSparType sparType) {
  for (const auto& slot : refiningItems) slot->DragStart(sparType);
}

void WidgetHeroSpar::DragOverCheckRefiningItem() {
  for (const auto& slot : refiningItems) slot->DragOver();
}

// The type is checked first, so a spar of the wrong type gets the message even when the slot is
// filled. Replace takes both spars by value and so keeps the worn one while the slot is redrawn.
engine::Routine<> WidgetHeroSpar::PutIn(SparPtr spar, int slot) {
  const WidgetSparRefiningItem& target = GetRefiningSlot(slot);
  if (!target.CheckSlot(spar->SparType()))
    ViewManager::RedMessage(Loc::Str(LOC_SPAR_FILL_FAIL));
  else if (target.CurrentSpar())
    co_await Replace(spar, target.CurrentSpar(), slot);
  else
    co_await Embed(spar, slot);
}

engine::Routine<> WidgetHeroSpar::Embed(SparPtr spar, int slot) {
  using Call = state::wire::SparEmbed;
  const auto set = [](const Call::response& response, const HeroPtr& hero, int slot, const SparPtr& spar) {
    // A refusal is an answer too: it must change neither GameData nor the hero.
    if (!response.ok) return;
    GameData::Update(response);
    hero->UpdateSpar(slot, spar);
  };
  // The power has to be read before the request, since the answer already changes the data it is
  // calculated from.
  const int oldPower = FightPowerHelper::CalculateTotalFightPower();
  const Call::request request{.heroId = Hero()->Id, .sparId = spar->Id, .slot = slot};
  const auto answer = co_await state::Ask<Call>(request, set, Hero(), slot, spar);
  if (!answer || !answer->ok) co_return;
  ShowChange(false);
  Celebrate(slot, oldPower);
}

engine::Routine<> WidgetHeroSpar::Replace(SparPtr spar, SparPtr worn, int slot) {
  using Call = state::wire::SparReplace;
  // The hero is held from the start: after the question to the player, the page might show another
  // one.
  const HeroPtr hero = Hero();
  // Only a change for the worse costs something, namely the removal price of the spar that is worn
  // now; any other swap has price 0.
  const int price = spar::IsDowngrade(*worn, *spar) ? worn->SparRemovePrice() : 0;
  const bool agreed = co_await AgreesToRemovePrice(price, LOC_SPAR_CHANGE);
  if (!agreed) co_return;
  const auto swap = [](const Call::response& response, const HeroPtr& hero, int slot, const SparPtr& spar) {
    GameData::Update(response);
    hero->UpdateSpar(slot, spar);
  };
  const int oldPower = FightPowerHelper::CalculateTotalFightPower();
  // The field names are easily confused: replaceSparId is the new spar, bereplacedSparId the one
  // that leaves the slot.
  const Call::request request{
      .heroId = hero->Id, .replaceSparId = spar->Id, .bereplacedSparId = worn->Id, .slot = slot};
  const auto answer = co_await state::Ask<Call>(request, swap, hero, slot, spar);
  if (!answer) co_return;
  // The worn spar leaves the slot, so the backpack starts again from its first page; Embed stays
  // on the present one.
  ShowChange(true);
  Celebrate(slot, oldPower);
}

void WidgetHeroSpar::TutorialPutIn(SparPtr spar, int slot) {
  const int oldPower = FightPowerHelper::CalculateTotalFightPower();
  Hero()->UpdateSpar(slot, std::move(spar));
  ShowChange(false);
  Celebrate(slot, oldPower);
}

void WidgetHeroSpar::Celebrate(int slot, int oldPower) {
  GetRefiningSlot(slot).PlayParticleDragEnd();
  ShowPowerSince(oldPower);
}

// --- Breaking down ---

// Ticks live on the spars, which outlast the screen: every change of the mode clears them all.
void WidgetHeroSpar::SetBreakMode(bool on) {
  mBreaking = on;
  mBreakItems.clear();
  // Going through mBreakItems would not do: a new page starts with an empty list while spars may
  // still carry ticks from an earlier one.
  for (const auto& [id, spar] : GameData::SparDatas()) spar->SelectBreakDown = false;
  breakDownDetail->SetActive(on);
  hint->SetActive(!on);
  buttonSparSuit->Show(!on);
  buttonSparBreakDown->Show(!on);
  ShowTicks();
}

void WidgetHeroSpar::ShowTicks() {
  labelGetGranuleNum->text = std::to_string(spar::Granules(mBreakItems));
  buttonBreakDownConfirm->SetEnabled(!mBreakItems.empty());
  widgetSparBackPack->UpdateItems();
}

// Turns the tick over and keeps flag and list in step: a spar is in mBreakItems just when its
// SelectBreakDown is set. The limit and the question apply to ticking alone, so a tick can be
// taken back at once even when the list is full.
engine::Routine<> WidgetHeroSpar::Tick(SparPtr spar) {
  if (!spar->SelectBreakDown && mBreakItems.size() >= MAX_BREAK_NUM) co_return;
  if (!spar->SelectBreakDown && spar::IsFinestColor(*spar)) {
    const bool sure = co_await ui::Confirm(Loc::Str(LOC_SPAR_EXPLAIN_SPAR_COLOR_4));
    // Break mode may have ended while the question was open; a tick now would leave a spar in the
    // list outside the mode.
    if (!sure || !OpenBreak()) co_return;
  }
  spar->SelectBreakDown = !spar->SelectBreakDown;
  if (spar->SelectBreakDown)
    mBreakItems.push_back(spar);
  else
    std::erase(mBreakItems, spar);
  ShowTicks();
}

void WidgetHeroSpar::OnTapSparBreakDownCancel() {
  SetBreakMode(false);
  widgetSparBackPack->SetInfo(*this);
}

engine::Routine<> WidgetHeroSpar::OnTapSparBreakDownConfirm() {
  // A copy, so that what is broken down is what the player was asked about, whatever happens to
  // the ticks meanwhile.
  const SparList spars = mBreakItems;
  if (spars.empty()) co_return;
  if (std::ranges::any_of(spars, [](const SparPtr& spar) { return spar::IsPrecious(*spar); })) {
    const bool sure = co_await ui::Confirm(Loc::Str(LOC_SPAR_EXPLAIN_HIGH_QUALITY));
    if (!sure) co_return;
  }
  co_await BreakDown(spars);
}

void WidgetHeroSpar::OnTapSparBreakDownOneKey() {
  // The quick panel gets BreakDown as its callback, so both ways end in the same request.
  Need(widgetSparBreakDownOneKey, "Widget/Spar/QuickBreakDown")
      .SetInfo(spar::QuickBreakDownLists(), {this, &WidgetHeroSpar::BreakDown});
}

engine::Routine<> WidgetHeroSpar::BreakDown(SparList spars) {
  std::vector<std::int64_t> ids;
  for (const SparPtr& spar : spars) ids.push_back(spar->Id);
  state::wire::SparDecompose::request request;
  request.sparIds = ids;
  const auto answer = co_await state::Ask<state::wire::SparDecompose>(request, ids);
  // Without an answer the mode and the ticks stay, and the player can try again.
  if (!answer) co_return;
  // The mode ends before the redraw, so that mBreakItems no longer holds the spars that are gone.
  SetBreakMode(false);
  ShowChange(true);
  ui::SFXManager::Instance().Play(SFX_GET_CRYSTAL);
  ViewManager::GreenMessage(Loc::Str(LOC_SPAR_EXPLAIN_SUCCESS));
}

}  // namespace features
