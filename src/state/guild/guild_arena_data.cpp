/*
 * Turns the line-ups of both sides into a list of three battles and answers from that list which
 * battle is next and how the match stands. Received troops are sorted into fixed places by their
 * number, so line-up 2 of the player meets line-up 2 of the opponent. The preview compares only
 * the fight powers and settles clear mismatches at once as wins; the score and the skip checks
 * then read nothing but the preview. It is not rebuilt when line-ups change, so both sides must be
 * filled first.
 */
#include "state/guild/guild_arena_data.h"

#include <algorithm>
#include <stdexcept>

#include "data/tables/GuildAthletic.h"
#include "proto/guild_arena.sproto.h"
#include "state/each.h"
#include "state/heroes/lineup.h"
#include "state/heroes/opponent_builder.h"

namespace state {

using namespace data::ERId;
using data::GuildAthleticCsvData;

namespace {

// Far enough ahead to win without a fight: by more than the table's per cent.
bool IsFarStronger(std::int64_t player, std::int64_t opponent) {
  // Also keeps the division below from dividing by zero.
  if (opponent == 0) return true;
  int margin = GuildAthleticCsvData::ConditionParam1FromArray(GUILD_ATHLETIC_POWER_ROLLING, 0);
  // The division drops fractions, so the lead must reach the next whole per cent: with a margin of
  // 20 and an opponent of 1000, 1209 gives 20 and is not enough, 1210 gives 21 and is.
  return player > opponent && (player - opponent) * 100 / opponent > margin;
}

// The same place in a row of five, seen from the other side: cells 0 to 14 become 20 to 34, the rows in reverse order.
int AttackerCell(int defenderCell) {
  int row = defenderCell / 5;
  // Cell 7 lies in row 1 and becomes 27; cell 0 becomes 30 and cell 14 becomes 24.
  return defenderCell + 30 - 10 * row;
}

}  // namespace

std::shared_ptr<HeroData> GuildArenaData::OpponentTeamData::FindHero(int id) const {
  auto hero = std::ranges::find(Heroes, id, &HeroData::Id);
  return hero == Heroes.end() ? nullptr : *hero;
}

const std::vector<FightHeroData>& GuildArenaData::HeroesOf(const Lineups& lineups, int index) {
  // Static, because a reference to it is returned.
  static const std::vector<FightHeroData> none;
  return index >= 1 && index <= std::ssize(lineups) ? lineups[index - 1].heroes : none;
}

GuildArenaData::Lineups GuildArenaData::ReadLineups(const proto::Records<wire::GuildArenaTroopBase>& troops) {
  Lineups lineups;
  Each("guild arena line-ups", troops, [&](const wire::GuildArenaTroopBase& troop) {
    // A line-up that was not received stays empty with a power of 0.
    lineups.at(PlaceFromOne("line-up", troop.id, std::ssize(lineups))) = {
        .heroes = PlaceDefenders(ReadLineup(troop.heroes)), .fightPower = static_cast<int>(troop.battlePower)};
  });
  return lineups;
}

void GuildArenaData::UpdatePlayerLineup(const proto::Records<wire::GuildArenaTroopBase>& troops) {
  mPlayer = ReadLineups(troops);
  for (LineupData& lineup : mPlayer) {
    // IsReadyToBattle() looks at the power alone, so an empty line-up must not keep a received
    // one.
    if (lineup.heroes.empty()) lineup.fightPower = 0;
  }
}

void GuildArenaData::Update(const wire::GuildArenaStartBattle::response& res) {
  OpponentBuilder opponent(res.opponentSkillTree, res.opponentSpars,
                           GuildAthleticCsvData::ConditionParam1FromArray(GUILD_ATHLETIC_SPAR_BADGE_PLUS, 0));
  // Replaces the whole struct, which also resets the opponent's player info and the revenge id;
  // hence SetOpponentPlayerInfo() has to come after this.
  BattleOpponentData = {.Heroes = opponent.Build(res.opponentHeroes)};
  mOpponent = ReadLineups(res.fightHeroes);
  for (LineupData& lineup : mOpponent) lineup.heroes = OnlyAmong(BattleOpponentData.Heroes, lineup.heroes);
}

void GuildArenaData::SetOpponentPlayerInfo(std::shared_ptr<wire::GuildArenaPlayerBase> player,
                                           std::int64_t revengeBattleId) {
  BattleOpponentData.OpponentData = std::move(player);
  BattleOpponentData.RevengeBattleId = revengeBattleId;
}

void GuildArenaData::SetOpponentPlayerInfo(const wire::GuildArenaEnemyBase& enemy, std::int64_t revengeBattleId) {
  wire::GuildArenaPlayerBase player{.id = enemy.id, .name = enemy.playerName};
  player.level = enemy.playerLevel;
  player.head = enemy.playerHead;
  player.frame = enemy.playerFrame;
  SetOpponentPlayerInfo(proto::Make(std::move(player)), revengeBattleId);
}

bool GuildArenaData::IsReadyToBattle() const {
  return std::ranges::all_of(mPlayer, [](const LineupData& lineup) { return lineup.fightPower > 0; });
}

void GuildArenaData::UpdateBattlePreviewResult() {
  // Checked before the clearing, so a refused call leaves the former preview intact.
  if (!IsReadyToBattle()) throw std::runtime_error("Player's fight power shouldn't be zero");
  mPreview.clear();
  for (std::size_t i = 0; i < mPlayer.size(); ++i) {
    int player = mPlayer[i].fightPower, opponent = mOpponent[i].fightPower;
    bool skip = IsFarStronger(player, opponent);
    // A skipped battle doesn't wait and keeps the default IsWin of true, so Score() counts it as
    // won immediately.
    mPreview.push_back({.Order = static_cast<int>(i) + 1,
                        .PlayerFightPower = player,
                        .OpponentFightPower = opponent,
                        .IsSkipBattle = skip,
                        .WaitingToBattle = !skip});
  }
}

// The pointer leads into the preview and is invalid once that is rebuilt or cleared. A battle
// still waiting is returned even when two wins have decided the match.
GuildArenaData::BattlePreviewResultInfo* GuildArenaData::GetCurrentBattle() {
  auto battle = std::ranges::find_if(mPreview, &BattlePreviewResultInfo::WaitingToBattle);
  return battle == mPreview.end() ? nullptr : &*battle;
}

std::vector<FightHeroData> GuildArenaData::GetNextBattlePlayerLineup() {
  auto* battle = GetCurrentBattle();
  if (!battle) return {};
  // A copy, so the stored line-up keeps its defending cells and a repeated call converts them
  // afresh.
  auto lineup = GetPlayerLineup(battle->Order);
  for (FightHeroData& hero : lineup) hero.Pos = AttackerCell(hero.Pos);
  return lineup;
}

std::vector<FightHeroData> GuildArenaData::GetNextBattleOpponentLineup() {
  auto* battle = GetCurrentBattle();
  return battle ? GetOpponentLineup(battle->Order) : std::vector<FightHeroData>();
}

int GuildArenaData::Score(bool win) const {
  return static_cast<int>(std::ranges::count_if(
      mPreview, [=](const auto& battle) { return !battle.WaitingToBattle && battle.IsWin == win; }));
}

// A fought battle is neither skipped nor waiting, which makes this false. An empty preview gives
// true.
bool GuildArenaData::DoesNotStartFirstBattle() const {
  return std::ranges::all_of(mPreview,
                             [](const auto& battle) { return battle.IsSkipBattle || battle.WaitingToBattle; });
}

bool GuildArenaData::ContainsAnySkipBattle() const {
  return std::ranges::any_of(mPreview, &BattlePreviewResultInfo::IsSkipBattle);
}

bool GuildArenaData::CanSkipBattle() const {
  // Two wins decide the match, so the third battle doesn't matter.
  return std::ranges::count_if(mPreview, &BattlePreviewResultInfo::IsSkipBattle) >= 2;
}

}  // namespace state
