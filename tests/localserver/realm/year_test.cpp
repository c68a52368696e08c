// `./check days`: one player of each kind lives through a year, or as many days as DAYS says. The simulation decides
// his battles on the map and in the arena. Every day prints a line. Each SEED leads to another life.
#include "data/tables/MapLevel.h"
#include "localserver/world/rankings.h"
#include "state/arena/arena_data.h"
#include "state/game_data.h"
#include "state/heroes/fight_power.h"
#include "tests/battle/survey/trial.h"
#include "tests/localserver/realm/daily_player.h"
#include "tests/localserver/server_test.h"

namespace localserver {
namespace {

using state::GameData;

struct Kind {
  const char* name;
  DailyPlayer::Habits habits;

  friend void PrintTo(const Kind& kind, std::ostream* out) { *out << kind.name; }
};

class YearTest : public WorldTest, public testing::WithParamInterface<Kind> {
 protected:
  YearTest() {
    anna.habits = GetParam().habits;
    anna.habits.isImpatient = true;
    anna.fight = [seed = 0, tries = std::map<int, int>()](const battle::StartByHomeData& start,
                                                          const Records<FightHero>& heroes) mutable {
      std::vector<state::FightHeroData> lineup;
      for (const auto& hero : heroes) lineup.push_back({.Id = int(hero->id), .Pos = int(hero->pos)});
      const bool isInRing = start.LevelId == LEVEL_PVP_01;
      (isInRing ? GameData::GetArenaData().FightHeroes : GameData::FightHeroes) = lineup;
      const bool triesOtherPlaces = !isInRing && tries[start.LevelId]++ % 2 == 1;
      return battle::FightForPlayer(start, ++seed, triesOtherPlaces);
    };
  }

  void LiveADay(int day) {
    anna.bouts = anna.boutsWon = anna.losses = 0;
    anna.Live(1);
    const World& world = anna.realm.store.Read();
    const size_t bytes = proto::Encode(world).size();
    mByDay.Look(DailyPlayer::NextLevel());
    const auto night = GameData::GetNewestLevel(true);
    mByNight.Look(GameData::IsEliteLevelUnlocked() && night->Star == 0 ? night->Id : 0);
    const int64_t place = ArenaRankOf(world, anna.me);
    if (anna.bouts > 0) mDaysWithoutWin = anna.boutsWon == 0 ? mDaysWithoutWin + 1 : 0;
    if (anna.bouts > 0) mDaysAtPlace = place == std::exchange(mPlace, place) ? mDaysAtPlace + 1 : 0;
    fmt::print(
        "{:6} day {:3}: level {:3}, might {:6}, {:9} gold, {:6} gems; stood {:2} days before {:4} and {:2} before "
        "{:5}, "
        "{:2} battles lost; Ring: place {:4}, {} of {} won; world {} kB\n",
        GetParam().name, day, GameData::Player.Level,
        state::FightPowerHelper::CalculateTopFiveFightPower(GameData::GetHeroes()), GameData::Player.Gold,
        GameData::Player.Gem, mByDay.days, mByDay.level, mByNight.days, mByNight.level, anna.losses, place,
        anna.boutsWon, anna.bouts, bytes / 1000);
    std::fflush(stdout);

    // Each standstill is told once. The lazy one plays a third of a day.
    const int daysOfVisits = anna.habits.isLazy ? 3 : 1;
    for (const auto& [stand, patience] : {std::pair(mByDay, 7), {mByNight, 10}})
      EXPECT_NE(stand.days, patience * daysOfVisits + 1)
          << "on day " << day << " he stands before level " << stand.level << ", whose might he has";
    EXPECT_NE(mDaysWithoutWin, 3) << "he wins nothing in the Ring since day " << day - 2;
    if (place > TopPlaces)
      EXPECT_NE(mDaysAtPlace, 15 * daysOfVisits) << "he stays at place " << place << ", on day " << day;
    // Everything that the world keeps of a player has a limit, and after two months of visits he has reached most of
    // them.
    const int settled = 60 * daysOfVisits;
    if (day == settled) mSettledBytes = bytes;
    if (day > settled) ASSERT_LT(bytes, 2 * mSettledBytes);
  }

  DailyPlayer anna{*this};

 private:
  static constexpr int64_t TopPlaces = 20;  // held by captains so strong that one rises there only with his heroes

  // The next level, and for how many days he has had its recommended might without winning it.
  struct Stand {
    int level = 0, days = 0;

    void Look(int next) {
      const bool isNew = next != std::exchange(level, next);
      const int might = state::FightPowerHelper::CalculateTopFiveFightPower(GameData::GetHeroes());
      if (isNew)
        days = 0;
      else if (next != 0 && might >= GameData::GetLevelEnemies().at(next).fight_power)
        ++days;
    }
  };
  Stand mByDay, mByNight;
  int mDaysWithoutWin = 0, mDaysAtPlace = 0;
  int64_t mPlace = 0;
  size_t mSettledBytes = 0;
};

TEST_P(YearTest, DISABLED_NothingStandsStill) {
  const auto setting = [](const char* name, int usual) {
    const char* const value = std::getenv(name);
    return value ? std::atoi(value) : usual;
  };
  engine::Random::Seed(setting("SEED", 1));
  anna.Prepare(R"({"account": "anna", "tutorialsDone": "all"})");
  for (int day = 1, last = setting("DAYS", 365); day <= last; ++day)
    ASSERT_NO_FATAL_FAILURE(LiveADay(day)) << "on day " << day;
}

INSTANTIATE_TEST_SUITE_P(Players, YearTest,
                         testing::Values(Kind{"free", {}}, Kind{"lazy", {.isLazy = true}},
                                         Kind{"paying", {.paysGems = true}}, Kind{"eager", {.daring = 0.92}},
                                         Kind{"child", {.isStubborn = true}}),
                         [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace localserver
