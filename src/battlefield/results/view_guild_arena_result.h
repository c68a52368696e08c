// The view with the score of a match in the guild arena, after each round that was fought. Its one button closes it.
#pragma once
#include "state/guild/guild_arena_data.h"
#include "ui/view.h"

namespace battlefield {

class ViewGuildArenaResult : public ui::View {
 public:
  PART(engine::Label, title, playerWinScore, opponentWinScore, playerName, opponentName, buttonText);
  PART(engine::Sprite, spritePlayerHead, spritePlayerHeadFrame, spriteOpponentHead, spriteOpponentHeadFrame);
  PART(engine::Object, playerHeadLight, opponentHeadLight);
  PART(engine::Label, labelWin, labelLose);

  void SetInfo(const state::GuildArenaData& match);
};

}  // namespace battlefield
