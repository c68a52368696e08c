/*
 * Takes a finished battle to its end: ReportBattle() picks the routine for its kind, which has
 * Deliver() send the report and passes the answer to ShowResult(). Deliver() repeats a lost report
 * as long as the player wants; if it returns without an answer, the routine shows no result. For
 * an accepted report the note runs first, then GameData is updated, and then the screen follows.
 * Guild arena rounds are settled locally until the match is over. ShowUnreportedResult() does
 * without any sending.
 */
#include "battlefield/results/end_calls.h"

#include "app/services/analytics.h"
#include "battle/core/battle_helper.h"
#include "battle/setup/map_data.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/results/end_requests.h"
#include "battlefield/results/view_battle_lose.h"
#include "battlefield/results/view_battle_victory.h"
#include "battlefield/results/view_guild_arena_result.h"
#include "battlefield/tutorial/battle_tutorial.h"
#include "core/save_store.h"
#include "data/localisation.h"
#include "data/tables/Cutscene.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "data/tables/Tutorial.h"
#include "data/tables/texts_battle.h"
#include "engine/widgets/input_lock.h"
#include "features/arena/panes/arena_history.h"
#include "features/battle/enter_battle.h"
#include "features/guild/arena/ring_rules.h"
#include "features/rewards/view_player_levelup.h"
#include "net/errors.h"
#include "proto/arena.sproto.h"
#include "proto/battles.sproto.h"
#include "proto/guild_arena.sproto.h"
#include "proto/guild_team.sproto.h"
#include "state/ask.h"
#include "state/guild/guild_team_data.h"
#include "state/levels/crusade.h"
#include "ui/boxes/message_box.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/view_manager.h"

