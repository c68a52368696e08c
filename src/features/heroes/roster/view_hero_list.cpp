/*
 * Builds the hero roster and reacts to taps on it. UpdateInfo turns the roster entries into cards,
 * made once per hero and kept in mCards, and each card stores the entry it shows. Sort works from
 * those stored entries, so UpdateInfo has to run first; it orders, filters and splits the cards
 * over the two grids. A tap goes by the same entry to the hero's screen, to a summon or to the
 * info popup. DrawCardsAhead uses the same card class before the roster is opened.
 */
#include "features/heroes/roster/view_hero_list.h"

#include "app/loading/scene_loading.h"
#include "data/localisation.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "features/heroes/ability/break_kit.h"
#include "features/heroes/info/view_hero_info.h"
#include "features/heroes/models/view_new_hero.h"
#include "features/heroes/roster/hero_popups.h"
#include "features/home/hud/home_hud.h"
#include "proto/heroes.sproto.h"
#include "state/ask.h"
#include "state/heroes/fight_power.h"
#include "ui/items/icons.h"
#include "ui/roots.h"
#include "ui/sound/quiet_music.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::FightPowerHelper;
using state::GameData;
using ui::ViewManager;
namespace UIHelper = ui::UIHelper;

COMPONENT(features::WidgetHeroCardBreakItem, engine::Component)
COMPONENT(features::WidgetHeroCard, engine::Component)
VIEW(features::ViewHeroList, ui::View, "View/Hero/ViewHeroList")

static const bool heroListProvided =
    Screens::Provide<screen::HeroList>([](const screen::HeroList&) { return &ViewManager::Show<ViewHeroList>(); });

void WidgetHeroCardBreakItem::SetInfo(const state::HeroData& data, int resourceIndex) {
  const BreakPiece piece = BreakPieceOf(data, resourceIndex);
  Show(piece.IsUsed());
  if (!piece.IsUsed()) return;
  // A piece that is held but not fitted shows a plus in place of its icon. A missing piece shows
  // its icon at a quarter of the opacity.
  const bool waits = piece.IsHeld() && !piece.fitted;
  spriteColor->name = UIHelper::GetItemColorSprite(data::ItemCsvData::Rarity(piece.item));
  spriteColor->alpha = piece.fitted ? 1 : 0.25f;
  spriteIcon->name = data::ItemCsvData::UISpriteIcon(piece.item);
  spriteIcon->alpha = spriteColor->alpha;
  spriteIcon->Show(!waits);
  spritePlus->name = piece.isOfLevel ? "ui_Plus_Green" : "ui_Plus_Yellow";
  spritePlus->Show(waits);
}

void WidgetHeroCard::SetInfo(const HeroListData& data) {
  // The copy is kept because ViewHeroList reads it back through Data() for taps and sorting.
  // Data() throws on a card that was never filled.
  mData = data;
  const data::HeroesRecord& row = data::HeroesCsvData::At(data.id);
  // Owned comes first, then ready to summon; locked is what remains. Only locked cards are grey.
  const bool isOwned = bool(data.heroData), isReady = data.CanSummoned(), isLocked = !isOwned && !isReady;
  spriteHeroRank->name = UIHelper::GetHeroRankSmallIcon(data.id);
  spriteHeroType->name = UIHelper::GetHeroTypeSmallIcon(data.id);
  spriteHeroHead->name = row.UISpriteIconLargeName;
  spriteCharacter->name = data::CharactersCsvData::UISpritePose(row.CharacterType);
  spriteHeroHead->grey = spriteCharacter->grey = isLocked;
  lockedRoot->SetActive(!isOwned);
  unlockedRoot->SetActive(isOwned);
  // Everything below belongs to the part for heroes not owned, which has just been switched off
  // for this card.
  if (isOwned) return ShowOwned(*data.heroData);

  heroName->text = Loc::Str(row.NameKey);
  heroName->colour = UIHelper::ColorFromHex(isReady ? "#FFFFFF" : "#B9AF9A");
  spriteHeadPad->colour = UIHelper::ColorFromHex(isReady ? "#FFD36B" : "#5C6B7C");
  spriteHeadMask->name = isReady ? "ui_HeadIcon_mask_light" : "ui_HeadIcon_mask";
  canSummon->SetActive(isReady);
  sliderEmblem->Show(isLocked);
  sliderEmblem->SetPart(data.emblemsCount, data.summonEmblemsCount);
  sliderText->text = fmt::format("{}/{}", data.emblemsCount, data.summonEmblemsCount);
}

void WidgetHeroCard::ShowOwned(const state::HeroData& hero) {
  heroName->text = hero.Name() + UIHelper::GetDisplayBreak(hero.Break);
  heroName->colour = spriteHeadPad->colour = UIHelper::GetBreakColor(hero.Break);
  spriteInfoHeroStar->name = UIHelper::GetHeroStars(hero.Star);
  labelInfoHeroLevel->text = std::to_string(hero.Level);
  spriteUpgradeOrEvolve->SetActive(hero.CanEvolve());
  // The index of the widget is also the index of the piece of kit, so the order of breakItems
  // matters.
  for (int i = 0; i < std::ssize(breakItems); ++i) breakItems[i]->SetInfo(hero, i);
}

