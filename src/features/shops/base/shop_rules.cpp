/*
 * Answers the shops' questions from the tables and the player's state, and changes neither.
 * Screens ask again whenever they redraw, so results are not kept here. Positions, limits and
 * prices come from table rows, and numbers from the server are clamped before they pick a row.
 */
#include "features/shops/base/shop_rules.h"

#include <fmt/format.h>

#include "data/tables/Buy.h"
#include "data/tables/Item.h"
#include "data/tables/Shop.h"
#include "data/tables/VIP.h"
#include "engine/base/log.h"
#include "proto/shared.sproto.h"
#include "state/data_helper.h"
#include "state/game_data.h"
#include "state/shops/shop_data.h"
#include "ui/widgets/clock_text.h"

namespace features::shop_rules {

using state::GameData;
using namespace data::ERId;

std::vector<ShopSlot> SlotsOf(int shopId) {
  std::vector<ShopSlot> slots;
  const auto shop = GameData::ShopData.GetShop(shopId);
  if (!shop) return slots;
  const auto isKnown = [](int item) { return data::ItemCsvData::RecordIdValue.contains(item); };
  for (const ShopSlot& slot : shop->items) {
    // The shelf may hold empty entries; they are passed over without a warning.
    if (!slot) continue;
    if (isKnown(slot->id) && isKnown(slot->currency))
      slots.push_back(slot);
    else
      engine::Log::Warning("Shop {} offers item {} for item {}; one is unknown", shopId, +slot->id, +slot->currency);
  }
  return slots;
}

int PurchasesLeft(const state::wire::ShopItem& slot) {
  // With 5 allowed and 7 bought the difference is -2, which becomes 0, so callers may test for
  // exactly 0.
  return int(std::clamp<int64_t>(slot.maxBuyNum - slot.buyCount, 0, INT32_MAX));
}

bool CanPay(Price price) { return GameData::ItemCount(price.currency) >= price.amount; }

int GetIndex(int shopId, int pos) {
  const std::vector<int>& positions = data::ShopCsvData::PositionArray(shopId);
  const auto found = std::ranges::find(positions, pos);
  // An unlisted position gives the same 0 as the first one. A caller that must tell them apart has
  // to search the row itself.
  return found == positions.end() ? 0 : int(found - positions.begin());
}

int GetVipLimit(int shopId, int pos) {
  const std::vector<int>& limits = data::ShopCsvData::VipArray(shopId);
  const int index = GetIndex(shopId, pos);
  // A limit list shorter than the positions leaves the later ones open to all.
  return index < std::ssize(limits) ? limits[index] : 0;
}

Price RefreshPrice(int shopId, int64_t refreshesToday) {
  static const std::map<int, int> rows = {{SHOP_NORMAL, BUY_SHOP_NORMAL},
                                          {SHOP_TRAVEL, BUY_SHOP_TRAVEL},
                                          {SHOP_ARENA, BUY_SHOP_ARENA},
                                          {SHOP_CRUSADE, BUY_SHOP_CRUSADE}};
  const int row = rows.at(shopId);
  // If the row's last number is 20, then 25 refreshes count as 19, and the lookup below asks for
  // purchase 20: the last price holds from there on. That last number must be at least 1, or the
  // clamp has no valid range.
  const int made = int(std::clamp<int64_t>(refreshesToday, 0, data::BuyCsvData::BuyNumToArray(row).back() - 1));
  const auto band = state::DataHelper::FindBuyInfoBuyData(row, made + 1);
  return {band.ConsumeItemId, band.Price};
}

bool TravelShopStays() {
  const int top = int(data::VIPCsvData::Data.size()) - 1;
  // A level above the table uses its last row: with 16 rows, level 20 reads row 15.
  return data::VIPCsvData::TravelOpen(std::clamp(GameData::Player.VIP, 0, top)) != 0;
}

core::TimeSpan TravelShopLeaves() {
  if (!GameData::ShopData.HasTravelShopBeforeVipSix()) return {};
  const core::DateTime came = core::TimeUtility::ClampToClientTime(GameData::ShopData.GetNormalTravel()->createTime);
  // Turns negative once the hour is over, so callers compare with zero or a second instead of
  // testing for equality.
  return came + std::chrono::hours(1) - core::TimeClock::Now();
}

std::string Countdown(core::TimeSpan left) {
  // Rounded down: 545.8 seconds left count as 545, shown as "00:09:05".
  return ui::HoursText(std::chrono::floor<std::chrono::seconds>(left).count());
}

}  // namespace features::shop_rules
