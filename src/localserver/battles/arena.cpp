// The arena: one ladder of all players. Whoever beats a better one changes places with him.
#include "data/tables/ArenaRankReward.h"
#include "data/tables/ArenaTarget.h"
#include "data/tables/Buy.h"
#include "data/tables/VIP.h"
#include "localserver/battles/battles.h"
#include "localserver/guild/guild.h"
#include "localserver/player/mail.h"
#include "localserver/world/rankings.h"
#include "localserver/world/texts.h"

namespace localserver {

namespace {

constexpr int64_t ArenaCoinsOfWin = 20, ArenaCoinsOfLoss = 5, OpponentsOffered = 4, RanksOfGem = 20;
constexpr size_t ArenaBattlesKept = 30;

int64_t PointsForBeating(int64_t rank) { return 30 - 20 * std::min(rank, InventedCount) / InventedCount; }

int64_t PointsOfInvented(int64_t rank) { return std::max<int64_t>(0, InventedCount - rank) / 2; }

// A player's first battle puts him at the foot of the ladder.
int64_t EnterLadder(World& world, int64_t player) {
  if (!Has(world.ladder, player)) world.ladder.push_back(player);
  return ArenaRankOf(world, player);
}

struct Bout {
  Person attacker, defender;
  Records<FightHero> lineup;  // the attacker's
  bool isWon;                 // by him
  int64_t time = Now();
};

std::string ReplayOf(const Bout& bout) {
  return proto::Encode(
      ArenaGetBattleReplay::response{.attackerHeroes = bout.attacker.Heroes(IdsOf(bout.lineup)),
                                     .attackerFightHeroes = bout.lineup,
                                     .attackerSkillTree = bout.attacker.skillTree.front(),
                                     .defenderHeroes = bout.defender.Heroes(IdsOf(bout.defender.defence)),
                                     .defenderFightHeroes = bout.defender.defence,
                                     .defenderSkillTree = bout.defender.skillTree.front(),
                                     .randomSeed = 0,
                                     .battleVersion = 1});
}

// Moves both on the ladder and writes the battle into their histories.
ArenaBattle SettleBout(World& world, const Bout& bout) {
  const Person &attacker = bout.attacker, &defender = bout.defender;
  const int64_t from = EnterLadder(world, attacker.id), to = ArenaRankOf(world, defender.id);
  const int64_t ranks = bout.isWon ? std::max<int64_t>(0, from - to) : 0;
  if (ranks > 0) std::swap(Nth(world.ladder, from), Nth(world.ladder, to));
  const ArenaBattle battle{.id = NewId(world),
                           .defenderId = defender.id,
                           .defenderHeroes = defender.Summaries(IdsOf(defender.defence)),
                           .defenderName = defender.name,
                           .defenderLevel = defender.level,
                           .defenderBattlePower = defender.Power(IdsOf(defender.defence)),
                           .defenderEarnPoint = 0,
                           .defenderEarnRank = -ranks,
                           .attackerId = attacker.id,
                           .attackerHeroes = attacker.Summaries(IdsOf(bout.lineup)),
                           .attackerName = attacker.name,
                           .attackerLevel = attacker.level,
                           .attackerBattlePower = attacker.Power(IdsOf(bout.lineup)),
                           .attackerEarnPoint = bout.isWon ? PointsForBeating(to) : 0,
                           .attackerEarnRank = ranks,
                           .attackerIsWin = bout.isWon,
                           .battleVersion = 1,
                           .time = bout.time,
                           .defenderHead = defender.head,
                           .defenderFrame = defender.frame,
                           .attackerHead = attacker.head,
                           .attackerFrame = attacker.frame};
  for (const int64_t id : {attacker.id, defender.id}) {
    if (const auto account = Find(world.accounts, id)) {
      const auto entry = Make<SavedArenaBattle>({.id = battle.id, .battle = Make(battle), .replay = ReplayOf(bout)});
      Append(account->arena->history, entry, ArenaBattlesKept);
    }
  }
  return battle;
}

// The gems for a climb: a few for the places gained, and what the sheet ArenaTarget promises for each bracket left
// behind.
int64_t GemsOfClimb(int64_t from, int64_t to) {
  int64_t gems = 1 + (from - to) / RanksOfGem;
  for (const ArenaTargetRecord& bracket : ArenaTargetCsvData::Data)
    if (to < bracket.RankingFrom && bracket.RankingFrom <= from) gems += bracket.Quota;
  return gems;
}

// The player's own attack. The gems for a new best rank come apart from the rewards, for a popup of their own.
template <class Response>
ArenaBattle AttackInArena(Caller& me, int64_t opponent, const Records<FightHero>& lineup, bool isWon,
                          Response& response) {
  ArenaInfo& info = *me.player.arenaInfo;
  info.fightHeroes = CheckedLineup(lineup, IdsOf(me.player.heroes));
  const ArenaBattle battle =
      SettleBout(me.world, {PersonOf(me.account), PersonOf(me.world, opponent), info.fightHeroes, isWon});
  me.player.arenaPoint += battle.attackerEarnPoint;
  me.Give({{ITEM_ARENA_COIN, isWon ? ArenaCoinsOfWin : ArenaCoinsOfLoss}});
  Count(me.player, "ArenaBattle");
  if (isWon) Count(me.player, "ArenaWin");

  const int64_t rank = ArenaRankOf(me.world, me.player.id);
  const int64_t best = info.historyHighRank > 0 ? +info.historyHighRank : rank + battle.attackerEarnRank;
  if (rank < best) {
    const Amount gems{ITEM_CRYSTAL, GemsOfClimb(best, rank)};
    Add(me.player, gems);
    response.newHighRankRewards = AsItems({gems});
  }
  response.newHighRank = info.historyHighRank = std::min(rank, best);
  return battle;
}

// Offers four opponents a little above the player; near the top also some below him.
void OfferOpponents(Caller& me, In<ArenaRefreshOpponents>, Out<ArenaRefreshOpponents> response) {
  const Person myself = PersonOf(me.account);
  response.arenaRank = ArenaRankOf(me.world, myself.id);
  response.arenaPoint = me.player.arenaPoint;
  response.battlePower = myself.Power(IdsOf(myself.defence));
  const int64_t rank = response.arenaRank > 0 ? +response.arenaRank : std::ssize(me.world.ladder) + 1;
  const int64_t step = std::max<int64_t>(1, rank / 12);
  Ids ranks;
  for (int64_t i = 1; i <= OpponentsOffered; ++i)
    ranks.push_back(rank > i * step ? rank - i * step + Roll(me.world, 0, step - 1) : i + 1);
  std::ranges::sort(ranks);
  for (const int64_t other : ranks) response.opponents.push_back(InArena(me.world, Nth(me.world.ladder, other)));
  me.account.arena->offered = IdsOf(response.opponents);
}

ArenaBattle& BattleOfHistory(Caller& me, int64_t id) {
  return *Need(me.account.arena->history, id, LOC_REFUSED_FORGOTTEN, net::BATTLE_NOT_EXIST).battle;
}

void StartArenaBattle(Caller& me, In<ArenaStartBattle> request, Out<ArenaStartBattle> response) {
  if (request.battleId != 0) {
    const ArenaBattle& attack = BattleOfHistory(me, request.battleId);
    Allow(attack.defenderId == me.player.id && attack.attackerId == request.opponentId && !attack.revenged,
          LOC_REFUSED_NO_REVENGE);
  } else {
    Allow(Has(me.account.arena->offered, request.opponentId), LOC_REFUSED_RANKS_CHANGED, net::ARENA_RANK_CHANGE);
  }
  me.Pay({{ITEM_ARENA_TICKET, 1}});
  const Person opponent = PersonOf(me.world, request.opponentId);
  response.battleToken = NewId(me.world);
  response.opponentHeroes = opponent.Heroes(IdsOf(opponent.defence));
  response.opponentDefendHeroes = opponent.defence;
  response.opponentSkillTree = opponent.skillTree;
  response.opponentSpars = opponent.SparsOf(IdsOf(opponent.defence));
  me.account.arena->fight =
      Make<SavedFight>({.opponent = opponent.id, .token = response.battleToken, .revenge = request.battleId});
}

void EndArenaBattle(Caller& me, In<ArenaEndBattle> request, Out<ArenaEndBattle> response) {
  const auto fight = std::exchange(me.account.arena->fight, nullptr);
  Allow(fight && fight->token == request.battleToken, "This battle was never begun.", net::BATTLE_NOT_EXIST);
  if (const auto avenged = Find(me.account.arena->history, fight->revenge); avenged && request.win)
    avenged->battle->revenged = true;
  const ArenaBattle battle = AttackInArena(me, fight->opponent, request.fightHeroes, request.win, response);
  response.arenaPoint = me.player.arenaPoint;
  response.arenaRank = ArenaRankOf(me.world, me.player.id);
  response.earnPoint = battle.attackerEarnPoint;
  response.earnRank = battle.attackerEarnRank;
  response.opponentRankChange = battle.attackerEarnRank > 0;
}

void SetDefence(Caller& me, In<ArenaSetDefendHeroes> request, Out<ArenaSetDefendHeroes>) {
  me.player.arenaInfo->defendHeroes = CheckedDefence(request.heroes, IdsOf(me.player.heroes));
  Allow(!me.player.arenaInfo->defendHeroes.empty(), "Somebody has to defend.");
}

void BuyArenaTickets(Caller& me, In<ArenaBuyTicket>, Out<ArenaBuyTicket> response) {
  proto::Integer& bought = me.player.arenaInfo->dailyBuyTicket;
  me.GiveBought({me.BuyAgain(BUY_ARENA_TICKET, bought, VIPCsvData::ArenaTicket(int(me.player.vip)))});
  response.arenaTicket = Held(me.player, ITEM_ARENA_TICKET);
  response.arenaBuy = bought;
}

void ShowHistory(Caller& me, In<ArenaGetBattleHistory> request, Out<ArenaGetBattleHistory> response) {
  for (const auto& entry : me.account.arena->history)
    if (entry->id > request.currentMaxId) response.battles.push_back(entry->battle);
}

void ShowReplay(Caller& me, In<ArenaGetBattleReplay> request, Out<ArenaGetBattleReplay> response) {
  proto::Decode(Find(me.account.arena->history, BattleOfHistory(me, request.battleId).id)->replay, response);
}

void SeeLastWeek(Caller& me, In<ArenaCheckedNewWeekRank>, Out<ArenaCheckedNewWeekRank> response) {
  if (const auto week = me.player.arenaLastWeekInfo)
    response.checkNewWeekTime = me.player.arenaInfo->checkNewWeekTime = week->time;
}

Amounts PrizeOfRank(int64_t rank) {
  const ArenaRankRewardRecord& prizes = ArenaRankRewardCsvData::At(ARENA_RANK_REWARD);
  const auto band = size_t(std::ranges::lower_bound(prizes.RankingTo, rank) - prizes.RankingTo.begin());
  return {{prizes.OutputItem1.at(band), prizes.OutputItem1Num.at(band)},
          {prizes.OutputItem2.at(band), prizes.OutputItem2Num.at(band)},
          {prizes.OutputItem3.at(band), prizes.OutputItem3Num.at(band)}};
}

const Answers ArenaAnswers = {On<ArenaRefreshOpponents>(OfferOpponents), On<ArenaStartBattle>(StartArenaBattle),
                              On<ArenaEndBattle>(EndArenaBattle),        On<ArenaSetDefendHeroes>(SetDefence),
                              On<ArenaBuyTicket>(BuyArenaTickets),       On<ArenaGetBattleHistory>(ShowHistory),
                              On<ArenaGetBattleReplay>(ShowReplay),      On<ArenaCheckedNewWeekRank>(SeeLastWeek)};

}  // namespace

std::shared_ptr<ArenaPlayer> InArena(const World& world, int64_t player) {
  const Person person = PersonOf(world, player);
  const auto account = Find(world.accounts, player);
  const auto guild = FindGuild(world, player);
  const int64_t rank = ArenaRankOf(world, player);
  const auto lastWeek = account ? account->player->arenaLastWeekInfo : Make<ArenaLastWeekInfo>({.rank = rank});
  return Make<ArenaPlayer>({.id = player,
                            .name = person.name,
                            .level = person.level,
                            .heroes = person.Summaries(IdsOf(person.defence)),
                            .battlePower = person.Power(IdsOf(person.defence)),
                            .arenaPoint = account ? +account->player->arenaPoint : PointsOfInvented(rank),
                            .arenaRank = rank,
                            .winPoint = PointsForBeating(rank),
                            .bot = !account,
                            .head = person.head,
                            .frame = person.frame,
                            .arenaRankLast = lastWeek ? +lastWeek->rank : 0,
                            .guildId = guild ? +guild->id : 0,
                            .guildName = guild ? guild->name : "",
                            .vipLevel = person.vip});
}

std::shared_ptr<ArenaPlayer> InArenaYesterday(const World& world, int64_t player, int64_t rank) {
  const auto shown = InArena(world, player);
  const auto account = Find(world.accounts, player);
  shown->arenaRank = rank;
  shown->arenaPoint = account ? +account->arena->lastPoints : PointsOfInvented(rank);
  return shown;
}

// It counts as a battle against the weakest of all.
void FightFirstArenaBattle(Caller& me, In<CompleteTutorial> request, Out<CompleteTutorial> response) {
  me.player.arenaInfo->defendHeroes = CheckedDefence(request.arenaDefendHeroes, IdsOf(me.player.heroes));
  AttackInArena(me, InventedId(InventedCount), request.arenaFightHeroes, request.arenaBattleWin, response);
}

// The attacker stands a few ranks behind, or at the foot of the ladder just ahead. The stronger line-up wins.
void SufferArenaAttack(World& world, Account& defender, int64_t time) {
  const int64_t rank = ArenaRankOf(world, defender.id), distance = Roll(world, 1, 10);
  if (rank == 0) return;
  const int64_t id = Nth(world.ladder, rank + distance <= std::ssize(world.ladder) ? rank + distance : rank - distance);
  if (!IsInvented(id)) return;
  const Person attacker = PersonOf(world, id), victim = PersonOf(defender);
  const bool isWon = attacker.Power(IdsOf(attacker.defence)) > victim.Power(IdsOf(victim.defence));
  SettleBout(world, {attacker, victim, attacker.defence, isWon, time});
}

void EndArenaDay(World& world, int64_t time, bool paysPrizes) {
  world.lastLadder.assign(world.ladder.begin(), world.ladder.begin() + BoardLength);
  for (const auto& account : world.accounts) {
    const int64_t rank = account->arena->lastRank = ArenaRankOf(world, account->id);
    account->arena->lastPoints = account->player->arenaPoint;
    if (rank == 0 || !paysPrizes) continue;
    Post(*account, {LOC_ARENA_DAILYREWARD_MAIL_SENDER,
                    LOC_ARENA_DAILYREWARD_MAIL_TITLE,
                    {LOC_ARENA_DAILYREWARD_MAIL_BODY, std::to_string(rank)},
                    PrizeOfRank(rank),
                    time});
  }
}

// Ranks stay. The week's points go to the total, and a tenth of them begins the new week.
void EndArenaWeek(World& world, int64_t time) {
  for (const auto& account : world.accounts) {
    Player& player = *account->player;
    const int64_t rank = ArenaRankOf(world, player.id);
    if (rank == 0) continue;
    player.arenaLastWeekInfo = Make<ArenaLastWeekInfo>(
        {.rank = rank, .point = player.arenaPoint, .startPoint = player.arenaPoint / 10, .time = time});
    player.arenaTotalPoint += player.arenaPoint;
    player.arenaPoint = player.arenaLastWeekInfo->startPoint;
  }
}

}  // namespace localserver