namespace battlefield {

using app::AnalyticsMgr;
using app::AnalyticsMissionType;
using core::VellSave;
using data::Loc;
using engine::Routine;
using features::endBattleData;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

namespace {

// --- Sending ---

bool IsGuildBattle() {
  const battle::ELevelType type = battle::startByHomeData.LevelType();
  return type == battle::ELevelType::GuildArena || type == battle::ELevelType::GuildTower;
}

Routine<bool> AsksToSendAgain() {
  // A system box that is still open comes first, so that the two do not compete for the player.
  co_await engine::Until([] { return !ui::SystemMsgBox::IsExist(); });
  // Both buttons answer through the same callback. The comparison with true makes any other
  // outcome of the wait a no.
  co_return co_await engine::Await<bool>([](engine::Callback<bool> choose) {
    ViewManager::ShowMsgBox(Loc::Str(LOC_BATTLE_REPORT_LOST), engine::Unowned([choose] { choose(true); }),
                            engine::Unowned([choose] { choose(false); }))
        .SetYesNoTexts(Loc::Str(LOC_PAN_NEW_VERSION_RETRY), Loc::Str(LOC_PAN_BATTLE_LOSE_CANCEL));
  }) == true;
}

// Tells the player that the server has refused the report. It would refuse it again, so the box has one button, which
// leads home.
Routine<> TellRefusal(wire::Error error) {
  if (error.code == net::CLIENT_EXCEPTION) {
    // The server has counted the battle, so a second report would count it twice.
    co_await ui::SystemMsgBox::Tell(Loc::Str(LOC_DATA_ABNORMAL), LOC_OK);
  } else if (error.code == net::NOT_IN_GUILD && IsGuildBattle()) {
    // The server no longer counts the player to a guild, so the local id is cleared to match.
    GameData::UpdateGuildId(0);
    co_await ui::SystemMsgBox::Tell(Loc::Str(LOC_GUILD_OPERATION_ERROR), LOC_OK);
  } else {
    co_await ui::SystemMsgBox::TellServerError(error);
  }
}

// Returns false when the player is leaving the battle.
Routine<bool> WantsAnotherTry(state::CallOutcome outcome) {
  // Keeps the code of the latest failure; Deliver() sets it to 0 once an answer has come.
  endBattleData.BattleErrorCode = outcome.ErrorCode();
  if (outcome.ErrorCode() == net::PLAYER_KICKOFF) co_return false;  // its own box restarts the game
  // No error from the server means that the report got lost, and only then is a repeat offered. A
  // no skips the box below and goes straight home.
  if (!outcome.error && co_await AsksToSendAgain()) co_return true;
  if (outcome.error) co_await TellRefusal(*outcome.error);
  BattleManager::GoHome();
  co_return false;
}

// Sends until there is an answer or the player gives up. `note` runs for an accepted report, before the player's state
// changes.
template <class Call>
Routine<state::Answer<Call>> Deliver(typename Call::request request, void (*note)(const typename Call::request&)) {
  // The note must run before the update: NoteGuildTower(), for one, reads the guild team from
  // GameData.
  const auto apply = [](const Call::response& response, const Call::request& sent, auto noteSent) {
    noteSent(sent);
    GameData::Update(response, sent);
  };
  for (;;) {
    const auto answer = co_await state::Ask<Call>(request, apply, request, note).Quietly();
    if (answer) endBattleData.BattleErrorCode = 0;
    // An empty answer tells the caller to stop, since WantsAnotherTry() has already dealt with the
    // player.
    if (answer || !co_await WantsAnotherTry(answer)) co_return answer;
  }
}

// --- What the screen does with an accepted report. The battle's scene may have gone by then. ---

// Tells the tutorial, and remembers that the cut-scene has been seen.
void OnReportAccepted(bool win) {
  const BattleManager* const manager = BattleManager::Find();
  // Without the battle's scene neither the tutorial nor the cut-scene is noted.
  if (!manager) return;
  const int cutscene = manager->initData.StartBattleCutsceneId;
  if (const auto script = manager->tutorial) engine::Guard("battle tutorial", [&] { script->EndBattle(win); });
  if (cutscene <= 0) return;
  VellSave::GetSaveObj(VellSave::BATTLE_SAVE).SetInt(data::CutsceneCsvData::RecordIdValue.at(cutscene), 1);
  VellSave::Save(VellSave::BATTLE_SAVE);
}

void NoteCrusade(const wire::CrusadeChallengeEndBattle::request& request) {
  OnReportAccepted(request.win);
  AnalyticsMgr::MissionDone(AnalyticsMissionType::Crusade);
  endBattleData.CrusadeWon = bool(request.win);
}

void NoteGuildTower(const wire::GuildTeamEndBattle::request& request) {
  OnReportAccepted(request.isWin);
  AnalyticsMgr::MissionDone(AnalyticsMissionType::GuildTeamBattle);
  if (GameData::GetGuildCurrentTeamData().HasRealPlayer())
    AnalyticsMgr::MissionDone(AnalyticsMissionType::GuildTeamBattleWithRealPlayer);
}

void NoteArena(const wire::ArenaEndBattle::request& request) {
  OnReportAccepted(request.win);
  // Counts on the day of the unlocking alone: the stored date must equal today's.
  if (VellSave::GetString("VellSaveUnlockArenaDate") == core::TimeClock::CurrentDateString())
    AnalyticsMgr::MissionDone(AnalyticsMissionType::ArenaTicketsUnlockCurrentDay);
  AnalyticsMgr::MissionDone(AnalyticsMissionType::Arena);
  // An id of 0 is no revenge, and a lost one is not marked.
  const int revenged = battle::startByHomeData.ArenaRevengeBattleId;
  if (revenged != 0 && request.win) features::arena_history::MarkRevenged(revenged);
}

// --- The screen's half ---

// Heroes that a tutorial or a rule has lent are left out.
BattleSpoils::Heroes OwnHeroesOf(const BattleSummary& battle) {
  BattleSpoils::Heroes heroes;
  for (const TroopSummary& troop : battle.player.troops)
    if (auto hero = GameData::Hero(troop.heroType)) heroes.push_back(std::move(hero));
  return heroes;
}

// Takes the heroes named by the server and leaves out those that the player does not have.
BattleSpoils::Heroes OwnHeroesAmong(const proto::Records<wire::Hero>& fought) {
  BattleSpoils::Heroes heroes;
  for (const auto& record : fought)
    if (auto hero = GameData::Hero(record->id)) heroes.push_back(std::move(hero));
  return heroes;
}

// Matches on the troop's id on the map, which in the guild tower differs from heroType, and takes
// the hero from the team's data. Troops without a match or without hero data are left out.
BattleSpoils::Heroes TeamHeroesOf(const BattleSummary& battle) {
  BattleSpoils::Heroes heroes;
  const auto& team = GameData::GetGuildTowerBattlePlayerHeroes();
  for (const TroopSummary& troop : battle.player.troops) {
    const auto member = std::ranges::find(team, troop.id, &state::BattleLossTroopData::Id);
    if (member != team.end() && member->HeroData()) heroes.push_back(member->HeroData());
  }
  return heroes;
}

void ShowDefeat(const BattleSummary& battle) { ViewManager::Show<ViewBattleLose>().SetInfo(battle.start.LevelId); }

// A lost drill gives renown too, so a new level may follow either result.
Routine<> CelebrateLevel(state::PlayerData oldPlayer) {
  constexpr float ResultSeenFor = 1;  // second
  // Held through the wait until the level view is up. oldPlayer is a copy, because this routine
  // runs on after the answer it came from is gone.
  const engine::InputLock lock;
  co_await engine::Seconds(ResultSeenFor);
  ViewManager::Show<features::ViewPlayerLevelup>().SetInfo(oldPlayer);
}

// `spoils` needs only what differs between the kinds of battle.
template <class Call>
void ShowResult(const BattleSummary& battle, const state::Answer<Call>& answer, BattleSpoils spoils) {
  BattleManager& manager = BattleManager::Instance();
  if (manager.initData.SkipBattleEndGUI) {
    // With a tutorial the battle stays open here, so the way home is taken only without one.
    if (!manager.tutorial) BattleManager::GoHome();
    return;
  }
  // GameData already holds the new level here, so the old one comes from the answer: 7 before and
  // 8 now starts the celebration. That waits first, so the result is on the screen before it.
  if (GameData::Player.Level > answer.before.Level) manager.Run(CelebrateLevel(answer.before));
  if (!battle.win) return ShowDefeat(battle);
  // These two are filled in the same way for each kind of battle, so the callers leave them out.
  spoils.rewards = answer->rewards;
  spoils.oldPlayer = answer.before;
  ViewManager::Show<ViewBattleVictory>().SetInfo(spoils);
}

// Returns 0 when no tutorial is completed. A lost battle completes one only if its record does not
// demand a win.
int TutorialCompletedBy(const BattleSummary& battle) {
  const BattleManager& manager = BattleManager::Instance();
  const int id = manager.initData.TutorialId;
  return manager.tutorial && (battle.win || !data::TutorialCsvData::PassingMustBattleWin(id)) ? id : 0;
}

Routine<> ReportLevel(BattleSummary battle) {
  const int level = battle.start.LevelId;
  // Told before the sending, so it also covers lost battles and reports that do not arrive.
  AnalyticsMgr::LevelResultMissionCompleted(level, battle.win);
  const auto request = LevelEndRequest(battle, TutorialCompletedBy(battle));
  // Deliver() takes a plain function pointer, so a note can capture nothing. The win is read from
  // the sent stars instead: at least 1 for a victory, 0 for a defeat.
  const auto note = [](const wire::LevelEndBattle::request& sent) { OnReportAccepted(sent.star > 0); };
  const auto answer = co_await Deliver<wire::LevelEndBattle>(request, note);
  if (!answer) co_return;
  // The heroes come from the answer if it has any, else from the field. A level that is not
  // significant shows 0 stars.
  ShowResult(battle, answer,
             {.stars = data::MapLevelCsvData::IsSignificantBattle(level) ? battle.stars : 0,
              .earnExp = answer->earnExp,
              .earnHeroExp = answer->earnHeroExp,
              .heroes = answer->heroes.Has() ? OwnHeroesAmong(answer->heroes) : OwnHeroesOf(battle)});
}

Routine<> ReportTroops(BattleSummary battle) {
  const auto note = [](const wire::TroopsChallengeEndBattle::request& sent) { OnReportAccepted(sent.win); };
  const auto answer = co_await Deliver<wire::TroopsChallengeEndBattle>(TroopsEndRequest(battle), note);
  if (!answer) co_return;
  ShowResult(battle, answer,
             {.stars = battle.stars,
              .earnExp = answer->earnExp,
              .earnHeroExp = answer->earnHeroExp,
              .heroes = answer->heroes.Has() ? OwnHeroesAmong(answer->heroes) : OwnHeroesOf(battle)});
}

Routine<> ReportCorps(BattleSummary battle) {
  // Under this rule the request also gets the list of the fighting heroes; null means that there
  // is none.
  const bool lent = battle::BattleHelper::HasLimitedTroopJammingRule();
  const auto request = CorpsEndRequest(battle, lent ? &GameData::GetCorpsBattleFightingHeroes() : nullptr);
  const auto note = [](const wire::CorpsChallengeEndBattle::request& sent) {
    OnReportAccepted(sent.win);
    AnalyticsMgr::MissionDone(AnalyticsMissionType::Corps);
  };
  const auto answer = co_await Deliver<wire::CorpsChallengeEndBattle>(request, note);
  if (answer) ShowResult(battle, answer, {.earnExp = answer->earnExp, .heroes = OwnHeroesOf(battle)});
}

Routine<> ReportCrusade(BattleSummary battle) {
  // A quit crusade is not sent, so NoteCrusade() does not run and CrusadeWon must be set here.
  if (battle.isQuit) {
    endBattleData.CrusadeWon = false;
    co_return ShowDefeat(battle);
  }
  std::vector<int> opponents;
  if (const auto* team = GameData::CursadeChallengeData.FindBattleData(battle.start.CrusadeChallengeId,
                                                                       battle.start.CrusadeChallengeSelected))
    for (const state::BattleLossTroopData& hero : team->GroupData) opponents.push_back(hero.Id);
  const auto request = CrusadeEndRequest(battle, opponents);
  const auto answer = co_await Deliver<wire::CrusadeChallengeEndBattle>(request, NoteCrusade);
  if (answer) ShowResult(battle, answer, {.heroes = OwnHeroesOf(battle), .chestWaits = true});
}

Routine<> ReportGuildTower(BattleSummary battle) {
  // A quit battle is not sent here either; the defeat is shown at once.
  if (battle.isQuit) co_return ShowDefeat(battle);
  const auto answer = co_await Deliver<wire::GuildTeamEndBattle>(GuildTeamEndRequest(battle), NoteGuildTower);
  // The stars come from the answer, not from the hit points on the field.
  if (answer) ShowResult(battle, answer, {.stars = int(answer->stars), .heroes = TeamHeroesOf(battle)});
}

Routine<> ReportArena(BattleSummary battle) {
  const auto answer = co_await Deliver<wire::ArenaEndBattle>(ArenaEndRequest(battle), NoteArena);
  if (answer) ShowResult(battle, answer, {.heroes = OwnHeroesOf(battle)});
}

// The rounds are settled here; the server hears only of the whole match.
Routine<> SettleGuildArenaRound(BattleSummary battle) {
  state::GuildArenaData& match = GameData::GetGuildArenaData();
  // The round must be written before the steps below, as the match is asked whether it is over and
  // the last request is built from it.
  if (auto* round = match.GetCurrentBattle()) {
    round->WaitingToBattle = false;
    round->IsWin = battle.win;
  }
  const auto note = [](const wire::GuildArenaEndBattle::request&) {
    AnalyticsMgr::MissionDone(AnalyticsMissionType::GuildArenaBattle);
  };
  const bool isOver = match.DoesAllBattleComplete();
  // Before the last round this sends nothing. If the last report is given up, Deliver() has
  // already chosen the way out, so no view is shown.
  if (isOver && !co_await Deliver<wire::GuildArenaEndBattle>(features::guild_arena::EndRequest(match), note)) co_return;
  ViewGuildArenaResult& view = ViewManager::Show<ViewGuildArenaResult>();
  view.SetInfo(match);
  if (!co_await Next(view.afterClose)) co_return;
  if (isOver) co_return BattleManager::GoHome();
  // The data must move on to the next round before the level starts again.
  battle::BattleRun::Data().UpdateGuildArenaBattle();
  BattleManager::Instance().RestartLevel();
}

}  // namespace

// The ids are tested before the level type, so a battle with an AttackOnId goes to ReportTroops()
// whatever its type. This function is no coroutine: its parameter ends with the return, which is
// why the routines must take their battle by value.
Routine<> ReportBattle(BattleSummary battle) {
  const battle::StartByHomeData& start = battle.start;
  if (start.AttackOnId > 0) return ReportTroops(battle);
  if (start.CorpsBattleId > 0) return ReportCorps(battle);
  if (start.CrusadeChallengeId > 0) return ReportCrusade(battle);
  switch (start.LevelType()) {
    case battle::ELevelType::GuildTower:
      return ReportGuildTower(battle);
    case battle::ELevelType::GuildArena:
      return SettleGuildArenaRound(battle);
    case battle::ELevelType::Arena:
      return ReportArena(battle);
    default:
      return ReportLevel(battle);
  }
}

// Nothing is sent, so a victory shows its stars without rewards, and a defeat gets no level id.
void ShowUnreportedResult(const BattleSummary& battle) {
  if (battle.win)
    ViewManager::Show<ViewBattleVictory>().SetInfo({.stars = battle.stars});
  else
    ViewManager::Show<ViewBattleLose>();
}

}  // namespace battlefield
