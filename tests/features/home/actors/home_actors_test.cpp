// Who visits the base, what a tap on him does, and how the townsfolk go about their day.
#include <map>

#include "core/save_store.h"
#include "data/tables/HomePatrolHeroDialog.h"
#include "data/tables/texts_home.h"
#include "engine/base/random.h"
#include "features/home/actors/patrol_choice.h"
#include "features/home/actors/patrol_hero.h"
#include "features/home/actors/townsfolk.h"
#include "features/home/actors/workers.h"
#include "proto/player.sproto.h"
#include "tests/features/home/home_test.h"

namespace features {
namespace {

using engine::Scenes;
using state::GameData;
using Ids = std::vector<std::int64_t>;

Ids IdsUpTo(int last) {
  Ids ids;
  for (int id = 1; id <= last; ++id) ids.push_back(id);
  return ids;
}

// The choice is random but its numbers are not, so each case runs with twenty seeds and has to
// give the same counts of new and returning walkers.
TEST(PatrolChoice, MixesNewFacesWithThoseOfTheLastVisit) {
  // The first five members are the input; fresh and kept are the expected numbers of walkers from
  // outside and from inside the previous list.
  struct Case {
    int players;
    Ids previous, seen;
    int allNum, newNum;
    long fresh, kept;
  };
  // With nobody to keep, new faces fill up to allNum, as far as there are players: 20 players give
  // 6, but 2 give only 2. A newNum above allNum wins, so 3 and 5 give 5 walkers. In the last case
  // 8 of 10 have been seen, so only 9 and 10 are fresh, although newNum is 5.
  const Case cases[] = {{0, {}, {}, 4, 2, 0, 0},          {2, {}, {}, 5, 0, 2, 0},
                        {20, {}, {}, 6, 1, 6, 0},         {20, {1, 2, 3, 4, 5}, {1, 2, 3, 4, 5}, 4, 1, 1, 3},
                        {20, {1, 2}, {1, 2}, 3, 5, 5, 0}, {20, {1, 99}, {1, 99}, 6, 1, 1, 1},  // 99 has left the list
                        {10, {1}, IdsUpTo(8), 6, 5, 2, 1}};
  for (const Case& c : cases)
    for (uint64_t seed = 0; seed < 20; ++seed) {
      engine::Random::Seed(seed);
      state::PatrolHeroSaveData memory{.PatrolingPlayerId = c.previous, .PatroledPlayerId = c.seen};
      ChooseWalkers(IdsUpTo(c.players), c.allNum, c.newNum, memory);
      // The list is read as a set, so a player chosen twice makes the total below too small.
      const std::set walkers(memory.PatrolingPlayerId.begin(), memory.PatrolingPlayerId.end());
      const auto among = [&](const Ids& ids) {
        return std::ranges::count_if(ids, [&](auto id) { return walkers.contains(id); });
      };
      EXPECT_EQ(long(walkers.size()), c.fresh + c.kept) << &c - cases;
      EXPECT_EQ(among(c.previous), c.kept) << &c - cases;
      // The previous walkers are among the seen ones in each case, so an equal count proves that
      // no seen player was passed off as a new face.
      EXPECT_EQ(among(c.seen), c.kept) << &c - cases;
    }
}

TEST(PatrolChoice, AllMayComeAgainOnceMoreThanNineInTenHave) {
  // One walker is chosen from 20 players. It turns 17 seen into 18, exactly nine in ten, and the
  // list stays; it turns 18 into 19, which is above the limit, and the list is emptied.
  for (const auto& [seen, remembered] : {std::pair(17, 18u), {18, 0u}}) {
    state::PatrolHeroSaveData memory{.PatroledPlayerId = IdsUpTo(seen)};
    ChooseWalkers(IdsUpTo(20), 1, 0, memory);
    EXPECT_EQ(memory.PatroledPlayerId.size(), remembered);
  }
}

TEST(PatrolChoice, GivesNoRouteWhenAllAreTaken) {
  // Only index 1 is free here, so the result does not depend on chance. Without a free index the
  // result is empty, also when there are no routes at all.
  EXPECT_EQ(GetOnlyIndex({0, 2}, 3), 1);
  EXPECT_FALSE(GetOnlyIndex({0, 1, 2}, 3));
  EXPECT_FALSE(GetOnlyIndex({}, 0));
}

struct HomeActors : HomeTest {
  void SetUp() override {
    // The seed is set before the login, so that what is drawn at random while the base is built is
    // the same in each run.
    engine::Random::Seed(3);
    LogIn();
  }
  static std::vector<PatrolHero*> Visitors() { return Scenes::FindAll<PatrolHero>(true); }
  // Picks the first visitor whose HasReward equals the argument. If there is none, the search ends
  // one past the last and at() throws, so a test stops here instead of using a bad pointer.
  static PatrolHero& Visitor(bool present) {
    const auto all = Visitors();
    return *all.at(size_t(std::ranges::find(all, present, &PatrolHero::HasReward) - all.begin()));
  }
  static core::VellSaveObject& Stored() { return core::VellSave::GetSaveObj(core::VellSave::PATROL_SAVE); }
};

TEST_F(HomeActors, APresentIsGivenOnceAndSurvivesFailedClaims) {
  PatrolHero& hero = Visitor(true);
  // A refused claim has to leave the present with the visitor, so that it can be claimed again.
  Refused([&] { hero.OnTap(); });
  EXPECT_TRUE(hero.HasReward);
  // The second tap comes before the first claim has been waited for. The count of 1 further down
  // shows that both together claim a single present.
  hero.OnTap();
  hero.OnTap();
  ASSERT_TRUE(Until([&] { return !hero.HasReward; }));
  EXPECT_FALSE(hero.IsWalking());
  EXPECT_TRUE(Until([&] { return hero.IsWalking(); })) << "he walks on";
  EXPECT_EQ(GameData::GetHomeClaimPromotePlayerRewardCount(), 1);
  EXPECT_EQ(Hud().labelGold->amount->text, std::to_string(GameData::Player.Gold));

  // The present is handed back by hand to try the other failure, a lost claim. After it one more
  // tap has to clear the present, and the state has to match what a new login brings.
  hero.HasReward = true;
  Lost([&] { hero.OnTap(); });
  hero.OnTap();
  EXPECT_TRUE(Until([&] { return !hero.HasReward; }));
  ExpectSameAfterLogin();
}

TEST_F(HomeActors, TheTwentyFirstPresentOfADayStaysWithItsBearer) {
  // Twenty claims are entered the way a server's answer would do it, so the tap below is the
  // twenty-first.
  GameData::Update(state::wire::HomeClaimPromotePlayerReward::response{.claimPromotePlayerRewardCount = 20});
  PatrolHero& hero = Visitor(true);
  hero.OnTap();
  Pass(1);
  EXPECT_TRUE(hero.HasReward);
  EXPECT_THAT(Seen(), testing::HasSubstr(Str(data::ERId::LOC_HOME_SHOW_REWARD_LIMIT)));
}

TEST_F(HomeActors, AVisitorWithoutAPresentShowsHisPlayer) {
  const auto asked = Blank<screen::PlayerDetails>("player");
  PatrolHero& hero = Visitor(false);
  hero.OnTap();
  EXPECT_THAT(TakeOpened(), testing::ElementsAre("player"));
  // Only the end is compared, so the label may carry something in front of the player's name.
  EXPECT_THAT(hero.Bubble().labelName->text, testing::EndsWith(std::string(asked->player->playerName)));
}

// Something lies over a remark, or the other way round.
bool IsRemarkCovered() {
  // Bounds are taken relative to the parent of each bubble, which makes them comparable as long as
  // the bubbles share that parent.
  std::vector<engine::Rect> remarks, presents;
  for (const WidgetHomePlayerChat* bubble : Scenes::FindAll<WidgetHomePlayerChat>()) {
    engine::Object* hud = bubble->GetObject().Parent();
    if (bubble->chat->Running()) remarks.push_back(engine::BoundsBelow(bubble->chat->GetObject(), hud));
    if (bubble->reward->Running()) presents.push_back(engine::BoundsBelow(bubble->reward->GetObject(), hud));
  }
  for (auto remark = remarks.begin(); remark != remarks.end(); ++remark) {
    const auto touches = [&](const engine::Rect& other) {
      const engine::Rect shared = Overlap(*remark, other);
      return shared.Width() > 4 && shared.Height() > 4;  // the rims are shadow
    };
    // A remark is compared with the presents and only with the remarks after it, so each pair is
    // tested once and no remark is tested against itself.
    if (std::ranges::any_of(presents, touches) || std::any_of(remark + 1, remarks.end(), touches)) return true;
  }
  return false;
}

TEST_F(HomeActors, VisitorsShowWhatTheyBringAndAreHeard) {
  // The visit is sampled every 0.1 s, and each sample in which a condition holds adds 0.1 to its
  // sum. The sums are therefore seconds and can be compared with each other.
  constexpr float Pace = 0.1f, Visit = 45;  // seconds
  for (const auto& [width, height] : {std::pair(1024, 768), {1600, 720}, {1136, 640}}) {
    engine::Window::Resize(width, height);
    ComeHome();
    float presents = 0, presentsSeen = 0, covered = 0, names = 0, namesSeen = 0;
    std::map<PatrolHero*, float> remarks;  // how long each has been seen
    for (float time = 0; time < Visit; time += Pace) {
      Step(Pace);
      covered += IsRemarkCovered() ? Pace : 0;
      for (PatrolHero* hero : Visitors()) {
        const WidgetHomePlayerChat& bubble = hero->Bubble();
        names += hero->IsWalking() ? Pace : 0;
        namesSeen += bubble.labelName->SeenAlpha() > 0.5f ? Pace : 0;
        if (bubble.chat->Running()) {
          remarks[hero] += bubble.labelChat->SeenAlpha() > 0.5f ? Pace : 0;
        } else if (remarks.contains(hero)) {
          // A remark is judged when its bubble stops running. Its entry is then erased, so that
          // the visitor's next remark starts again from zero.
          EXPECT_GT(remarks[hero], 5) << width << " of 7 s";
          remarks.erase(hero);
        }
        // Only walking visitors with a present count from here on; the one who stands still after
        // a tap would distort the share.
        if (!hero->HasReward || !hero->IsWalking()) continue;
        presents += Pace;
        presentsSeen += bubble.buttonReward->GetObject().GetBelow<engine::Sprite>()->SeenAlpha() > 0.5f ? Pace : 0;
      }
    }
    EXPECT_GT(presentsSeen, presents / 2) << width << ": only panels of the HUD may hide one";
    EXPECT_LT(covered, 2) << width;
    EXPECT_GT(namesSeen, names / 3) << width;
  }
}

TEST_F(HomeActors, ASignGivesWayToARemark) {
  const Building& building = *HomeManager::Instance().GetBuilding(Building::Type::Battle);
  const engine::Label& sign = *building.Tag()->labelName;
  engine::Object& speaker = engine::Object::Make("speaker");
  // The speaker stands at the point of the building's name, so the remark is sure to meet the
  // sign.
  speaker.SetWorldPosition(building.namePos->WorldPosition());
  WidgetHomePlayerChat& bubble = WidgetHomePlayerChat::Over(speaker, -2);
  // HasRoomForRemark only advises. ShowChat below still shows the remark in this place, which is
  // what lets the test watch the sign fade.
  EXPECT_FALSE(bubble.HasRoomForRemark({})) << "nobody hides the way to the campaign by himself";
  bubble.ShowChat("Is this the way to the war?", 2);
  Pass(0.5f);
  EXPECT_EQ(bubble.labelChat->SeenAlpha(), 1);
  EXPECT_EQ(sign.SeenAlpha(), 0);
  // Together with the half second above this makes 2.5 s, longer than the 2 s of the remark, so
  // the sign has to be back in full.
  Pass(2);
  EXPECT_FALSE(bubble.labelChat->Running());
  EXPECT_EQ(sign.SeenAlpha(), 1);
}

TEST_F(HomeActors, APresentPassesBehindASign) {
  const Building& building = BuildingOf(Building::Type::Arena);
  engine::Object& sign = building.Tag()->button->GetObject();
  engine::Object& bearer = engine::Object::Make("bearer");
  bearer.SetWorldPosition(building.namePos->WorldPosition());
  WidgetHomePlayerChat& bubble = WidgetHomePlayerChat::Over(bearer, -2);
  bubble.ShowReward({});
  Pass(0.5f);
  // The place is read while the sign is active and used for both checks. With the sign switched
  // off, the same spot finds the present, which proves that it lay behind the sign and not beside
  // it.
  const engine::Vec2 place = engine::Interface::ScreenPlace(sign).Centre();
  const auto touched = [&] { return engine::Interface::At(engine::Interface::FromScreen(place)); };
  EXPECT_EQ(touched(), &sign);
  sign.SetActive(false);
  EXPECT_EQ(touched(), &bubble.buttonReward->GetObject());
}

TEST_F(HomeActors, ThanksAreHeardWholeAndHideNoWayToTheCampaign) {
  const engine::Label& sign = *BuildingOf(Building::Type::Battle).Tag()->labelName;
  std::set<std::string> heard;
  std::map<PatrolHero*, std::string> speaking;
  for (float time = 0; time < 60; time += 0.2f) {
    Step(0.2f);
    EXPECT_EQ(sign.SeenAlpha(), 1) << time;
    for (PatrolHero* hero : Visitors()) {
      const std::string& text = hero->Bubble().labelChat->text;
      heard.insert(text);
      if (hero->Bubble().chat->Running()) {
        // try_emplace keeps the text with which a remark began, so a different text while the
        // bubble is still running fails. The entry goes once the bubble is silent.
        EXPECT_EQ(speaking.try_emplace(hero, text).first->second, text) << "nobody interrupts himself";
        continue;
      }
      speaking.erase(hero);
      if (!hero->IsWalking()) continue;
      // Each silent walker gets a new present and is tapped at once, which provokes as many thanks
      // as possible within the minute.
      hero->HasReward = true;
      hero->OnTap();
    }
  }
  const auto& thanks = data::HomePatrolHeroDialogCsvData::TextArray(data::ERId::PATROL_HERO_REWARD);
  EXPECT_TRUE(std::ranges::any_of(thanks, [&](int text) { return heard.contains(Str(text)); }));
}

// While a lesson points at something, nobody speaks.
TEST_F(HomeActors, ThanksComeSoonOrNotAtAll) {
  const auto& thanks = data::HomePatrolHeroDialogCsvData::TextArray(data::ERId::PATROL_HERO_REWARD);
  // The lesson is timed from the moment the visitor walks on. Thanks held back for 3 s still come
  // within the second that follows; after 7 s they are dropped. The limit lies somewhere between.
  for (const auto& [lesson, isThanked] : {std::pair{3.0f, true}, {7.0f, false}}) {
    ComeHome();
    PatrolHero& hero = Visitor(true);
    // The lesson has to be showing before the tap, or the thanks could be spoken at once.
    guide->showing = true;
    hero.OnTap();
    ASSERT_TRUE(Until([&] { return !hero.HasReward && hero.IsWalking(); }));
    Pass(lesson);
    guide->showing = false;
    Pass(1);
    const std::string& said = hero.Bubble().labelChat->text;
    EXPECT_EQ(std::ranges::any_of(thanks, [&](int text) { return said == Str(text); }), isThanked) << lesson;
  }
}

TEST_F(HomeActors, ThePedlarIsHeardBesideTheShopThatIsStillLocked) {
  Become(3, {104});
  for (const auto& [width, height] : {std::pair(1024, 768), {1600, 720}, {1136, 640}}) {
    engine::Window::Resize(width, height);
    ComeHome();
    ComeHome();  // the first time he may still be on his way
    const std::string hello = Str(data::ERId::LOC_HOME_MERCHANT_HELLO);
    EXPECT_TRUE(Until([&] {
      return std::ranges::any_of(Scenes::FindAll<WidgetHomePlayerChat>(), [&](WidgetHomePlayerChat* bubble) {
        // The text alone proves nothing, as a faded label keeps it; the greeting has to be fully
        // visible as well.
        return bubble->labelChat->text == hello && bubble->labelChat->SeenAlpha() == 1;
      });
    })) << width;
  }
}

TEST_F(HomeActors, TheListOfVisitorsIsKeptForADay) {
  // Only the list is spoilt, while the stored time still holds. Nothing is fetched, and so nobody
  // comes.
  Stored().SetString("PatrolHeroesData", "not Base64");
  ComeHome();
  EXPECT_TRUE(Visitors().empty());
  Stored().SetString("PatrolSaveData", "{");
  ComeHome();
  EXPECT_GE(Visitors().size(), 3u) << "an unreadable time asks the server";

  const auto fetched = state::PatrolHeroSaveData::Load().GetDataFromServerTime;
  // 23 hours keep the stored list even across a login. The 3660 s added below make 24 hours and
  // one minute, and the next visit fetches again.
  ticks += 23 * 3600 * engine::Time::TicksPerSecond;
  LogInAgain();
  EXPECT_EQ(state::PatrolHeroSaveData::Load().GetDataFromServerTime, fetched);
  ticks += 3660 * engine::Time::TicksPerSecond;
  ComeHome();
  EXPECT_GT(state::PatrolHeroSaveData::Load().GetDataFromServerTime, fetched);
}

TEST_F(HomeActors, NobodyVisitsANewcomerOrWithAnUnknownHero) {
  const auto guest = proto::Make<state::wire::HomePromotePlayerInfo>();
  EXPECT_FALSE(PatrolHero::Make(guest, true, HomeManager::Instance().GetObject()));
  Become(3, {104});
  ComeHome();
  EXPECT_TRUE(Visitors().empty());
}

TEST_F(HomeActors, TheBaseGoesOnLiving) {
  EXPECT_TRUE(Merchant::walking);
  ComeHome();
  EXPECT_FALSE(Merchant::walking) << "he walks in only once";
  const auto miners = Scenes::FindAll<MineWorker>();
  // One trip is enough to make a miner rest, so that resting is seen within the 180 s simulated
  // here.
  for (MineWorker* miner : miners) miner->minTrips = miner->maxTrips = 1;
  const size_t visitors = Visitors().size();
  std::set<MineWorker*> rested;
  bool spoken = false;
  for (int step = 0; step < 600; ++step) {
    Step(0.3f);
    for (MineWorker* miner : miners)
      if (miner->IsResting()) rested.insert(miner);
    // At least one miner has to be at work in each step. The check also fails if there are no
    // miners, since all_of is true for an empty list.
    ASSERT_FALSE(std::ranges::all_of(miners, &MineWorker::IsResting));
    // A walk point holds one actor at most, so two of them never stand in the same place.
    for (const WalkPoint* point : Scenes::FindAll<WalkPoint>()) ASSERT_LE(point->GetActorCount(), 1);
    for (const PatrolHero* hero : Visitors()) {
      spoken |= hero->Bubble().chat->Running();
      ASSERT_EQ(hero->Bubble().reward->GetObject().ActiveSelf(), hero->HasReward);
    }
  }
  EXPECT_FALSE(rested.empty());
  EXPECT_TRUE(spoken);
  EXPECT_EQ(Visitors().size(), visitors);
  EXPECT_TRUE(std::ranges::any_of(Visitors(), &PatrolHero::IsWalking));
}

}  // namespace
}  // namespace features
