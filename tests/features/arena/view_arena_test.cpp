// The arena's screen against the local server.
#include "features/arena/main/view_arena.h"

#include "data/tables/Item.h"
#include "data/tables/MapLevel.h"
#include "data/tables/texts_units.h"
#include "features/arena/main/arena_results.h"
#include "features/arena/main/view_top_rank.h"
#include "features/arena/panes/arena_history.h"
#include "features/arena/panes/defend_pane.h"
#include "features/arena/panes/rank_pane.h"
#include "features/battle/enter_battle.h"
#include "features/home/hud/home_hud.h"
#include "features/shops/premium/view_recharge_shop.h"
#include "proto/player.sproto.h"
#include "state/arena/arena_top_rank.h"
#include "tests/features/arena/arena_samples.h"
#include "tests/features/feature_test.h"
#include "tests/ui/every_view.h"
#include "ui/boxes/message_box.h"

namespace features {
namespace {

namespace wire = state::wire;
using state::GameData;
using namespace data::ERId;

SAMPLE(ViewArena, Opponents) { view.SetInfo(SampleOpponents()); }
SAMPLE(ViewArena, WinStreak) {
  view.SetInfo(SampleOpponents(1));
  view.contentBattle->detailGain->SetInfo(3, core::TimeClock::Now() + std::chrono::minutes(9));
}
SAMPLE(ViewArenaNewWeek, Result) { view.SetInfo(3001, 1234567, 123456, 7654321); }
SAMPLE(ViewArenaHonorUp, Risen) { view.SetInfo(28, 112, 2889, true); }
SAMPLE(ViewArenaHonorUp, Stayed) { view.SetInfo(10, 0, 2, false); }
SAMPLE(ViewArenaHistoryRecord, Gems) { view.SetInfo(2889, ITEM_CRYSTAL, 6); }
// The view takes its players from the shared game data, so the list is filled before Open and
// emptied afterwards, or the rows would stay for whatever runs next. The counts 5 and 0 give one
// player with heroes and one with none.
SAMPLE(ViewArenaTopRank, TwoKnown) {
  auto& players = GameData::GetArenaTopRankData().HeroesData;
  players.clear();
  for (const int heroes : {5, 0})
    players.push_back(proto::Make<wire::HomeTopArenaPlayerInfo>({.id = 7,
                                                                 .name = "Wollaston·Wilma",
                                                                 .level = 80,
                                                                 .heroes = SampleHeroes(104, heroes),
                                                                 .battlePower = 1234567}));
  view.Open();
  players.clear();
}

struct ArenaScreen : FeatureTest {
  void SetUp() override { LogIn(); }

