/*
 * Draws the guilds and players that can be fought in the guild arena, along with the head-and-name
 * card and the relation tag that the log rows reuse. Each row's SetInfo() copies the received
 * record into its labels and passes the relation on to the tag. Player records are first turned
 * into the enemy form, so one SetCaptain() does the drawing for both.
 */
#include "features/guild/arena/opponent_rows.h"

#include "data/localisation.h"
#include "data/tables/GuildRole.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_guild.h"
#include "features/guild/arena/view_player_detail.h"
#include "proto/guild_arena.sproto.h"
#include "ui/items/icons.h"

COMPONENT(features::WidgetEnemyStatus, engine::Component)
COMPONENT(features::WidgetGuildArenaCaptain, engine::Component)
COMPONENT(features::WidgetGuildArenaOpponentGuild, engine::Component)
COMPONENT(features::WidgetGuildArenaOpponentPlayer, features::WidgetGuildArenaCaptain)

namespace features {

using data::Loc;
using engine::Text;
using namespace data::ERId;
namespace UIHelper = ui::UIHelper;

void WidgetEnemyStatus::SetInfo(int relation) {
  using namespace guild_arena;
  mRelation = relation;
  // The range test relies on the order of the Relation values: all that should be shown must lie
  // from MyEnemy to MutualEnemy.
  Show(relation >= MyEnemy && relation <= MutualEnemy);
  // Each mark is hidden only by the opposite one-sided relation, so a mutual one shows both.
  myEnemy->SetActive(relation != TheirEnemy);
  theirEnemy->SetActive(relation != MyEnemy);
  labelStatus->text = Loc::Str(relation == MyEnemy      ? LOC_PAN_GUILD_BATTLE_HOSTILE
                               : relation == TheirEnemy ? LOC_PAN_GUILD_BATTLE_BE_HOSTILE
                                                        : LOC_PAN_GUILD_BATTLE_BE_HOSTILE_TO_EACH_OTHER);
}

void WidgetGuildArenaCaptain::SetCaptain(const state::wire::GuildArenaEnemyBase& card) {
  using data::GuildRoleCsvData;
  spriteHead->name = UIHelper::GetPlayerHead(card.playerHead);
  spriteFrame->name = UIHelper::GetPlayerFrame(card.playerFrame);
  labelName->text = Text::Escape(card.playerName);
  if (labelLevel) labelLevel->text = std::to_string(card.playerLevel);
  if (labelVIP) labelVIP->text = Loc::Str(LOC_GUILD_ARENA_VIP, +card.playerVip);
  if (labelRole) {
    const int role = card.guildRole;
    // A role that the table doesn't have gives an empty label instead of a failed lookup.
    labelRole->text = GuildRoleCsvData::Data.contains(role) ? Loc::Str(GuildRoleCsvData::RoleKey(role)) : "";
  }
  if (labelGuildName) labelGuildName->text = Text::Escape(card.guildName);
  // An empty guild name stands for a player without a guild, who gets no flag.
  if (spriteFlag) spriteFlag->name = card.guildName.empty() ? "" : UIHelper::GetGuildIcon(card.guildHead);
  // The id is copied into the handler because the card may be a temporary, as it is in the
  // overload below.
  if (buttonDetail) buttonDetail->click.Set(this, [this, id = +card.id] { Run(ViewGuildArenaPlayerDetail::Open(id)); });
}

void WidgetGuildArenaCaptain::SetCaptain(const state::wire::GuildArenaPlayerBase& player) {
  // Fields not named here keep their defaults, so a template with parts for VIP, role or guild
  // would show those defaults for such a player.
  SetCaptain({.id = player.id,
              .playerName = player.name,
              .playerLevel = player.level,
              .playerHead = player.head,
              .playerFrame = player.frame});
}

void WidgetGuildArenaOpponentGuild::SetInfo(const state::wire::GuildArenaGuildBase& guild, bool isOwner) {
  Id = guild.id;
  // The cup and the number exclude each other: rank 2 shows icon 2, rank 5 shows "5.". A rank
  // below 1 falls on the cup's side and takes icon 3.
  const bool hasCup = guild.rank <= 3;
  spriteRank->Show(hasCup);
  spriteRank->name = UIHelper::GetRankIcon(guild.rank >= 1 ? int(guild.rank) : 3);
  labelRank->Show(!hasCup);
  labelRank->text = fmt::format("{}.", +guild.rank);
  spriteGuildHead->name = UIHelper::GetGuildIcon(guild.head);
  labelGuildName->text = Text::Escape(guild.name);
  labelGuildPoint->text = std::to_string(guild.guildPoint);
  // Only an owner may mark a guild, and only while there is no mark from either side.
  SetRelation(guild.enemyStatus, isOwner && guild.enemyStatus == guild_arena::None);
}

// Separate from SetInfo() so that the tag and the button can change without the guild's whole
// record.
void WidgetGuildArenaOpponentGuild::SetRelation(int relation, bool mayBeMarked) {
  enemyStatus->SetInfo(relation);
  buttonSetEnemy->Show(mayBeMarked);
}

void WidgetGuildArenaOpponentPlayer::SetInfo(std::shared_ptr<state::wire::GuildArenaPlayerBase> player) {
  data = std::move(player);
  SetCaptain(*data);
  labelBattlePower->text = std::to_string(data->battlePower);
  labelPoint->text = std::to_string(data->point);
  // The first operand is widened before the addition, so the sum can't overflow an int. A base of
  // 20 and an extra of 5 show as "+25".
  labelEarnPoint->text = fmt::format("+{}", int64_t(int(data->winPoint)) + int(data->winPointExtra));
  labelEarnCoin->text = fmt::format("+{}", int64_t(int(data->winCoin)) + int(data->winCoinExtra));
  enemyStatus->SetInfo(data->enemyStatus);
}

}  // namespace features
