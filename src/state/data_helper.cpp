/*
 * Answers questions about prices, VIP levels and troops by combining rows of several tables. The
 * functions change nothing; a few also read the player's level or bag from GameData. Prices start
 * from PriceTier(), whose index picks the matching entry in each parallel list of a Buy row. The
 * needs of a hero's next break start from the army type of his troops, which selects the row of
 * CorpsBreak.
 */
#include "state/data_helper.h"

#include <algorithm>
#include <span>

#include "data/tables/Buy.h"
#include "data/tables/BuyGoldLevel.h"
#include "data/tables/CharacterSkillTree.h"
#include "data/tables/Characters.h"
#include "data/tables/HeroEvolve.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "data/tables/VIP.h"
#include "state/game_data.h"
#include "state/heroes/hero_data.h"

namespace state {

int DataHelper::PriceTier(int buyId, int times) {
  const data::BuyRecord& row = data::BuyCsvData::At(buyId);
  const int tiers = static_cast<int>(row.BuyPrice.size());
  for (int tier = 0; tier < tiers; ++tier)
    if (row.BuyNumFrom.at(tier) <= times && times <= row.BuyNumTo.at(tier)) return tier;
  // Beyond the last tier its price stays; any other number outside the tiers gets the first. With
  // tiers 1-1, 2-3 and 4-10, purchase 3 gives index 1, 12 gives 2, and 0 gives 0.
  return times > row.BuyNumTo.back() ? tiers - 1 : 0;
}

DataHelper::BuyInfo DataHelper::FindBuyInfoBuyData(int buyId, int times) {
  const data::BuyRecord& row = data::BuyCsvData::At(buyId);
  const int tier = PriceTier(buyId, times);
  BuyInfo info{.ConsumeItemId = row.BuyCurrency.at(tier),
               .AllTimes = static_cast<int>(row.BuyPrice.size()),
               .Price = row.BuyPrice.at(tier),
               .Count = row.GetCount.at(tier),
               .MaxPrice = row.BuyPrice.back()};
  // The screens of all others know what they sell.
  if (buyId == data::ERId::BUY_ENERGY || buyId == data::ERId::BUY_GOLD) info.GetItemId = row.GetItem.at(tier);
  // For gold, the table's count is no amount but the number of a column, which is exchanged here
  // for the amount at the player's level.
  if (buyId == data::ERId::BUY_GOLD) info.Count = GetBuyGoldNumber(GameData::Player.Level, info.Count);
  return info;
}

int DataHelper::GetBuyGoldNumber(int playerLevel, int times) {
  // Rows count from 0 and levels from 1: level 5 with times 2 reads column Buy_2 of row 4.
  return data::BuyGoldLevelCsvData::ValueOf<int>(playerLevel - 1, fmt::format("Buy_{}", times));
}

int DataHelper::GetNextVipLevelByTreasureTicket(int currentVip) {
  const auto& levels = data::VIPCsvData::Data;
  int allowed = data::VIPCsvData::Treasure(currentVip);
  // Neighbouring levels may allow equally much, so the next level up is not always the answer.
  // With 1, 1, 2, 2, 3 allowed, VIP 0 gives 2; VIP 4 finds nothing higher and gives the last, 4.
  // The position serves as the VIP level, so the rows must stand in order from 0.
  auto next = std::ranges::find_if(levels, [=](const data::VIPRecord& row) { return row.Treasure > allowed; });
  return static_cast<int>(next == levels.end() ? levels.size() - 1 : next - levels.begin());
}

int DataHelper::GetNeedPurchaseGemNumNextVip(int currentVip, int totalPurchaseGem) {
  bool isTop = currentVip + 1 >= static_cast<int>(data::VIPCsvData::Data.size());
  // Recharge is set against the sum of all gems purchased: if the next level asks 500 and 300 are
  // bought, 200 are missing.
  return isTop ? 0 : data::VIPCsvData::Recharge(currentVip + 1) - totalPurchaseGem;
}

int DataHelper::GetCharacterCount(int heroId, int characterId, int heroStar) {
  int evolveId = data::HeroesCsvData::EvolveId(heroId);
  // Stars count from 1 and the lists from 0, so heroStar must be at least 1. Heroes without an
  // evolve row use the fixed list.
  int population = evolveId != 0 ? data::HeroEvolveCsvData::CharacterPopulationFromArray(evolveId, heroStar - 1)
                                 : HeroData::CHARACTER_COUNT.at(heroStar - 1);
  // Whole division drops the rest: a population of 12 with troops that take 5 each gives 2.
  return population / data::CharactersCsvData::HousingSpace(characterId);
}

int DataHelper::GetSkillTreeIdByCharacterId(int characterId) {
  // Ids that name no troop are turned away before they reach the table.
  if (characterId <= 0) return 0;
  int tree = data::CharactersCsvData::CharacterSkillTree(characterId);
  return tree == 0 ? 0 : data::CharacterSkillTreeCsvData::ArmyTypeSkillTree(tree);
}

const data::CorpsBreakRecord& DataHelper::GetCorpsBreakRecord(int heroId) {
  return GetCorpsBreakRecordByCharaId(data::HeroesCsvData::CharacterType(heroId));
}

const data::CorpsBreakRecord& DataHelper::GetCorpsBreakRecordByCharaId(int characterId) {
  return data::CorpsBreakCsvData::At(data::CharactersCsvData::ArmyType(characterId));
}

std::vector<ItemData> DataHelper::GetCorpsBreakResource(int heroId, int heroBreak) {
  const data::CorpsBreakRecord& row = GetCorpsBreakRecord(heroId);
  std::vector<ItemData> items;
  for (const CorpsBreakSlot& slot : std::span(CorpsBreakSlots).first(4)) {
    // Each slot names its columns by member pointer, so one loop serves all places. A break level
    // without an entry makes at() throw.
    items.emplace_back((row.*slot.item).at(heroBreak), (row.*slot.itemNum).at(heroBreak), 0);
  }
  return items;
}

bool DataHelper::IsCorpsBreakResourceEnough(const HeroData& hero) {
  return std::ranges::all_of(GetCorpsBreakResource(hero.Id, hero.Break), [&](const ItemData& needed) {
    // An item that the hero already has counts as provided, whatever the bag holds; the others
    // must be in the bag in full number.
    return hero.HasCorpsItem(needed.Id) || GameData::ItemCount(needed.Id) >= needed.Count;
  });
}

}  // namespace state
