// What the kinds of battle share, and what the rest of the server needs of them. The server fights no battle itself:
// it believes the client's report of who won.
#pragma once
#include "core/decimal.h"
#include "localserver/player/calls.h"

namespace localserver {

inline constexpr int64_t LevelsOfChapter = 100;  // levels are numbered 101, 102, ... 201
inline constexpr int64_t FirstEliteLevel = 10101;
inline constexpr int64_t NoMana = -1;  // nothing is carried over: the battle begins with its own skill points

// --- Reports: reports.cpp ---

// Refuses a line-up that no screen makes. Troops that aren't among `owned`, such as those that a tutorial lends, are
// left out.
Records<FightHero> CheckedLineup(const Records<FightHero>& lineup, const Ids& owned);
// The same for defenders. Whoever has no cell of the defending side to himself gets -1: the battle finds him one.
Records<FightHero> CheckedDefence(const Records<FightHero>& lineup, const Ids& owned);
int64_t CheckedMana(int64_t reported);  // skill points, or per cent of the way to the next one
int64_t CheckedLoss(int64_t reported);  // hit points or soldiers

// Keeps what a troop has lost for its next battle, in place of what it had lost before.
template <class Loss>
void KeepLoss(Records<Loss>& losses, const Loss& loss) {
  if (const auto kept = Find(losses, loss.id))
    *kept = loss;
  else
    losses.push_back(Make(loss));
}

// Takes the rations and gives the experience of a battle. The response has fields of its own for both, so they are no
// rewards.
void SpendEnergy(Caller& me, int64_t energy, int64_t experience);
Records<Hero> TrainHeroes(Player& player, const Records<FightHero>& lineup, int64_t experience);

// What a won battle drops by the columns OutputItem1, OutputItem1Num, OutputItem1Percentage and so on of its row.
template <class Sheet>
Amounts DropsOf(World& world, int row, int kinds) {
  Amounts drops;
  for (int kind = 1; kind <= kinds; ++kind) {
    const std::string item = fmt::format("OutputItem{}", kind);
    if (Happens(world, Sheet::template ValueOf<core::Decimal>(row, item + "Percentage").ToDouble()))
      drops.push_back({Sheet::template ValueOf<int>(row, item), Sheet::template ValueOf<int>(row, item + "Num")});
  }
  return drops;
}

// --- The map and the challenges ---

std::shared_ptr<Level> NewLevel(int64_t id);
int64_t LevelAfter(int64_t id);  // 0 after the last
// The first dialogue that follows one of the player's victories and that he has not heard, or 0. Some bring a hero, so
// each waits until the client reports it, however he has left the battle.
int64_t UntoldStory(const Player& player);

std::string_view TroopsCondition(int64_t mode);  // of the quests that count its battles
Ids CorpsChaptersWon(const Player& player);
void StartChallengesDay(Account& account);
// Called at a login, when the client reads the weekday that decides how often each drill is open. That weekday changes
// in the middle of the server's day. Battles that the player has used stay used; what is left follows the new
// allowance.
void FollowTroopsWeekday(Account& account);

// --- The arena: arena.cpp ---

inline constexpr int64_t DaysOfPrizes = 30;  // a longer absence is paid for the last ones

std::shared_ptr<ArenaPlayer> InArena(const World& world, int64_t player);
std::shared_ptr<ArenaPlayer> InArenaYesterday(const World& world, int64_t player, int64_t rank);  // as that day ended
void FightFirstArenaBattle(Caller& me, In<CompleteTutorial> request, Out<CompleteTutorial> response);
void SufferArenaAttack(World& world, Account& defender, int64_t time);  // by an invented player
void EndArenaDay(World& world, int64_t time);
void EndArenaWeek(World& world, int64_t time);

}  // namespace localserver
