/*
 * Adds the shops whose goods are locked behind battles: one for trial chapters and one for guild
 * drills. The rules give the condition still unmet, as a chapter or a text, and both the cell's
 * lock and the tap handler ask them, so the two agree. The chapter shop sells through a count
 * dialog that gets a copy of its restock time; the guild shelf only raises an event with the
 * chosen slot.
 */
#include "features/shops/modes/mode_shops.h"

#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/PlayModeAttackOn.h"
#include "data/tables/Shop.h"
#include "data/tables/texts_shops.h"
#include "engine/base/log.h"
#include "proto/shops.sproto.h"
#include "state/levels/corps_battle.h"
#include "state/levels/troops_challenge.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::WidgetEarnedShopUnit, features::WidgetShopUnit)
COMPONENT(features::CorpsBattleShop, engine::Component)
COMPONENT(features::GuildBattleShop, engine::Component)
VIEW(features::ViewItemBuy, features::ViewItemCount, "View/Shop/ViewItemBuy")

int shop_rules::UnwonChapter(int pos) {
  const data::ShopRecord& row = data::ShopCsvData::At(SHOP_CORPS_CHALLENGE);
  // GetIndex() gives 0 for an unlisted position, which would put the first position's chapter on
  // it. Such a position counts as open instead.
  if (std::ranges::find(row.Position, pos) == row.Position.end()) return 0;
  const int chapter = row.CorpChallengeChapter.at(GetIndex(SHOP_CORPS_CHALLENGE, pos));
  const state::CorpsBattleData& trials = GameData::GetCorpsBattleData();
  // A chapter below 1 means no condition. One that is missing from ChapterLevels stays locked, and
  // is tested first so that IsChapterAllWin() is asked about known chapters alone.
  const bool isOpen = chapter < 1 || (trials.ChapterLevels.contains(chapter) && trials.IsChapterAllWin(chapter));
  return isOpen ? 0 : chapter;
}

std::string shop_rules::UnwonDrill(int pos) {
  // Positions count from 1 and the arrays from 0: position 3 reads entry 2.
  const int mode = data::ShopCsvData::AttackOnModeFromArray(SHOP_CLUB_ARENA, pos - 1);
  const int level = data::ShopCsvData::AttackOnUnlockLevelFromArray(SHOP_CLUB_ARENA, pos - 1);
  // The empty text stands for "open", both for a level below 1, which sets no condition, and for a
  // drill already won.
  if (level < 1 || GameData::GetTroopsAttack(mode).IsWin(level)) return "";
  const data::PlayModeAttackOnRecord& drill = data::PlayModeAttackOnCsvData::At(mode);
  return Loc::Str(LOC_PAN_GUILD_BATTLE_UNLOCK_TIPS, Loc::Str(drill.Name), Loc::Str(drill.SubLevelName.at(level - 1)));
}

std::vector<ShopSlot> shop_rules::GuildSlots(GuildShopGoodsType type) {
  const std::vector<int>& tabs = data::ShopCsvData::AttackOnShopTabIndexArray(SHOP_CLUB_ARENA);
  std::vector<ShopSlot> slots;
  for (const ShopSlot& slot : SlotsOf(SHOP_CLUB_ARENA)) {
    // The index is used below to read `tabs`, so it has to lie in 1 to the size of that list.
    if (slot->index < 1 || slot->index > std::ssize(tabs))
      engine::Log::Warning("The guild shop has no position {}", +slot->index);
    else if (tabs[slot->index - 1] == int(type))
      slots.push_back(slot);
  }
  // The shelf follows the position, not the order in which the server sent the slots.
  std::ranges::stable_sort(slots, {}, [](const ShopSlot& slot) { return +slot->index; });
  return slots;
}

void WidgetEarnedShopUnit::SetInfo(ShopSlot data, Tap onTap, int shopId) {
  // `data` is copied and not moved, since it is read again below. The base leaves the button on
  // for a locked slot, so a tap can still tell the condition.
  WidgetShopUnit::SetInfo(data, std::move(onTap), shopId);
  const int left = shop_rules::PurchasesLeft(*data);
  labelBuyCount->text = std::to_string(left);
  purchasesLeft->SetActive(left > 0);  // else the stamp stands there
  if (shopId == SHOP_CLUB_ARENA) {
    chapterLockLabel->text = shop_rules::UnwonDrill(data->index);
  } else {
    const int chapter = shop_rules::UnwonChapter(data->index);
    // Chapter 0 gives an empty text, and the lock below is shown just when there is a text.
    chapterLockLabel->text = chapter ? Loc::Str(LOC_UNLOCK_BY_MAP_LEVEL_PASS, chapter) : "";
  }
  chapterUnlock->SetActive(!chapterLockLabel->text.empty());
}

