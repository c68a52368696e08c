/*
 * Holds the guild arena's rules and texts that need no widget: whether a battle may start, how
 * changes and times read, which line-ups can be edited, and what is reported when a match ends.
 * The functions keep no state of their own; the one thing that lasts is the highest log id, which
 * goes through the save store.
 */
#include "features/guild/arena/ring_rules.h"

#include <charconv>

#include "core/save_store.h"
#include "core/time_clock.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "proto/guild_arena.sproto.h"
#include "state/arena/arena_pay.h"

namespace features::guild_arena {

using core::VellSave;
using data::Loc;
using namespace data::ERId;

constexpr std::string_view MaxPlayerLogIdKey = "MaxPlayerLogId";

// Returns the text id of the first obstacle, in this order, or 0 when the battle may start. With
// no battles left and a cooldown running, the player is told only about the battles.
int WhyNoBattle(int64_t battlesLeft, int64_t cooldownSeconds, size_t heroesOwned, bool lineupsReady) {
  if (battlesLeft < 1) return LOC_PAN_GUILD_BATTLE_NO_MORE_CHANCES;
  if (cooldownSeconds >= 1) return LOC_PAN_GUILD_BATTLE_IN_CD;
  if (heroesOwned < MinHeroCount) return LOC_PAN_GUILD_BATTLE_HAVE_NOT_11_HEROES;
  return lineupsReady ? 0 : LOC_PAN_GUILD_BATTLE_NO_EMPTY;
}

std::string RankBuffText(int64_t lastRank) {
  const int bonus = state::arena_pay::GuildBonus(lastRank);
  return bonus == 0 ? Loc::Str(LOC_PAN_GUILD_BATTLE_NO_BUFF) : Loc::Str(LOC_PAN_GUILD_BATTLE_BATTLE_COIN_BUFF, bonus);
}

std::string ChangeText(int64_t change, bool zeroIsGain) {
  // The format's plus sign gives "+5", "-3" and, for zero, "+0". Only a zero that counts as a loss
  // needs its own text.
  return change == 0 && !zeroIsGain ? "-0" : fmt::format("{:+}", change);
}

std::string TimeAgoText(int64_t serverTime) {
  const auto ago = core::TimeClock::Now() - core::TimeUtility::ClampToClientTime(serverTime);
  const int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(ago).count();
  // A time slightly ahead of the client's clock counts as 0 seconds ago, and the upper limit keeps
  // the cast to int from overflowing.
  return Loc::GetTimeAgoString(int(std::clamp<int64_t>(seconds, 0, std::numeric_limits<int>::max())));
}

int64_t TotalPower(const Troops& troops) {
  int64_t sum = 0;
  for (const auto& troop : troops) sum += int(troop->battlePower);
  return sum;
}

// Gives TroopCount troops with ids from 1 upwards, in that order, whatever was received. Troops
// and heroes are new objects, so editing them leaves `received` as it was.
Troops EditableTroops(const Troops& received) {
  Troops troops;
  for (int id = 1; id <= TroopCount; ++id) {
    const auto copy = proto::Make<wire::GuildArenaTroopBase>({.id = id});
    // Added before the search, so a troop that wasn't received still has its place, empty. The
    // pointer is shared, so what is filled in below reaches the list too.
    troops.push_back(copy);
    const auto troop = std::ranges::find_if(received, [id](const auto& one) { return one->id == id; });
    if (troop == received.end()) continue;
    copy->battlePower = (*troop)->battlePower;
    for (const auto& hero : (*troop)->heroes)
      if (copy->heroes.size() < HeroesOfTroop) copy->heroes.push_back(proto::Make(*hero));
  }
  return troops;
}

wire::GuildArenaEndBattle::request EndRequest(const state::GuildArenaData& match) {
  const auto& opponent = match.BattleOpponentData;
  // Checked before the id is read through the pointer below.
  if (!opponent.OpponentData) throw std::runtime_error("The guild arena's match has no opponent");
  return {.playerId = opponent.OpponentData->id,
          .winScore = match.Score(true),
          .loseScore = match.Score(false),
          .battleId = opponent.RevengeBattleId};
}

int64_t GetMaxPlayerLogId() {
  const std::string text = VellSave::GetSaveObj(VellSave::GUILDARENA_SAVE).GetString(MaxPlayerLogIdKey);
  // Stays 0 if the text is empty or no number, because from_chars then leaves it untouched. A
  // player with nothing saved thus starts from 0.
  int64_t id = 0;
  std::from_chars(text.data(), text.data() + text.size(), id);
  return id;
}

void SaveMaxPlayerLogId(int64_t id) {
  VellSave::GetSaveObj(VellSave::GUILDARENA_SAVE).SetString(MaxPlayerLogIdKey, std::to_string(id));
  VellSave::Save(VellSave::GUILDARENA_SAVE);
}

}  // namespace features::guild_arena
