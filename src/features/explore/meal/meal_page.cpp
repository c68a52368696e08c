/*
 * Runs the feast page: seats with guests, a refresh paid in gold and a meal paid in crystals.
 * Offer, locks and counts are read from GameData whenever they are needed; the page itself keeps
 * just the gifts not yet told and the fight power before the meal. Both paid actions check the
 * price, ask the server and stop without an answer. After a meal Serve reveals the rewards, the
 * package bar replaces the meal bar, and a tap on its button leads to TellNews.
 */
#include "features/explore/meal/meal_page.h"

#include "app/services/analytics.h"
#include "data/localisation.h"
#include "data/tables/Buy.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "data/tables/VIP.h"
#include "engine/widgets/input_lock.h"
#include "features/rewards/view_fight_power.h"
#include "features/shops/base/purchase.h"
#include "proto/shops.sproto.h"
#include "state/ask.h"
#include "state/data_helper.h"
#include "state/heroes/fight_power.h"
#include "state/shops/explore_treasure.h"
#include "ui/items/icons.h"
#include "ui/sound/sfx_manager.h"

namespace features {

using data::Loc;
using state::DataHelper;
using state::GameData;
using namespace data::ERId;

COMPONENT(features::WidgetExploreMealUnit, engine::Component)
COMPONENT(features::WidgetExploreMeal, features::ExplorePage)

namespace {

// Groups of tweens.
constexpr int GuestComes = 700, GuestGoes = 800, CoverLifts = 900, BarComes = 500, BarGoes = 600;

const std::vector<int>& LockedSeats() { return GameData::ExploreTreasureData.LockIndex; }
bool IsLocked(int seat) { return std::ranges::count(LockedSeats(), seat) > 0; }
// Held at 0 or above because OnTapMeal refuses only at exactly 0. With 3 meals allowed and 4
// bought, the result is 0, not -1.
int MealsLeft() { return std::max(0, data::VIPCsvData::SoulBox(GameData::Player.VIP) - GameData::GetBuyMeal()); }
int MealPrice() { return DataHelper::FindBuyInfoBuyData(BUY_SOUL_BOX, 1).Price; }
// The number of locked seats selects the price, so each change of a lock must also renew the gold
// label, as UpdateLocks does.
int RefreshPrice() { return DataHelper::FindBuyInfoBuyData(BUY_SOUL_BOX_REFRESH, int(LockedSeats().size())).Price; }

int GuestAt(int seat) {  // 0: nobody
  const std::vector<int>& offer = GameData::ExploreTreasureData.SoulBox;
  // A seat beyond the end of the offer and a hero unknown to the tables both count as empty, which
  // hides the seat.
  return seat < std::ssize(offer) && explore::IsKnownHero(offer[size_t(seat)]) ? offer[size_t(seat)] : 0;
}

}  // namespace

void WidgetExploreMealUnit::SetInfo(int index, int heroId) {
  mIndex = index;
  mHeroId = heroId;
  Show(heroId != 0);
  // An empty seat has no hero row to read. Its stored id of 0 also makes UpdateHeroEmblem return
  // early.
  if (!heroId) return;
  labelHeroName->text = Loc::Str(data::HeroesCsvData::NameKey(heroId));
  spriteHeroIcon->name = ui::UIHelper::GetHeroBustIcon(heroId);
  spriteCharacterIcon->name = ui::UIHelper::GetCharacterTypeSpriteIcon(heroId);
  spriteRank->name = ui::UIHelper::GetHeroRankSmallIconLeft(heroId);
  spriteTopCorner->Show(index == 0);
  UpdateHeroEmblem();
  // The seat may still show the result of an earlier meal, which must go before the new guest
  // comes in.
  CoverDish();
  playTween->Play(GuestComes);
}

void WidgetExploreMealUnit::UpdateSpriteLockState(const std::vector<int>& lockedSeats) {
  const bool isLock = std::ranges::count(lockedSeats, mIndex) > 0;
  spriteLock->Show(isLock);
  // The open lock appears only where a tap would work. Once the limit is reached, it vanishes from
  // the remaining seats.
  spriteUnLock->Show(!isLock && explore::CanToggleSeat(lockedSeats, mIndex));
}

void WidgetExploreMealUnit::UpdateHeroEmblem() {
  if (!mHeroId) return;
  const auto progress = explore::PennantProgressOf(mHeroId);
  // Words replace the bar for a hero not owned, and for a full star in the first seat. A full star
  // in another seat keeps the bar, filled with two equal numbers.
  const bool inWords = !progress || (progress->fullStar && mIndex == 0);
  labelResult->Show(inWords);
  labelResult->text = Loc::Str(progress ? LOC_TEXT_FULLSTAR : LOC_TEXT_NOTGET);
  objProgressParent->SetActive(!inWords);
  if (inWords) return;
  spriteProgress->SetPart(progress->owned, progress->needed);
  labelHeroEmblem->text = fmt::format("{}/{}", progress->owned, progress->needed);
}

void WidgetExploreMealUnit::CoverDish() {
  widgetItemInfo->Show(false);
  engine::StopTweens(dish->GetObject(), CoverLifts);
}

void WidgetExploreMealUnit::MealShowResult(const explore::Piece& reward) {
  // A piece of which the tables know nothing leaves its dish covered.
  if (!reward.hero && !reward.item) return;
  labelResult->Show(false);
  objProgressParent->SetActive(false);
  widgetItemInfo->Show(true);
  // With both ids set the dish shows the hero. PresentHero tells of his pennants later.
  if (reward.hero)
    widgetItemInfo->SetHeroInfo(reward.hero);
  else
    widgetItemInfo->SetItemInfo(reward.item, reward.count);
  dish->Play(CoverLifts);
}

engine::Routine<> WidgetExploreMealUnit::ChangeGuest(int heroId) {
  // The old guest must be gone before SetInfo replaces his pictures.
  co_await explore::PlayLocked(playTween, GuestGoes);
  SetInfo(mIndex, heroId);
  particleRefresh->Play();
}

void WidgetExploreMeal::Created() {
  // Refresh and meal share the one action of the page, so neither starts while the other runs.
  buttonRefresh->click.Set(this, [this] { RunAlone(OnTapRefresh()); });
  buttonMeal->click.Set(this, [this] { RunAlone(OnTapMeal()); });
  buttonRules->click.Set(this, [this] { arenaMealRules->SetInfo({}); });
  for (int seat = 0; seat < std::ssize(exploreMealUnits); ++seat)
    exploreMealUnits[size_t(seat)]->buttonToggle->click.Set(this, [this, seat] { OnTapHero(seat); });
}

void WidgetExploreMeal::Open() {
  // Appear comes first because it stops the page's routines. A ChangeGuest left from before could
  // otherwise put its old guest into a seat filled below.
  Appear();
  for (int seat = 0; seat < std::ssize(exploreMealUnits); ++seat)
    exploreMealUnits[size_t(seat)]->SetInfo(seat, GuestAt(seat));
  const bool isOffered = !GameData::ExploreTreasureData.SoulBox.empty();
  buttonMeal->SetEnabled(isOffered);
  buttonRefresh->SetEnabled(isOffered);
  labelConsumeGem->text = std::to_string(MealPrice());
  // Closing the page can end OnTapMeal while the package bar is up, so the bars are set back here.
  objBottomPackage->Show(false);
  objBottomMeal->Show(true);
  objBottomMeal->Play(BarComes);
  UpdateMealTimes();
  UpdateLocks();
}

void WidgetExploreMeal::UpdateMealTimes() { labelLeftTimes->text = Loc::Str(LOC_LEFT_TIMES, MealsLeft()); }

void WidgetExploreMeal::UpdateLocks() {
  for (const auto& unit : exploreMealUnits) unit->UpdateSpriteLockState(LockedSeats());
  labelConsumeGold->text = std::to_string(RefreshPrice());
}

void WidgetExploreMeal::OnTapHero(int seat) {
  if (!explore::CanToggleSeat(LockedSeats(), seat)) return;
  std::vector<int> lockState;
  // The list has an entry for each seat, with the tapped one flipped. With seat 2 of five locked,
  // a tap on 3 gives 0, 0, 1, 1, 0, and a tap on 2 gives all 0.
  for (int i = 0; i < std::ssize(exploreMealUnits); ++i) lockState.push_back(IsLocked(i) != (i == seat));
  GameData::UpdateSoulBoxLockIndex(lockState);
  UpdateLocks();
}

engine::Routine<> WidgetExploreMeal::OnTapRefresh() {
  if (!purchase::Affords({ITEM_GOLD, RefreshPrice()})) co_return;
  state::wire::SoulBoxRefresh::request request;
  request.lockedHeroIndex.Set().assign(LockedSeats().begin(), LockedSeats().end());
  const auto answer = co_await state::Ask<state::wire::SoulBoxRefresh>(request);
  if (!answer) co_return;
  // A kept seat changes too when the server says so, as the first does in a new week.
  for (int seat = 0; seat < std::ssize(exploreMealUnits); ++seat) {
    WidgetExploreMealUnit& unit = *exploreMealUnits[size_t(seat)];
    const bool isKept = seat == 0 || IsLocked(seat);
    // A seat that is not kept plays the change even if the same hero is drawn again. The changes
    // are started without waiting, so the seats change side by side.
    if (!isKept || unit.HeroId() != GuestAt(seat)) Run(unit.ChangeGuest(GuestAt(seat)));
  }
  co_await purchase::HoldInput();
}

engine::Routine<> WidgetExploreMeal::OnTapMeal() {
  if (MealsLeft() == 0) co_return Tell(Loc::Str(LOC_BUY_TIMES_USEOUT_MSG));
  if (!purchase::Affords({ITEM_CRYSTAL, MealPrice()})) co_return;
  // Measured before the request, so that TellNews can show the total before and after the meal.
  mFightPowerBefore = state::FightPowerHelper::CalculateTotalFightPower();
  const auto answer = co_await state::Ask<state::wire::SoulBoxBuy>({});
  if (!answer) co_return;
  app::AnalyticsMgr::ItemPurchase(app::GemDealEventType::Consume_BuyMeal, 1, MealPrice());
  UpdateMealTimes();
  // Kept in the page as well as passed to Serve. If the page closes before the package is tapped,
  // TellNews can still report the gifts.
  mGifts = explore::PiecesOf(answer->rewards);
  co_await Serve(mGifts);

  if (!co_await engine::Next(buttonPackage->click)) co_return;
  ui::SFXManager::Instance().Play(SFX_ITEM_MOVE);
  // Brings back the pennant bars that MealShowResult hid, computed anew from the player's state.
  for (const auto& unit : exploreMealUnits) unit->UpdateHeroEmblem();
  co_await SwapBars(objBottomPackage, objBottomMeal);
  co_await TellNews();
}

engine::Routine<> WidgetExploreMeal::TellNews() {
  // Emptied before the first popup, so that a second call during the wait finds nothing and no
  // gift is told twice.
  const std::vector<explore::Piece> gifts = std::exchange(mGifts, {});
  if (gifts.empty()) co_return;
  for (const explore::Piece& gift : gifts)
    if (gift.hero) co_await explore::PresentHero(gift.hero, gift.count);
  ViewFightPower::Show(mFightPowerBefore, state::FightPowerHelper::CalculateTotalFightPower());
}

// The covers are lifted from left to right.
engine::Routine<> WidgetExploreMeal::Serve(std::vector<explore::Piece> rewards) {
  // Held for the whole sequence, since the pauses between the covers are not under the lock of
  // PlayLocked.
  const engine::InputLock lock;
  ui::SFXManager::Instance().Play(SFX_FESTIVAL_GET_ITEM);
  confetti->Play();
  for (const auto& unit : exploreMealUnits) unit->CoverDish();
  // Rewards beyond the last seat have no dish and are skipped here, but TellNews still goes
  // through them. The third cover starts 0.36 seconds into the loop.
  for (size_t i = 0; i < std::min(rewards.size(), exploreMealUnits.size()); ++i) {
    co_await engine::Seconds(0.12f);
    exploreMealUnits[i]->MealShowResult(rewards[i]);
  }
  co_await SwapBars(objBottomMeal, objBottomPackage);
}

engine::Routine<> WidgetExploreMeal::SwapBars(engine::Ref<engine::PlayTween> from, engine::Ref<engine::PlayTween> to) {
  // The old bar is hidden only after its tween has ended, and the new one is shown before its
  // tween starts.
  co_await explore::PlayLocked(from, BarGoes);
  from->Show(false);
  to->Show(true);
  co_await explore::PlayLocked(to, BarComes);
}

}  // namespace features
