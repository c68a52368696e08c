/*
 * Ends the first arena battle. When a game state is loaded, EndBattle() starts a routine that
 * builds the report from the field, sends it, and shows defeat or victory depending on the result;
 * otherwise it shows an unreported result. The state changes in ApplyFirstArenaBattle(), which is
 * handed to the report, so the screens that follow read the state after it.
 */
#include "tutorial/battle/arena_lesson.h"

#include "app/services/analytics.h"
#include "battle/setup/map_data.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/hud/prepare/battle_preparation_hud.h"
#include "battlefield/results/end_calls.h"
#include "battlefield/results/view_battle_lose.h"
#include "battlefield/results/view_battle_victory.h"
#include "core/save_store.h"
#include "core/time_clock.h"
#include "data/tables/Tutorial.h"
#include "proto/shared.sproto.h"
#include "state/arena/arena_data.h"
#include "state/heroes/lineup.h"
#include "tutorial/battle/guided_battle.h"
#include "tutorial/script/completion.h"
#include "ui/view_manager.h"

namespace tutorial {
namespace {

using battlefield::BattleManager;
using data::ERId::TUTORIAL_UNLOCK_ARENA;
using state::GameData;

Completion::request FirstArenaReport(bool win) {
  using state::wire::FightHero;
  const battle::MapData& map = battle::BattleRun::Data();
  proto::Records<FightHero> attack, defence;
  for (const battle::BattleTroopData& troop : map.GetTroopDataOnSlot(battle::Side::Player)) {
    // Each troop is entered twice, where it fought and mirrored for the defence: cell 21 becomes
    // 11, 27 becomes 7 and 32 becomes 2.
    const int cell = map.GetBattleSlotId(troop.Id, battle::Side::Player);
    attack.push_back(proto::Make<FightHero>({.id = troop.Param.HeroType, .pos = cell}));
    defence.push_back(proto::Make<FightHero>({.id = troop.Param.HeroType, .pos = DefenceCellOf(cell)}));
  }
  Completion::request request{.tutorialId = TUTORIAL_UNLOCK_ARENA};
  request.arenaBattleWin = win;
  request.arenaFightHeroes = attack;
  request.arenaDefendHeroes = defence;
  return request;
}

void ApplyFirstArenaBattle(const Completion::response& response, const Completion::request& request) {
  constexpr const char* DateKey = "VellSaveUnlockArenaDate";
  app::AnalyticsMgr::MissionCompleted(app::AnalyticsMissionType::ArenaUnlockTutorial);
  // Only the first completion on this device sets the date; a later one leaves it alone.
  if (!core::VellSave::HasKey(DateKey)) {
    core::VellSave::SetString(DateKey, core::TimeClock::CurrentDateString());
    core::VellSave::Save();
  }
  GameData::SetArenaFightHeroes(state::ReadLineup(request.arenaFightHeroes));
  GameData::SetArneaDefendHeroes(request.arenaDefendHeroes);
  GameData::Update(response, TUTORIAL_UNLOCK_ARENA);
  // Stands after Update(), so that a lost battle ends at 0 points whatever the answer has brought.
  if (!request.arenaBattleWin) GameData::GetArenaData().Point = 0;
}

engine::Routine<> EndFirstArenaBattle(bool win) {
  // The request lives in the routine across the wait, because the spoils below are read from the
  // same line-up that was sent.
  const Completion::request request = FirstArenaReport(win);
  const auto answer = co_await ReportTutorial(request, ApplyFirstArenaBattle);
  // Without an answer there is no result to show, neither victory nor defeat, so the player goes
  // straight home.
  if (!answer) co_return BattleManager::GoHome();
  if (!win) co_return ui::ViewManager::Show<battlefield::ViewBattleLose>().SetInfo(battle::startByHomeData.LevelId);

  battlefield::BattleSpoils spoils{.oldPlayer = GameData::Player.Copy()};
  // A hero that the player's state does not have is left out of the spoils, and so is a reward
  // without an id.
  for (const auto& fighter : request.arenaFightHeroes)
    if (auto hero = GameData::Hero(fighter->id)) spoils.heroes.push_back(std::move(hero));
  for (const auto& reward : answer->rewards)
    if (reward->HasId()) spoils.rewards.push_back(reward);
  ui::ViewManager::Show<battlefield::ViewBattleVictory>().SetInfo(spoils);
}

class BattleTutorialUnlockArenaBattle : public battlefield::BattleTutorial {
  void OnStartInitBattle() override { PreparationHud().HideJammingRule(); }

  void EndBattle(bool win) override {
    // The report needs a loaded state to send from and to change, which a battle started without a
    // login lacks.
    if (GameData::IsLoaded())
      BattleManager::Instance().Run(EndFirstArenaBattle(win));
    else
      battlefield::ShowUnreportedResult(battlefield::BattleSummary::OfField(win, false));
  }
};

// The variable exists for its initialiser, which registers the script under the tutorial's id at
// program start.
[[maybe_unused]] const bool arenaLessonKnown =
    ProvideBattleTutorial<BattleTutorialUnlockArenaBattle>({TUTORIAL_UNLOCK_ARENA});

}  // namespace
}  // namespace tutorial
