/*
 * Runs the page of the spar draw: boxes are opened one after another for free or for gold, and a
 * key or gems can unlock a later one. Prices, counts and the current box come from GameData at
 * each refresh, while each box remembers the state it last showed. A tap checks that state and the
 * means to pay, then asks the server. Once there is an answer, the labels and the strip of recent
 * draws follow, then the chest's effects, and last UpdateBoxState(), which brings all boxes in
 * line with the new current index.
 */
#include "features/explore/spar/spar_page.h"

#include "app/services/analytics.h"
#include "data/localisation.h"
#include "data/tables/Buy.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "data/tables/VIP.h"
#include "engine/widgets/input_lock.h"
#include "features/explore/explore_rules.h"
#include "features/rewards/view_rewards.h"
#include "features/shops/base/purchase.h"
#include "proto/heroes.sproto.h"
#include "state/ask.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using data::VIPCsvData;
using state::GameData;
using namespace data::ERId;

COMPONENT(features::WidgetExploreSparBox, engine::Component)
COMPONENT(features::WidgetExploreSpar, features::ExplorePage)

namespace {

constexpr int BoxBursts = 700, BoxHops = 800, StonesRise = 700;  // groups of tweens
constexpr int SilverBox = 3;                                     // where a key leads
constexpr int OrangeRarity = 4;

// The allowance of the player's VIP level less the free opens already used: with 3 allowed and 1
// used, 2 are left.
int FreeOpensLeft() { return VIPCsvData::SparDrawNum(GameData::Player.VIP) - GameData::SparDrawVipFreeTime(); }
// Built from counts in GameData, so the result can differ before and after a box has been opened.
int NextBoxPrice() { return explore::SparBoxPrice(FreeOpensLeft(), GameData::SparDrawUsingGoldTime()); }
int UnlockGemPrice() { return data::BuyCsvData::BuyPriceFromArray(BUY_SPAR_DRAW_SPECIAL, 0); }
bool MayUnlockWithGems() { return VIPCsvData::SparKey(GameData::Player.VIP) != 0; }

// Records for which SparOfRecord() finds no stone are left out, so the result can be shorter than
// the server's list, or empty.
std::vector<state::SparData> StonesOf(const proto::Records<state::wire::Spar>& spars) {
  std::vector<state::SparData> stones;
  for (const auto& spar : spars)
    if (const auto stone = explore::SparOfRecord(spar->id, spar->type)) stones.push_back(*stone);
  return stones;
}

}  // namespace

// Unknown equals none of the states that UpdateBoxState() hands out, so the next SetState() cannot
// return early.
void WidgetExploreSparBox::Forget() {
  mState = BoxState::Unknown;
  // SetState(OPENED) leaves the stones as they are, so without this a box that is still open would
  // show those of the last visit.
  itemAllPos->Show(false);
}

void WidgetExploreSparBox::SetState(BoxState state) {
  // A box whose state stays the same is left alone. UpdateBoxState() can therefore call this for
  // all boxes, and just those that change will hop.
  if (std::exchange(mState, state) == state) return;
  chest->SetOpen(state == BoxState::OPENED);
  spriteMask->SetActive(state == BoxState::NOTOPEN);
  spriteHighlight->SetActive(state == BoxState::OPENNING);
  if (state != BoxState::OPENED) itemAllPos->Show(false);
  toy->Play(BoxHops);
}

