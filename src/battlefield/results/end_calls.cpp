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
#include "features/arena/panes/arena_history.h"
#include "features/battle/enter_battle.h"
#include "features/guild/arena/ring_rules.h"
#include "net/errors.h"
#include "state/ask.h"
#include "state/guild/guild_team_data.h"
#include "state/heroes/lineup.h"
#include "state/levels/corps_battle.h"
#include "state/levels/crusade.h"
#include "state/levels/troops_challenge.h"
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
using state::ReadLineup;
using ui::ViewManager;
using namespace data::ERId;

namespace {

// --- Sending ---

bool IsGuildBattle() {
  const battle::ELevelType type = battle::startByHomeData.LevelType();
  return type == battle::ELevelType::GuildArena || type == battle::ELevelType::GuildTower;
}

Routine<bool> AsksToSendAgain() {
  co_await engine::Until([] { return !ui::SystemMsgBox::IsExist(); });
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
    GameData::UpdateGuildId(0);
    co_await ui::SystemMsgBox::Tell(Loc::Str(LOC_GUILD_OPERATION_ERROR), LOC_OK);
  } else {
    co_await ui::SystemMsgBox::TellServerError(error);
  }
}

// Returns false when the player is leaving the battle.
Routine<bool> WantsAnotherTry(state::CallOutcome outcome) {
  endBattleData.BattleErrorCode = outcome.ErrorCode();
  if (outcome.ErrorCode() == net::PLAYER_KICKOFF) co_return false;  // its own box restarts the game
  if (!outcome.error && co_await AsksToSendAgain()) co_return true;
  if (outcome.error) co_await TellRefusal(*outcome.error);
  BattleManager::GoHome();
  co_return false;
}

// Sends until there is an answer or the player gives up. `apply` is the state's half of the call.
template <class Call>
Routine<state::Answer<Call>> Deliver(typename Call::request request,
                                     void (*apply)(const typename Call::response&, const typename Call::request&)) {
  for (;;) {
    const auto answer = co_await state::Ask<Call>(request, apply, request).Quietly();
    if (answer) endBattleData.BattleErrorCode = 0;
    if (answer || !co_await WantsAnotherTry(answer)) co_return answer;
  }
}

// --- The state's half of each call. The battle's scene may have gone by then. ---

void CountMission(AnalyticsMissionType mission) {
  AnalyticsMgr::MissionBegin(mission);
  AnalyticsMgr::MissionCompleted(mission);
}

// Tells the tutorial, and remembers that the cut-scene has been seen.
void OnReportAccepted(bool win) {
  const BattleManager* const manager = BattleManager::Find();
  if (!manager) return;
  const int cutscene = manager->initData.StartBattleCutsceneId;
  if (const auto script = manager->tutorial) engine::Guard("battle tutorial", [&] { script->EndBattle(win); });
  if (cutscene <= 0) return;
  VellSave::GetSaveObj(VellSave::BATTLE_SAVE).SetInt(data::CutsceneCsvData::RecordIdValue.at(cutscene), 1);
  VellSave::Save(VellSave::BATTLE_SAVE);
}

void ApplyLevelEnd(const wire::LevelEndBattle::response& response, const wire::LevelEndBattle::request& request) {
  OnReportAccepted(request.star > 0);
  const bool endsChain = request.HasTutorial() && data::TutorialCsvData::NextTutorial(request.tutorial) == 0;
  GameData::Update(response, request.levelId, endsChain ? int(request.tutorial) : 0);
  GameData::SetFightHeroes(ReadLineup(request.fightHeroes));
  const auto level = GameData::Level(request.levelId);
  if (!level || level->Star >= request.star) return;
  if (level->Star == 0 && level->LevelType() == battle::ELevelType::Story) {
    VellSave::GetSaveObj(VellSave::GAME_SAVE).SetInt("LevelFirstPassed", level->Id);
    VellSave::Save(VellSave::GAME_SAVE);
  }
  level->Star = request.star;
}

void ApplyTroopsEnd(const wire::TroopsChallengeEndBattle::response& response,
                    const wire::TroopsChallengeEndBattle::request& request) {
  OnReportAccepted(request.win);
  GameData::SetTroopsChallengeFightingHeroes(ReadLineup(request.fightHeroes));
  if (request.win) GameData::GetTroopsAttack(request.id).SetWin(request.level);
  GameData::Update(response, request.id);
}

