/*
 * Shows a drawn treasure and sees it through to its end. Open either plays the chest, the banners
 * and the deal for a fresh draw, or deals the cards at once for a treasure drawn before. After
 * that the player buys, digs again or lets the countdown run out. mCounting ties these paths
 * together: each one clears it before it waits for a box or the server and sets it again if
 * nothing came of it. Both ways of buying meet in Reveal, which calls End, as an expired countdown
 * does, and End raises `ended` for the view that owns the page.
 */
#include "features/explore/treasure/result_page.h"

#include "app/services/analytics.h"
#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "engine/widgets/input_lock.h"
#include "features/rewards/view_fight_power.h"
#include "features/shops/base/purchase.h"
#include "proto/shops.sproto.h"
#include "state/ask.h"
#include "state/heroes/fight_power.h"
#include "state/shops/explore_treasure.h"
#include "ui/ports/guide_port.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using engine::Vec3;
using explore::PlayLocked;
using state::GameData;
using namespace data::ERId;

COMPONENT(features::WidgetExploreTreasure, features::ExplorePage, (), (TutorialBuy))

namespace {

// Groups of the page's tweens.
constexpr int ChestRises = 709, ChestBursts = 708, ChestLeaves = 707;
constexpr int ValueComes = 700, ValueGoes = 800, BarComes = 500, BarGoes = 600;
constexpr int HalfBanner = 710, DoubleBanner = 711, GreatBanner = 712, HalfPriceTag = 720;

// The upper row takes the odd one; each row is centred.
Vec3 PlaceOfCard(int index, int count, engine::Vec2 pitch) {
  // With 7 cards the upper row has (7 + 1) / 2 = 4 and the lower 3. At a pitch of 152 by 192, card
  // 0 stands at x = (0 - 1.5) * 152 = -228, y = 96, and card 5 is column 1 of 3, so x = 0, y =
  // -96. Nothing is divided by the size of a row, so a count of 0 does no harm.
  const int upper = (count + 1) / 2;
  const bool isUpper = index < upper;
  const int column = isUpper ? index : index - upper, columns = isUpper ? upper : count - upper;
  return {(float(column) - float(columns - 1) / 2) * pitch.x, (isUpper ? pitch.y : -pitch.y) / 2, 0};
}

}  // namespace

void WidgetExploreTreasure::Created() {
  buttonExploreAgain->click.Set(this, [this] { RunAlone(OnTapExploreAgain()); });
  buttonBuy->click.Set(this, [this] { RunAlone(Buy(false)); });
  buttonBuyUseTicket->click.Set(this, [this] { RunAlone(Buy(true)); });
}

// Refresh comes first because Deal reads the places it gives to the cards. A fresh draw keeps
// cards and bottom bar hidden, and Present brings them in after the chest and banners.
void WidgetExploreTreasure::Open(bool isNet) {
  Appear();
  Refresh(isNet);
  // A fresh draw starts its countdown in Present, after the deal; an older treasure may expire
  // from the first frame.
  mCounting = !isNet;
  treasureOpenPlayTween->Show(isNet);
  cards->Show(!isNet);
  fxPlayTweenValue->Show(!isNet);
  bottom01PlayTween->Show(!isNet);
  // Reveal leaves this bar shown, so a page that is opened again has to put it away.
  bottom02PlayTween->Show(false);
  shade->Show(false);
  // The half-price tag is of the same type as the banners, so this hides it too. It comes back
  // only when the result has the half bit.
  for (auto* banner : GetObject().AllBelow<WidgetExploreTreasureSuccess>(true)) banner->Show(false);
  if (isNet) {
    Run(PlayOpening());
    return;
  }
  const int eventType = GameData::ExploreTreasureData.TreasureResultLevel;
  Run(Deal());
  bottom01PlayTween->Play(BarComes);
  // The result is a set of bits, so the tag also appears when half price comes together with
  // another event.
  if (eventType & explore::EVENT_TYPE_HALF)
    Run(widgetExploreTreasureHalfPrice->Play(HalfPriceTag, explore::TreasurePrice(eventType)));
}