// The spars are taken by value because the routine pauses below, and a reference might outlive the
// caller's list by then.
engine::Routine<> WidgetExploreSparBox::BoxOpenSuccess(std::vector<state::SparData> spars) {
  constexpr float HalfGap = 46;  // interface units
  // Set directly and not through SetState(), which would play the hop in place of the burst. If
  // the box stays open, the later SetState(OPENED) finds nothing to change.
  mState = BoxState::OPENED;
  chest->SetOpen(true);
  spriteHighlight->SetActive(false);
  toy->Play(BoxBursts);
  particleRibbon->Play();
  if (spars.empty()) co_return;
  itemAllPos->Show(true);
  // The second slot may still show from an earlier opening; it has to wait for its own entrance
  // below.
  itemBackUpInfo->Show(false);
  itemInfo->SetInfo(spars[0], false);
  // A single stone sits in the middle, at 0. Two stand at -46 and 46.
  itemInfo->GetObject().SetPosition({spars.size() > 1 ? -HalfGap : 0, 0, 0});
  itemAllPos->Play(StonesRise);
  if (spars.size() < 2) co_return;
  co_await engine::Seconds(0.3f);
  itemBackUpInfo->Show(true);
  itemBackUpInfo->SetInfo(spars[1], false);
  itemBackUpInfo->GetObject().SetPosition({HalfGap, 0, 0});
  // Grows from nothing to full size in a quarter of a second, after the first stone has had 0.3
  // seconds to itself.
  engine::ScaleTo(itemBackUpInfo->GetObject(), 1, 0.25f).From(engine::Vec3(0)).Eased(engine::Ease::OutBack);
}

void WidgetExploreSpar::Created() {
  buttonHistory->click.Set(this, [this] { widgetSparHistory->Open(); });
  buttonRules->click.Set(this, [this] { widgetSparRule->SetInfo({}); });
  buttonDropList->click.Set(this, [this] { widgetDropList->Open(); });
  buttonUnlock->click.Set(this, [this] { RunAlone(OnTapUnlock()); });
  buttonUnlockDisable->click.Set([] { Tell(Loc::Str(LOC_SPAR_DRAW_UNLOCK_FEATURE)); });
  for (int i = 0; i < std::ssize(widgetSparBoxs); ++i)
    widgetSparBoxs[size_t(i)]->buttonBox->click.Set(this, [this, i] { RunAlone(OnTapBox(i)); });
}

// Forget() has to come before UpdateBoxState(), or boxes whose state is the same as at the last
// visit would not be drawn anew.
void WidgetExploreSpar::Open() {
  Appear();
  for (const auto& box : widgetSparBoxs) box->Forget();
  widgetSparRecent->ShowHistory();
  UpdateInfo();
  UpdateBoxState();
}

void WidgetExploreSpar::UpdateInfo() {
  const int vip = GameData::Player.VIP, keys = GameData::ItemCount(ITEM_SPAR_KEY);
  labelFreeTime->text = fmt::format("{}/{}", FreeOpensLeft(), VIPCsvData::SparDrawNum(vip));
  labelGoldPrice->text = std::to_string(NextBoxPrice());
  labelGemPrice->text = std::to_string(UnlockGemPrice());
  labelOwnKey->text = Loc::Str(LOC_OWN_TICKET_TIMES, keys);
  // The two conditions are exact opposites, so one of the two buttons shows and the other is
  // hidden. A single key is enough, whatever the VIP level.
  buttonUnlock->Show(keys > 0 || MayUnlockWithGems());
  buttonUnlockDisable->Show(keys < 1 && !MayUnlockWithGems());
  // A key goes before gems, the same choice that OnTapUnlock() makes.
  consumeKey->SetActive(keys > 0);
  consumeGem->SetActive(keys < 1);
  // The three ranges leave no gap and do not overlap: up to 4, then 5 and 6, then 7 and above.
  vip0_4->SetActive(vip < 5);
  vip5_7->SetActive(vip >= 5 && vip < 7);
  vip7_15->SetActive(vip >= 7);
}

void WidgetExploreSpar::UpdateBoxState() {
  using enum WidgetExploreSparBox::BoxState;
  // With a current index of 2, boxes 0 and 1 are open, box 2 can be opened, and boxes 3 and 4 are
  // masked.
  const int current = GameData::SparDrawCurrentBoxIndex();
  for (int i = 0; i < std::ssize(widgetSparBoxs); ++i)
    widgetSparBoxs[size_t(i)]->SetState(i < current ? OPENED : i == current ? OPENNING : NOTOPEN);
  // Once the draw has reached the box that a key leads to, there is nothing left to unlock.
  buttonUnlock->SetEnabled(current < SilverBox);
}