void ViewHeroList::OnStart() {
  if (HomeHUD* hud = HomeHUD::Find()) {
    hud->ShowHeroBackground();
    // Tied to the view's closing, so the background goes away whichever way the roster is closed.
    afterClose.Add(hud, &HomeHUD::CloseHeroBackground);
  }
  // The cards must exist before a toggle can call Sort, which looks at nothing but mCards.
  UpdateInfo();
  int armyType = 0;
  // The position in this list becomes the filter number: buttonAll 0, buttonStr 1, buttonCmd 2,
  // buttonInt 3. Changing the order changes what each toggle filters.
  for (const auto& filter : {buttonAll, buttonStr, buttonCmd, buttonInt})
    filter->changed.Set(this, [this, type = armyType++](bool on) {
      if (on) Sort(type);
    });
  ui::HushMusicFor(*this);
}

void ViewHeroList::UpdateInfo() {
  for (const HeroListData& entry : RosterEntries()) {
    // For a new hero the lookup inserts an empty Ref, which the next lines fill. The reference
    // stays valid because map entries do not move.
    engine::Ref<WidgetHeroCard>& card = mCards[entry.id];
    if (!card) {
      card = &widgetHeroPrefab.Make<WidgetHeroCard>(&unlockHeroGrid->GetObject());
      // The handler holds its own copy of the Ref and asks for Data() at the tap, so it acts on
      // the latest entry and not on the one the card was made with.
      card->button->click.Set(this, [this, card] { OnHeroCardTap(card->Data()); });
    }
    card->SetInfo(entry);
  }
  labelTotalPower->text = std::to_string(FightPowerHelper::CalculateFightPower(GameData::GetHeroes()));
}

WidgetHeroCard* ViewHeroList::CardOf(int heroId) const {
  const auto found = mCards.find(heroId);
  return found == mCards.end() ? nullptr : found->second.Get();
}

void ViewHeroList::Sort(int armyTypeId) {
  std::vector<HeroListData> entries;
  for (const auto& [id, card] : mCards) entries.push_back(card->Data());
  SortRoster(entries, topHeroId);
  int above = 0, below = 0;
  for (const HeroListData& entry : entries) {
    engine::Object& card = CardOf(entry.id)->GetObject();
    const int armyType = data::CharactersCsvData::ArmyType(data::HeroesCsvData::CharacterType(entry.id));
    card.SetActive(armyTypeId == 0 || armyType == armyTypeId);
    // Cards that are filtered out keep their old name and grid and are not counted.
    if (!card.ActiveSelf()) continue;
    const bool isAbove = entry.heroData || entry.CanSummoned();
    // Each grid has its own count from 000. The padding makes text order equal number order: "009"
    // comes before "010", whereas "10" would come before "9".
    card.name = fmt::format("{:03}", isAbove ? above++ : below++);
    card.SetParent(&(isAbove ? unlockHeroGrid : lockedHeroGrid)->GetObject());
  }
  // Counts the cards of the upper grid that pass the filter, including heroes who can be summoned
  // but are not owned yet.
  labelTotal->text = std::to_string(above);
  seperationLine->SetActive(below > 0);
  scrollView->Reset();
}

void ViewHeroList::OnHeroCardTap(const HeroListData& tapped) {
  if (tapped.heroData)
    OnTapHero(tapped.heroData);
  else if (tapped.CanSummoned())
    Run(Summon(tapped.id));
  else
    ViewManager::Show<ViewHeroInfoPopup>().SetInfo(tapped.id);
}

engine::Routine<> ViewHeroList::Summon(int heroId) {
  // Taken before the request, so that the gain can be measured against it once the popup has gone.
  const int oldPower = FightPowerHelper::CalculateTotalFightPower();
  if (!co_await state::Ask<state::wire::HeroSummon>({.heroId = heroId})) co_return;
  auto& popup = ViewManager::Show<ViewNewHero>();
  popup.SetInfo(heroId);
  popup.afterCloseTween.Add(this, [oldPower] { ShowPowerSince(oldPower); });
}

engine::Routine<> DrawCardsAhead() {
  constexpr size_t Seen = 18;  // without scrolling
  std::vector<HeroListData> entries = RosterEntries();
  SortRoster(entries);
  // Cuts the sorted list to the first 18. The smaller of the two numbers keeps the iterator in
  // range: with 10 entries nothing is erased.
  entries.erase(entries.begin() + ptrdiff_t(std::min(Seen, entries.size())), entries.end());
  for (const HeroListData& entry : entries) {
    // Checked before each card, so the work stops as soon as the loading picture no longer hides
    // it.
    if (!app::GameLoadingManager::IsLoading()) co_return;
    auto& card = engine::Templates::Make<WidgetHeroCard>("Widget/Hero/Card", &ui::Roots::Scene());
    card.SetInfo(entry);
    for (engine::Widget* widget : card.GetObject().AllBelow<engine::Widget>()) widget->Shape();
    // The card was needed only for shaping its widgets and must be gone before the frame ends.
    card.GetObject().DestroyNow();
    co_await engine::Frames(1);
  }
}

// The roster steps aside with group 300 and comes back with 400.
void ViewHeroList::OnTapHero(std::shared_ptr<state::HeroData> hero) {
  // The roster may itself be closing when the hero's screen closes, and then it must not play its
  // return.
  Screens::Open(screen::HeroInfo{std::move(hero), GotoPage})->afterClose.Add(this, [this] {
    if (!IsClosing()) playTween->Play(400);
  });
  playTween->Play(300);
}

}  // namespace features
