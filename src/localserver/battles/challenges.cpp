// The drills, whose rewards depend on the weekday, and the corps trials, which are a ladder of stages.
#include "data/tables/CorpsBattle.h"
#include "data/tables/CorpsStar.h"
#include "data/tables/PlayModeAttackOn.h"
#include "localserver/battles/battles.h"
#include "state/levels/corps_battle.h"
#include "state/levels/troops_challenge.h"

namespace localserver {

namespace {

constexpr int64_t CorpsEnergy = state::CorpsBattleData::EnergyCost;
constexpr int64_t CorpsReplaysOfDay = 5;  // of stages that were won before

// The number of battles and the factor of rewards, as the client reads them: by the weekday of its login, in UTC.
state::TroopsLevelData TroopsRules(const TroopsAttack& mode, int64_t login) {
  return {mode, std::chrono::weekday(std::chrono::sys_days(std::chrono::days(login / SecondsOfDay)))};
}

TroopsAttack& OpenTroopsMode(Caller& me, int64_t id, int64_t level) {
  TroopsAttack& mode = Need(me.player.troopsChallenge->attacks, id, "There is no such challenge.");
  Allow(me.player.level >= Nth(Row<PlayModeAttackOnCsvData>(id).KnightLevelRequired, level), LOC_REFUSED_LOW_LEVEL);
  Allow(mode.entry > 0, LOC_REFUSED_FOUGHT_ENOUGH);
  return mode;
}

void StartTroops(Caller& me, In<TroopsChallengeStartBattle> request, Out<TroopsChallengeStartBattle> response) {
  OpenTroopsMode(me, request.id, request.level);
  const PlayModeAttackOnRecord& row = Row<PlayModeAttackOnCsvData>(request.id);
  response.isEnergyEnough = me.player.energy >= Nth(row.EnergyCostAfterWin, request.level);
}

Amounts TroopsLoot(Caller& me, const TroopsAttack& mode, int64_t level) {
  const int times = TroopsRules(mode, me.account.lastLogin).BonusTimes;
  Amounts loot;
  for (int place = 1; place <= 5; ++place) {
    const auto column = [&](const char* name) {
      const std::string title = fmt::format("OutputItem{}{}", place, name);
      return Nth(PlayModeAttackOnCsvData::ValueOf<std::vector<int>>(int(mode.id), title), level);
    };
    loot.push_back({column(""), Roll(me.world, column("MinCount"), column("MaxCount")) * times});
  }
  return loot;
}

// Only a win uses up one of the day's battles.
void EndTroops(Caller& me, In<TroopsChallengeEndBattle> request, Out<TroopsChallengeEndBattle> response) {
  TroopsAttack& mode = OpenTroopsMode(me, request.id, request.level);
  const PlayModeAttackOnRecord& row = Row<PlayModeAttackOnCsvData>(request.id);
  const auto byResult = [&](const auto& won, const auto& lost) { return Nth(request.win ? won : lost, request.level); };
  Records<FightHero>& lineup = me.player.troopsChallenge->fightHeroes;
  lineup = CheckedLineup(request.fightHeroes, IdsOf(me.player.heroes));
  response.earnExp = byResult(row.OutputKnightExpAfterWin, row.OutputKnightExpAfterLose);
  response.earnHeroExp = byResult(row.OutputHeroExpAfterWin, row.OutputHeroExpAfterLose);
  SpendEnergy(me, byResult(row.EnergyCostAfterWin, row.EnergyCostAfterLose), response.earnExp);
  response.heroes = TrainHeroes(me.player, lineup, response.earnHeroExp);
  if (request.win) {
    mode.entry -= 1;
    if (!Has(mode.conqueredLevels, request.level)) mode.conqueredLevels.push_back(request.level);
    me.Give(TroopsLoot(me, mode, request.level));
    Count(me.player, TroopsCondition(mode.id));
  }
  response.entry = mode.entry;
}

// The stages of a chapter open one after the other.
const CorpsBattleRecord& OpenCorpsStage(Caller& me, int64_t stage) {
  const CorpsChallenge& corps = *me.player.corpsChallenge;
  const CorpsBattleRecord& row = Row<CorpsBattleCsvData>(stage);
  const bool isFirst = stage == 1 || Row<CorpsBattleCsvData>(stage - 1).Chapter != row.Chapter;
  Allow(me.player.level >= row.UnlockLevel && (isFirst || Has(corps.conqueredLevels, stage - 1)),
        "This stage isn't open yet.");
  Allow(corps.entry > 0 || !Has(corps.conqueredLevels, stage), LOC_REFUSED_FOUGHT_ENOUGH);
  return row;
}

void StartCorps(Caller& me, In<CorpsChallengeStartBattle> request, Out<CorpsChallengeStartBattle> response) {
  OpenCorpsStage(me, request.level);
  response.isEnergyEnough = me.player.energy >= CorpsEnergy;
}

bool OfferCorpsBonus(Account& account) {
  Player& player = *account.player;
  return player.corpsChallenge->dailyBonusAvailable = !account.hasCorpsBonus && !CorpsChaptersWon(player).empty();
}

void EndCorps(Caller& me, In<CorpsChallengeEndBattle> request, Out<CorpsChallengeEndBattle> response) {
  CorpsChallenge& corps = *me.player.corpsChallenge;
  const CorpsBattleRecord& row = OpenCorpsStage(me, request.level);
  corps.fightHeroes = CheckedLineup(request.fightHeroes, IdsOf(me.player.heroes));
  if (request.win) {
    SpendEnergy(me, CorpsEnergy, CorpsEnergy);
    response.earnExp = CorpsEnergy;
    if (Has(corps.conqueredLevels, request.level))
      corps.entry -= 1;
    else
      corps.conqueredLevels.push_back(request.level);
    me.Give(DropsOf<CorpsBattleCsvData>(me.world, row._VALUE, 3));
    Count(me.player, "CorpsBattle");
  }
  response.entry = corps.entry;
  response.dailyBonusAvailable = OfferCorpsBonus(me.account);
}

void OpenCorpsBox(Caller& me, In<CorpsChallengeOpenTreasure> request, Out<CorpsChallengeOpenTreasure>) {
  CorpsChallenge& corps = *me.player.corpsChallenge;
  Allow(Has(corps.conqueredLevels, request.level), "Win this stage first.");
  TakeOnce(request.large ? corps.openedLargeTreasures : corps.openedSmallTreasures, request.level);
  for (int place = 1; place <= 3; ++place) {
    const auto column = [&](const char* name) {
      const std::string title = fmt::format("Treasure{}{}{}", request.large ? "Big" : "Small", name, place);
      return CorpsBattleCsvData::ValueOf<int>(int(request.level), title);
    };
    me.Give({{column("Item"), column("Num")}});
  }
  Allow(!me.given.empty(), "This stage has no such box.");
}

void ClaimCorpsBonus(Caller& me, In<CorpsChallengeClaimDailyBonus>, Out<CorpsChallengeClaimDailyBonus> response) {
  Allow(me.player.corpsChallenge->dailyBonusAvailable, LOC_REFUSED_TOMORROW);
  const Ids chapters = CorpsChaptersWon(me.player);
  Amounts bonus;
  for (const CorpsStarRecord& row : CorpsStarCsvData::Data)
    if (Has(chapters, row.Chapter)) bonus.push_back({row.DailyBonusItem, row.DailyBonusNum});
  me.Give(bonus);
  me.account.hasCorpsBonus = true;
  response.dailyBonusAvailable = OfferCorpsBonus(me.account);
}

const Answers ChallengeAnswers = {
    On<TroopsChallengeStartBattle>(StartTroops),  On<TroopsChallengeEndBattle>(EndTroops),
    On<CorpsChallengeStartBattle>(StartCorps),    On<CorpsChallengeEndBattle>(EndCorps),
    On<CorpsChallengeOpenTreasure>(OpenCorpsBox), On<CorpsChallengeClaimDailyBonus>(ClaimCorpsBonus)};

}  // namespace

std::string_view TroopsCondition(int64_t mode) {
  return mode == ATTACKON_GOLD ? "TroopsBattleGold" : mode == ATTACKON_STONE ? "TroopsBattleStone" : "TroopsBattleSoul";
}

Ids CorpsChaptersWon(const Player& player) {
  Ids chapters;
  for (const CorpsStarRecord& row : CorpsStarCsvData::Data) chapters.push_back(row.Chapter);
  for (const auto& [id, stage] : CorpsBattleCsvData::Data)
    if (!Has(player.corpsChallenge->conqueredLevels, id)) std::erase(chapters, stage.Chapter);
  return chapters;
}

void FollowTroopsWeekday(Account& account) {
  const int64_t before = std::exchange(account.lastLogin, Now());
  for (const auto& mode : account.player->troopsChallenge->attacks) {
    const int more = TroopsRules(*mode, Now()).MaxChallengeCount - TroopsRules(*mode, before).MaxChallengeCount;
    mode->entry = std::max<int64_t>(0, mode->entry + more);
  }
}

void StartChallengesDay(Account& account) {
  Player& player = *account.player;
  Records<TroopsAttack>& modes = player.troopsChallenge->attacks;
  for (const auto& [id, row] : PlayModeAttackOnCsvData::Data)
    if (!Find(modes, id)) modes.push_back(Make<TroopsAttack>({.id = id}));
  for (const auto& mode : modes) mode->entry = TroopsRules(*mode, account.lastLogin).MaxChallengeCount;
  player.corpsChallenge->entry = CorpsReplaysOfDay;
  OfferCorpsBonus(account);
}

}  // namespace localserver
