// The rounds of a match that the player has won by might alone. At home two of them settle the whole match; in the
// battle scene it tells of a single one before the first fight.
#pragma once
#include "state/guild/guild_arena_data.h"
#include "ui/view.h"

namespace features {

class WidgetGuildArenaCaptain;

class WidgetGuildArenaSkippedRound : public engine::Component {
 public:
  PART(engine::Label, labelRound, playerFightPower, opponentFightPower);
  PART(engine::PlayTween, playWinTween);
};

class ViewGuildArenaReport : public ui::View {
 public:
  PART(WidgetGuildArenaCaptain, player, opponent);
  PART(engine::Label, rollerTips, playerWinNum, opponentWinNum);
  PART(engine::Object, playerWinLight, playerWinMark, stillToCome);
  PART(engine::Button, buttonOk);
  PART(engine::Button, buttonGiveUp);  // only after the server has failed to settle: the match is paid for already
  std::vector<engine::Ref<WidgetGuildArenaSkippedRound>> FIELD(battleRound);
  std::shared_ptr<state::wire::GuildArenaEndBattle::response> SkipBattleResult;  // null until it is settled

  void SetInfo(const state::GuildArenaData& match);            // OK closes
  void SetInfoSkipBattle(const state::GuildArenaData& match);  // OK settles

 private:
  engine::Routine<> Settle(state::wire::GuildArenaEndBattle::request request);
};

}  // namespace features