  // With false the arena opens on its opponents, with true on the shop. ASSERT can't be used here,
  // since it needs a function that returns void.
  ViewArena& OpenArena() {
    HomeHUD::Instance().OpenArena(false);
    EXPECT_TRUE(Opens<ViewArena>());
    Pass(0.5f);
    return *Shown<ViewArena>();
  }
  // Waits for the popup, closes it and waits until it is gone, so that the next check sees what
  // follows it. A failed ASSERT ends this helper but not the test that called it.
  template <class Popup>
  void Dismiss() {
    ASSERT_TRUE(Opens<Popup>());
    Pass(0.5f);
    Shown<Popup>()->Close();
    ASSERT_TRUE(Closes<Popup>());
  }
  static int Tickets() { return GameData::GetArenaTicketCount(); }
  static bool IsInBattle() { return battle::startByHomeData.LevelId == LEVEL_PVP_01; }
};

TEST_F(ArenaScreen, AChallengeCostsATicketOnlyWhenItIsAccepted) {
  OpenArena();
  const int tickets = Tickets();
  const auto challenge = [&] { Tap("opponent_1/buttonChallenge"); };
  // Neither a refusal nor a lost answer may cost a ticket, and the same tap has to work at the
  // third try.
  Refused(challenge);
  Lost(challenge);
  EXPECT_EQ(Tickets(), tickets);
  challenge();
  ASSERT_TRUE(Until(IsInBattle));
  EXPECT_NE(battle::startByHomeData.ArenaBattleToken, 0);
  EXPECT_EQ(Tickets(), tickets - 1);
  EXPECT_THAT(GameData::GetArenaData().FightHeroes, testing::SizeIs(5));

  // The start data is shared, so setting the defence now must not clear the level and token of the
  // battle that is on its way.
  Shown<ViewArena>()->contentBattle->widgetPlayer->OnTapSetDefend();  // while the battle is being loaded
  EXPECT_TRUE(IsInBattle());
  EXPECT_NE(battle::startByHomeData.ArenaBattleToken, 0);
}

TEST_F(ArenaScreen, WithoutATicketNothingIsSent) {
  OpenArena();
  GameData::UpdateItem(ITEM_ARENA_TICKET, 0);
  Tap("opponent_1/buttonChallenge");
  Pass(1);
  EXPECT_THAT(Seen(), testing::HasSubstr(Str(LOC_ARENA_TICKET_COUNT_USEOUT_MSG)));
  EXPECT_FALSE(IsInBattle());
}

TEST_F(ArenaScreen, ChangedRanksBringFreshOpponents) {
  ViewArena& view = OpenArena();
  // Two opponents leave the last of the widgets hidden. It becomes active once a longer offer has
  // replaced this one, which is how the test knows that OK has fetched fresh opponents.
  view.SetInfo(SampleOpponents(2));  // opponents whom the server has never offered
  Step();
  const auto& last = view.contentBattle->widgetArenaBattlels.back()->GetObject();
  EXPECT_FALSE(last.ActiveSelf());
  Tap("opponent_1/buttonChallenge");
  ASSERT_TRUE(Opens<ui::MessageBox>());
  EXPECT_THAT(Seen(), testing::HasSubstr(Str(LOC_ARENA_RANK_CHANGE)));
  Pass(0.5f);
  Shown<ui::MessageBox>()->buttonOk->Click();
  EXPECT_TRUE(Until([&] { return last.ActiveSelf(); }));
  ExpectInput();
}

TEST_F(ArenaScreen, AHeadTellsOfTheBestHeroOfItsOwnPlayer) {
  ViewArena& view = OpenArena();
  auto offer = SampleOpponents(1);
  view.SetInfo(offer);
  ui::WidgetItemInfo& head = *view.contentBattle->widgetArenaBattlels.front()->heroSlot;
  // 80 is the level of the player and of the sample's first hero alike, so the name shown after
  // the click is what tells which hero was chosen.
  EXPECT_EQ(head.labelNum->text, "80");
  head.OnClick({});
  ASSERT_TRUE(See("labelCharcter"));
  EXPECT_EQ(engine::Scenes::Find("labelCharcter")->Get<engine::Label>()->text,
            Str(LOC_CHARACTERS_NAMECN_CHARA_MACE_KNIGHT));

  // The same widget is filled a second time: without heroes it has to hide the number and type
  // left from before.
  offer.opponents.front()->heroes = {};
  view.SetInfo(offer);
  EXPECT_FALSE(head.labelNum->GetObject().ActiveSelf() || head.spriteType->GetObject().ActiveSelf());
}

TEST_F(ArenaScreen, ListsAskAgainAfterAFailureAndNotAfterAnAnswer) {
  ViewArena& view = OpenArena();
  // Both lists fail once, one by a refusal and one by a lost answer. Choosing them again has to
  // ask again, or what is awaited below would not come.
  Refused([&] { view.toggleRank->SetOn(true); });
  Lost([&] { view.toggleDefend->SetOn(true); });
  view.toggleRank->SetOn(true);
  ASSERT_TRUE(See("buttonPlayerDes"));
  view.toggleDefend->SetOn(true);
  ASSERT_TRUE(See("noBattles"));
  // The Ref turns false when its row is destroyed, so a row that still lives after the return to
  // this tab shows that the list was kept and not built anew.
  const engine::Ref first = view.contentRank->gridRank->Rows<WidgetArenaRank>().front();
  view.toggleRank->SetOn(true);
  Pass(1);
  EXPECT_TRUE(first);
}

TEST_F(ArenaScreen, OnlyTheShopHidesTheTickets) {
  ViewArena& view = OpenArena();
  view.toggleReward->SetOn(true);
  EXPECT_FALSE(view.objRuneParent->ActiveSelf());
  view.toggleRank->SetOn(true);
  EXPECT_TRUE(view.objRuneParent->ActiveSelf());
}

TEST_F(ArenaScreen, HistoryRowsShowTheOtherSideAndOfferRevengeForAttacksOnly) {
  const std::int64_t me = GameData::Player.Id;
  // In records 1 and 2 the player defends, in record 3 he attacks. The hero ids there are
  // negative, -7 to -3, and the row has to bear them without logging an error.
  arena_history::Append({{
      proto::Make<wire::ArenaBattle>({.id = 1, .defenderId = me, .defenderEarnRank = -4, .attackerName = "Ann"}),
      proto::Make<wire::ArenaBattle>({.id = 2, .defenderId = me, .attackerName = "Bob", .revenged = true}),
      proto::Make<wire::ArenaBattle>({.id = 3,
                                      .defenderHeroes = SampleHeroes(-7),
                                      .defenderName = "Cid",
                                      .attackerId = me,
                                      .attackerEarnPoint = 9}),
  }});
  ViewArena& view = OpenArena();
  view.toggleDefend->SetOn(true);
  ASSERT_TRUE(See("buttonRevenge"));
  std::string rows;
  for (const auto* row : view.contentDefend->gridDefend->Rows<WidgetArenaDefend>())
    rows += fmt::format("{} {} {} {}; ", row->labelName->text, row->labelHonor->text, row->labelRankChange->text,
                        row->buttonRevenge->GetObject().ActiveSelf());
  // The latest record comes first, and a rank change of -4 is shown as 4. Revenge is offered for
  // Ann alone: Bob's attack is already revenged, and Cid was attacked by the player himself.
  EXPECT_EQ(rows, "Cid +9 0 false; Bob 0 0 false; Ann 0 4 true; ");
  Refused([&] { Tap("buttonRevenge"); });
  EXPECT_EQ(battle::startByHomeData.ArenaRevengeBattleId, 0);
}

TEST_F(ArenaScreen, TicketsAreSoldToThoseWhoHoldFew) {
  OpenArena();
  const int gems = GameData::Player.Gem;
  const auto buy = [&] { Tap("purchaseChallenge/card/buttonBuy"); };
  Tap("buttonAddTickets");
  // The limit lies between 3 tickets and 2: with 3 the tap buys nothing. The gems are compared
  // after the refused and the lost attempt, which covers all three.
  GameData::UpdateItem(ITEM_ARENA_TICKET, 3);
  buy();
  Pass(1);
  GameData::UpdateItem(ITEM_ARENA_TICKET, 2);
  Refused(buy);
  Lost(buy);
  EXPECT_EQ(GameData::Player.Gem, gems);
  // The answer comes when the screen is already closed and still has to be booked. The price is
  // that of a first purchase, so the failed attempts must not have counted.
  AnsweredAfter(buy, [] { Shown<ViewArena>()->Close(); });
  EXPECT_EQ(GameData::Player.Gem, gems - arena_rules::OfferOfTickets(GameData::Player.VIP, 0).price);
  ExpectSameAfterLogin();
}

TEST_F(ArenaScreen, WhoLacksGemsIsLedToTheirShopAndBack) {
  OpenArena();
  GameData::UpdateItem(ITEM_ARENA_TICKET, 0);
  GameData::Player.Gem = 0;
  Tap("buttonAddTickets");
  Tap("purchaseChallenge/card/buttonBuy");
  ASSERT_TRUE(Opens<ui::MessageBox>());
  EXPECT_THAT(Seen(), testing::HasSubstr(Str(LOC_DRAW_POPUP_NEED_MORE_CRYSTAL)));
  Pass(0.5f);
  Shown<ui::MessageBox>()->buttonOk->Click();
  ASSERT_TRUE(Opens<ViewRechargeShop>());
  Pass(0.5f);
  HitEscape();
  EXPECT_TRUE(Closes<ViewRechargeShop>());
  EXPECT_TRUE(Shown<ViewArena>()->purchaseChallenge->GetObject().Active());
}

TEST_F(ArenaScreen, ResultsComeInOrderAndOnce) {
  // A login one week later brings the weekly result. The result of a battle is put in by hand
  // after that, so that all three popups are due at once and have to wait for each other.
  localserver::MoveClock(std::chrono::days(7));
  LogInAgain();
  const int gems = GameData::Player.Gem;
  auto& result = GameData::GetArenaData().EndBattleData;
  result = {.HasData = true, .EarnPoint = 20, .NewHighRank = 7};
  result.NewHightRankRewards.push_back(proto::Make<wire::Item>({.id = ITEM_CRYSTAL, .count = 5}));
  OpenArena();
  EXPECT_FALSE(Shown<ViewArenaHonorUp>());
  Dismiss<ViewArenaNewWeek>();
  EXPECT_FALSE(Shown<ViewArenaHistoryRecord>());
  Dismiss<ViewArenaHonorUp>();
  Dismiss<ViewArenaHistoryRecord>();
  Dismiss<ViewArena>();
  OpenArena();
  EXPECT_FALSE(Shown<ViewArenaNewWeek>() || Shown<ViewArenaHonorUp>() || Shown<ViewArenaHistoryRecord>());
  EXPECT_EQ(GameData::Player.Gem, gems) << "the popup only shows what the answer has given";
}

TEST_F(ArenaScreen, AWinStreakEndsWithItsTime) {
  // Set before the screen opens. Twelve wins show a bonus of 10, so the text doesn't simply repeat
  // the streak.
  GameData::GetArenaData().WinningStreak = 12;
  GameData::GetArenaData().WinBuffEndTime = core::TimeClock::Now() + std::chrono::minutes(5);
  const auto pane = OpenArena().contentBattle;
  Tap("buttonWinStreak");
  EXPECT_EQ(pane->detailGain->labelTitle->text, data::Loc::Str(LOC_WIN_BONUS, 10));
  // Six minutes pass the end by one. The short wait lets the pane notice it by itself, without a
  // tap.
  localserver::MoveClock(std::chrono::minutes(6));
  Pass(2);
  EXPECT_FALSE(pane->detailGain->GetObject().ActiveSelf());
  EXPECT_FALSE(pane->buttonWinStreak->GetObject().ActiveSelf());
}

TEST_F(ArenaScreen, TheHomeBaseCanOpenItOnTheShop) {
  HomeHUD::Instance().OpenArena(true);
  ASSERT_TRUE(See("buttonUnit"));
  EXPECT_FALSE(Shown<ViewArena>()->toggleBattle->On());
  Shown<ViewArena>()->toggleBattle->SetOn(true);
  EXPECT_TRUE(See("opponent_1"));
}

}  // namespace
}  // namespace features
