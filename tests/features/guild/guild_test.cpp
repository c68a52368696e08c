// The guild's screens against the local server.
#include "data/tables/Item.h"
#include "data/tables/Shop.h"
#include "features/guild/main/guild_errors.h"
#include "features/guild/main/guild_rules.h"
#include "features/guild/main/member_card_actions.h"
#include "features/guild/main/view_guild.h"
#include "features/guild/main/view_guild_none.h"
#include "features/guild/panels/guild_members.h"
#include "features/guild/panels/guild_panels.h"
#include "features/guild/panels/guild_sign.h"
#include "features/guild/shop/view_guild_shop.h"
#include "features/home/hud/home_hud.h"
#include "features/rewards/view_rewards.h"
#include "proto/guild_arena.sproto.h"
#include "proto/guild_team.sproto.h"
#include "state/guild/guild_data.h"
#include "state/guild/guild_team_data.h"
#include "tests/features/feature_test.h"
#include "ui/boxes/message_box.h"
#include "ui/input/player_input_handler.h"

namespace features {
namespace {

using namespace data::ERId;
using state::GameData;
using testing::HasSubstr;
using ui::ViewManager;

class GuildTest : public FeatureTest {
 protected:
  template <class View = ViewGuild>
  View& Enter() {
    HomeHUD::Find()->OnTapGuild();
    EXPECT_TRUE(Opens<View>());
    Settle();
    return *Shown<View>();
  }
  void Settle() {
    Pass(0.6f);
    ExpectInput();
  }
  // The list's first row is the leader's.
  void OpenMember(size_t row) {
    Shown<ViewGuild>()->gridMember->Rows<WidgetGuildMemberInfo>().at(row)->buttonInfo->Click();
    Settle();
  }
  void Agree(std::string_view button) {
    Tap(button);
    Tap("buttonYes");
    Settle();
  }
  void JoinLastGuild() {
    Enter<ViewGuildNone>().gridJoin->Rows<WidgetGuildJoinUnit>().back()->buttonJoin->Click();
    ASSERT_TRUE(Opens<ViewGuild>());
  }
  ViewGuildShop& OpenShop(GuildArenaInfo arena) {
    ViewManager::Show<ViewGuildShop>().SetInfo(std::move(arena));
    Settle();
    return *Shown<ViewGuildShop>();
  }
  void ChooseFirstGoods() {
    Shown<ViewGuildShop>()->shop->chosen.Raise(shop_rules::GuildSlots(GuildShopGoodsType::Infantry).at(0));
    Settle();
  }
  static GuildArenaInfo Purse(int64_t coins) {
    return proto::Make<state::wire::GetGuildArenaInfo::response>({.myCoin = coins});
  }
  void ExpectToEndAtHome(int message) {
    ASSERT_TRUE(Until([&] { return Seen().find(Str(message)) != std::string::npos; })) << Seen();
    EXPECT_FALSE(GameData::HasGuild());
    Settle();
    ViewManager::GetViews<ui::MessageBox>().back()->buttonOk->Click();
    EXPECT_TRUE(Until([] { return ViewManager::GetAllViews().empty() && !guild::IsBeingForcedOut(); })) << Seen();
    ExpectInput();
    EXPECT_TRUE(ui::PlayerInputHandler::Instance().isActive);
  }
};

TEST_F(GuildTest, FoundingChecksTheNameAndPaysOnce) {
  LogIn("guildless");
  ViewGuildNone& view = Enter<ViewGuildNone>();
  view.toggleCreat->SetOn(true);
  Type("uiInputName", "A B");
  Tap("buttonCreat");
  EXPECT_THAT(Seen(), HasSubstr(Str(LOC_NAME_LIMIT_ILLEGAL)));
  Type("uiInputName", "Tinsmiths");
  view.picker->gridIcon->Rows<WidgetGuildIcon>().at(6)->toggleIcon->SetOn(true);
  Refused([&] { Tap("buttonCreat"); });
  Lost([&] { Tap("buttonCreat"); });
  const int gems = GameData::Player.Gem;
  Tap("buttonCreat");
  ASSERT_TRUE(Opens<ViewGuild>());
  EXPECT_EQ(Shown<ViewGuild>()->banner->spriteIcon->name, "icon_Clan07");
  EXPECT_EQ(GameData::Player.Gem, gems - guild::GemsToFound);
  ExpectSameAfterLogin();
}

TEST_F(GuildTest, AFailedListIsAskedForAgainAndAJoinOutlivesTheView) {
  LogIn("guildless");
  Refused([] { HomeHUD::Find()->OnTapGuild(); });
  ViewGuildNone& view = *Shown<ViewGuildNone>();
  view.toggleSearch->SetOn(true);
  view.toggleJoin->SetOn(true);
  Settle();
  const auto rows = view.gridJoin->Rows<WidgetGuildJoinUnit>();
  ASSERT_GT(rows.size(), 1u);
  rows[0]->buttonJoin->Click();
  EXPECT_THAT(Seen(), HasSubstr(Str(LOC_GUILD_PROMPT_MAX)));
  AnsweredAfter([&] { rows[1]->buttonJoin->Click(); }, [&] { view.Close(); });
  EXPECT_TRUE(GameData::HasGuild());
  ExpectSameAfterLogin();
}

TEST_F(GuildTest, ALeaderKicksHandsOverAndLeaves) {
  LogIn();
  ViewGuild& hall = Enter();
  const auto members = [&] { return hall.gridMember->Rows<WidgetGuildMemberInfo>().size(); };
  const size_t before = members();
  OpenMember(1);
  server->game.faults.error = 120;
  Agree("buttonKickOut");
  server->game.faults = {};
  EXPECT_THAT(Seen(), HasSubstr(Str(LOC_GUILD_OPERATION_ERROR)));
  EXPECT_EQ(members(), before);
  OpenMember(1);
  Agree("buttonKickOut");
  EXPECT_EQ(members(), before - 1);

  OpenMember(1);
  Tap("buttonGiveGuild");
  Lost([&] { Tap("buttonYes"); });
  Agree("buttonGiveGuild");
  EXPECT_FALSE(hall.buttonSetting->GetObject().ActiveSelf());
  OpenMember(1);
  Tap("buttonDownLeaderDisable");
  EXPECT_THAT(Seen(), HasSubstr(data::Loc::Str(LOC_GUILD_LOG_IMPEACH_FAILURE_PROMPT, 14)));

  OpenMember(0);
  server->game.faults.error = net::SERVER_ERROR;  // the teams can't be fetched; the question comes all the same
  Tap("buttonLeaveGuild");
  ASSERT_TRUE(Opens<ui::MessageBox>());
  server->game.faults = {};
  Tap("buttonYes");
  EXPECT_TRUE(Closes<ViewGuild>());
  EXPECT_FALSE(GameData::HasGuild());
}

TEST_F(GuildTest, AMemberTakesOverFromALeaderWhoStaysAway) {
  LogIn("guildless");
  JoinLastGuild();
  EXPECT_FALSE(engine::Scenes::Find("buttonSetting"));
  OpenMember(0);
  Agree("buttonDownLeader");
  Tap("buttonSetting");
  Agree("buttonDesmissedGuild");
  EXPECT_FALSE(Shown<ViewGuild>());
  EXPECT_FALSE(GameData::HasGuild());
}

TEST_F(GuildTest, SettingsChangeTheHallOnlyOnceTheyAreAccepted) {
  LogIn();
  ViewGuild& hall = Enter();
  Tap("buttonSetting");
  Type("inputAnnouncement", "Soup at six");
  Tap("buttonVerifyLeft");
  Refused([&] { Tap("guildSetting/buttonConfirm"); });
  Lost([&] { Tap("guildSetting/buttonConfirm"); });
  EXPECT_NE(hall.labelAnnouncement->text, "Soup at six");
  Tap("guildSetting/buttonConfirm");
  Tap("buttonSetting");
  Tap("guildSetting/buttonConfirm");  // with the motto untouched
  Tap("guildMain/buttonClose");
  ASSERT_TRUE(Closes<ViewGuild>());
  EXPECT_EQ(Enter().labelAnnouncement->text, "Soup at six");
  Tap("buttonGuildLog");
  Settle();
  const std::string line = data::Loc::Str(LOC_GUILD_LOG_NOTALLOW, Str(LOC_GUILDROLE_ROLE_1) + " Marla");
  EXPECT_THAT(Seen(), HasSubstr(line));
}

TEST_F(GuildTest, ASignatureCountsAlsoWhenTheHallHasClosed) {
  LogIn();
  ViewGuild& hall = Enter();
  Tap("buttonRewardSign");
  Tap("box4/ButtonBox");
  ASSERT_TRUE(Opens<ViewRewardsPreview>());
  Shown<ViewRewardsPreview>()->Close();
  Refused([&] { Tap("buttonSign"); });
  Lost([&] { Tap("buttonSign"); });
  const auto flag = [] {
    return core::VellSave::GetSaveObj(core::VellSave::GAME_SAVE).GetString("Vell_Save_Guild_Sign_Flag");
  };
  EXPECT_EQ(flag(), "");
  AnsweredAfter([&] { Tap("buttonSign"); }, [&] { hall.Close(); });
  EXPECT_EQ(flag(), core::TimeClock::CurrentDateString());
  EXPECT_FALSE(Enter().redHintSign->ActiveSelf());
  ExpectSameAfterLogin();
}

TEST_F(GuildTest, TheShopCorrectsItsCoinsAndThenSells) {
  LogIn();
  Enter();
  const GuildArenaInfo arena = Purse(999999);
  OpenShop(arena);
  ChooseFirstGoods();
  const ShopSlot slot = shop_rules::GuildSlots(GuildShopGoodsType::Infantry).at(0);
  const auto buy = [] { Shown<ViewGuildItemBuy>()->buttonConfirm->Click(); };
  Refused(buy);
  Lost(buy);
  buy();
  Settle();
  EXPECT_THAT(Seen(), HasSubstr(Str(LOC_PAN_GUILD_BATTLE_CURRENCY_CHANGE)));
  const int64_t coins = arena->myCoin;
  ASSERT_GE(coins, +slot->price);
  ASSERT_LT(coins, 999999);
  buy();
  ASSERT_TRUE(Opens<ViewRewards>());
  EXPECT_EQ(+arena->myCoin, coins - slot->price);
  EXPECT_EQ(+slot->buyCount, 1);
  EXPECT_EQ(Shown<ViewGuildShop>()->shop->labelCoinNum->text, std::to_string(+arena->myCoin));
  ExpectSameAfterLogin();
}

TEST_F(GuildTest, AMemberCardAsksBeforeLeavingAnEstablishedTeam) {
  LogIn();
  Enter();
  state::GuildTeamData& teams = GameData::GetGuildCurrentTeamData();
  teams.MyselfInfo = proto::Make<state::wire::GuildTeamInfo>(
      {.hasTeam = true, .team = proto::Make<state::wire::GuildTeam>({.isEstablish = true})});
  auto& card = engine::Object::Make("card").Add<WidgetMemberCardActions>();
  int quits = 0;
  card.quitTeam.Set(&card, [&] { ++quits; });
  card.Run(card.OnTapQuit());
  EXPECT_THAT(Seen(), HasSubstr(Str(LOC_PAN_GUILD_TEAM_LEAVE_NOTICE)));
  Refused([&] { Tap("buttonYes"); });
  EXPECT_EQ(quits, 0);
  EXPECT_TRUE(teams.HasMyTeam());
}

TEST_F(GuildTest, BeingRemovedEndsAtHomeWhateverIsOpenOrMoving) {
  LogIn();
  const int64_t guildId = GameData::GuildData.Id;
  const auto tap = [this](const char* button) { return [=, this] { Tap(button); }; };
  const Action doings[] = {[] {},
                           tap("buttonSetting"),
                           tap("buttonGuildLog"),
                           tap("buttonGuildList"),
                           tap("buttonRewardSign"),
                           tap("buttonGuildArena"),
                           tap("buttonBattleBoss"),
                           [&] {
                             OpenMember(1);
                             Tap("buttonKickOut");
                           },
                           [&] {
                             Tap("buttonRewardSign");
                             Tap("buttonSign");
                           },
                           [&] {
                             OpenShop(Purse(5));
                             ChooseFirstGoods();
                             Shown<ViewGuild>()->Show(false);  // hidden, as while the guild arena is open
                           }};
  for (const Action& doing : doings) {
    SCOPED_TRACE(&doing - doings);
    GameData::UpdateGuildId(guildId);  // the server only claims his removal, and still has him as a member
    Enter();
    doing();
    Step();
    Step();
    server->game.Push(guild::NotifyNoGuild);
    ExpectToEndAtHome(LOC_GUILD_OPERATION_ERROR_TEAM_1);
  }
}

TEST_F(GuildTest, ACallThatFindsTheGuildGoneEndsAtHomeAfterOneBox) {
  LogIn();
  Enter();
  server->game.faults.error = net::NOT_IN_GUILD;
  Tap("buttonGuildLog");
  Settle();
  server->game.faults = {};
  server->game.Push(guild::NotifyNoGuild);
  Settle();
  EXPECT_EQ(ViewManager::GetViews<ui::MessageBox>().size(), 1u);
  ExpectToEndAtHome(LOC_GUILD_OPERATION_ERROR_TEAM_3);
}

TEST_F(GuildTest, TheBoxWaitsForAnAnimationThatHoldsTheInput) {
  LogIn();
  Enter();
  engine::InputLock roll;
  server->game.Push(guild::NotifyNoGuild);
  Pass(2);
  EXPECT_TRUE(guild::IsBeingForcedOut());
  EXPECT_FALSE(Shown<ui::MessageBox>());
  roll.Release();
  ExpectToEndAtHome(LOC_GUILD_OPERATION_ERROR_TEAM_1);
}

TEST_F(GuildTest, BeingRemovedAtHomeOnlyEndsTheMembership) {
  LogIn();
  server->game.Push(guild::NotifyNoGuild);
  Settle();
  EXPECT_FALSE(GameData::HasGuild());
  EXPECT_TRUE(ViewManager::GetAllViews().empty());
}

}  // namespace
}  // namespace features