engine::Routine<> WidgetExploreSpar::OnTapBox(int boxIndex) {
  const engine::Ref<WidgetExploreSparBox> box = widgetSparBoxs[size_t(boxIndex)];
  // Just the current box reacts. BoxOpenSuccess() marks it OPENED, so further taps do nothing
  // until UpdateBoxState() makes it current again.
  if (box->State() != WidgetExploreSparBox::BoxState::OPENNING) co_return;
  ui::SFXManager::Instance().Play(SFX_SPARBOX_OPEN_2);
  // Read before the request: afterwards the counts may have moved on, and NextBoxPrice() would
  // give the price of the following box to the analytics.
  const int price = NextBoxPrice();
  if (!purchase::Affords({ITEM_GOLD, price})) co_return;
  const auto answer = co_await state::Ask<state::wire::SparDrawOpen>({.currentBoxId = boxIndex});
  if (!answer) co_return;

  // Held to the end of the routine, so that no tap comes between the opening and the redrawing of
  // the boxes.
  const engine::InputLock lock;
  if (price > 0) app::AnalyticsMgr::ItemUse(app::ConsumeItemEventType::Consume_Gold_OpenSparBox, price);
  const std::vector<state::SparData> stones = StonesOf(answer->rewardSpars);
  if (std::ranges::count(stones, OrangeRarity, &state::SparData::SparRarity) > 0)
    ui::SFXManager::Instance().Play(SFX_SUPER_LUCKY);
  UpdateInfo();
  widgetSparRecent->Add(stones);
  co_await box->BoxOpenSuccess(stones);
  // A box that shuts again takes its stones out of sight, so the player gets longer to see them.
  co_await engine::Seconds(GameData::SparDrawCurrentBoxIndex() > boxIndex ? 0.45f : 0.9f);
  // Comes last because it may shut this box, which hides the stones that have just been shown.
  UpdateBoxState();
}

engine::Routine<> WidgetExploreSpar::OnTapUnlock() {
  // Checks the same bound as the button, against the state at the time of the tap.
  if (GameData::SparDrawCurrentBoxIndex() >= SilverBox) co_return;
  const bool havingKey = GameData::ItemCount(ITEM_SPAR_KEY) > 0;
  if (!havingKey && !MayUnlockWithGems()) co_return Tell(Loc::Str(LOC_SPAR_DRAW_UNLOCK_FEATURE));
  if (!havingKey && !purchase::Affords({ITEM_CRYSTAL, UnlockGemPrice()})) co_return;
  const auto answer = co_await state::Ask<state::wire::SparDrawUnlock>({.havingKey = havingKey});
  if (!answer) co_return;

  // This price is the first entry of a table and does not depend on earlier draws, so it may be
  // read after the answer.
  if (!havingKey) app::AnalyticsMgr::ItemPurchase(app::GemDealEventType::Consume_UnlockSparBox, 1, UnlockGemPrice());
  Items items;
  SparGroups sparGroups;
  // A reward with spars becomes a group of its own and also enters the strip; its id and count are
  // not used. One without spars is an item, unless its id is 0, in which case it is dropped.
  for (const auto& reward : answer->rewards) {
    if (reward->spars.empty()) {
      if (reward->id != 0) items.push_back({.id = reward->id, .count = reward->count});
      continue;
    }
    auto& group = sparGroups.emplace_back();
    // The popup gets the server's records as they are, while the strip gets what StonesOf() makes
    // of them.
    for (const auto& spar : reward->spars) group.push_back(*spar);
    widgetSparRecent->Add(StonesOf(reward->spars));
  }
  UpdateInfo();
  UpdateBoxState();
  activeSilverBoxEffects->Play();
  co_await purchase::HoldInput(1);
  if (items.empty() && sparGroups.empty()) co_return;
  ui::ViewManager::Show<ViewRewardsPopup>().SetInfo(items, sparGroups, answer.before);
}

}  // namespace features
