// The rows of the guild arena's log. The view binds the buttons that change something.
#pragma once
#include "features/guild/arena/opponent_rows.h"

namespace features {

// The left end of an entry: attack or defence, the score, won or lost.
class WidgetGuildArenaOutcome : public engine::Component {
 public:
  PART(engine::Sprite, spriteBGLong, spriteBGShort, spriteType);
  PART(engine::Label, labelScores, labelTypeResult);

  void SetInfo(bool isAttack, int64_t winScore, int64_t loseScore);  // a draw counts as lost
};

class WidgetGuildArenaPlayerLog : public WidgetGuildArenaCaptain {
 public:
  PART(WidgetGuildArenaOutcome, outcome);
  PART(WidgetEnemyStatus, enemyStatus);
  PART(engine::Label, labelTime, labelEarnPoint, labelEarnCoin, labelSystemPoint, labelSystemTime);
  PART(engine::Button, buttonSetEnemy, buttonRevenge);
  PART(engine::Object, battlePanel, systemPanel);
  std::shared_ptr<state::wire::GuildArenaPlayerLog> log;

  void SetInfo(std::shared_ptr<state::wire::GuildArenaPlayerLog> entry);  // needs an entry with an `enemy`
};

class WidgetGuildArenaGuildLog : public engine::Component {
 public:
  PART(WidgetGuildArenaOutcome, outcome);
  PART(WidgetGuildArenaCaptain, left, right);  // the player's guild, and the other
  PART(engine::Label, labelDirection, labelPointChange, labelTime);

  void SetInfo(const state::wire::GuildArenaGuildLog& log, const std::string& guildName);  // needs both players
};

class WidgetGuildMyEnemy : public WidgetGuildArenaCaptain {
 public:
  PART(engine::Button, buttonUnSetEnemy);
  int64_t Id = 0;
};

}  // namespace features
