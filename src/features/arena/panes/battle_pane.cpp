/*
 * Fills the pane with the opponents' cards, the player's own bar, the win streak's bonus and the
 * next target. ContentArenaBattle::SetInfo deals the opponents out to a fixed set of cards and
 * gives the same refresh callback to the refresh button and to each shown card's challenge. The
 * streak and the record come from the shared arena data, and Update checks the bonus again later.
 */
#include "features/arena/panes/battle_pane.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "features/arena/main/arena_battles.h"
#include "features/arena/main/arena_popups.h"
#include "features/heroes/models/hero_presenter.h"
#include "proto/arena.sproto.h"

namespace features {

using data::Loc;
using state::GameData;

COMPONENT(features::WidgetArenaBattle, engine::Component)
COMPONENT(features::ContentArenaBattle, engine::Component)

void WidgetArenaBattle::SetInfo(int playerRank, WidgetArenaDetailTeam& detailTeam,
                                std::shared_ptr<state::wire::ArenaPlayer> opponent, engine::Callback<> refresh) {
  place->SetInfo(opponent->arenaRank);
  labelName->text = opponent->name;
  labelLevel->text = PlayerLevelText(opponent->level);
  labelHonorPoint->text = std::to_string(opponent->arenaPoint);
  labelWinPoint->text = arena_rules::WinPointText(playerRank, opponent->arenaRank, opponent->winPoint);
  labelPower->text = std::to_string(opponent->battlePower);
  ShowHeadWithHero(*heroSlot, opponent->heroes, opponent->head, opponent->frame);
  const auto* hero = CalcPowerestHero(opponent->heroes);
  // Called for a team without heroes too, with 0, so that a card filled again is told of its new
  // opponent in either case.
  figure->Present(hero ? int(hero->id) : 0);
  // The handlers hold a share in the record, which keeps it alive when the list of opponents is
  // replaced.
  buttonDetail->click.Set(&detailTeam, [&detailTeam, opponent] { detailTeam.SetInfo(*opponent); });
  buttonChallenge->click.Set(this, [this, opponent, refresh] { Run(arena::Challenge(opponent->id, refresh)); });
}

void ContentArenaBattle::SetInfo(WidgetArenaDetailTeam& detailTeam, const state::ArenaBattleData& battleData,
                                 engine::Callback<> refresh, int playerPower) {
  const auto& opponents = battleData.mOpponents;
  for (size_t i = 0; i < widgetArenaBattlels.size(); ++i) {
    widgetArenaBattlels[i]->Show(i < opponents.size());
    if (i < opponents.size()) widgetArenaBattlels[i]->SetInfo(battleData.mRank, detailTeam, opponents[i], refresh);
  }
  widgetPlayer->SetInfo(detailTeam, battleData.mRank, playerPower);
  buttonRefresh->click.Set(this, [refresh] { refresh(); });
  ShowWinStreak();
  ShowTarget(battleData.mRank);
}

// Needs both a streak above 0 and time left. IsBonusRunning is given the remaining time, not the
// moment at which the bonus ends.
static bool HasWinBonus() {
  const state::ArenaData& arena = GameData::GetArenaData();
  return arena.WinningStreak > 0 && arena_rules::IsBonusRunning(arena.WinBuffEndTime - core::TimeClock::Now());
}

void ContentArenaBattle::ShowWinStreak() {
  // A streak beyond MostWinStreak is shown as MostWinStreak, on the label and in the popup alike.
  // The popup's end time is read at the tap.
  const int streak = std::clamp(GameData::GetArenaData().WinningStreak, 0, arena_rules::MostWinStreak);
  buttonWinStreak->Show(HasWinBonus());
  labelWinStreak->text = Loc::Str(data::ERId::LOC_WIN_BONUS, streak);
  buttonWinStreak->click.Set(this,
                             [this, streak] { detailGain->SetInfo(streak, GameData::GetArenaData().WinBuffEndTime); });
}

// This can only hide the button. A bonus that has begun appears with the next SetInfo.
void ContentArenaBattle::Update() {
  if (!HasWinBonus()) buttonWinStreak->Show(false);
}

void ContentArenaBattle::ShowTarget(int rank) {
  const int record = GameData::GetArenaData().HistoryHighRank;
  // A record of 0 means that there is none yet, and the present rank stands in: record 0 at rank
  // 57 gives 57, record 12 at rank 57 gives 12.
  const int best = record != 0 ? record : rank;
  const auto& target = arena_rules::TargetOf(best);
  labelHistoryRank->text = arena_rules::PlaceText(best);
  labelTarget->text = Loc::Str(target.Des);
  labelTargetReward->text = std::to_string(target.Quota);
  targetReward->SetActive(target.Quota > 0);
}

}  // namespace features
