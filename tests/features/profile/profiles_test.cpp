// The player's own profile with head and frame, and other players'.
#include "features/heroes/roster/view_hero_detail.h"
#include "features/home/hud/home_hud.h"
#include "features/profile/head_frame.h"
#include "features/profile/player_details.h"
#include "features/profile/player_information.h"
#include "proto/player.sproto.h"
#include "state/guild/guild_data.h"
#include "tests/features/arena/arena_samples.h"
#include "tests/features/feature_test.h"
#include "tests/ui/every_view.h"
#include "ui/items/icons.h"

namespace features {
namespace {

namespace wire = state::wire;
using state::GameData;

wire::PlayerAllHeroesInfo::response SampleCaptain() {
  wire::PlayerAllHeroesInfo::response captain{.playerName = "Wollaston·Wilma",
                                              .playerLevel = 80,
                                              .playerVipLevel = 15,
                                              .playerHead = 1002,
                                              .playerFrame = 2007,
                                              .playerBattlePower = 1234567};
  for (const auto& hero : SampleHeroes(104)) captain.heroes.push_back(hero);
  return captain;
}

wire::PlayerHeadFrame SampleWardrobe() {
  wire::PlayerHeadFrame owned{.headId = 1001, .frameId = 2001};
  for (const int id : {1001, 1003, 1007, 1053}) owned.headList.push_back(proto::Make<wire::PlayerHead>({.id = id}));
  for (const int id : {2001, 2003}) owned.frameList.push_back(proto::Make<wire::PlayerFrame>({.id = id}));
  return owned;
}

SAMPLE(ViewPlayerDetailsInfo, AllHeroes) { view.SetInfo(SampleCaptain(), 7); }
SAMPLE(ViewPlayerDetailsInfo, LineUp) { view.SetInfo(SampleCaptain(), {104, 105, 106, 107, 108}, 7); }
SAMPLE(ViewSetHeadFrame, Heads) { view.SetInfo({.headFrame = proto::Make(SampleWardrobe())}); }
SAMPLE(WidgetUnlockTip, Hero) { view.SetInfo(1005); }
SAMPLE(ViewPlayerInformation, WithoutGuild) {
  GameData::Player.Level = 70;
  GameData::Player.Name = "Wollaston·Wilma";
}

TEST(RepresentativeHero, BreakCountsBeforeLevelBeforeStarsAndTheFirstWinsATie) {
  using Values = std::vector<std::array<int, 3>>;  // promotions, level, stars
  const std::pair<Values, int> cases[] = {{{}, -1},
                                          {{{1, 80, 8}, {2, 1, 1}}, 1},
                                          {{{2, 9, 8}, {2, 10, 1}}, 1},
                                          {{{2, 9, 1}, {2, 9, 2}, {1, 9, 3}}, 1},
                                          {{{0, 0, 0}, {0, 0, 0}}, 0}};
  for (const auto& [values, expected] : cases) {
    HeroBases heroes;
    for (const auto& [brk, lv, evl] : values)
      heroes.push_back(proto::Make<wire::HeroBase>({.id = std::ssize(heroes), .lv = lv, .evl = evl, .brk = brk}));
    const wire::HeroBase* best = CalcPowerestHero(heroes);
    EXPECT_EQ(best ? +best->id : -1, expected);
  }
}

struct Profiles : FeatureTest {
  void SetUp() override { LogIn(); }
  ViewPlayerInformation& OpenCentre() {
    Tap("buttonPlayer");
    EXPECT_TRUE(Opens<ViewPlayerInformation>());
    Pass(1);
    return *Shown<ViewPlayerInformation>();
  }
};

TEST_F(Profiles, OwnedHeroesLeadAndALineUpSumsOnlyItsCells) {
  auto captain = SampleCaptain();
  captain.heroes.push_back(SampleHeroes(-3, 1).front());
  const auto all = HeroCatalogue(captain.heroes);
  EXPECT_EQ(all.at(0).Id, 104);
  EXPECT_EQ(all.at(5).Id, 100);
  EXPECT_FALSE(all.at(5).Has);
  auto& view = ui::ViewManager::Show<ViewPlayerDetailsInfo>();
  view.SetInfo(captain, {106, 104, -3}, 7);
  EXPECT_EQ(view.lineUp->Rows<WidgetLineUpMember>().size(), 2u);
  EXPECT_EQ(view.labelBattlePower->text, "2002");
}

TEST_F(Profiles, AnIconOpensItsHeroOnlyWhileItKnowsTheOwner) {
  HomeHUD::Instance().Run(ViewPlayerDetailsInfo::Open(GameData::Player.Id));
  ASSERT_TRUE(Opens<ViewPlayerDetailsInfo>());
  const auto icons = Shown<ViewPlayerDetailsInfo>()->heroIconGrid->Rows<WidgetArenaHeroInfo>();
  icons[1]->SetInfo(*GameData::GetHeroes().front(), 0);
  icons[1]->buttonIcon->Click();
  icons.back()->buttonIcon->Click();  // a hero whom the player does not own
  Pass(1);
  Refused([&] { icons[0]->buttonIcon->Click(); });
  EXPECT_FALSE(Shown<ViewHeroDetailInfomation>());
  icons[0]->buttonIcon->Click();
  EXPECT_TRUE(Opens<ViewHeroDetailInfomation>());

  icons[2]->SetInfo(*SampleHeroes(-3, 1).front(), 7);
  EXPECT_FALSE(icons[2]->GetObject().ActiveSelf());
}

TEST_F(Profiles, TheCentreForgetsAGuildThatHasDroppedThePlayer) {
  const std::string none = Str(data::ERId::LOC_PAN_KNIGHTS_INFORMATION_GUILD_NONE);
  EXPECT_THAT(OpenCentre().labelGuildName->text, testing::Not(testing::AnyOf("", none)));
  Shown<ViewPlayerInformation>()->Close();
  ASSERT_TRUE(Closes<ViewPlayerInformation>());
  server->game.faults.error = net::NOT_IN_GUILD;
  EXPECT_EQ(OpenCentre().labelGuildName->text, none);
  EXPECT_EQ(GameData::GuildData.Id, 0);
}

TEST_F(Profiles, EarnedHeadsComeFirstExceptAmongTheEverydayOnes) {
  using Choice = HeadFrameChoices::Choice;
  const HeadFrameChoices choices(SampleWardrobe());
  EXPECT_EQ(choices.normalHeads.at(1), (Choice{1002, false}));
  EXPECT_EQ(choices.heroHeads.at(0), (Choice{1007, true}));
  EXPECT_EQ(choices.heroHeads.at(1), (Choice{1005, false}));
  EXPECT_EQ(choices.specialHeads.at(0), (Choice{1053, true}));
  EXPECT_EQ(choices.lockedFrames.at(0), (Choice{2002, false}));
}

TEST_F(Profiles, AHeadIsWornOnlyAfterTheServerHasAgreed) {
  OpenCentre();
  Refused([&] { Tap("buttonHead"); });
  Tap("buttonHead");
  ASSERT_TRUE(Closes<ViewPlayerInformation>());
  const int worn = GameData::GetPlayerHead();
  const auto choose = [&] { Tap("head_1003"); };
  Refused(choose);
  Lost(choose);
  EXPECT_EQ(GameData::GetPlayerHead(), worn);
  EXPECT_TRUE(See(fmt::format("head_{}/spriteSelected", worn)));
  AnsweredAfter(choose, [] { Shown<ViewSetHeadFrame>()->Close(); });
  EXPECT_EQ(HomeHUD::Instance().spriteHeadIcon->name, ui::UIHelper::GetPlayerHead(1003));
  LogInAgain();
  EXPECT_EQ(GameData::GetPlayerHead(), 1003);
}

TEST_F(Profiles, ALockedHeadTellsHowItIsEarned) {
  auto& view = ui::ViewManager::Show<ViewSetHeadFrame>();
  view.SetInfo({.headFrame = proto::Make(SampleWardrobe())});
  Pass(0.5f);
  Tap("head_1005");
  EXPECT_TRUE(Opens<WidgetUnlockTip>());
  EXPECT_NE(GameData::GetPlayerHead(), 1005);
}

}  // namespace
}  // namespace features
