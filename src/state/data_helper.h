// Look-ups in the tables that several rooms need.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "data/tables/CorpsBreak.h"
#include "state/shops/item_data.h"
#include "state/wire.h"

namespace state {

class HeroData;

// The columns of CorpsBreak for one of the five places of a hero's kit. Each column has an entry for every break level.
struct CorpsBreakSlot {
  using Row = data::CorpsBreakRecord;
  std::vector<int> Row::* item;
  std::vector<int> Row::* itemNum;
  std::vector<std::string> Row::* troopAttribute;
  std::vector<int> Row::* troopAttributeNum;
};
inline constexpr CorpsBreakSlot CorpsBreakSlots[] = {
    {&CorpsBreakSlot::Row::CorpsBreakResource1, &CorpsBreakSlot::Row::ResourceNum1, &CorpsBreakSlot::Row::CharAtt1_Type,
     &CorpsBreakSlot::Row::CharAtt1_Num},
    {&CorpsBreakSlot::Row::CorpsBreakResource2, &CorpsBreakSlot::Row::ResourceNum2, &CorpsBreakSlot::Row::CharAtt2_Type,
     &CorpsBreakSlot::Row::CharAtt2_Num},
    {&CorpsBreakSlot::Row::CorpsBreakResource3, &CorpsBreakSlot::Row::ResourceNum3, &CorpsBreakSlot::Row::CharAtt3_Type,
     &CorpsBreakSlot::Row::CharAtt3_Num},
    {&CorpsBreakSlot::Row::CorpsBreakResource4, &CorpsBreakSlot::Row::ResourceNum4, &CorpsBreakSlot::Row::CharAtt4_Type,
     &CorpsBreakSlot::Row::CharAtt4_Num},
    {&CorpsBreakSlot::Row::CorpsBreakResource5, &CorpsBreakSlot::Row::ResourceNum5, &CorpsBreakSlot::Row::CharAtt5_Type,
     &CorpsBreakSlot::Row::CharAtt5_Num},
};

struct DataHelper {
  // Prices
  struct BuyInfo {
    int ConsumeItemId = 0;  // paid with
    int GetItemId = 0;
    int AllTimes = 0;  // number of price tiers
    int Price = 0;
    int Count = 0;     // obtained
    int MaxPrice = 0;  // of the last tier
  };
  static int PriceTier(int buyId, int times);  // of the times-th purchase, from 1, in the lists of a row of Buy
  static BuyInfo FindBuyInfoBuyData(int buyId, int times);
  static int GetBuyGoldNumber(int playerLevel, int times);
  static int GetNextVipLevelByTreasureTicket(int currentVip);
  static int GetNeedPurchaseGemNumNextVip(int currentVip, int totalPurchaseGem);  // 0 at the top

  // Troops
  static int GetCharacterCount(int heroId, int characterId, int heroStar);
  static int GetSkillTreeIdByCharacterId(int characterId);  // army type; 0: no troop, or one without a tree
  static const data::CorpsBreakRecord& GetCorpsBreakRecord(int heroId);
  static const data::CorpsBreakRecord& GetCorpsBreakRecordByCharaId(int characterId);
  static std::vector<ItemData> GetCorpsBreakResource(int heroId, int heroBreak);  // of places 1 to 4
  static bool IsCorpsBreakResourceEnough(const HeroData& hero);

  // Spars and pennants
  static int SparRarity(std::string_view requireRarity);  // 1 green, 2 blue, 3 purple, 4 orange, 0 anything else
  static int GetEmblemHero(int emblemId);

  // Drops
  static int FindDropItemLevel(int itemId);  // 0: nowhere
  static std::vector<int> FindDropItemLevels(int itemId);
  static wire::RushLevel::request CreateRushLevelRequest(int levelId, int count);
};

}  // namespace state
