// The rounds of a match that the player has won by fight power alone. At home it shows two rounds, which decide the
// match; in the battle's scene it shows one, before the first fight.
#pragma once
#include "proto/guild_arena.sproto.h"
#include "state/guild/guild_arena_data.h"
#include "state/player_data.h"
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
  PART(engine::Button, buttonGiveUp);  // shown if reporting the match has failed: the attack is used up already
  std::vector<engine::Ref<WidgetGuildArenaSkippedRound>> FIELD(battleRound);
  std::shared_ptr<state::wire::GuildArenaEndBattle::response> SkipBattleResult;  // null until the match is reported

  void SetInfo(const state::GuildArenaData& match);  // the OK button closes the view
  // Reports the match to the server at once, so that the victory counts whatever happens next. The OK button shows the
  // gains and closes the view; after a failure it first reports again.
  void SetInfoSkipBattle(const state::GuildArenaData& match);

 private:
  engine::Routine<> Settle();
  engine::Routine<> LeadOn();
  state::wire::GuildArenaEndBattle::request mRequest;
  state::PlayerData mPlayerBefore;  // the report
};

}  // namespace features
