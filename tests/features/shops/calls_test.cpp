// The shops against the local server. The player pays once, and only for what he has seen.
#include "data/tables/Buy.h"
#include "data/tables/Localization.h"
#include "data/tables/VIP.h"
#include "data/tables/texts_shops.h"
#include "features/home/screens.h"
#include "features/rewards/view_rewards.h"
#include "features/shops/base/view_shop.h"
#include "features/shops/modes/mode_shops.h"
#include "features/shops/premium/view_buy_gold.h"
#include "features/shops/premium/view_recharge_shop.h"
#include "features/shops/premium/view_vip.h"
#include "net/game_client.h"
#include "proto/shops.sproto.h"
#include "state/data_helper.h"
#include "tests/features/feature_test.h"
#include "tests/features/shops/stock.h"
#include "ui/boxes/message_box.h"

namespace features {
namespace {

using namespace data::ERId;
using namespace std::chrono_literals;
using state::GameData;
using testing::HasSubstr;
using ui::ViewManager;

struct ShopCalls : FeatureTest {
  void SetUp() override { LogIn("shopper"); }

  template <class View>
  View& Open() {
    View& view = ViewManager::Show<View>();
    Pass(1);
    ExpectInput();
    return view;
  }
  static void TapCell(engine::List& list, size_t cell) { list.Rows<WidgetShopUnit>().at(cell)->buttonUnit->Click(); }
  void Switch(engine::Toggle& tab) {
    tab.SetOn(true);
    Pass(1);
  }
  // Clicks a button twice before any answer comes, and in spite of the input lock.
  void DoubleTap(std::string_view name) {
    Pass(0.5f);
    engine::Button* button = engine::Scenes::Find(name)->Get<engine::Button>();
    button->Click();
    button->Click();
    Pass(1);
  }
  void Wait(std::chrono::seconds time) {
    ticks += time.count() * engine::Time::TicksPerSecond;
    Pass(1);
  }
  static std::pair<int, int> Money() { return {GameData::Player.Gold, GameData::Player.Gem}; }
  static ShopSlot Slot(int shop, size_t place) { return shop_rules::SlotsOf(shop).at(place); }
};

TEST_F(ShopCalls, ADoubleTapBuysOnceWhatWasShown) {
  TapCell(*Open<ViewShop>().counter->shopGrid, 0);
  const state::wire::ShopItem seen = *Slot(SHOP_NORMAL, 0);
  const int money = GameData::ItemCount(seen.currency), held = GameData::ItemCount(seen.id);
  DoubleTap("buttonBuy");
  EXPECT_EQ(GameData::ItemCount(seen.currency), money - seen.price);
  EXPECT_EQ(GameData::ItemCount(seen.id), held + seen.count);
  EXPECT_EQ(ViewManager::GetViews<ViewRewards>().size(), 1u);
  EXPECT_TRUE(See("spriteSellOut"));
  ExpectSameAfterLogin();
}

TEST_F(ShopCalls, ASlotAboveThePlayersVipLevelOnlySaysSo) {
  Stock(SHOP_TRAVEL, {{.index = 9, .id = ITEM_RUNE, .count = 1, .currency = ITEM_GOLD, .price = 1, .maxBuyNum = 1}});
  GameData::Player.VIP = 2;
  ViewShop& shop = Open<ViewShop>();
  Switch(*shop.buttonTravelShop);
  TapCell(*shop.counter->shopGrid, 0);
  Pass(0.3f);
  EXPECT_THAT(Seen(), HasSubstr(data::Loc::Str(LOC_VIP_LEVEL_LIMIT, 3)));
  EXPECT_FALSE(engine::Scenes::Find("buttonBuy"));
}

TEST_F(ShopCalls, APurchaseSurvivesARefusalALossAndTheClosingOfItsScreen) {
  ViewShop& shop = Open<ViewShop>();
  const auto buy = [&] {
    TapCell(*shop.counter->shopGrid, 0);
    Tap("buttonBuy");
  };
  const auto money = Money();
  Refused(buy);
  Lost(buy);
  EXPECT_EQ(Money(), money);
  AnsweredAfter(buy, [&] { shop.Close(); });
  EXPECT_EQ(Slot(SHOP_NORMAL, 0)->buyCount, 1);
  ExpectSameAfterLogin();
}

TEST_F(ShopCalls, NewGoodsArePaidOnceAndEndAtTheDailyLimit) {
  ViewShop& shop = Open<ViewShop>();
  const int gems = GameData::Player.Gem, price = shop_rules::RefreshPrice(SHOP_NORMAL, 0).amount;
  Tap("buttonRefresh");
  Refused([&] { Tap("buttonConfirm"); });
  Tap("buttonRefresh");
  DoubleTap("buttonConfirm");
  EXPECT_EQ(GameData::Player.Gem, gems - price);
  GameData::ShopData.GetNormalShop()->dailyRefresh = 30;
  shop.counter->OnTapRefresh();
  EXPECT_THAT(Seen(), HasSubstr(data::Loc::Str(LOC_SHOP_TIMES_LIMIT, 30)));
}

TEST_F(ShopCalls, ATabThatCannotBeFetchedGivesWayToTheOneBefore) {
  ViewShop& shop = Open<ViewShop>();
  Refused([&] { shop.TapTravelShop(); });
  EXPECT_TRUE(shop.buttonShop->On());
  TapCell(*shop.counter->shopGrid, 0);
  Tap("buttonBuy");
  Pass(1);
  EXPECT_EQ(Slot(SHOP_NORMAL, 0)->buyCount, 1);
  Switch(*shop.buttonTravelShop);
  EXPECT_EQ(shop.counter->ShopId(), SHOP_TRAVEL);
}

TEST_F(ShopCalls, ThePedlarTakesHisOpenOfferWithHim) {
  ViewShop& shop = Open<ViewShop>();
  Switch(*shop.buttonTravelShop);
  GameData::ShopData.GetNormalTravel()->createTime = core::TimeUtility::ToServerTime(core::TimeClock::Now()) - 3595;
  GameData::Player.VIP = 0;
  TapCell(*shop.counter->shopGrid, 0);
  const engine::Ref<engine::Button> buy = engine::Scenes::Find("buttonBuy")->Get<engine::Button>();
  const auto money = Money();
  Wait(5s);
  EXPECT_EQ(shop.counter->ShopId(), SHOP_NORMAL);
  EXPECT_FALSE(shop.buttonTravelShop->GetObject().Active());
  EXPECT_FALSE(buy->GetObject().Active());
  buy->Click();
  Pass(1);
  EXPECT_EQ(Money(), money);
}

TEST_F(ShopCalls, GoodsThatWereRestockedBehindTheOpenPopupAreShownNotBought) {
  TapCell(*Open<ViewShop>().counter->shopGrid, 0);
  const auto money = Money();
  const ShopSlot old = Slot(SHOP_NORMAL, 0);
  PlayOverFive();
  Tap("buttonBuy");
  Pass(2);
  EXPECT_EQ(Money(), money);
  EXPECT_NE(Slot(SHOP_NORMAL, 0), old);
  EXPECT_THAT(Seen(), HasSubstr(Str(LOC_SHOP_GOODS_CHANGED)));
}

TEST_F(ShopCalls, AnEmptyPurseLeadsToWhereItIsFilled) {
  Stock(SHOP_NORMAL, {{.id = ITEM_RUNE, .count = 1, .currency = ITEM_GOLD, .price = 99999999, .maxBuyNum = 1}});
  TapCell(*Open<ViewShop>().counter->shopGrid, 0);
  const int calls = GameData::SeqNum();
  Tap("buttonBuy");
  Tap("buttonOk");
  EXPECT_TRUE(Opens<ViewBuyGold>());
  EXPECT_EQ(GameData::SeqNum(), calls);
}

TEST_F(ShopCalls, TheCorpsShopSellsSeveralLotsOfWhatHasBeenEarned) {
  auto& pane = engine::Templates::Make<CorpsBattleShop>("Widget/Shop/CorpsPane", &Open<ViewVip>().GetObject());
  pane.Init();
  Pass(1);
  const auto cells = pane.grid->Rows<WidgetEarnedShopUnit>();
  const auto locked = std::ranges::find_if(cells, [](const auto* cell) { return cell->chapterUnlock->Active(); });
  ASSERT_NE(locked, cells.end());
  (*locked)->buttonUnit->Click();
  EXPECT_FALSE(Shown<ViewItemBuy>());
  TapCell(*pane.grid, 0);
  Tap("buttonAll");
  Refused([&] { Tap("buttonConfirm"); });
  const ShopSlot slot = Slot(SHOP_CORPS_CHALLENGE, 0);
  const int medals = GameData::ItemCount(ITEM_MEDAL);
  DoubleTap("buttonConfirm");
  EXPECT_EQ(GameData::ItemCount(ITEM_MEDAL), medals - slot->price * slot->maxBuyNum);
  EXPECT_TRUE(Closes<ViewItemBuy>());
  EXPECT_EQ(pane.grid->Rows<WidgetEarnedShopUnit>().front()->labelBuyCount->text, "0");
  ExpectSameAfterLogin();
}

TEST_F(ShopCalls, TheGuildPaneHandsOnOnlySlotsWhoseDrillIsWon) {
  auto& pane = engine::Templates::Make<GuildBattleShop>("Widget/Shop/GuildPane", &Open<ViewVip>().GetObject());
  pane.Run(purchase::RefreshWhenDue(SHOP_CLUB_ARENA));
  Pass(1);
  pane.Init(GuildShopGoodsType::Knight);
  std::vector<int> chosen, won;
  pane.chosen.Set(engine::Unowned([&](ShopSlot slot) { chosen.push_back(slot->index); }));
  for (WidgetShopUnit* cell : pane.grid->Rows<WidgetShopUnit>()) cell->buttonUnit->Click();
  const std::vector<ShopSlot> slots = shop_rules::GuildSlots(GuildShopGoodsType::Knight);
  for (const ShopSlot& slot : slots)
    if (data::ShopCsvData::AttackOnUnlockLevelFromArray(SHOP_CLUB_ARENA, slot->index - 1) <= 2)
      won.push_back(slot->index);
  EXPECT_EQ(chosen, won);
  EXPECT_THAT(won.size(), testing::AllOf(testing::Gt(0u), testing::Lt(slots.size())));
}

TEST_F(ShopCalls, SealsAreSoldOnceAndSuppliesAreAskedForAgainAfterAFailure) {
  auto& shop = Open<ViewRechargeShop>();
  const auto first = [&]() -> WidgetShopItem& { return *shop.goodsGrid->Rows<WidgetShopItem>().at(0); };
  const int gems = GameData::Player.Gem - std::stoi(first().labelBuyRuneStonePrice->text);
  Lost([&] { first().buttonBuyRuneStone->Click(); });
  for (int tap = 0; tap < 2; ++tap) {
    first().buttonBuyRuneStone->Click();
    Pass(1);
  }
  EXPECT_EQ(GameData::Player.Gem, gems);
  EXPECT_EQ(first().labelBuyRuneStonePrice->text, Str(LOC_ALREADY_BOUGHT));

  Refused([&] { shop.toggleItemShop->SetOn(true); });
  EXPECT_TRUE(shop.toggleRuneStone->On());
  EXPECT_EQ(shop.goodsGrid->Rows<WidgetShopItem>().size(), 11u);
  Switch(*shop.toggleItemShop);
  const int left = GameData::Player.Gem - std::stoi(first().labelBuyRuneStonePrice->text);
  for (int tap = 0; tap < 2; ++tap) {
    first().buttonBuyRuneStone->Click();
    Pass(1);
  }
  EXPECT_EQ(GameData::Player.Gem, left);
  EXPECT_THAT(Seen(), HasSubstr(Str(LOC_BUY_TIMES_MAX)));
  ExpectSameAfterLogin();
}

TEST_F(ShopCalls, GlassIsShownAndLiesInItsBagAtOnce) {
  auto& shop = Open<ViewRechargeShop>();
  Switch(*shop.toggleItemShop);
  const auto slots = shop_rules::SlotsOf(SHOP_SPAR);
  const auto isGlass = [](const ShopSlot& slot) { return data::ItemCsvData::Category(slot->id) == "Spar"; };
  const auto glass = std::ranges::find_if(slots, isGlass);
  ASSERT_NE(glass, slots.end());
  const size_t held = GameData::SparDatasBackpack().size();
  shop.goodsGrid->Rows<WidgetShopItem>().at(size_t(glass - slots.begin()))->buttonBuyRuneStone->Click();
  ASSERT_TRUE(Opens<ViewRewards>());
  EXPECT_EQ(Shown<ViewRewards>()->rewards->GetObject().Children().size(), 1u);
  EXPECT_EQ(GameData::SparDatasBackpack().size(), held + size_t((*glass)->count));
  ExpectSameAfterLogin();
}

TEST_F(ShopCalls, ADoubleTapOnFreeGoldDoesNotBuyTheNextPurse) {
  auto& dialog = Open<ViewBuyGold>();
  const auto [gold, gems] = Money();
  const int promised = std::stoi(dialog.labelGetGoldNum->text);
  dialog.buttonBuy->Click();
  ASSERT_TRUE(Until([] { return GameData::GetBuyGold() == 1; }));
  dialog.buttonBuy->Click();
  Pass(1);
  EXPECT_EQ(Money(), std::pair(gold + promised, gems));
  Refused([&] { Tap("buttonBuy"); });
  Pass(1);
  AnsweredAfter([&] { Tap("buttonBuy"); }, [&] { dialog.Close(); });
  EXPECT_EQ(GameData::Player.Gem, gems - state::DataHelper::FindBuyInfoBuyData(BUY_GOLD, 2).Price);
  ExpectSameAfterLogin();
}

TEST_F(ShopCalls, ALuckyPurseShowsItsBannerAndGivesTheButtonBack) {
  auto& dialog = Open<ViewBuyGold>();
  int promised = 0, gold = 0;
  while (!dialog.msgBonus->GetObject().GetBelow<ui::PanBuyGoldBonus>()) {
    ASSERT_LT(GameData::GetBuyGold(), 30);
    promised = std::stoi(dialog.labelGetGoldNum->text);
    gold = GameData::Player.Gold;
    Tap("buttonBuy");
    Pass(0.6f);
  }
  const int times = (GameData::Player.Gold - gold) / promised;
  EXPECT_GT(times, 1);
  EXPECT_THAT(dialog.msgBonus->GetObject().GetBelow<ui::PanBuyGoldBonus>()->labelCritRate->text,
              HasSubstr(std::to_string(times)));
  EXPECT_TRUE(Until([&] { return dialog.buttonBuy->Running(); }));
}

TEST_F(ShopCalls, GoldWithoutItsMultiplierIsAnErrorAndNotCounted) {
  auto& dialog = Open<ViewBuyGold>();
  const auto money = Money();
  net::GameClient::Instance().OnReceiveEvent.Add(&dialog, [](uint32_t, proto::RecordRef answer) {
    using Response = state::wire::BuyGold::response;
    if (&answer.type == &Response::Type) const_cast<Response*>(static_cast<const Response*>(answer.data))->success = {};
  });
  Tap("buttonBuy");
  EXPECT_THAT(CloseBox(), HasSubstr("Index Not Match"));
  EXPECT_EQ(Money(), money);
  const int most = data::VIPCsvData::Gold(GameData::Player.VIP);
  EXPECT_EQ(dialog.labelTimes->text, fmt::format("{}/{}", most - 1, most));
  ExpectInput();
}

TEST_F(ShopCalls, AVipGiftIsTakenOnceAndOnlyUpToThePlayersLevel) {
  auto& vip = Open<ViewVip>();
  Tap("buttonLeft");
  ExpectInput();
  Refused([&] { Tap("buttonGetGift"); });
  DoubleTap("buttonGetGift");
  EXPECT_TRUE(GameData::IsReceiveVIPPackage(8));
  EXPECT_TRUE(vip.alreadReceive->Active());
  for (int page = 9; page <= 15; ++page) {
    Tap("buttonRight");
    ExpectInput();
    EXPECT_EQ(vip.buttonGetGift->GetObject().Active(), page == 9) << page;
  }
  EXPECT_FALSE(vip.buttonRight->GetObject().Active());
  ExpectSameAfterLogin();
}

}  // namespace
}  // namespace features
