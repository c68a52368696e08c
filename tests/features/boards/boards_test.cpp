// The leaderboards: how answers are read, and the screen against the local server.
#include "features/boards/view_rank.h"
#include "features/profile/player_details.h"
#include "proto/leaderboards.sproto.h"
#include "tests/features/feature_test.h"
#include "tests/ui/every_view.h"

namespace features {
namespace {

namespace wire = boards::wire;
using proto::Make;
using testing::ElementsAre;
using testing::SizeIs;

// Players and scores are parallel lists, matched by index. The own rank 2987 after 1234 gives the
// change of 1753 that RankScreen looks for.
wire::LeaderboardPlayer::response LongNames(int count) {
  wire::LeaderboardPlayer::response board{.myselfScore = 7654321, .myselfRank = 2987, .myselfRankLast = 1234};
  for (int i = 0; i < count; ++i) {
    board.players.push_back(
        Make<wire::PlayerBaseInfo>({.id = i,
                                    .head = 1001 + i,
                                    .frame = 2001 + i,
                                    .name = i % 2 ? "[ff0000]WWWWWWWW" : "河谷里名字最长的那一位队长",
                                    .level = 80}));
    board.scores.push_back(9876543 - i);
  }
  board.myself = Make<wire::PlayerBaseInfo>({});
  return board;
}

SAMPLE(ViewRank, Full) { view.SetInfo(LongNames(50)); }
SAMPLE(ViewRank, Empty) { view.SetInfo({}); }
SAMPLE(ViewRank, OwnTeam) {
  view.SetInfo(LongNames(2));
  view.After(0.1f, {&view, [&view] {
                      const auto member = Make<wire::GuildTeamPlayer>({.level = 100});
                      const wire::GuildTeamTeamBaseInfo team{.name = "Chimney Sweep",
                                                             .guildName = "The Ferrymen",
                                                             .playerInfo1 = member,
                                                             .playerInfo2 = member,
                                                             .playerInfo3 = member};
                      view.widgetRankPlayerRankInfo->ShowOwn(boards::KindOf(boards::Board::GuildTeamTeam),
                                                             {team, 12, 15, 140});
                    }});
}

TEST(BoardRules, TheArrowFollowsTheRank) {
  // True stands for up. A rank of 0 means none, so neither 5 after 0 nor 0 after 5 shows a
  // difference: both count as up with dashes, while an unchanged rank counts as not up.
  const struct {
    int rank, last;
    boards::RankChange change;
  } cases[] = {
      {5, 8, {true, "3"}}, {8, 5, {false, "3"}}, {5, 5, {false, "--"}}, {5, 0, {true, "--"}}, {0, 5, {true, "--"}}};
  for (const auto& one : cases)
    EXPECT_EQ(boards::ChangeOf(one.rank, one.last), one.change) << one.rank << " " << one.last;
}

TEST(BoardRules, TheLeaderComesFirst) {
  // Seat n holds the player with id n, so the ids tell the order of the seats. An empty seat is a
  // null pointer and has to be skipped.
  const auto order = [](int leader, std::array<bool, 3> seats) {
    const auto seat = [&](int id) { return seats[id - 1] ? Make<wire::GuildTeamPlayer>({.id = id}) : nullptr; };
    std::vector<int64_t> ids;
    for (const auto& member : boards::MembersOf(
             {.leaderIndex = leader, .playerInfo1 = seat(1), .playerInfo2 = seat(2), .playerInfo3 = seat(3)}))
      ids.push_back(member->id);
    return ids;
  };
  EXPECT_THAT(order(2, {true, true, true}), ElementsAre(2, 1, 3));
  EXPECT_THAT(order(3, {false, false, true}), ElementsAre(3));
  // The leader's seat is empty here, and 7 below is no seat at all: both fall back to the order of
  // the seats.
  EXPECT_THAT(order(2, {true, false, true}), ElementsAre(1, 3));
  EXPECT_THAT(order(7, {true, true, true}), ElementsAre(1, 2, 3));
}

TEST(BoardRules, AMissingScoreIsZero) {
  auto answer = LongNames(3);
  // One score for three players. It is beyond 32 bits, so it has to stay in a 64-bit number all
  // the way.
  answer.scores = {5'000'000'000};
  const auto entries = boards::Read(answer).entries;
  ASSERT_THAT(entries, SizeIs(3));
  EXPECT_EQ(entries[0].score, 5'000'000'000);
  EXPECT_EQ(entries[2].score, 0);
}

TEST(BoardRules, OnlyTheArenaRanksByItsRecords) {
  // The player stands first in the list yet gets rank 7 from his record. The team with the same 7
  // gets rank 1 from its place in the list, and only the own entry keeps the record's rank.
  const wire::LeaderboardArena::response arena{.players = {Make<wire::ArenaPlayer>({.arenaRank = 7})}};
  EXPECT_EQ(boards::Read(arena).entries.at(0).rank, 7);
  const auto team = Make<wire::GuildTeamTeamBaseInfo>({.rank = 7});
  const auto teams = boards::Read(wire::LeaderboardGuildTeamTeamStars::response{.guilds = {team}, .myself = team});
  EXPECT_EQ(teams.entries.at(0).rank, 1);
  EXPECT_EQ(teams.own.rank, 7);
}

struct RankScreen : FeatureTest {
  // The sample fills the first board with four rows, so the tests know its values whatever the
  // server holds for this player.
  void Open(const std::string& player = "veteran") {
    LogIn(player);
    view = &ui::ViewManager::Show<ViewRank>();
    view->SetInfo(LongNames(4));
    Pass(0.5f);
  }
  void Select(const std::string& tab) {
    engine::Scenes::Find("toggle" + tab + "/toggle")->Get<engine::Toggle>()->SetOn(true);
    Pass(0.5f);
  }
  // At most one board's content may exist at a time. While there is none, the answer is an empty
  // list.
  static std::vector<WidgetRankUnit*> Rows() {
    const auto shown = engine::Scenes::FindAll<WidgetRankContent>();
    EXPECT_LE(shown.size(), 1u);
    return shown.empty() ? std::vector<WidgetRankUnit*>() : shown[0]->gridPerson->Rows<WidgetRankUnit>();
  }
  void TapRow(size_t row) {
    Rows().at(row)->buttonDetail->Click();
    Pass(0.5f);
  }
  WidgetRankPlayerRankInfo& Bar() const { return *view->widgetRankPlayerRankInfo; }

  engine::Ref<ViewRank> view;
};

TEST_F(RankScreen, AsksForEachBoardOnceAndReopensATabOnItsLastBoard) {
  Open();
  EXPECT_EQ(Bar().labelRank->text, "2987");
  EXPECT_EQ(Bar().labelChangeRankYesterday->text, "1753");
  // Row 2 is the third place and has a background; the fourth place has none.
  EXPECT_TRUE(Rows().at(2)->spriteRankBG->GetObject().Active());
  EXPECT_FALSE(Rows().at(3)->spriteRankBG->GetObject().Active());
  Select("Arena");
  EXPECT_EQ(Bar().labelRank->text, "400");
  Tap("boardArenaDaily");
  Pass(0.5f);
  // These are pointers to widgets, so the comparison below holds only if the very same rows come
  // back, not equal ones built anew.
  const auto daily = Rows();
  Select("Person");

  server->game.faults.error = net::SERVER_ERROR;  // would fail any call, but this board's rows are known
  Select("Arena");
  EXPECT_EQ(Rows(), daily);
  EXPECT_FALSE(Bar().rankChange->Active());
  EXPECT_FALSE(engine::Scenes::Find("LAB_Content"));
  EXPECT_FALSE(engine::Scenes::Find("boardPerson"));
}

TEST_F(RankScreen, ABoardThatDidNotComeIsAskedForAgain) {
  Open();
  Refused([&] { Select("Arena"); });
  EXPECT_THAT(Rows(), SizeIs(0));
  EXPECT_TRUE(view->notArrived->Active());
  // The second request is made by tapping the board, the third by leaving the tab and coming back.
  // After a failure both ways have to ask again.
  Lost([&] { Tap("boardArenaRealTime"); });
  Select("Person");
  Select("Arena");
  EXPECT_TRUE(Until([] { return Rows().size() == 50; }));
  EXPECT_FALSE(view->notArrived->Active());

  // An answer that meets a closed screen must not raise an error. The Ref is false once the view
  // is gone.
  AnsweredAfter([&] { Select("Guild"); }, [&] { view->Close(); });
  EXPECT_FALSE(view);
}

TEST_F(RankScreen, APlayerWithoutAGuildHasDashesInHisBar) {
  Open("smith");
  // The test would prove nothing for a member of a guild, so it stops here if the player has one.
  ASSERT_FALSE(state::GameData::HasGuild());
  for (const char* tab : {"Guild", "GuildTeam", "GuildArena"}) {
    Select(tab);
    // The boards list the others all the same; the dashes concern his own bar alone.
    EXPECT_FALSE(Rows().empty()) << tab;
    EXPECT_THAT((std::array{Bar().labelRank->text, Bar().labelName->text, Bar().labelScore->text}),
                testing::Each("--"));
  }
}

TEST_F(RankScreen, RowsOpenTheirDetails) {
  Open();
  Select("Battle");
  WidgetRankMemberDetail& member = *view->widgetRankMemberDetail;
  const auto icons = [&] { return member.heroIconGrid->Rows<WidgetArenaHeroInfo>(); };
  TapRow(1);
  EXPECT_EQ(member.labelName->text, Rows()[1]->labelName->text);
  EXPECT_EQ(member.labelRank->text, "2");
  EXPECT_NE(member.labelAllBattlePower->text, Rows()[1]->labelScore->text);  // the fight power, not the stars
  // The number of icons is that of the whole catalogue, whatever the player owns.
  EXPECT_THAT(icons(), SizeIs(HeroCatalogue({}).size()));
  Tap("widgetRankMemberDetail/card/buttonConfirm");
  Pass(0.5f);
  // The window opens even when its call is refused. One widget serves all rows, so the old icons
  // have to go without waiting for an answer.
  Refused([&] { TapRow(2); });
  EXPECT_TRUE(member.GetObject().Active());
  EXPECT_THAT(icons(), SizeIs(0));  // not those of the player before
  Tap("widgetRankMemberDetail/card/buttonConfirm");

  Select("GuildTeam");
  Tap("boardGuildTeamTeam");
  Pass(0.5f);
  // In a row of teams the icon of a member opens that player's own details, not the window used
  // above.
  Rows().at(0)->players.at(0)->buttonIcon->Click();
  EXPECT_TRUE(Opens<ViewPlayerDetailsInfo>());
}

}  // namespace
}  // namespace features