engine::Routine<> CorpsBattleShop::TryRefresh() {
  if (!co_await purchase::RefreshWhenDue(SHOP_CORPS_CHALLENGE)) co_return;
  mFreshness.Note(SHOP_CORPS_CHALLENGE);
  ShowGoods();
  grid->view->Reset();
}

void CorpsBattleShop::Started() {
  // When a dialog above the view goes away, the cells are filled again and show the purchases that
  // are left.
  GetObject().GetAbove<ui::View>()->afterUncovered.Add(this, &CorpsBattleShop::UpdateShopInfo);
}

void CorpsBattleShop::UpdateShopInfo() { mFreshness.HasExpired() ? Init() : ShowGoods(); }

void CorpsBattleShop::ShowGoods() {
  grid->Refill<WidgetShopUnit>(shop_rules::SlotsOf(SHOP_CORPS_CHALLENGE),
                               [this](WidgetShopUnit& cell, const ShopSlot& slot) {
                                 cell.SetInfo(slot, {this, &CorpsBattleShop::OnTapItem}, SHOP_CORPS_CHALLENGE);
                               });
}

void CorpsBattleShop::OnTapItem(int shopItemIndex, ShopSlot data) {
  // The lock is asked again at the tap, because the cell shows it without switching its button
  // off.
  if (const int chapter = shop_rules::UnwonChapter(shopItemIndex))
    return ViewManager::RedMessage(Loc::Str(LOC_BUY_LIMIT_BY_CHALLENGE, chapter));
  // The dialog must not open with nothing left: Count() is at least 1, so it would offer a lot
  // that cannot be had.
  if (shop_rules::PurchasesLeft(*data) == 0) return ViewManager::RedMessage(Loc::Str(LOC_NO_MORE_BUY_TIMES));
  ViewManager::Show<ViewItemBuy>().SetInfo(std::move(data), mFreshness);
}

void ViewItemBuy::SetInfo(ShopSlot data, purchase::Freshness freshness) {
  // Has to be set before SetOffer(), which writes the total and so calls IsAffordable(), where
  // mItem is read.
  mItem = std::move(data);
  mFreshness = freshness;
  // With 10 allowed and 4 bought, the slider offers 1 to 6 lots.
  SetOffer(mItem->id, mItem->count, shop_rules::PurchasesLeft(*mItem), {int(mItem->currency), mItem->price});
}

// Asked at each move of the slider, so the total changes colour at the first count that is too
// dear.
bool ViewItemBuy::IsAffordable() const { return shop_rules::CanPay({int(mItem->currency), Total()}); }

engine::Routine<> ViewItemBuy::OnTapConfirm() {
  if (!IsAffordable()) co_return ViewManager::RedMessage(Loc::Str(LOC_CORPS_MEDAL_USE_OUT));
  // The time was copied when the dialog opened. Once it has passed, nothing is ordered, as the
  // slot may stand for other goods by now; the dialog just closes.
  if (mFreshness.HasExpired()) {
    ViewManager::WhiteMessage(Loc::Str(LOC_SHOP_GOODS_CHANGED));
  } else {
    const auto answer = co_await purchase::Buy(SHOP_CORPS_CHALLENGE, mItem, Count());
    // After a failed order the dialog stays open with the count still chosen.
    if (!answer) co_return;
    purchase::ShowGoods(answer.before, answer->rewards);
  }
  Close();
}

void GuildBattleShop::Init(GuildShopGoodsType type) {
  mGoodsType = type;
  // Switching tabs sends no request: the goods of all types lie in one shop of the state, and
  // GuildSlots() picks those of the type set above.
  UpdateShopInfo();
  grid->view->Reset();
}

void GuildBattleShop::UpdateShopInfo() {
  grid->Refill<WidgetShopUnit>(shop_rules::GuildSlots(mGoodsType), [this](WidgetShopUnit& cell, const ShopSlot& slot) {
    cell.SetInfo(slot, {this, &GuildBattleShop::OnTapItem}, SHOP_CLUB_ARENA);
  });
}

void GuildBattleShop::OnTapItem(int shopItemIndex, ShopSlot data) {
  if (const std::string drill = shop_rules::UnwonDrill(shopItemIndex); !drill.empty())
    return ViewManager::RedMessage(drill);
  // The sale itself is left to whoever listens. Sold-out slots do not get here, since their cells
  // switch the button off.
  chosen.Raise(std::move(data));
}

}  // namespace features
