/*
 * Gets the arena's best players, from the device if today's answer is stored there, otherwise from
 * the server. Both ways end in Show(), which first puts the players into GameData and then tells
 * the screen, so the screen finds them in place. The stored day decides whether the stored answer
 * is used.
 */
#include "state/arena/arena_top_rank.h"

#include <optional>

#include "core/base64.h"
#include "core/save_store.h"
#include "engine/base/log.h"
#include "net/game_client.h"
#include "proto/player.sproto.h"
#include "proto/sproto.h"
#include "state/each.h"
#include "state/game_data.h"
#include "state/screen_port.h"

namespace state {
namespace {

using core::TimeClock, core::VellSave;
using Response = wire::HomeTopArenaPlayers::response;

constexpr std::string_view TimeKey = "ArenaTopRankRecodeTime";    // day of the answer
constexpr std::string_view CacheKey = "ArenaTopRankRecodeCache";  // the answer, encoded, as Base64

void Show(const Response& res) {
  GameData::Update(res);
  Ports::screen->ShowTopRanks();
}

// The stored answer; none when it is not of today.
std::optional<Response> ReadCache() {
  const core::VellSaveObject& save = VellSave::GetSaveObj(VellSave::RANK_SAVE);
  // The day is compared first, so an answer of another day is not even decoded.
  if (save.GetString(TimeKey) != TimeClock::CurrentDateString()) return {};
  try {
    Response res;
    proto::Decode(core::DecodeBase64(save.GetString(CacheKey)), res);
    return res;
  } catch (const std::exception& error) {
    // A damaged answer counts as none, and GetData() then asks the server and overwrites it.
    engine::Log::Warning("Can't read the arena's best players of today: {}", error.what());
    return {};
  }
}

}  // namespace

void ArenaTopRankMgr::GetData() {
  if (auto cached = ReadCache()) return Show(*cached);
  net::GameClient::Instance().SendAsync<wire::HomeTopArenaPlayers>({}, [](const Response* res, std::string_view) {
    // A failed call leaves the stored answer and its day untouched and shows nothing, so a later
    // GetData() asks again.
    if (!res || res->HasError()) return;
    core::VellSaveObject& save = VellSave::GetSaveObj(VellSave::RANK_SAVE);
    save.SetString(CacheKey, core::EncodeBase64(proto::Encode(*res)));
    // The day is that of the answer's arrival, which may differ from the day of the request around
    // midnight.
    save.SetString(TimeKey, TimeClock::CurrentDateString());
    VellSave::Save(VellSave::RANK_SAVE);
    Show(*res);
  });
}

// Removes the day together with the answer, and saves, so that the removal also holds after a
// restart.
void ArenaTopRankMgr::ClearRecord() {
  core::VellSaveObject& save = VellSave::GetSaveObj(VellSave::RANK_SAVE);
  save.DeleteKey(CacheKey);
  save.DeleteKey(TimeKey);
  VellSave::Save(VellSave::RANK_SAVE);
}

void GameData::Update(const wire::HomeTopArenaPlayers::response& res) {
  // An answer without the list leaves the players known so far.
  TakeIfSent(mArenaTopRank.HeroesData, res.players);
}

void GameData::Update(const wire::HomeClaimPromotePlayerReward::response& res) {
  UpdateAddRewards(res.rewards);
  TakeIfSent(mDailyInfo->claimPromotePlayerRewardCount, res.claimPromotePlayerRewardCount);
}

}  // namespace state
