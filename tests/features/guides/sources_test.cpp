#include <gmock/gmock.h>

#include "data/tables/Feature.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "data/tables/Shop.h"
#include "data/tables/ShopDropGroup.h"
#include "features/guides/view_goto_get.h"
#include "tests/features/worldmap/progress.h"
#include "tests/ui/every_view.h"

namespace features {
namespace {

using namespace data::ERId;
using state::GameData;
using testing::ElementsAre;
using Place = Source::Place;

SAMPLE(ViewGotoGetEmpty, Key) { view.SetInfo(ITEM_SPAR_KEY); }
SAMPLE(ViewGotoGetArmyEquipment, Kit) {
  for (const int chapter : {1, 2, 3}) WinLevels(chapter, false, 10);
  GameData::UpdateItem(ITEM_CORPS_BREAK_INFANTRY_GREEN_1, 1234567);
  view.SetInfo(ITEM_CORPS_BREAK_INFANTRY_GREEN_1, 4);
}
SAMPLE(ViewGotoGetEmblem, Closed) { view.SetInfo(ITEM_EMBLEM_HEART); }
SAMPLE(ViewGotoGetBattleSoul, Valour) { view.SetInfo(); }
SAMPLE(ViewGotoGetHillStone, Whetstone) { view.SetInfo(); }
SAMPLE(ViewGotoGetItemGold, Gold) { view.SetInfo(ViewGotoGetItemGold::GoldEnter::HOME); }
SAMPLE(ViewGotoGetItemRune, Normal) { view.SetInfo(true); }

struct GuideSources : ui::UiTest {
  GuideSources() { GameData::Init(); }

  static std::vector<Place> Places(const std::vector<Source>& sources, bool openOnly = false) {
    std::vector<Place> places;
    for (const Source& source : sources)
      if (source.place != Place::Level && (source.line.Unlock || !openOnly)) places.push_back(source.place);
    return places;
  }
};

TEST_F(GuideSources, ALevelIsNamedByItsChapterAndItsNumber) {
  const std::pair<int, std::string> cases[] = {{305, data::Loc::Str(LOC_CHAPTER_NORMAL, 3, "05")},
                                               {1207, data::Loc::Str(LOC_CHAPTER_NORMAL, 12, "07")},
                                               {10305, data::Loc::Str(LOC_CHAPTER_ELITE, 3, "05")},
                                               {11003, data::Loc::Str(LOC_CHAPTER_ELITE, 10, "03")}};
  for (const auto& [id, title] : cases) EXPECT_EQ(LevelTitle(id), title);
}

TEST_F(GuideSources, KitListsShopsThenOpenLevelsThenClosedOnes) {
  GameData::Player.Level = 30;
  for (const bool elite : {false, true})
    for (const int chapter : {1, 2, 3}) WinLevels(chapter, elite, 5);
  int mixed = 0;
  for (const auto& [item, row] : data::ItemCsvData::Data) {
    if (!row.SubCategory.starts_with("CorpsBreak")) continue;
    std::vector<std::tuple<bool, bool, int>> order;
    for (const Source& source : EquipmentSources(item)) {
      const bool isLevel = source.place == Place::Level;
      order.emplace_back(isLevel, !source.line.Unlock, isLevel ? source.id : 0);
      EXPECT_TRUE(!isLevel || data::MapLevelCsvData::IsSignificantBattle(source.id));
    }
    ASSERT_FALSE(order.empty()) << row.Name << " can be found nowhere";
    EXPECT_TRUE(std::ranges::is_sorted(order)) << row.Name;
    mixed += order.front() != order.back();
  }
  EXPECT_GT(mixed, 0);
  EXPECT_THAT(Places(EquipmentSources(ITEM_CORPS_BREAK_INFANTRY_BLUE_5), true), ElementsAre(Place::CorpsShop));
  EXPECT_FALSE(HasEquipmentSources(ITEM_SPAR_KEY));
}

TEST_F(GuideSources, NoGuideNamesALevelBeyondTheMap) {
  for (const auto& [item, row] : data::ItemCsvData::Data)
    for (const Source& source : row.Category == "HeroEmblem" ? PennantSources(item) : EquipmentSources(item))
      if (source.place == Place::Level) EXPECT_LE(GameData::GetMapId(source.id), GameData::MAX_CHAPTER) << row.Name;
}

TEST_F(GuideSources, AShopThatAGuideNamesStocksTheItem) {
  const std::map<Place, int> shops = {{Place::Shop, SHOP_NORMAL},
                                      {Place::TravelShop, SHOP_TRAVEL},
                                      {Place::ArenaShop, SHOP_ARENA},
                                      {Place::CrusadeShop, SHOP_CRUSADE},
                                      {Place::CorpsShop, SHOP_CORPS_CHALLENGE},
                                      {Place::GuildArenaShop, SHOP_CLUB_ARENA}};
  const auto stocks = [](int shop, int item) {
    for (const auto& groupsAndLevels : data::ShopCsvData::At(shop).DropGroupAndLevel)
      if (std::ranges::count(data::ShopDropGroupCsvData::At(groupsAndLevels.at(0)).ItemID, item)) return true;
    return false;
  };
  for (const auto& [item, row] : data::ItemCsvData::Data)
    for (const Source& source : row.Category == "HeroEmblem" ? PennantSources(item) : EquipmentSources(item))
      if (shops.contains(source.place)) EXPECT_TRUE(stocks(shops.at(source.place), item)) << row.Name;
}

TEST_F(GuideSources, APennantsClosedShopSaysWhatOpensIt) {
  const std::vector<Source> sources = PennantSources(ITEM_EMBLEM_NICK);
  EXPECT_THAT(Places(sources), ElementsAre(Place::Inn, Place::Inn, Place::ArenaShop)) << "the dig and the feast";
  EXPECT_FALSE(sources.back().line.Unlock);
  const int level = data::FeatureCsvData::Param(FEATURE_UNLOCK_ARENA);
  EXPECT_THAT(sources.back().line.Limit, testing::HasSubstr(data::Loc::Str(LOC_GOTO_PLAYERLEVEL_UNLOCK, level)));
  EXPECT_EQ(PennantSources(ITEM_EMBLEM_SERPENT).back().line.Limit, "");
}

TEST_F(GuideSources, FixedSourcesOpenAsThePlayerRises) {
  EXPECT_THAT(Places(BattleSoulSources(), true), ElementsAre(Place::Chapter));
  EXPECT_THAT(Places(RuneSources(true), true), ElementsAre(Place::GemShop));
  GameData::Player.Level = data::FeatureCsvData::Param(FEATURE_UNLOCK_CORPS);  // after quests and guilds
  EXPECT_THAT(Places(RuneSources(true), true),
              ElementsAre(Place::DailyQuest, Place::Guild, Place::Corps, Place::GemShop));
  EXPECT_THAT(Places(RuneSources(false)), ElementsAre(Place::Corps, Place::GemShop));
}

}  // namespace
}  // namespace features
