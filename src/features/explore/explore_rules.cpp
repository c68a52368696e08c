/*
 * Computes what the inn's pages show and charge, from the tables and the player's state, and keeps
 * no state of its own. Ids in server records pass through IsListed, which logs and refuses those
 * the tables do not have, so the table lookups that follow find their row.
 */
#include "features/explore/explore_rules.h"

#include "data/tables/Buy.h"
#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Treasure.h"
#include "engine/base/log.h"
#include "proto/shared.sproto.h"
#include "state/data_helper.h"
#include "ui/widgets/clock_text.h"

namespace features::explore {

using state::DataHelper;
using state::GameData;
using namespace data::ERId;

std::string TimeText(core::TimeSpan left) {
  // The cast drops fractions, so 900 ms counts as 0 and gives the empty text, as does a negative
  // span.
  const std::int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(left).count();
  return seconds > 0 ? ui::HoursText(seconds) : "";
}

int TreasurePrice(int eventType) {
  const int full = DataHelper::FindBuyInfoBuyData(BUY_TREASURE_CONTENT, 1).Price;
  // The bit is tested, not the whole value: type 6 is half and double at once. Integer division
  // rounds down, so 25 would become 12.
  return eventType & EVENT_TYPE_HALF ? full / 2 : full;
}

template <class Table>
static bool IsListed(std::int64_t id, const char* kind) {
  // The range test must come first. Cut down to a 32-bit int, 4294967301 would turn into 5 and
  // could pass for a known id.
  const bool listed = std::in_range<int>(id) && Table::Data.contains(int(id));
  if (!listed) engine::Log::Warning("the inn leaves out the unknown {} {}", kind, id);
  return listed;
}

bool IsKnownHero(std::int64_t id) { return IsListed<data::HeroesCsvData>(id, "hero"); }

std::vector<Piece> PiecesOf(const proto::Records<state::wire::Reward>& rewards) {
  std::vector<Piece> pieces;
  for (const auto& reward : rewards) {
    // Each reward gets a piece, even if nothing in it is known, so that piece and reward keep the
    // same position. The feast matches pieces to seats by it.
    Piece& piece = pieces.emplace_back();
    if (reward->hero && IsKnownHero(reward->hero->id)) piece.hero = int(reward->hero->id);
    if (reward->id == 0 || !IsListed<data::ItemCsvData>(reward->id, "item")) continue;
    piece.item = int(reward->id);
    piece.count = int(reward->count);
  }
  return pieces;
}

CornerMark MarkOf(int item, int eventType) {
  // Both conditions are needed for rare: with type 12 a listed item is doubled and rare, any other
  // only doubled.
  const bool listed = std::ranges::count(data::TreasureCsvData::At(TREASURE_GREAT_ITEM).Item, item) > 0;
  return {.doubled = (eventType & EVENT_TYPE_DOUBLE) != 0, .rare = listed && (eventType & EVENT_TYPE_GREAT)};
}

bool CanToggleSeat(const std::vector<int>& lockedSeats, int seat) {
  // A locked seat passes even at the limit, or it could not be unlocked. With seats 1 and 3 locked
  // and a limit of two, seat 3 may be toggled and seat 2 may not.
  return seat > 0 && (lockedSeats.size() < state::terms::MostLockedSeats || std::ranges::count(lockedSeats, seat) > 0);
}

std::optional<PennantProgress> PennantProgressOf(int hero) {
  const auto owned = GameData::Hero(hero);
  if (!owned) return {};
  const data::HeroEvolveRecord& row = data::HeroEvolveCsvData::At(data::HeroesCsvData::EvolveId(hero));
  const auto star = size_t(owned->Star);
  // The star is the index of its own price. With five entries, stars 0 to 4 read a price, and star
  // 5 falls through to the full case.
  if (star < row.HeroStar.size()) return PennantProgress{GameData::ItemCount(row.ItemCost1), row.ItemNum1.at(star)};
  return PennantProgress{row.ItemNum1.back(), row.ItemNum1.back(), true};
}

int SparBoxPrice(int freeOpensLeft, int paidOpensToday) {
  if (freeOpensLeft > 0) return 0;
  // Paid opens count from 0 but tiers from 1, and beyond the last tier the price stays. With a
  // last tier of 5, no paid open gives tier 1, and seven give tier 5.
  const int lastTier = data::BuyCsvData::BuyNumToArray(BUY_SPAR_DRAW).back();
  return DataHelper::FindBuyInfoBuyData(BUY_SPAR_DRAW, std::min(paidOpensToday + 1, lastTier)).Price;
}

std::vector<state::SparData> SparsOfType(state::HeroSparType type) {
  std::vector<state::SparData> spars;
  for (const auto& [id, item] : data::ItemCsvData::Data) {
    if (item.Category != "Spar") continue;
    // No owned spar stands behind these entries, so the item id serves as the spar's id too.
    const state::SparData spar(id, id, 0, 1);
    if (type == state::HeroSparType::ALL || spar.SparType() == type) spars.push_back(spar);
  }
  std::sort(spars.begin(), spars.end());
  return spars;
}

std::optional<state::SparData> SparOfRecord(std::int64_t id, std::int64_t item) {
  // The player's own spar comes first because it has its real level. The fallback checks that the
  // item is listed before it narrows the id and reads the category.
  if (GameData::SparDatas().contains(id)) return *GameData::SparDatas().at(id);
  if (!IsListed<data::ItemCsvData>(item, "spar") || data::ItemCsvData::Category(int(item)) != "Spar") return {};
  return state::SparData(id, int(item), 0, 1);
}

}  // namespace features::explore
