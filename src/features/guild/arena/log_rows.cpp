/*
 * Fills the rows of the guild arena's two logs, one for the player's own battles and gifts and one
 * for the guild's battles. Both hand the side and the scores to the shared outcome widget and draw
 * the people through SetCaptain(). Texts for changes and times come from guild_arena, so the two
 * logs word them alike.
 */
#include "features/guild/arena/log_rows.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "proto/guild_arena.sproto.h"
#include "ui/items/icons.h"

COMPONENT(features::WidgetGuildArenaOutcome, engine::Component)
COMPONENT(features::WidgetGuildArenaPlayerLog, features::WidgetGuildArenaCaptain)
COMPONENT(features::WidgetGuildArenaGuildLog, engine::Component)
COMPONENT(features::WidgetGuildMyEnemy, features::WidgetGuildArenaCaptain)

namespace features {

using namespace data::ERId;

void WidgetGuildArenaOutcome::SetInfo(bool isAttack, int64_t winScore, int64_t loseScore) {
  using ui::UIHelper::ColorFromHex;
  // Strictly greater, so 2:2 gets the grey colour and the text of a failed attack or defence.
  const bool won = winScore > loseScore;
  // The long background tells the side, the short one the result; the two are independent.
  spriteBGLong->colour = ColorFromHex(isAttack ? "#db4444" : "#4478db");
  spriteBGShort->colour = ColorFromHex(won ? "#41b400" : "#747474");
  spriteType->name = isAttack ? "icon_Attack" : "icon_Defense";
  labelScores->text = fmt::format("{}:{}", winScore, loseScore);
  const int ofAttack = won ? LOC_WIDGET_ARENA_PLAYER_SUCCESSFUL : LOC_WIDGET_ARENA_PLAYER_OFFENSIVE_FAILED;
  const int ofDefence = won ? LOC_WIDGET_ARENA_PLAYER_DEFENSIVE_SUCCESS : LOC_WIDGET_ARENA_PLAYER_DEFENSIVE_FAILURE;
  labelTypeResult->text = data::Loc::Str(isAttack ? ofAttack : ofDefence);
}

void WidgetGuildArenaPlayerLog::SetInfo(std::shared_ptr<state::wire::GuildArenaPlayerLog> entry) {
  using namespace guild_arena;
  // The row shares ownership of the entry, so `log` stays valid for button handlers after the
  // caller has let go.
  log = std::move(entry);
  systemPanel->SetActive(log->type == Gift);
  battlePanel->SetActive(log->type != Gift);
  if (log->type == Gift) {
    labelSystemPoint->text = ChangeText(log->coinChange, true);
    labelSystemTime->text = TimeAgoText(log->time);
    // A gift ends here, before `enemy` is dereferenced below.
    return;
  }
  const bool isAttack = log->type == Attack;
  outcome->SetInfo(isAttack, log->winScore, log->loseScore);
  SetCaptain(*log->enemy);
  labelTime->text = TimeAgoText(log->time);
  // The flag settles only how a change of 0 looks: "+0" after an attack, "-0" after a defence.
  labelEarnPoint->text = ChangeText(log->pointChange, isAttack);
  labelEarnCoin->text = ChangeText(log->coinChange, isAttack);
  const int relation = log->enemy->enemyStatus;
  enemyStatus->SetInfo(relation);
  // Offered only while the player himself hasn't marked this enemy; being marked by him doesn't
  // prevent it.
  buttonSetEnemy->Show(relation == None || relation == TheirEnemy);
  buttonRevenge->Show(log->type == Defence && log->revenged == 0);
}

void WidgetGuildArenaGuildLog::SetInfo(const state::wire::GuildArenaGuildLog& log, const std::string& guildName) {
  const bool isAttack = log.type == guild_arena::Attack;
  outcome->SetInfo(isAttack, log.winScore, log.loseScore);
  labelDirection->text = isAttack ? ">>>" : "<<<";
  // The entry lists its two players in either order. If the first isn't from `guildName`, the
  // second is taken as the own one, and 1 - own then gives the other: 0 turns into 1 and 1 into 0.
  const size_t own = log.enemy.at(0)->guildName == guildName ? 0 : 1;
  left->SetCaptain(*log.enemy.at(own));
  right->SetCaptain(*log.enemy.at(1 - own));
  labelPointChange->text = guild_arena::ChangeText(log.pointChange, false);
  labelTime->text = guild_arena::TimeAgoText(log.time);
}

}  // namespace features
