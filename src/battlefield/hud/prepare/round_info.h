// Shown before a battle of the guild arena: the two players, the score, and which round comes next.
#pragma once
#include <span>

#include "engine/widgets/images.h"
#include "engine/widgets/label.h"
#include "state/guild/guild_arena_data.h"

namespace battlefield {

class WidgetBattleGuildArenaRoundInfo : public engine::Component {
 public:
  PART(engine::Label, playerName, playerScore, opponentName, opponentScore, title);
  PART(engine::Sprite, playerHead, playerHeadFrame, opponentHead, opponentHeadFrame);

  void SetInfo(std::span<const state::GuildArenaData::BattlePreviewResultInfo> resultInfo);
};

}  // namespace battlefield
