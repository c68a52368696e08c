#include "core/asset_bundle.h"
#include "data/tables/Localization.h"
#include "data/tables/ServerEvents.h"
#include "data/tables/texts_events.h"
#include "engine/widgets/interface.h"
#include "features/events/lovehero/love_hero_page.h"
#include "features/events/lovehero/vadida.h"
#include "features/events/pages/gift_pages.h"
#include "features/events/pages/server_event_page.h"
#include "features/events/promotion/bonus_mgr.h"
#include "features/events/promotion/view_promote_ads.h"
#include "features/events/view_events.h"
#include "features/home/screens.h"
#include "features/rewards/view_rewards.h"
#include "proto/quests.sproto.h"
#include "state/quests/activity_info.h"
#include "tests/features/feature_test.h"
#include "tests/ui/every_view.h"

namespace features {
namespace {

using engine::Scenes, state::GameData, testing::ElementsAre, testing::IsEmpty;
using namespace std::chrono_literals;
using namespace data::ERId;
using EventsPage = screen::Events::Page;

// Marks all events as fetched, because samples have no server to fetch them from.
void KnowAllEvents() {
  for (int type = 1; type <= state::ActivityInfo::TYPE_NUM; ++type) GameData::ActivityInfo.SetDirtyByType(type, false);
}

SAMPLE(ViewEvents, Calendar) { KnowAllEvents(); }
SAMPLE(ViewEvents, Gifts) {
  KnowAllEvents();
  view.TapFirstPurchase();
}
SAMPLE(ViewEvents, Thanks) {
  KnowAllEvents();
  view.GotoFirst50Recharge();
}
SAMPLE(ViewFirstPurchaseTip, NothingEarned) {}
SAMPLE(ViewPromoteAds, Login) { view.SetInfo("1000", true); }
SAMPLE(ViewPromoteAds, Recharge) { view.SetInfo("1001", false); }
SAMPLE(ViewPromoteAds, Inn) { view.SetInfo("1002", false); }

class EventsTest : public FeatureTest {
 protected:
  ViewEvents& Open(const std::string& toggle = "toggleDailyReward") {
    auto& view = static_cast<ViewEvents&>(*Screens::Open(screen::Events{}));
    Pass(1);
    Scenes::Find(toggle)->Get<WidgetEventToggle>()->SetOn(true);
    Pass(0.3f);
    return view;
  }
  void Redeem(const std::string& code) {
    Shown<ViewEvents>()->Run(state::Ask<state::wire::RedeemCode>({.code = code}).Start());
    Pass(1);
  }
  void CloseEverything() {
    ui::ViewManager::CloseAll();
    Pass(0.3f);
  }

  // Moves a finger to and fro on the innkeeper, over so many points.
  void Rub(float seconds, float reach = 20) {
    using Kind = engine::InputEvent::Kind;
    const engine::Vec2 place = engine::Interface::ScreenPlace(*Scenes::Find("vadida_event")).Centre();
    engine::Input::Send({.kind = Kind::Press, .position = place});
    for (int frame = 0; frame * 0.04f < seconds; ++frame) {
      engine::Input::Send({.kind = Kind::Move, .position = place + engine::Vec2(frame % 2 * reach, 0)});
      Step(0.04f);
    }
    engine::Input::Send({.kind = Kind::Release, .position = place});
    Step();
  }

