#include "battlefield/results/view_guild_arena_result.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "proto/guild_arena.sproto.h"
#include "state/game_data.h"
#include "ui/items/icons.h"
#include "ui/sound/sfx_manager.h"

namespace battlefield {

using data::Loc;
using state::GameData;
using namespace data::ERId;

VIEW(battlefield::ViewGuildArenaResult, ui::View, "View/Battle/ViewGuildArenaResult")

void ViewGuildArenaResult::SetInfo(const state::GuildArenaData& match) {
  playerName->text = engine::Text::Escape(GameData::Player.Name);
  spritePlayerHead->name = ui::UIHelper::GetPlayerHead(GameData::GetPlayerHead());
  spritePlayerHeadFrame->name = ui::UIHelper::GetPlayerFrame(GameData::GetPlayerFrame());
  if (const auto& opponent = match.BattleOpponentData.OpponentData) {
    opponentName->text = engine::Text::Escape(opponent->name);
    spriteOpponentHead->name = ui::UIHelper::GetPlayerHead(opponent->head);
    spriteOpponentHeadFrame->name = ui::UIHelper::GetPlayerFrame(opponent->frame);
  }
  const int wins = match.Score(true), losses = match.Score(false);
  playerWinScore->text = std::to_string(wins);
  opponentWinScore->text = std::to_string(losses);

  bool won = false;
  if (match.DoesAllBattleComplete()) {
    won = wins > losses;
    title->text = Loc::Str(LOC_PAN_GUILD_BATTLE_RESULT_FINAL_RESULT);
    buttonText->text = Loc::Str(LOC_OK);
    labelWin->text =
        Loc::Str(losses == 0 ? LOC_PAN_GUILD_BATTLE_RESULT_WIN_PERFECT : LOC_PAN_GUILD_BATTLE_RESULT_WIN_BATTLE);
    labelLose->text =
        Loc::Str(wins == 0 ? LOC_PAN_GUILD_BATTLE_RESULT_LOSE_TOTAL : LOC_PAN_GUILD_BATTLE_RESULT_LOSE_BATTLE);
  } else {
    for (const auto& round : match.GetBattlePreviewInfo()) {
      if (round.IsSkipBattle || round.WaitingToBattle) continue;
      won = round.IsWin;
      title->text = Loc::Str(LOC_PAN_GUILD_BATTLE_RESULT_1ST_RESULT + round.Order - 1);
    }
    buttonText->text = Loc::Str(LOC_PAN_GUILD_BATTLE_RESULT_NEXT_ARRAY);
    labelWin->text = Loc::Str(LOC_PAN_GUILD_BATTLE_RESULT_WIN);
    labelLose->text = Loc::Str(LOC_PAN_GUILD_BATTLE_RESULT_LOSE);
  }
  labelWin->Show(won);
  labelLose->Show(!won);
  playerHeadLight->SetActive(won);
  opponentHeadLight->SetActive(!won);
  ui::SFXManager::Instance().Play(won ? SFX_BATTLE_WIN : SFX_BATTLE_LOSE);
}

}  // namespace battlefield
