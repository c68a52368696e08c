/*
 * Shows the player's bar and the list of his battles. Init refreshes the bar on each call but
 * starts a fetch only when none is running or answered. DoFetchNew asks for battles after the
 * newest saved id, adds the answer to the save and fills the rows from the combined list. Each row
 * turns a battle to the player's point of view and leaves the signs of victory and defeat to
 * WidgetArenaBattleResult.
 */
#include "features/arena/panes/defend_pane.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "features/arena/main/arena_battles.h"
#include "features/arena/main/arena_popups.h"
#include "features/arena/panes/arena_history.h"
#include "proto/arena.sproto.h"
#include "state/ask.h"
#include "ui/widgets/clock_text.h"

namespace features {

namespace wire = state::wire;

COMPONENT(features::WidgetArenaBattleResult, engine::Component)
COMPONENT(features::WidgetArenaDefend, engine::Component)
COMPONENT(features::ContentArenaDefend, engine::Component)

void WidgetArenaBattleResult::SetInfo(const std::string& time, bool isDefend, bool attackerIsWin) {
  labelTime->text = time;
  defence->SetActive(isDefend);
  offence->SetActive(!isDefend);
  // Both pairs are set whatever the player's role: a win of the attacker turns on defenceLost and
  // attackWon together. `defence` and `offence` tell which role applies.
  defenceWon->SetActive(!attackerIsWin);
  defenceLost->SetActive(attackerIsWin);
  attackWon->SetActive(attackerIsWin);
  attackLost->SetActive(!attackerIsWin);
}

void WidgetArenaDefend::SetInfo(WidgetArenaDetailTeam& detailTeam, std::shared_ptr<wire::ArenaBattle> battle) {
  const wire::ArenaBattle& it = *battle;
  const bool isDefend = it.defenderId == state::GameData::Player.Id;
  labelName->text = isDefend ? it.attackerName : it.defenderName;
  labelLevel->text = PlayerLevelText(isDefend ? it.attackerLevel : it.defenderLevel);
  labelPower->text = std::to_string(isDefend ? it.attackerBattlePower : it.defenderBattlePower);
  // The head is the other side's, but the gains are the player's own, so the two calls in each
  // branch read opposite sides of the battle.
  if (isDefend) {
    ShowHeadWithHero(*heroSlot, it.attackerHeroes, it.attackerHead, it.attackerFrame);
    ShowGains(it.defenderEarnPoint, it.defenderEarnRank);
  } else {
    ShowHeadWithHero(*heroSlot, it.defenderHeroes, it.defenderHead, it.defenderFrame);
    ShowGains(it.attackerEarnPoint, it.attackerEarnRank);
  }
  result->SetInfo(ui::SinceText(it.time), isDefend, it.attackerIsWin);
  revenged->SetActive(isDefend && it.revenged);
  // Only an attack on the player can be avenged, and only once. For his own attacks both the mark
  // and the button are off.
  buttonRevenge->Show(isDefend && !it.revenged);
  buttonRevenge->click.Set(this, [this, battle] { Run(arena::Revenge(battle->id, battle->attackerId)); });
  buttonDetail->click.Set(&detailTeam, [&detailTeam, isDefend, battle] { detailTeam.SetInfo(isDefend, *battle); });
}

void WidgetArenaDefend::ShowGains(std::int64_t points, std::int64_t places) {
  // Negative numbers bring their own sign: 12 becomes "+12", 0 stays "0" and -8 stays "-8".
  labelHonor->text = points > 0 ? fmt::format("+{}", points) : std::to_string(points);
  rankChanged->SetActive(places != 0);
  rankUnchanged->SetActive(places == 0);
  // The arrow carries the direction, so the number goes without a sign: -3 is a down arrow and
  // "3".
  labelRankChange->text = std::to_string(std::abs(places));
  spriteArrow->name = places > 0 ? "ui_UpgradeArrow_s" : "ui_DownArrow_s";
}

void ContentArenaDefend::Init(WidgetArenaDetailTeam& detailTeam, int rank, int playerPower) {
  widgetPlayer->SetInfo(detailTeam, rank, playerPower);
  // The flag is set before the request starts, so selecting the pane again while the answer is on
  // its way sends no second one.
  if (!std::exchange(mAsked, true)) Run(DoFetchNew(&detailTeam));
}

engine::Routine<> ContentArenaDefend::DoFetchNew(engine::Ref<WidgetArenaDetailTeam> detailTeam) {
  const std::int64_t newest = arena_history::MaxId(arena_history::Load());
  const auto answer = co_await state::Ask<wire::ArenaGetBattleHistory>({.currentMaxId = newest});
  // A failed request clears the flag, and the next Init tries again.
  mAsked = bool(answer);
  if (!answer) co_return;
  auto battles = arena_history::Append(answer->battles);
  // The history is kept with the oldest first. Only this copy is turned round, after Append has
  // saved the list.
  std::ranges::reverse(battles);
  gridDefend->Fill<WidgetArenaDefend>(battles,
                                      [&](auto& row, const auto& battle) { row.SetInfo(*detailTeam, battle); });
  noBattles->SetActive(battles.empty());
}

}  // namespace features