  // Closes the pictures that open one after another, and returns their names. `tick` asks not to see the first one
  // again.
  std::vector<std::string> ClosePictures(bool tick = false) {
    std::vector<std::string> names;
    for (Pass(0.5f); auto* picture = Shown<ViewPromoteAds>(); Pass(1)) {
      if (std::exchange(tick, false)) Tap("buttonNotShow");
      names.push_back(picture->TextureName());
      picture->Close();
    }
    return names;
  }
};

TEST_F(EventsTest, EveryClaimOutlivesARefusalALostCallAndItsScreen) {
  localserver::MoveClockTo(12h);
  LogIn();
  Open();
  Redeem("CHEST");
  LogInAgain();
  const std::pair<const char*, const char*> claims[] = {{"toggleDailyReward", "pageDailyReward/buttonReceive"},
                                                        {"toggleSevenReward", "pageSevenReward/buttonReceive"},
                                                        {"levelReward", "buttonReceive"},
                                                        {"toggleGetEnergy", "meal_1/btnGet"},
                                                        {"toggleFirstPurchase", "buttonFirstPurchaseGet"},
                                                        {"toggleFst50Recharge", "btnGetReward"},
                                                        {"toggleSingleRecharge", "btn_receive"}};
  for (const auto& [toggle, button] : claims) {
    SCOPED_TRACE(toggle);
    ViewEvents& view = Open(toggle);
    const auto held = [] { return std::pair(state::ClientState(), GameData::Player.Energy()); };
    const auto before = held();
    const auto claim = [&, name = button] { Tap(name); };
    Refused(claim);
    Lost(claim);
    EXPECT_THAT(state::Differences(before.first, state::ClientState()), IsEmpty());
    AnsweredAfter(claim, [&] { view.Close(); });
    EXPECT_TRUE(held() != before);
    CloseEverything();
  }
  ExpectSameAfterLogin();
}

// It is winter on the device, whose date is wrong for good, and summer at the fort.
TEST_F(EventsTest, AWrongDateMovesNoMeal) {
  constexpr int64_t Day = 24 * 3600 * engine::Time::TicksPerSecond;
  ticks -= 1500 * Day;
  engine::Time::deviceZone = [summer = ticks + 90 * Day](int64_t utc) { return utc < summer ? 3600 : 7200; };
  localserver::MoveClockTo(13h + 20min);
  LogIn();
  Open("toggleGetEnergy");
  Tap("meal_1/btnGet");
  Pass(1);
  EXPECT_EQ(GameData::GetFreeEnergyState(1), GameData::FreeEnergyState::RECEIVED);
}

TEST_F(EventsTest, AShortcutToAPageThatIsGoneOpensTheCalendar) {
  LogIn();
  Screens::Open(screen::Events{EventsPage::First50Recharge});
  EXPECT_TRUE(See("pageFst50Recharge"));
  CloseEverything();
  GameData::Update(state::wire::ReceiveFirst50RechargeReward::response{});
  Screens::Open(screen::Events{EventsPage::First50Recharge});
  EXPECT_TRUE(See("pageDailyReward"));
  EXPECT_FALSE(Scenes::Find("pageFst50Recharge"));
}

TEST_F(EventsTest, ASmallPurchaseReachesOnlyTheSmallGoal) {
  LogIn();
  Open();
  Redeem("PURSE");
  CloseEverything();
  ViewEvents& view = Open("toggleSingleRecharge");
  const auto rows = [&] { return Scenes::FindAll<WidgetRechargeConsumeRewardItem>(); };
  ASSERT_EQ(rows().size(), 2u);
  const int goal = data::ServerEventsCsvData::GoalFromArray(SERVER_EVENT_BOUGHT_AT_ONCE, 1);
  EXPECT_EQ(rows()[1]->labelNum->text, std::to_string(goal) + Str(LOC_COUNTING_UNIT_CRYSTAL));
  EXPECT_TRUE(rows()[1]->btn_goto->Running());
  EXPECT_TRUE(view.toggleSingleRecharge->IMG_Red_Point->Active());
  Tap("btn_receive");
  Pass(2);
  EXPECT_TRUE(rows()[0]->lab_gotten->Active());
  EXPECT_FALSE(view.toggleSingleRecharge->IMG_Red_Point->Active());
}

TEST_F(EventsTest, AnEventThatIsOverIsFetchedAnewAndItsOddEntriesCostNothing) {
  LogIn();
  ViewEvents& view = Open();
  const auto event = GameData::ActivityInfo.GetActivityInfoByType(1);
  event->endTime = core::TimeUtility::ToServerTime(core::TimeClock::Now()) - 1;
  event->list[1]->conditionData = 0;
  event->list[1]->attachments[0]->id = 987654;
  view.toggleRechargeDaily->SetOn(true);
  const auto* first = Scenes::FindAll<WidgetRechargeConsumeRewardItem>().at(0);
  EXPECT_FALSE(first->items[0]->Running());
  EXPECT_TRUE(first->items[1]->Running());
  Tap("btn_receive");
  EXPECT_EQ(CloseBox(), Str(LOC_EVENT_EXPIRED));
  EXPECT_TRUE(Until([] { return !Scenes::Find("btn_receive"); }));
  EXPECT_FALSE(Shown<ViewRewards>());
}

TEST_F(EventsTest, OnlyRubbingLongEnoughWinsAHeartAndThreeEndTheEvent) {
  LogIn();
  Open("toggleLoveHeroReward");
  for (const auto [seconds, reach] : {std::pair{1.f, 20.f}, {3.f, 0.f}}) {
    Rub(seconds, reach);
    Pass(5);
    EXPECT_EQ(GameData::GetLoveHeroHeart(), 0);
  }
  Refused([&] { Rub(2); });
  for (int day = 1; day <= 3; ++day) {
    Pass(1);
    Rub(2);
    Rub(0.2f);  // a short touch does not take the kiss away
    ASSERT_TRUE(Until([&] { return GameData::GetLoveHeroHeart() == day; }));
    Tap("pageLoveHeroReward/buttonReceive");
    EXPECT_TRUE(Opens<ViewRewards>());
    EXPECT_EQ(Scenes::Find("canSummonTips") != nullptr, day >= 2);
    EXPECT_EQ(Scenes::Find("loveMax") != nullptr, day == 3);
    localserver::MoveClock(24h);
    LogInAgain();
    Open(day < 3 ? "toggleLoveHeroReward" : "toggleDailyReward");
  }
  EXPECT_FALSE(Scenes::Find("toggleLoveHeroReward"));
}

TEST_F(EventsTest, PicturesComeFromTheSecondStartUntilTickedAndTheFixedOnesForAWeek) {
  localserver::MoveClockTo(12h);
  LogIn("regular");
  EXPECT_THAT(ClosePictures(), IsEmpty());
  LogInAgain();
  EXPECT_THAT(ClosePictures(), ElementsAre("1000", "1001", "1002"));
  Tap("buttonEvent");
  EXPECT_TRUE(Opens<ViewEvents>());
  LogInAgain();
  EXPECT_THAT(ClosePictures(true), ElementsAre("1000", "1001", "1002"));
  LogInAgain();
  EXPECT_THAT(ClosePictures(), IsEmpty());
  localserver::MoveClock(6 * 24h);
  LogInAgain();
  EXPECT_THAT(ClosePictures(), ElementsAre("1000", "1001", "1002"));
  localserver::MoveClock(24h);
  LogInAgain();
  EXPECT_THAT(ClosePictures(), ElementsAre("1002"));
}

TEST_F(EventsTest, APatchBringsPicturesButNoChineseOnesInPlaceOfAnEnglishPoster) {
  LogIn();
  const std::string picture = R"(<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40" viewBox="0 0 40 40">
                                 <rect width="40" height="40" fill="#F00"/></svg>)";
  std::map<std::string, std::string> files;
  for (const char* name : {"1000", "1001EN", "summer"})
    files[fmt::format("Assets/Resources/IMG_AD/{}.png", name)] = picture;
  const std::string patch = core::AssetBundle::Write(files);
  core::AssetBundleMgr::Save(patch, core::AssetBundle::Read(patch)->Checksum());
  for (const auto& [name, patched] : {std::pair{"1000", false}, {"1001", true}, {"summer", true}}) {
    auto& view = ui::ViewManager::Show<ViewPromoteAds>();
    view.SetInfo(name, false);
    const engine::Vec2 size = view.textureImage->texture->Size();
    EXPECT_EQ(size.x == size.y, patched) << name;
    EXPECT_EQ(view.textureImage->GetObject().Children().empty(), patched) << name << ": the poster's words";
    Pass(0.5f);
    CloseEverything();
  }
  core::AssetBundleMgr::CheckExpire("");
}

TEST_F(EventsTest, TheServersPicturesSkipOddNamesAndEndAtOneThatIsMarked) {
  LogIn("regular");
  GameData::ActivityInfo.PlayerLoginPictureInfo = {"../Portrait/Lyee", "", "not_there", "marked", "1002"};
  BonusMgr::SetSaveFlag("marked");
  Tap("buttonEvent");
  EXPECT_THAT(ClosePictures(), ElementsAre("1000", "1001", "not_there"));
  EXPECT_TRUE(Opens<ViewEvents>());
}

}  // namespace
}  // namespace features