// Fills the labels and cards from the current ExploreTreasureData. The last piece is the bonus and
// goes to rewardUnit; those before it fill the rows in order, and Reveal counts on the same order
// when it turns them over.
void WidgetExploreTreasure::Refresh(bool isNet) {
  const state::ExploreTreasureData& dig = GameData::ExploreTreasureData;
  labelGemWorth->text = std::to_string(dig.TotalGem);
  const bool isOnTheHouse = ui::GuidePort::instance->IsTutorialShowing();
  // This is the price of a normal result even when the current one is at half price; the tag shows
  // the reduced price, the one Buy checks against the player's crystals.
  labelConsumeGem->text = std::to_string(isOnTheHouse ? 0 : explore::TreasurePrice(explore::EVENT_TYPE_NORMAL));
  labelConsumeTicket->text = Loc::Str(LOC_CONSUME_ITEM_NUM, 1);
  labelThreeStarHero->Show(dig.ExploreCount == 1);
  UpdateInfo();
  ShowTimeLeft();

  const std::vector<explore::Piece> pieces = explore::PiecesOf(dig.Treasures);
  rewardUnit->SetInfo(pieces.empty() ? explore::Piece{} : pieces.back(), explore::EVENT_TYPE_NORMAL, isNet);
  // Signed sizes matter here: with no pieces the count is -1, not a huge number, and each card
  // gets an empty piece. With 8 pieces and 7 cards it is 7, and the eighth piece is the bonus.
  const int count = int(std::min(std::ssize(pieces) - 1, std::ssize(exploreTreasureunits)));
  for (int i = 0; i < std::ssize(exploreTreasureunits); ++i) {
    WidgetExploreTreasureUnit& card = *exploreTreasureunits[size_t(i)];
    card.SetInfo(i < count ? pieces[size_t(i)] : explore::Piece{}, dig.TreasureResultLevel, isNet);
    // A tween left from an earlier deal or from the spotlight would drag the card away from the
    // place set on the next line.
    engine::Tweens::Kill(&card.GetObject());
    card.GetObject().SetPosition(PlaceOfCard(i, count, cardPitch));
  }
}

// Also reached through the view's UpdateInfo while this page is the current one, so it touches
// only what depends on the player's tickets and not the treasure itself.
void WidgetExploreTreasure::UpdateInfo() {
  const int vouchers = GameData::ItemCount(ITEM_TREASURE_EXCHANGE_TICKET);
  labelCurrentTicket->text = Loc::Str(LOC_OWN_TICKET_TIMES, GameData::ItemCount(ITEM_TREASURE_TICKET));
  labelFreeUseTicket->text = Loc::Str(LOC_OWN_TICKET_TIMES, vouchers);
  freeUseTickecBuy->SetActive(vouchers > 0);
}

void WidgetExploreTreasure::ShowTimeLeft() {
  // Update reads the label back and takes an empty text as the end of the offer.
  const core::TimeSpan left = GameData::ExploreTreasureData.ExpireAtEndTime() - core::TimeClock::Now();
  labelUpdateLeftTime->text = explore::TimeText(left);
}

void WidgetExploreTreasure::Update() {
  if (!mCounting || widgetPlayTween->Playing()) return;
  ShowTimeLeft();
  // A tutorial that points at the page waits for the player, however long he takes.
  if (labelUpdateLeftTime->text.empty() && !ui::GuidePort::instance->IsTutorialShowing()) End();
}

void WidgetExploreTreasure::End() {
  // Cleared before the event is raised, so that a later Update cannot end the page a second time.
  mCounting = false;
  ended.Raise();
}

// The player may leave while the chest shakes: the treasure stays open.
engine::Routine<> WidgetExploreTreasure::PlayOpening() {
  const auto hasPlayed = [this] { return !treasureOpenPlayTween->Playing(); };
  // Read before the first wait, so the choice below holds even if the tutorial moves on during the
  // animation. In a tutorial the result is presented as a normal one, with no banners and no price
  // tag.
  const bool inTutorial = ui::GuidePort::instance->IsTutorialShowing();
  ui::SFXManager::Instance().Play(SFX_NEW_HERO);
  chest->SetOpen(false);
  treasureOpenPlayTween->Play(ChestRises);
  co_await engine::Until(hasPlayed);
  chest->SetOpen(true);
  chestBurst->Play();
  ui::SFXManager::Instance().Play(SFX_SPARBOX_OPEN_2);
  treasureOpenPlayTween->Play(ChestBursts);
  co_await engine::Until(hasPlayed);

  co_await Present(inTutorial ? explore::EVENT_TYPE_NORMAL : GameData::ExploreTreasureData.TreasureResultLevel);
  treasureOpenPlayTween->Show(false);
}

