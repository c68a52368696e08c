/*
 * Fills the panel with both players' names and pictures, then derives the score and the coming
 * round from one pass over the round results.
 */
#include "battlefield/hud/prepare/round_info.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "proto/guild_arena.sproto.h"
#include "state/game_data.h"
#include "ui/items/icons.h"

COMPONENT(battlefield::WidgetBattleGuildArenaRoundInfo, engine::Component)

namespace battlefield {

void WidgetBattleGuildArenaRoundInfo::SetInfo(
    std::span<const state::GuildArenaData::BattlePreviewResultInfo> resultInfo) {
  using namespace data::ERId;
  using state::GameData;
  playerName->text = GameData::Player.Name;
  playerHead->name = ui::UIHelper::GetPlayerHead(GameData::GetPlayerHead());
  playerHeadFrame->name = ui::UIHelper::GetPlayerFrame(GameData::GetPlayerFrame());
  // Without opponent data, the opponent's name and pictures keep what they showed before.
  if (const auto& opponent = GameData::GetGuildArenaData().BattleOpponentData.OpponentData) {
    opponentName->text = opponent->name;
    opponentHead->name = ui::UIHelper::GetPlayerHead(int(opponent->head));
    opponentHeadFrame->name = ui::UIHelper::GetPlayerFrame(int(opponent->frame));
  }

  constexpr int Titles[] = {LOC_PAN_GUILD_BATTLE_RESULT_FIRST_BATTLE, LOC_PAN_GUILD_BATTLE_RESULT_SECOND_BATTLE,
                            LOC_PAN_GUILD_BATTLE_RESULT_THIRD_BATTLE};
  int won = 0, lost = 0, nextTitle = 0;
  // Decided and skipped rounds count towards the score, even when they come after one still to be
  // fought; the first round that is neither gives the title. A win, a skipped loss and a waiting
  // round make 1 to 1 and the third title.
  for (size_t round = 0; round < resultInfo.size() && round < std::size(Titles); ++round) {
    const auto& fight = resultInfo[round];
    if (!fight.WaitingToBattle || fight.IsSkipBattle)
      ++(fight.IsWin ? won : lost);
    else if (nextTitle == 0)
      nextTitle = Titles[round];
  }
  // When no round is waiting, the title keeps its text.
  if (nextTitle != 0) title->text = data::Loc::Str(nextTitle);
  playerScore->text = std::to_string(won);
  opponentScore->text = std::to_string(lost);
}

}  // namespace battlefield
