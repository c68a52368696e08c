#include "data/tables/CorpsBattle.h"
#include "data/tables/Feature.h"
#include "data/tables/Heroes.h"
#include "data/tables/Item.h"
#include "features/arena/main/view_arena.h"
#include "features/battle/enter_battle.h"
#include "features/challenges/corps/view_corps.h"
#include "features/challenges/corps/view_corps_detail.h"
#include "features/events/view_events.h"
#include "features/guides/view_goto_get.h"
#include "features/guild/shop/view_guild_shop.h"
#include "features/home/hud/home_hud.h"
#include "features/shops/base/view_shop.h"
#include "features/worldmap/map/view_map.h"
#include "state/levels/corps_battle.h"
#include "tests/features/feature_test.h"
#include "ui/input/player_input_handler.h"

namespace features {
namespace {

using namespace data::ERId;
using state::GameData;
using ui::ViewManager;

class GuideWays : public FeatureTest {
 protected:
  using Place = Source::Place;

  void SetUp() override {
    trackedEquipment = {};
    LogIn();
  }
  void TearDown() override { trackedEquipment = {}; }

  void OpenHero() {
    HomeHUD::Find()->EnterHeroInfoAbility();
    Pass(1);
    ASSERT_TRUE(Screens::Find<screen::HeroInfo>());
  }
  // Taps the first open row of that kind in the guide that is shown.
  void Follow(const std::vector<Source>& sources, Place place) {
    const auto row = std::ranges::find_if(sources, [=](const Source& s) { return s.place == place && s.line.Unlock; });
    ASSERT_NE(row, sources.end());
    Tap(fmt::format("source{}/open/buttonGo", row - sources.begin() + 1));
    Pass(2);
  }
  template <class Screen>
  void ExpectAt() {
    EXPECT_FALSE(Shown<ViewGotoGet>());
    EXPECT_TRUE(Screens::Find<Screen>()) << typeid(Screen).name();
  }
  static bool BaseIsLive() {
    return ui::PlayerInputHandler::Instance().isActive && HomeHUD::Find()->sceneHUDRoot->Active();
  }
  void GoHomeAgain() {
    for (ui::View* view : ViewManager::GetAllViews()) view->Close();
    Pass(1);
    ExpectInput();
    EXPECT_TRUE(BaseIsLive());
  }
};

TEST_F(GuideWays, ALevelTakesTheHeroScreensPlaceAndTracksTheKit) {
  constexpr int Kit = ITEM_CORPS_BREAK_INFANTRY_GREEN_1;
  OpenHero();
  ViewGotoGetArmyEquipment::Open(Kit, 4);
  EXPECT_EQ(trackedEquipment.EquipmentId, 0);
  Follow(EquipmentSources(Kit), Place::Level);
  EXPECT_TRUE(Shown<ViewMap>());
  EXPECT_FALSE(Shown<ViewGotoGet>() || Screens::Find<screen::HeroInfo>());
  EXPECT_EQ(trackedEquipment.EquipmentId, Kit);
  EXPECT_EQ(trackedEquipment.RequireCount, 4);
  ViewGotoGet::ShowFor(Kit);
  EXPECT_EQ(trackedEquipment.RequireCount, 0);
}

TEST_F(GuideWays, ACorpsTrialOpensOnlyOnceItIsReached) {
  constexpr int Kit = ITEM_CORPS_BREAK_INFANTRY_WHITE_1;
  // In the sheets, trials drop only what the medal shop sells too. So the last trial is lent a plain piece of kit.
  int& drop = const_cast<data::CorpsBattleRecord&>(data::CorpsBattleCsvData::At(CORPS_BATTLE_48)).OutputItem1;
  const int usual = std::exchange(drop, Kit);
  OpenHero();
  ViewGotoGetArmyEquipment::Open(Kit, 1);
  const std::vector<Source> sources = EquipmentSources(Kit);
  drop = usual;
  Follow(sources, Place::CorpsLevel);
  EXPECT_THAT(Seen(), testing::HasSubstr(data::Loc::Str(LOC_CORPS_CHALLENGE_UNLOCKED, 12, 4)));
  EXPECT_TRUE(Shown<ViewGotoGet>() && Screens::Find<screen::HeroInfo>());
  EXPECT_EQ(trackedEquipment.EquipmentId, 0);

  GameData::GetCorpsBattleData().LevelsData.at(CORPS_BATTLE_47)->IsWin = true;
  Follow(sources, Place::CorpsLevel);
  ExpectAt<screen::Corps>();
  EXPECT_TRUE(Shown<ViewCorpsDetail>());
}

TEST_F(GuideWays, TheBagOpensTheGuideThatSuitsTheItem) {
  ViewGotoGet::ShowFor(ITEM_EMBLEM_NICK);
  ViewGotoGet::ShowFor(ITEM_HILL_STONE);
  ViewGotoGet::ShowFor(ITEM_SPAR_KEY);
  EXPECT_EQ(Shown<ViewGotoGetEmblem>()->ID(), ITEM_EMBLEM_NICK);
  EXPECT_EQ(Shown<ViewGotoGetHillStone>()->ID(), ITEM_HILL_STONE);
  EXPECT_EQ(Shown<ViewGotoGetEmpty>()->ID(), ITEM_SPAR_KEY);
}

TEST_F(GuideWays, ValourLeadsToTheMapTheShopAndTheErrands) {
  const auto follow = [&](Place place) {
    GoHomeAgain();
    OpenHero();
    ViewManager::Show<ViewGotoGetBattleSoul>().SetInfo();
    Follow(BattleSoulSources(), place);
    EXPECT_FALSE(Screens::Find<screen::HeroInfo>());
  };
  follow(Place::Chapter);
  EXPECT_EQ(Shown<ViewMap>()->MapId(), GameData::GetMaxMapId());
  follow(Place::Shop);
  ExpectAt<screen::Shop>();
  follow(Place::QuestBoard);
  ExpectAt<screen::QuestBoard>();
}

TEST_F(GuideWays, ValourLeavesTheInnSoThatTheMapHasItsHud) {
  HomeHUD::Find()->OnTapExploreTreasure();
  Pass(1);
  Tap("buttonBattleSoulPlus");
  Follow(BattleSoulSources(), Place::Chapter);
  EXPECT_THAT(ViewManager::GetAllViews(), testing::ElementsAre(Shown<ViewMap>()));
  EXPECT_TRUE(HomeHUD::Find()->tweenHUD->GetObject().Active());
  EXPECT_FALSE(BaseIsLive());
  GoHomeAgain();
}

TEST_F(GuideWays, APennantsShopClosesTheMapButItsLevelKeepsIt) {
  HomeHUD::Find()->OnTapMap();
  ASSERT_TRUE(Opens<ViewMap>());
  const ViewMap* map = Shown<ViewMap>();
  ViewGotoGetEmblem::OpenForHero(HERO_HEART);
  Follow(PennantSources(ITEM_EMBLEM_HEART), Place::Level);
  EXPECT_THAT(ViewManager::GetViews<ViewMap>(), testing::ElementsAre(map));
  EXPECT_FALSE(Shown<ViewGotoGet>());
  ViewGotoGetEmblem::OpenForHero(HERO_HEART);
  Follow(PennantSources(ITEM_EMBLEM_HEART), Place::Inn);
  EXPECT_FALSE(Shown<ViewMap>());
  ExpectAt<screen::ExploreTreasure>();
}

TEST_F(GuideWays, KitAndPennantsLeadToTheShopsThatSellThem) {
  constexpr int Hallow = ITEM_CORPS_BREAK_INFANTRY_BLUE_5;
  ViewGotoGet::ShowFor(Hallow);
  Follow(EquipmentSources(Hallow), Place::CorpsShop);
  EXPECT_TRUE(Shown<ViewCorps>()->ShopView->ActiveSelf());
  ExpectAt<screen::Corps>();
  GoHomeAgain();
  ViewGotoGet::ShowFor(ITEM_CORPS_BREAK_INFANTRY_GREEN_1);
  Follow(EquipmentSources(ITEM_CORPS_BREAK_INFANTRY_GREEN_1), Place::TravelShop);
  ExpectAt<screen::Shop>();
  GoHomeAgain();
  ViewGotoGet::ShowFor(ITEM_EMBLEM_THEO);
  Follow(PennantSources(ITEM_EMBLEM_THEO), Place::CrusadeShop);
  ExpectAt<screen::Crusade>();
}

TEST_F(GuideWays, APennantLeadsToThePageThatOffersIt) {
  // No star chest of the sheets holds a pennant, so they are lent one.
  auto& inChests = const_cast<std::vector<int>&>(data::FeatureCsvData::HeroesArray(FEATURE_UNLOCK_MAILS_CHEST));
  const std::vector<int> usual = std::exchange(inChests, {ITEM_EMBLEM_NICK});
  const std::tuple<int, Place, bool (*)()> ways[] = {
      {ITEM_EMBLEM_NICK, Place::ArenaShop,
       [] { return Shown<ViewArena>() && Shown<ViewArena>()->contentShop->Active(); }},
      {ITEM_EMBLEM_SERPENT, Place::FirstPurchase,
       [] { return Shown<ViewEvents>() && Shown<ViewEvents>()->pageFirstPurchase->Active(); }},
      {ITEM_EMBLEM_BLACE, Place::TravelShop,
       [] { return Shown<ViewShop>() && Shown<ViewShop>()->buttonTravelShop->On(); }},
      {ITEM_EMBLEM_NICK, Place::Map,
       [] { return Shown<ViewMap>() && Shown<ViewMap>()->MapId() == GameData::GetMaxMapId(); }}};
  for (const auto& [pennant, place, hasArrived] : ways) {
    SCOPED_TRACE(int(place));
    OpenHero();
    ViewGotoGet::ShowFor(pennant);
    Follow(PennantSources(pennant), place);
    EXPECT_TRUE(hasArrived());
    EXPECT_FALSE(Shown<ViewGotoGet>() || Screens::Find<screen::HeroInfo>() || BaseIsLive());
    GoHomeAgain();
  }
  inChests = usual;
}

TEST_F(GuideWays, TheGuildArenasShopIsForMembersOnly) {
  constexpr int Kit = ITEM_CORPS_BREAK_INFANTRY_BLUE_5;
  OpenHero();
  ViewGotoGet::ShowFor(Kit);
  const std::vector<Source> sources = EquipmentSources(Kit);
  const auto guild = std::exchange(GameData::GuildData.Id, 0);
  Follow(sources, Place::GuildArenaShop);
  EXPECT_THAT(Seen(), testing::HasSubstr(Str(LOC_GOTO_NORMAL_RUNE_GUILD_ARENASHOP_LIMIT)));
  EXPECT_TRUE(Shown<ViewGotoGet>() && Screens::Find<screen::HeroInfo>());

  GameData::GuildData.Id = guild;
  Follow(sources, Place::GuildArenaShop);
  EXPECT_TRUE(Opens<ViewGuildShop>());
  ExpectAt<screen::Guild>();
  GoHomeAgain();
}

TEST_F(GuideWays, WhetstonesLeadToTheGuildAndTheErrands) {
  OpenHero();
  ViewGotoGet::ShowFor(ITEM_HILL_STONE);
  Follow(HillStoneSources(), Place::Guild);
  ExpectAt<screen::Guild>();
  EXPECT_FALSE(Screens::Find<screen::HeroInfo>() || BaseIsLive());
  GoHomeAgain();

  HomeHUD::Find()->OnTapBag();
  ViewGotoGet::ShowFor(ITEM_HILL_STONE);
  Pass(1);
  Shown<ViewGotoGetHillStone>()->GoToRandomMission();
  Pass(2);
  ExpectAt<screen::QuestBoard>();
  EXPECT_FALSE(Screens::Find<screen::Bag>() || BaseIsLive());
  GoHomeAgain();
}

TEST_F(GuideWays, ARefusedWayLeavesThePlayerAtHome) {
  OpenHero();
  ViewGotoGet::ShowFor(ITEM_EMBLEM_NICK);
  Refused([&] { Follow(PennantSources(ITEM_EMBLEM_NICK), Place::ArenaShop); });
  Pass(1);
  EXPECT_THAT(ViewManager::GetAllViews(), testing::IsEmpty());
  EXPECT_TRUE(BaseIsLive());
}

TEST_F(GuideWays, GoldForGemsOpensOverTheScreenThatAsked) {
  OpenHero();
  ViewManager::Show<ViewGotoGetItemGold>().SetInfo(ViewGotoGetItemGold::GoldEnter::HEROINFO);
  Follow(GoldSources(), Place::BuyGold);
  ExpectAt<screen::BuyGold>();
  Screens::Find<screen::BuyGold>()->Close();
  Pass(1);
  EXPECT_TRUE(Screens::Find<screen::HeroInfo>());
  EXPECT_FALSE(BaseIsLive());
}

TEST_F(GuideWays, GoldOpensNoSecondPortageOverTheFirst) {
  using GoldEnter = ViewGotoGetItemGold::GoldEnter;
  for (const GoldEnter from : {GoldEnter::HOME, GoldEnter::CRUSADE}) {
    ViewManager::Show<ViewGotoGetItemGold>().SetInfo(from);
    Follow(GoldSources(), Place::Crusade);
    ExpectAt<screen::Crusade>();
    EXPECT_EQ(ViewManager::GetAllViews().size(), 1u);
  }
}

TEST_F(GuideWays, SealsLeadAwayFromTheSkillTree) {
  for (const Place place : {Place::DailyQuest, Place::Guild, Place::GemShop}) {
    GoHomeAgain();
    HomeHUD::Find()->OnTapCharacterSkill();
    ViewManager::Show<ViewGotoGetItemRune>().SetInfo(true);
    Follow(RuneSources(true), place);
    EXPECT_FALSE(Shown<ViewGotoGet>() || Screens::Find<screen::SkillTree>());
    EXPECT_EQ(ViewManager::GetAllViews().size(), 1u);
  }
}

}  // namespace
}  // namespace features