void ApplyCorpsEnd(const wire::CorpsChallengeEndBattle::response& response,
                   const wire::CorpsChallengeEndBattle::request& request) {
  OnReportAccepted(request.win);
  CountMission(AnalyticsMissionType::Corps);
  state::CorpsBattleData& corps = GameData::GetCorpsBattleData();
  if (const auto level = corps.LevelsData.find(request.level); request.win && level != corps.LevelsData.end())
    level->second->IsWin = level->second->Unlocked = true;
  GameData::Update(response);
  corps.FightHeroes = ReadLineup(request.fightHeroes);
}

void ApplyCrusadeEnd(const wire::CrusadeChallengeEndBattle::response& response,
                     const wire::CrusadeChallengeEndBattle::request& request) {
  OnReportAccepted(request.win);
  CountMission(AnalyticsMissionType::Crusade);
  GameData::Update(response, request);
  endBattleData.CrusadeWon = bool(request.win);
}

void ApplyGuildTeamEnd(const wire::GuildTeamEndBattle::response& response,
                       const wire::GuildTeamEndBattle::request& request) {
  state::GuildTeamData::SaveBattleCurretnRecord();
  OnReportAccepted(request.isWin);
  GameData::Update(response, request);
  CountMission(AnalyticsMissionType::GuildTeamBattle);
  if (GameData::GetGuildCurrentTeamData().HasRealPlayer())
    CountMission(AnalyticsMissionType::GuildTeamBattleWithRealPlayer);
}

void ApplyArenaEnd(const wire::ArenaEndBattle::response& response, const wire::ArenaEndBattle::request& request) {
  OnReportAccepted(request.win);
  if (VellSave::GetString("VellSaveUnlockArenaDate") == core::TimeClock::CurrentDateString())
    CountMission(AnalyticsMissionType::ArenaTicketsUnlockCurrentDay);
  CountMission(AnalyticsMissionType::Arena);
  GameData::Update(response);
  GameData::SetArenaFightHeroes(ReadLineup(request.fightHeroes));
  const int revenged = battle::startByHomeData.ArenaRevengeBattleId;
  if (revenged != 0 && request.win) features::arena_history::MarkRevenged(revenged);
}

void ApplyGuildArenaEnd(const wire::GuildArenaEndBattle::response& response,
                        const wire::GuildArenaEndBattle::request&) {
  GameData::Update(response);
  CountMission(AnalyticsMissionType::GuildArenaBattle);
}

// --- The screen's half ---

// Heroes that a tutorial or a rule has lent are left out.
BattleSpoils::Heroes OwnHeroesOf(const BattleSummary& battle) {
  BattleSpoils::Heroes heroes;
  for (const TroopSummary& troop : battle.player.troops)
    if (auto hero = GameData::Hero(troop.heroType)) heroes.push_back(std::move(hero));
  return heroes;
}

BattleSpoils::Heroes OwnHeroesAmong(const proto::Records<wire::Hero>& fought) {
  BattleSpoils::Heroes heroes;
  for (const auto& record : fought)
    if (auto hero = GameData::Hero(record->id)) heroes.push_back(std::move(hero));
  return heroes;
}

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

// `spoils` needs only what differs between the kinds of battle.
template <class Call>
void ShowResult(const BattleSummary& battle, const state::Answer<Call>& answer, BattleSpoils spoils) {
  const BattleManager& manager = BattleManager::Instance();
  if (manager.initData.SkipBattleEndGUI) {
    if (!manager.tutorial) BattleManager::GoHome();
    return;
  }
  if (!battle.win) return ShowDefeat(battle);
  spoils.rewards = answer->rewards;
  spoils.oldPlayer = answer.before;
  ViewManager::Show<ViewBattleVictory>().SetInfo(spoils);
}

int TutorialCompletedBy(const BattleSummary& battle) {
  const BattleManager& manager = BattleManager::Instance();
  const int id = manager.initData.TutorialId;
  return manager.tutorial && (battle.win || !data::TutorialCsvData::PassingMustBattleWin(id)) ? id : 0;
}

