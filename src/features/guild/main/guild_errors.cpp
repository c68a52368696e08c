/*
 * Turns refusals by the server into messages and leads a player who has lost his guild out of its
 * screens. Ask() and AskArena() install OnRefused() and OnArenaRefused(), and NOT_IN_GUILD takes
 * both to ForceQuitGuild(). That starts RunForcedExit() and keeps its handle in forcedExit, which
 * IsBeingForcedOut() reads.
 */
#include "features/guild/main/guild_errors.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/widgets/input_lock.h"
#include "features/guild/main/view_guild.h"
#include "features/home/hud/home_hud.h"
#include "proto/guild_team.sproto.h"
#include "state/guild/guild_team_data.h"
#include "ui/boxes/message_box.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

namespace {

// ArenaErrorText() and ArenaErrorCodes() both read this table, so a new pair gives a code its text
// and also makes AskArena() expect it.
constexpr std::pair<int64_t, int> ArenaErrors[] = {
    {net::GUILD_ARENA_IN_CD, LOC_PAN_GUILD_BATTLE_IN_CD},
    {net::GUILD_ARENA_SET_ENEMY_IN_CD, LOC_PAN_GUILD_BATTLE_SET_ENEMY_GUILD_IN_CD},
    {net::GUILD_NOT_EXIST, LOC_PAN_GUILD_GUILD_NOT_EXIST},
    {net::GUILD_ARENA_PLAYER_ENEMY_FULL, LOC_PAN_GUILD_BATTLE_FULL_ENEMY},
    {net::GUILD_ARENA_OPPONENT_NO_GUILD, LOC_PAN_GUILD_BATTLE_NO_GUILD},
    {net::GUILD_ARENA_SAME_GUILD, LOC_PAN_GUILD_BATTLE_IN_SAME_GUILD},
    {net::GUILD_ARENA_NOT_OPEN, LOC_PAN_GUILD_TEAM_DRESSING_TIME}};

engine::RoutineRef forcedExit;  // ends with the scene, so nothing is left over for the next login

// Closing them may open others, as the next popup of a reward; so the newest is looked for anew each time.
engine::Routine<> CloseDownTo(engine::Ref<ui::View> hall) {
  // Without a hall the loop ends at once and closes nothing.
  while (hall && ViewManager::GetAllViews().back() != hall.Get()) {
    const engine::Ref<ui::View> view = ViewManager::GetAllViews().back();
    view->GetObject().SetActive(true);  // the tweens of a hidden view would never end
    view->Close();
    // The next pass must wait until this view is gone, or it could find the same one on top and
    // close it twice.
    co_await engine::Until([view] { return !view; });
  }
}

engine::Routine<> RunForcedExit(std::string message, engine::Callback<> callback) {
  guild::forcedOut.Raise();
  co_await engine::Until([] { return !engine::InputLock::Locked(); });
  ui::MessageBox& box = ViewManager::ShowMsgBox(message, {});
  box.HideButtonClose();
  co_await engine::Next(box.afterClose);

  // Held until the routine ends, so no tap interferes while the views close. It is taken only
  // after the box has closed, because the box needs the tap on OK.
  const engine::InputLock lock;
  const engine::Ref<ui::View> hall = ViewManager::GetView<ViewGuild>();
  co_await CloseDownTo(hall);
  callback();
  // This comes before the check for the hall, so the player's team entry is reset even when the
  // hall is not open.
  GameData::GetGuildCurrentTeamData().MyselfInfo = std::make_shared<state::wire::GuildTeamInfo>();
  if (!hall) co_return;
  // The hall may still be hidden behind the arena, and it has to be active for its closing tween
  // to end.
  hall->GetObject().SetActive(true);
  hall->Close();
  co_await engine::Until([hall] { return !hall; });
}

}  // namespace

void guild::ForceQuitGuild(std::string message, engine::Callback<> callback) {
  // The id is cleared before the check, so this happens even while an exit is already running.
  GameData::UpdateGuildId(0);
  if (IsBeingForcedOut()) return;
  forcedExit = ViewManager::Instance().Run(RunForcedExit(std::move(message), std::move(callback)));
}

bool guild::IsBeingForcedOut() { return forcedExit.Running(); }

void guild::OnRefused(int64_t code) {
  if (code == net::NOT_IN_GUILD) ForceQuitGuild(Loc::Str(LOC_GUILD_OPERATION_ERROR_TEAM_3));
  if (code == net::GUILD_TEAM_NOT_OPEN) state::GuildTeamData::ForceQuitGuildTeam();
}

void guild::OnArenaRefused(int64_t code) {
  // AskArena() replaces the handler that Ask() has set, so the general codes must be passed on
  // from here.
  OnRefused(code);
  if (const int text = ArenaErrorText(code)) ViewManager::RedMessage(Loc::Str(text));
}

int guild::ArenaErrorText(int64_t code) {
  for (const auto& [known, text] : ArenaErrors)
    if (known == code) return text;
  return 0;
}

std::vector<int64_t> guild::ArenaErrorCodes() {
  std::vector<int64_t> codes;
  for (const auto& error : ArenaErrors) codes.push_back(error.first);
  return codes;
}

void GuildArenaError::ShowError(const state::wire::Error& error, engine::Callback<> onOk) {
  if (error.code == net::NOT_IN_GUILD)
    guild::ForceQuitGuild(Loc::Str(LOC_GUILD_OPERATION_ERROR_TEAM_3), std::move(onOk));
  else if (const int text = guild::ArenaErrorText(error.code))
    ViewManager::ShowMsgBox(Loc::Str(text), std::move(onOk));
  else
    ui::SystemMsgBox::ShowServerError(error, std::move(onOk));
}

}  // namespace features
