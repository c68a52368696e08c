// The arena: one ladder of all players. Whoever beats a better one changes places with him.
#include "data/tables/ArenaTarget.h"
#include "data/tables/Buy.h"
#include "data/tables/VIP.h"
#include "localserver/battles/battles.h"
#include "localserver/guild/guild.h"
#include "localserver/player/mail.h"
#include "localserver/world/rankings.h"
#include "localserver/world/texts.h"
#include "state/arena/arena_pay.h"

namespace localserver {

namespace {

constexpr int64_t ArenaCoinsOfWin = 20, ArenaCoinsOfLoss = 5, RanksOfGem = 20;
constexpr size_t ArenaBattlesKept = 30;

int64_t PointsForBeating(int64_t rank) { return 30 - 20 * std::min(rank, InventedCount) / InventedCount; }

// An invented player wins two to four bouts a day against his like. As everybody does, he begins the week with a tenth
// of what the last one brought.
int64_t PointsOfInvented(int64_t player, int64_t rank, int64_t time) {
  constexpr int64_t SecondsOfWeek = 7 * SecondsOfDay;
  const int64_t elapsed = time - StartOfWeek(WeekOf(DayOf(time))), tenthsOfWins = 20 + player * 13 % 21;
  return PointsForBeating(rank) * tenthsOfWins * (elapsed + SecondsOfWeek / 9) / (10 * SecondsOfDay);
}

int64_t DefenceOf(const World& world, int64_t player) {
  const auto power = [](const Person& person) { return person.Power(IdsOf(person.defence)); };
  return IsInvented(player) ? power(Invented(player - InventedId(0))) : power(PersonOf(world, player));
}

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
  const int64_t to = ArenaRankOf(world, defender.id);
  const bool hasHonour = state::arena_pay::HasHonour(ArenaRankOf(world, attacker.id), to);
  const int64_t from = EnterLadder(world, attacker.id);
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
                           .attackerEarnPoint = bout.isWon && hasHonour ? PointsForBeating(to) : 0,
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
  int64_t won = rank < best ? GemsOfClimb(best, rank) : 0;
  // The first bout leaves the last bracket behind.
  if (info.historyHighRank == 0) won += ArenaTargetCsvData::Data.back().Quota;
  if (won > 0) {
    const Amount gems{ITEM_CRYSTAL, won};
    Add(me.player, gems);
    response.newHighRankRewards = AsItems({gems});
  }
  response.newHighRank = info.historyHighRank = std::min(rank, best);
  return battle;
}

// One of the ten best places behind this one whose holders have no more might; 0: there is none. It is drawn, so that
// nobody meets again and again a captain whose army beats his.
int64_t WeakerBehind(World& world, int64_t rank, int64_t might) {
  constexpr size_t Choice = 10;
  Ids weaker;
  for (int64_t other = rank + 1; other <= std::ssize(world.ladder) && weaker.size() < Choice; ++other)
    if (DefenceOf(world, Nth(world.ladder, other)) <= might) weaker.push_back(other);
  return weaker.empty() ? 0 : weaker[size_t(Roll(world, 0, std::ssize(weaker) - 1))];
}

// Offers four opponents from ahead: the first is the player's like, and the last is worth a leap. Near the top some
// stand below him. If he would hardly beat any of them, the last makes room for somebody clearly weaker.
void OfferOpponents(Caller& me, In<ArenaRefreshOpponents>, Out<ArenaRefreshOpponents> response) {
  constexpr int64_t Reach[] = {100, 12, 6, 3};  // each stands at most this part of the player's rank ahead of him
  const Person myself = PersonOf(me.account);
  response.arenaRank = ArenaRankOf(me.world, myself.id);
  response.arenaPoint = me.player.arenaPoint;
  response.battlePower = myself.Power(IdsOf(myself.defence));
  const int64_t rank = response.arenaRank > 0 ? +response.arenaRank : std::ssize(me.world.ladder) + 1;
  Ids ranks;
  for (int64_t ahead = 0; const int64_t part : Reach) {
    ahead = Roll(me.world, ahead + 1, std::max(ahead + 1, rank / part));
    ranks.push_back(rank > ahead ? rank - ahead : std::ssize(ranks) + 2);
  }
  const int64_t beatable = myself.Power(myself.Strongest(HeroesOfLineup)) * 9 / 10;
  const auto isBeatable = [&](int64_t other) { return DefenceOf(me.world, Nth(me.world.ladder, other)) <= beatable; };
  if (std::ranges::none_of(ranks, isBeatable))
    if (const int64_t behind = WeakerBehind(me.world, std::max(rank, std::ranges::max(ranks)), beatable))
      ranks.back() = behind;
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
  Amounts prize;
  for (const auto& [item, count] : state::arena_pay::OfDay(rank)) prize.push_back({item, count});
  return prize;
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
  const int64_t points = account ? +account->player->arenaPoint : PointsOfInvented(player, rank, Now());
  const auto lastWeek = account ? account->player->arenaLastWeekInfo : Make<ArenaLastWeekInfo>({.rank = rank});
  return Make<ArenaPlayer>({.id = player,
                            .name = person.name,
                            .level = person.level,
                            .heroes = person.Summaries(IdsOf(person.defence)),
                            .battlePower = person.Power(IdsOf(person.defence)),
                            .arenaPoint = points,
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
  shown->arenaPoint = account ? +account->arena->lastPoints : PointsOfInvented(player, rank, StartOfDay(world.day) - 1);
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
  if (!LooksIn(id)) return;
  NoteSeen(world, id, time);
  const Person attacker = PersonOf(world, id), victim = PersonOf(defender);
  const bool isWon = attacker.Power(IdsOf(attacker.defence)) > victim.Power(IdsOf(victim.defence));
  SettleBout(world, {attacker, victim, attacker.defence, isWon, time});
}

// While everybody is away, no more than the last days are made up for (CatchUp). So whoever is away while others play
// on gets no more either.
static void DropPrizesOfLongAbsence(Account& account) {
  const auto latest = account.mails.back();
  std::erase_if(account.mails, [&](const auto& mail) {
    return mail->subject == latest->subject && mail->sendTime > account.lastSeen &&
           mail->sendTime <= latest->sendTime - DaysOfPrizes * SecondsOfDay;
  });
}

void EndArenaDay(World& world, int64_t time) {
  world.lastLadder.assign(world.ladder.begin(), world.ladder.begin() + BoardLength);
  for (const auto& account : world.accounts) {
    const int64_t rank = account->arena->lastRank = ArenaRankOf(world, account->id);
    account->arena->lastPoints = account->player->arenaPoint;
    if (rank == 0) continue;
    Post(*account, {LOC_ARENA_DAILYREWARD_MAIL_SENDER,
                    LOC_ARENA_DAILYREWARD_MAIL_TITLE,
                    {LOC_ARENA_DAILYREWARD_MAIL_BODY, std::to_string(rank)},
                    PrizeOfRank(rank),
                    time});
    DropPrizesOfLongAbsence(*account);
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
