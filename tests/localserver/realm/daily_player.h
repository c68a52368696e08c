// A player who does whatever his client offers him. He decides by what it holds, as his screens would, so every refusal
// is a fault, and he throws it.
#pragma once
#include <functional>
#include <map>
#include <set>

#include "battle/setup/start_by_home_data.h"
#include "state/heroes/hero_data.h"
#include "state/levels/level_data.h"
#include "tests/localserver/realm/visitor.h"
#include "tests/localserver/standing_clock.h"

namespace localserver {

class DailyPlayer : public Visitor {
 public:
  explicit DailyPlayer(StandingClock& clock);
  ~DailyPlayer();

  // He comes for each of the three meals, and stays logged in between them. Each day ends as a new login shows it.
  void Live(int days);
  static int NextLevel();  // of the story by day; 0 when he has won all that the map offers

  struct Habits {
    bool isLazy = false;       // he comes only for the second meal
    bool paysGems = false;     // he types the largest gift code every day, and spends its gems
    double daring = 0.95;      // the share of a level's recommended might with which he attacks it
    bool isImpatient = false;  // after three days before a level he attacks it with a little less
    bool isStubborn = false;   // he sends the first five heroes that he got until he has lost a level three times
  };
  Habits habits;
  // Decides the battles of new levels and of the arena. Without it he wins every level, and in the arena the stronger
  // line-up wins. All other battles he wins in either case.
  std::function<bool(const battle::StartByHomeData&, const Records<FightHero>& lineup)> fight;

  // Hears of each level that he is about to attack for the first time.
  std::function<void(int level, const Records<FightHero>& lineup)> beforeNewLevel;

  std::set<std::string_view> calls;  // the names of the calls that he has made
  int bouts = 0, boutsWon = 0;       // in the arena
  int losses = 0;                    // of levels

 private:
  void LogInClient();
  void Visit();
  // Sends a call, and applies the answer to the client's state as state::Ask does.
  template <class Call, class... Values>
  typename Call::response Send(const typename Call::request& request = {}, Values&&... values);

  void TakeGifts();
  void TypeCode();
  void SpendGems();
  void TakeQuests();
  void WorkMine();
  void Dig();
  void EmptyBag();

  void RaiseHeroes();
  void RaiseBench();
  bool RaiseOneStep(state::HeroData& hero);
  void Promote(state::HeroData& hero);
  void WorkGlass();
  void SetGlass(state::HeroData& hero, int slot);
  bool PolishGlass();
  void RefineCrests();
  void Train();

  bool Dares(int level) const;
  Records<FightHero> LineupAgainst(int level) const;
  bool Win(int id);
  void FightOn();
  void Gather();
  void BuyEntries(const state::LevelData& level);

  void FightTroops();
  void FightCorps();
  const ArenaPlayer& OpponentIn(const ArenaRefreshOpponents::response& offer, int lost) const;
  void FightInArena();
  void Crusade();
  void VisitGuild();
  void ClimbTower();

  void Shop();
  void Restock(int shop, int price);
  Ids WantedGoods() const;
  void BuyWanted(int shop);

  StandingClock& mClock;
  int64_t mLastNewLevel = 0;             // when he won one by day
  std::map<int, int> mDefeats;           // by level
  std::map<int64_t, int64_t> mBeatenBy;  // in the arena: when each player has won against him
};

}  // namespace localserver