Routine<> ReportLevel(BattleSummary battle) {
  const int level = battle.start.LevelId;
  AnalyticsMgr::LevelResultMissionCompleted(level, battle.win);
  const auto request = LevelEndRequest(battle, TutorialCompletedBy(battle));
  const auto answer = co_await Deliver<wire::LevelEndBattle>(request, ApplyLevelEnd);
  if (!answer) co_return;
  ShowResult(battle, answer,
             {.stars = data::MapLevelCsvData::IsSignificantBattle(level) ? battle.stars : 0,
              .earnExp = answer->earnExp,
              .earnHeroExp = answer->earnHeroExp,
              .heroes = answer->heroes.Has() ? OwnHeroesAmong(answer->heroes) : OwnHeroesOf(battle)});
}

Routine<> ReportTroops(BattleSummary battle) {
  const auto answer = co_await Deliver<wire::TroopsChallengeEndBattle>(TroopsEndRequest(battle), ApplyTroopsEnd);
  if (!answer) co_return;
  ShowResult(battle, answer,
             {.stars = battle.stars,
              .earnExp = answer->earnExp,
              .earnHeroExp = answer->earnHeroExp,
              .heroes = answer->heroes.Has() ? OwnHeroesAmong(answer->heroes) : OwnHeroesOf(battle)});
}

Routine<> ReportCorps(BattleSummary battle) {
  const bool lent = battle::BattleHelper::HasLimitedTroopJammingRule();
  const auto request = CorpsEndRequest(battle, lent ? &GameData::GetCorpsBattleFightingHeroes() : nullptr);
  const auto answer = co_await Deliver<wire::CorpsChallengeEndBattle>(request, ApplyCorpsEnd);
  if (answer) ShowResult(battle, answer, {.earnExp = answer->earnExp, .heroes = OwnHeroesOf(battle)});
}

Routine<> ReportCrusade(BattleSummary battle) {
  if (battle.isQuit) {
    endBattleData.CrusadeWon = false;
    co_return ShowDefeat(battle);
  }
  std::vector<int> opponents;
  if (const auto* team = GameData::CursadeChallengeData.FindBattleData(battle.start.CrusadeChallengeId,
                                                                       battle.start.CrusadeChallengeSelected))
    for (const state::BattleLossTroopData& hero : team->GroupData) opponents.push_back(hero.Id);
  const auto request = CrusadeEndRequest(battle, opponents);
  const auto answer = co_await Deliver<wire::CrusadeChallengeEndBattle>(request, ApplyCrusadeEnd);
  if (answer) ShowResult(battle, answer, {.heroes = OwnHeroesOf(battle)});
}

Routine<> ReportGuildTower(BattleSummary battle) {
  if (battle.isQuit) co_return ShowDefeat(battle);
  const auto answer = co_await Deliver<wire::GuildTeamEndBattle>(GuildTeamEndRequest(battle), ApplyGuildTeamEnd);
  if (answer) ShowResult(battle, answer, {.stars = int(answer->stars), .heroes = TeamHeroesOf(battle)});
}

Routine<> ReportArena(BattleSummary battle) {
  const auto answer = co_await Deliver<wire::ArenaEndBattle>(ArenaEndRequest(battle), ApplyArenaEnd);
  if (answer) ShowResult(battle, answer, {.heroes = OwnHeroesOf(battle)});
}

// The rounds are settled here; the server hears only of the whole match.
Routine<> SettleGuildArenaRound(BattleSummary battle) {
  state::GuildArenaData& match = GameData::GetGuildArenaData();
  if (auto* round = match.GetCurrentBattle()) {
    round->WaitingToBattle = false;
    round->IsWin = battle.win;
  }
  ViewGuildArenaResult& view = ViewManager::Show<ViewGuildArenaResult>();
  view.SetInfo(match);
  if (!co_await Next(view.afterClose)) co_return;
  if (!match.DoesAllBattleComplete()) {
    battle::BattleRun::Data().UpdateGuildArenaBattle();
    co_return BattleManager::Instance().RestartLevel();
  }
  if (co_await Deliver<wire::GuildArenaEndBattle>(features::guild_arena::EndRequest(match), ApplyGuildArenaEnd))
    BattleManager::GoHome();
}

}  // namespace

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

void ShowUnreportedResult(const BattleSummary& battle) {
  if (battle.win)
    ViewManager::Show<ViewBattleVictory>().SetInfo({.stars = battle.stars});
  else
    ViewManager::Show<ViewBattleLose>();
}

}  // namespace battlefield
