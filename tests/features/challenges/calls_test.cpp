// The challenges' calls against the local server: answered, refused, lost, and answered after the view has gone.
#include "data/tables/CorpsBattle.h"
#include "data/tables/CorpsStar.h"
#include "data/tables/Item.h"
#include "features/battle/enter_battle.h"
#include "features/challenges/corps/view_corps.h"
#include "features/challenges/corps/view_corps_detail.h"
#include "features/challenges/crusade/crusade_details.h"
#include "features/challenges/crusade/view_crusade_challenge.h"
#include "features/challenges/crusade/view_crusade_shop.h"
#include "features/challenges/troops/view_attack_on_detail.h"
#include "features/home/screens.h"
#include "features/mail/mail_mgr.h"
#include "features/rewards/view_rewards.h"
#include "proto/battles.sproto.h"
#include "tests/features/feature_test.h"

namespace features {
namespace {

using namespace data::ERId;
using battle::startByHomeData;
using state::GameData;

struct ChallengeCalls : FeatureTest {
  void SetUp() override { LogIn(); }

  template <class View, class Asked>
  View& Open(const Asked& asked) {
    Screens::Open(asked);
    Step();
    EXPECT_TRUE(Opens<View>());
    return *Shown<View>();
  }
  void FailsBothWays(std::string_view button) {
    Refused([&] { Tap(button); });
    Lost([&] { Tap(button); });
  }
  bool BattleBegins() {
    return Until([] { return startByHomeData.LevelId != 0; });
  }
  ViewCrusadeChallenge& OpenCrusade() {
    auto& view = Open<ViewCrusadeChallenge>(screen::Crusade{});
    EXPECT_TRUE(Until([&] { return view.LoadOver(); }));
    return view;
  }
  void WinCrusadeLevel(ViewCrusadeChallenge& view) {
    using End = state::wire::CrusadeChallengeEndBattle;
    const End::request report{.level = Crusade().CurrentLevel, .selectLevel = 1, .win = true};
    view.Run(state::Ask<End>(report, report).Start());
    ASSERT_TRUE(Until([] { return StageOf(Crusade(), Crusade().CurrentLevel) == CrusadeStage::Won; }));
    view.UpdateInfo();
  }
  static state::CursadeChallengeData& Crusade() { return GameData::CursadeChallengeData; }
};

TEST_F(ChallengeCalls, ADrillStartsWithItsDifficultyAndRemembersIt) {
  startByHomeData.CorpsBattleId = 3;
  auto& view = Open<ViewAttackOnDetail>(screen::TroopsDetail{1});
  EXPECT_EQ(view.SelectedDifficulty(), 5);
  view.difficultButtons[1]->toggle->SetOn(true);
  FailsBothWays("buttonBattle");
  EXPECT_EQ(ViewAttackOnDetail::LastSubLevels[1], 0);
  Tap("buttonBattle");
  ASSERT_TRUE(BattleBegins());
  EXPECT_EQ(startByHomeData.AttackOnId, 1);
  EXPECT_EQ(startByHomeData.AttackOnSubLevelId, 2);
  EXPECT_EQ(startByHomeData.CorpsBattleId, 0);
  EXPECT_EQ(ViewAttackOnDetail::LastSubLevels[1], 2);
}

TEST_F(ChallengeCalls, AGuideLeadsIntoATrial) {
  auto& detail = Open<ViewCorpsDetail>(screen::Corps{.level = 7});
  EXPECT_EQ(Shown<ViewCorps>()->Chapter(), 2);
  FailsBothWays("BtnStartBattle");
  detail.BtnStartBattle->Click();
  ASSERT_TRUE(BattleBegins());
  EXPECT_EQ(startByHomeData.CorpsBattleId, 7);
  EXPECT_EQ(ViewCorps::LastBattleCorps, 7);
}

TEST_F(ChallengeCalls, AGuideDoesNotOpenALockedTrial) {
  EXPECT_EQ(Open<ViewCorps>(screen::Corps{.level = 8}).Chapter(), 2);
  Pass(1);
  EXPECT_FALSE(Shown<ViewCorpsDetail>());
}

TEST_F(ChallengeCalls, CorpsBoxesAndMedalsAreGivenOnce) {
  auto& view = Open<ViewCorps>(screen::Corps{});
  view.GotoLevel(2, 0);
  Tap("box_5/ButtonBox");
  ASSERT_TRUE(Opens<ViewRewardsPreview>()) << "its level is not won";
  Shown<ViewRewardsPreview>()->Close();

  view.GotoLevel(1, 0);
  const int gems = GameData::Player.Gem, medals = GameData::ItemCount(ITEM_MEDAL);
  FailsBothWays("box_5/ButtonBox");
  for (int i = 0; i < 2; ++i) {
    Tap("box_5/ButtonBox");
    Pass(1);
  }
  EXPECT_EQ(GameData::Player.Gem, gems + data::CorpsBattleCsvData::TreasureBigNum1(CORPS_BATTLE_4));
  EXPECT_EQ(view.WidgetBoxs[4]->TreasureState->name, "ui_Crusade_TreasureBox_Open");

  FailsBothWays("BtnReceiveAchievement");
  AnsweredAfter([&] { Tap("BtnReceiveAchievement"); }, [&] { view.Close(); });
  EXPECT_EQ(GameData::ItemCount(ITEM_MEDAL), medals + data::CorpsStarCsvData::DailyBonusNum(0));
  EXPECT_TRUE(Open<ViewCorps>(screen::Corps{}).BtnNotReceiveAchievement->Active());
  ExpectSameAfterLogin();
}

TEST_F(ChallengeCalls, ACrusadeThatCouldNotBeginIsBegunByItsButton) {
  Refused([] { Screens::Open(screen::Crusade{}); });
  ViewCrusadeChallenge& view = *Shown<ViewCrusadeChallenge>();
  EXPECT_FALSE(view.LoadOver());
  Tap("buttonResetTimes");
  EXPECT_TRUE(Until([&] { return view.LoadOver(); }));
  EXPECT_EQ(Crusade().ResetCount, 0);
}

TEST_F(ChallengeCalls, AFailedStartLeavesBothTeamsToChooseFrom) {
  OpenCrusade().OnTapLevel(1);
  FailsBothWays("team_1/buttonChallenge");
  EXPECT_EQ(Crusade().SelectedIndex, 0);
  Tap("team_2/buttonChallenge");
  ASSERT_TRUE(BattleBegins());
  EXPECT_EQ(Crusade().SelectedIndex, 2);
  EXPECT_EQ(startByHomeData.CrusadeChallengeSelected, 2);
  EXPECT_EQ(startByHomeData.LevelId, Crusade().SelectedBattle()->MapLevelId);
}

TEST_F(ChallengeCalls, TwelveChestsEndTheCrusadeAndAResetBeginsItAnew) {
  ViewCrusadeChallenge& view = OpenCrusade();
  for (int level = 1; level <= 12; ++level) {
    WinCrusadeLevel(view);
    const std::string chest = fmt::format("node_{}/buttonTreasure", level);
    if (level == 1) FailsBothWays(chest);
    Tap(chest);
    ASSERT_TRUE(Opens<ViewRewards>());
    Shown<ViewRewards>()->Close();
    ASSERT_TRUE(Closes<ViewRewards>());
    EXPECT_TRUE(level == 12 || See(fmt::format("node_{}/buttonTreasure/treasureNew", level + 1))) << level;
  }
  EXPECT_EQ(Crusade().CurrentLevel, 13);
  EXPECT_LT(view.map->GetObject().Position().x, 0);

  const int resets = std::stoi(view.labelLeftTimes->text);
  Tap("buttonResetTimes");
  Tap("buttonYes");
  ASSERT_TRUE(Until([] { return Crusade().CurrentLevel == 1; }));
  Step();
  EXPECT_EQ(view.labelLeftTimes->text, std::to_string(resets - 1));
  EXPECT_FALSE(view.map->Node(3).GetObject().Active());
  EXPECT_GT(view.map->GetObject().Position().x, 0);
}

TEST_F(ChallengeCalls, AChestIsKeptWhenTheMapHasClosedMeanwhile) {
  ViewCrusadeChallenge& view = OpenCrusade();
  WinCrusadeLevel(view);
  AnsweredAfter([&] { Tap("node_1/buttonTreasure"); }, [&] { view.Close(); });
  EXPECT_EQ(Crusade().CurrentLevel, 2);
  ExpectSameAfterLogin();
}

TEST_F(ChallengeCalls, AChestThatIsLeftClosedComesByLetterAtOnce) {
  WinCrusadeLevel(OpenCrusade());
  MailMgr& mails = MailMgr::Instance();
  mails.Run(mails.FetchNewMailFromServer({}));
  ASSERT_TRUE(Until([&] { return mails.HasNewMailInServer == false; }));
  Tap("buttonResetTimes");
  Tap("buttonYes");
  EXPECT_TRUE(Until([&] { return mails.HasNewMailInServer == true; }));
}

TEST_F(ChallengeCalls, TheCrusadeShopOpensAfterTheFirstStart) {
  auto& shop = Open<ViewCrusadeShop>(screen::Crusade{.shop = true});
  EXPECT_TRUE(Until([&] { return shop.counter->ShopId() == 4; }));
  EXPECT_EQ(Crusade().CurrentLevel, 1);
}

}  // namespace
}  // namespace features
