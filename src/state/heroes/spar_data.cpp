/*
 * Describes a spar by joining its item id, level and experience with the Spar tables. SparId()
 * leads from the item to the Spar row, and nearly everything else goes through it. Levels count
 * from 1 and columns from 0, so the current level reads entry Level - 1 and the next one reads
 * entry Level. The end of the file holds two DataHelper lookups, for rarity names and for the hero
 * of an emblem.
 */
#include "state/heroes/spar_data.h"

#include <algorithm>
#include <string_view>

#include "data/localisation.h"
#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/Spar.h"
#include "data/tables/SparUnloading.h"
#include "data/tables/SparUpgrade.h"
#include "proto/shared.sproto.h"
#include "state/data_helper.h"
#include "state/each.h"
#include "state/heroes/attribute.h"

namespace state {

using data::SparCsvData, data::SparUpgradeCsvData;

SparData::SparData(std::int64_t id, int type, int exp, int level) : Id(id), ItemId(type), Exp(exp), Level(level) {
  // The result is dropped; the lookup is there to make construction fail for a spar without a row.
  SparCsvData::At(SparId());
}

SparData::SparData(const wire::Spar& spar) : SparData(spar.id, spar.type, spar.exp, spar.level) {
  // The check follows the delegated constructor because SparId() needs ItemId to be set.
  CheckRange("spar level", spar.level, 1, std::ssize(SparCsvData::LevelArray(SparId())));
}

void SparData::UpdateSpar(const wire::Spar& spar) {
  // The new state is built and checked apart, so an invalid record throws before this spar
  // changes. SelectBreakDown does not come from the record and has to be carried over.
  SparData updated(spar);
  updated.SelectBreakDown = SelectBreakDown;
  *this = updated;
}

int SparData::SparId() const { return data::ItemCsvData::SparItemId(ItemId); }

HeroSparType SparData::SparType() const {
  static constexpr std::string_view Names[] = {"", "Red", "Yellow", "Blue", "Green", "Purple", "Orange", "Color"};
  // The search skips the placeholder at 0, but the index is still counted from the start of the
  // array, so "Blue" gives 3. The order must match HeroSparType.
  auto name = std::ranges::find(std::begin(Names) + 1, std::end(Names), SparCsvData::Category(SparId()));
  return HeroSparType(name - Names);  // ALL for any other
}

int SparData::SparRarity() const { return DataHelper::SparRarity(StrSparRarity()); }
const std::string& SparData::StrSparRarity() const { return data::ItemCsvData::Rarity(ItemId); }
bool SparData::IsFullLevel() const { return Level == std::ssize(SparCsvData::LevelArray(SparId())); }

namespace {

// Colour spars have no row of prices: they neither rise nor cost anything to take out.
int PriceAt(int level, int row, int (*column)(int, int)) { return row == 0 ? 0 : column(row, level - 1); }

}  // namespace

int SparData::UpGradePrice() const {
  // The Spar row names a row of SparUpgrade, and the level picks the entry in it: level 3 reads
  // entry 2.
  return PriceAt(Level, SparCsvData::RequireGranuleNum(SparId()), SparUpgradeCsvData::RequireGranuleNumFromArray);
}
int SparData::UpgradeSpecialItemPrice() const {
  return PriceAt(Level, SparCsvData::RequireGranuleNum(SparId()), SparUpgradeCsvData::SpecialItemNumFromArray);
}
int SparData::SparRemovePrice() const {
  return PriceAt(Level, SparCsvData::UnloadingCost(SparId()), data::SparUnloadingCsvData::UnloadingPriceFromArray);
}

int SparData::BreakDownGranuleNum() const {
  const data::SparRecord& row = SparCsvData::At(SparId());
  // Colour spars return before the price row is read, because they have none.
  if (SparType() == HeroSparType::COLOR) return row.GranuleNum;
  // Adds what the earlier levels took to the experience within this one. At level 3 with Exp 5 and
  // prices 10 and 20, that is 35; at 50 per cent, 17.5 is rounded down to 17, and GranuleNum is
  // added in full.
  int fed = Exp + SumOfFirst(SparUpgradeCsvData::RequireGranuleNumArray(row.RequireGranuleNum), Level - 1);
  float share = static_cast<float>(row.Percent) / 100.0f;
  return FloorToInt(share * static_cast<float>(fed)) + row.GranuleNum;
}

bool SparData::HasAttribute01() const {
  return !SparCsvData::Des1Array(SparId()).empty() && SparType() != HeroSparType::COLOR;
}
bool SparData::HasAttribute02() const { return !SparCsvData::Des2Array(SparId()).empty(); }
int SparData::AttributeValue01() const { return SparCsvData::Attribute1_NumFromArray(SparId(), Level - 1); }
int SparData::AttributeValue02() const { return SparCsvData::Attribute2_NumFromArray(SparId(), Level - 1); }
int SparData::AttributeNextLevelValue01() const {
  // At full level, Level would point one past the last entry, so 0 is returned instead.
  return IsFullLevel() ? 0 : SparCsvData::Attribute1_NumFromArray(SparId(), Level);
}
int SparData::AttributeNextLevelValue02() const {
  return IsFullLevel() ? 0 : SparCsvData::Attribute2_NumFromArray(SparId(), Level);
}
std::string SparData::AttributeDes01() const { return data::Loc::Str(SparCsvData::Des1FromArray(SparId(), Level - 1)); }
std::string SparData::AttributeDes02() const { return data::Loc::Str(SparCsvData::Des2FromArray(SparId(), Level - 1)); }

int DataHelper::SparRarity(std::string_view requireRarity) {
  static constexpr std::string_view Names[] = {"", "Green", "Blue", "Purple", "Orange"};
  auto name = std::ranges::find(Names, requireRarity);
  // Ranks run from 1 for "Green" to 4 for "Orange"; an unknown name gives 0 rather than an error.
  return name == std::end(Names) ? 0 : static_cast<int>(name - Names);
}

int DataHelper::GetEmblemHero(int emblemId) {
  for (const auto& [id, row] : data::HeroesCsvData::Data) {
    // Heroes without an evolve row are passed over before the lookup. The search walks the whole
    // table and returns the first match.
    if (row.EvolveId >= 1 && data::HeroEvolveCsvData::ItemCost1(row.EvolveId) == emblemId) return id;
  }
  throw std::runtime_error(fmt::format("Can not find hero for emblem id{}", emblemId));
}

}  // namespace state