engine::Routine<> WidgetExploreTreasure::Present(int eventType) {
  // The lock lasts until the routine returns, through all its waits, so no button can start a
  // second flow over the banners or the deal.
  const engine::InputLock lock;
  const std::tuple<int, WidgetExploreTreasureSuccess*, int> banners[] = {
      {explore::EVENT_TYPE_HALF, widgetExploreTreasureHalf.Get(), HalfBanner},
      {explore::EVENT_TYPE_GREAT, widgetExploreTreasureGreat.Get(), GreatBanner},
      {explore::EVENT_TYPE_DOUBLE, widgetExploreTreasureDouble.Get(), DoubleBanner}};
  // Each banner is awaited before the next begins. A result with the half and double bits plays
  // half first and then double, and one with none of the three bits goes straight to the deal.
  for (const auto& [bit, banner, group] : banners) {
    if (!(eventType & bit)) continue;
    ui::SFXManager::Instance().Play(SFX_SUPER_LUCKY);
    co_await banner->Play(group);
  }
  treasureOpenPlayTween->Play(ChestLeaves);
  co_await Deal();
  mCounting = true;
  if (!bottom01PlayTween->Running()) {
    bottom01PlayTween->Show(true);
    Run(PlayLocked(bottom01PlayTween, BarComes));
  }
  if (eventType & explore::EVENT_TYPE_HALF)
    co_await widgetExploreTreasureHalfPrice->Play(HalfPriceTag, explore::TreasurePrice(eventType));
}

// The cards fly from the chest to their places, one after another.
engine::Routine<> WidgetExploreTreasure::Deal() {
  // With 7 cards the delays run from 0 to 0.30 s and the last card lands at 0.66 s. By then
  // `delay` is 0.35, so the wait below takes 0.71 s, one gap longer than the flights.
  constexpr float Flight = 0.36f, Gap = 0.05f;  // seconds
  const engine::InputLock lock;
  cards->Show(true);
  cards->alpha = 1;
  fxPlayTweenValue->Show(true);
  fxPlayTweenValue->Play(ValueComes);
  ui::SFXManager::Instance().Play(SFX_ITEM_MOVE);
  float delay = 0;
  for (const auto& unit : exploreTreasureunits) {
    engine::Object& card = unit->GetObject();
    // A hidden card adds no delay, so the cards that are shown follow each other without a hole.
    if (!card.ActiveSelf()) continue;
    // Refresh has already put the card where it belongs. That place is kept as the goal before the
    // tween starts the card from the chest's mouth.
    const Vec3 place = card.Position();
    engine::MoveTo(card, place, Flight).From(Vec3(chestMouth, 0)).Delay(delay).Eased(engine::Ease::OutCubic);
    engine::ScaleTo(card, 1, Flight).From(Vec3(0)).Delay(delay).Eased(engine::Ease::OutBack);
    delay += Gap;
  }
  co_await engine::Seconds(delay + Flight);
  for (const auto& card : exploreTreasureunits) card->PlayParticleHeroCard();
}

engine::Routine<> WidgetExploreTreasure::OnTapExploreAgain() {
  if (!MayDig()) co_return;
  mCounting = false;  // the countdown must not end the page while the box is open
  const bool isWished = co_await ui::Confirm(Loc::Str(LOC_DRAW_POPUP_REFRESH));
  // A refusal in the box skips the request altogether. Refused or failed, the old treasure stays
  // and its countdown resumes; after a new draw the countdown stays off until Present has dealt
  // the cards.
  const bool isDug = isWished && co_await state::Ask<state::wire::TreasureOpen>({});
  mCounting = !isDug;
  if (!isDug) co_return;

  const engine::InputLock lock;
  widgetExploreTreasureHalfPrice->Show(false);
  fxPlayTweenValue->Play(ValueGoes);
  // The old cards have to be gone before Refresh gives them new contents and places. Deal sets the
  // alpha back to 1.
  co_await engine::FadeTo(*cards, 0, 0.2f);
  cards->Show(false);
  Refresh(true);
  co_await Present(GameData::ExploreTreasureData.TreasureResultLevel);
}

