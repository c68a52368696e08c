/*
 * Lists the rounds won without a fight and, if asked, reports the match. SetInfo() fills the view
 * and lets both buttons close it. SetInfoSkipBattle() builds on that: it stores the request,
 * points OK at LeadOn() and starts Settle(). SkipBattleResult links the two routines, since
 * LeadOn() reports again while it is null and otherwise shows the rewards and closes.
 */
#include "features/guild/arena/view_report.h"

#include "data/localisation.h"
#include "data/tables/GuildAthletic.h"
#include "data/tables/Localization.h"
#include "features/guild/arena/opponent_rows.h"
#include "features/guild/main/guild_errors.h"
#include "features/rewards/view_reward_helper.h"
#include "proto/guild_arena.sproto.h"
#include "ui/ui_helper.h"

COMPONENT(features::WidgetGuildArenaSkippedRound, engine::Component)
VIEW(features::ViewGuildArenaReport, ui::View, "View/GuildArena/ViewGuildArenaReport")

namespace features {

using data::Loc;
using state::GameData;
using namespace data::ERId;

void ViewGuildArenaReport::SetInfo(const state::GuildArenaData& match) {
  player->SetCaptain({.playerName = GameData::Player.Name,
                      .playerLevel = GameData::Player.Level,
                      .playerHead = GameData::GetPlayerHead(),
                      .playerFrame = GameData::GetPlayerFrame()});
  if (const auto& other = match.BattleOpponentData.OpponentData) opponent->SetCaptain(*other);
  rollerTips->text = Loc::Str(LOC_PAN_GUILD_BATTLE_RESULT_ROLLING_TIPS,
                              data::GuildAthleticCsvData::ConditionParam1FromArray(GUILD_ATHLETIC_POWER_ROLLING, 0));
  for (const auto& row : battleRound) row->Show(false);
  size_t shown = 0;
  for (const auto& round : match.GetBattlePreviewInfo()) {
    // A round that is really fought gets no row. The size check keeps the index below within the
    // rows that the view has.
    if (!round.IsSkipBattle || shown == battleRound.size()) continue;
    WidgetGuildArenaSkippedRound& row = *battleRound[shown++];
    row.Show(true);
    // The round texts have consecutive ids and Order counts from 1, so order 2 gives the id after
    // the first one.
    row.labelRound->text = Loc::Str(LOC_PAN_GUILD_BATTLE_RESULT_FIRST_BATTLE + round.Order - 1);
    row.playerFightPower->text = std::to_string(round.PlayerFightPower);
    row.opponentFightPower->text = std::to_string(round.OpponentFightPower);
    ui::UIHelper::PlayTweens(*row.playWinTween, 300);
  }
  // Each listed row is a win, so the number of rows is the score. Two rows light the winner's
  // mark; with one, stillToCome shows instead.
  playerWinNum->text = std::to_string(shown);
  opponentWinNum->text = "0";
  playerWinMark->SetActive(shown > 1);
  playerWinLight->SetActive(shown > 1);
  stillToCome->SetActive(shown < 2);
  buttonOk->click.Set(this, &ViewGuildArenaReport::Close);
  buttonGiveUp->click.Set(this, &ViewGuildArenaReport::Close);
}

void ViewGuildArenaReport::SetInfoSkipBattle(const state::GuildArenaData& match) {
  SetInfo(match);
  mRequest = guild_arena::EndRequest(match);
  // This must follow SetInfo(), which has just bound OK to Close().
  buttonOk->click.Set(this, [this] { Run(LeadOn()); });
  Run(Settle());
}

engine::Routine<> ViewGuildArenaReport::Settle() {
  const auto answer = co_await guild::Ask<state::wire::GuildArenaEndBattle>(mRequest, mRequest);
  buttonGiveUp->Show(!answer);
  if (!answer) co_return;
  SkipBattleResult = proto::Make(*answer);
  mPlayerBefore = answer.before;
  GameData::GetGuildArenaData().LastBattleRewards = {};
}

engine::Routine<> ViewGuildArenaReport::LeadOn() {
  if (!SkipBattleResult) co_await Settle();
  // After another failure the view stays open, so OK can be tapped again.
  if (!SkipBattleResult) co_return;
  if (!SkipBattleResult->rewards.empty()) ViewRewardHelper::ShowReward(mPlayerBefore, SkipBattleResult->rewards);
  Close();
}

}  // namespace features