// Buys the whole treasure with a ticket or with crystals. The event and the price are read before
// the request, so the report after it describes the result the player saw when tapping.
engine::Routine<> WidgetExploreTreasure::Buy(bool useTicket) {
  using enum app::GemDealEventType;
  const int eventType = GameData::ExploreTreasureData.TreasureResultLevel;
  const int price = explore::TreasurePrice(eventType);
  // Crystals are checked only when no ticket is used. A tap is ignored while mCounting is false,
  // that is, while another step is under way or the page has ended.
  if (!mCounting || (!useTicket && !purchase::Affords({ITEM_CRYSTAL, price}))) co_return;
  // Taken before the purchase, as the heroes gained by it would otherwise already be in the number
  // that Reveal compares with.
  const int oldFightPower = state::FightPowerHelper::CalculateTotalFightPower();
  mCounting = false;
  const auto answer = co_await state::Ask<state::wire::TreasureBuy>({.useTicket = useTicket});
  mCounting = !answer;
  if (!answer) co_return;
  const bool isHalf = eventType & explore::EVENT_TYPE_HALF;
  app::AnalyticsMgr::ItemPurchase(isHalf ? Consume_BuyTreasure_Half : Consume_BuyTreasure, 1, price);
  co_await Reveal(explore::PiecesOf(answer->rewards), oldFightPower, {});
}

// Expects mTutorialTreasure and mTutorialBuyCallback to be set beforehand. A fight power of 0
// tells Reveal to leave out the comparison.
void WidgetExploreTreasure::TutorialBuy() {
  mCounting = false;
  // The fight power is not shown here, as the heroes join only with the tutorial's report.
  Run(Reveal(explore::PiecesOf(mTutorialTreasure), 0, mTutorialBuyCallback));
}

// Starts the tweens and returns at once, so the card turns in Flip while it is still on its way.
// The shade must be given its parent before the card, or it would cover the card as well.
void WidgetExploreTreasure::LiftIntoSpotlight(engine::Object& card) {
  constexpr float Flight = 0.45f;  // seconds; the card has turned on its edge by then
  shade->Show(true);
  shade->GetObject().SetParent(&cards->GetObject());  // the last child lies on top
  card.SetParent(&cards->GetObject());
  engine::FadeTo(*shade, 1, Flight).From(0.0);
  engine::MoveTo(card, Vec3(spotlight, 0), Flight).Eased(engine::Ease::OutCubic);
  engine::ScaleTo(card, 1.7f, Flight).Eased(engine::Ease::OutCubic);
}

// Input is free only while a hero's popup is open, so nothing can cut the reveal short.
engine::Routine<> WidgetExploreTreasure::Reveal(std::vector<explore::Piece> pieces, int oldFightPower,
                                                engine::Callback<> finished) {
  constexpr float Pause = 0.2f;  // seconds between two cards
  co_await PlayLocked(bottom01PlayTween, BarGoes);
  bottom01PlayTween->Show(false);
  bottom02PlayTween->Show(true);
  bottom02PlayTween->Play(BarComes);
  // The limit includes one index past the cards, which belongs to the bonus. With 8 pieces and 7
  // cards, pieces 0 to 6 use the cards and piece 7 uses rewardUnit; with 4 pieces, 0 to 2 use the
  // cards and 3 is the bonus.
  for (size_t i = 0; i < pieces.size() && i <= exploreTreasureunits.size(); ++i) {
    const bool isBonus = i + 1 == pieces.size() || i == exploreTreasureunits.size();
    const engine::Ref<WidgetExploreTreasureUnit> card = isBonus ? rewardUnit : exploreTreasureunits[i];
    // Only heroes are turned over and presented; other pieces go straight to the Take tween. The
    // bonus card is flipped where it stands, without the spotlight.
    if (pieces[i].hero) {
      if (!isBonus) LiftIntoSpotlight(card->GetObject());
      co_await card->Flip(pieces[i].hero);
      co_await explore::PresentHero(pieces[i].hero, pieces[i].count);
      shade->Show(false);
    }
    ui::SFXManager::Instance().Play(SFX_ITEM_MOVE);
    card->playTween01->Play(WidgetExploreTreasureUnit::Take);
    co_await purchase::HoldInput(Pause);
  }
  co_await purchase::HoldInput(Pause);

  // Captures only the old number and nothing of the page, because End below makes the view leave
  // this page before the delay is over.
  After(Pause, engine::Unowned([oldFightPower] {
          if (oldFightPower) ViewFightPower::Show(oldFightPower, state::FightPowerHelper::CalculateTotalFightPower());
        }));
  End();
  finished();
}

}  // namespace features
