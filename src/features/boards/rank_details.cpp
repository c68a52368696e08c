#include "features/boards/rank_details.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "features/guild/main/guild_rules.h"
#include "features/profile/player_details.h"
#include "proto/heroes.sproto.h"
#include "proto/leaderboards.sproto.h"
#include "state/ask.h"

namespace features {

COMPONENT(features::WidgetRankPlayerDetail, ui::WidgetPlayTween)
COMPONENT(features::WidgetRankMemberDetail, features::WidgetRankPlayerDetail)
COMPONENT(features::WidgetRankPersonDetail, features::WidgetRankPlayerDetail)
COMPONENT(features::WidgetRankGuildDetail, ui::WidgetPlayTween)

template <class Player>
void WidgetRankPlayerDetail::Open(const Player& player, std::int64_t power, std::int64_t rank) {
  const std::string& guild = player.guildName;
  head->SetInfo(int(player.head), int(player.frame));
  labelName->text = player.name;
  labelGuildName->text = guild.empty() ? boards::Nothing : guild;
  labelLevel->text = std::to_string(player.level);
  labelVip->text = data::Loc::Str(data::ERId::LOC_VIP_LEVEL, +player.vipLevel);
  labelAllBattlePower->text = std::to_string(power);
  labelRank->text = boards::RankText(rank);
  SetInfo({});
}

void WidgetRankMemberDetail::SetInfo(std::int64_t rank, const boards::wire::PlayerBaseInfo& player,
                                     std::int64_t power) {
  Open(player, power, rank);
  heroIconGrid->rows->DestroyChildrenNow();
  mFetching.Stop();
  mFetching = Run(FetchHeroes(player.id));
}

engine::Routine<> WidgetRankMemberDetail::FetchHeroes(std::int64_t playerId) {
  const auto answer = co_await state::Ask<boards::wire::PlayerAllHeroesInfo>({.playerId = playerId});
  if (!answer) co_return;
  heroIconGrid->Fill<WidgetArenaHeroInfo>(
      HeroCatalogue(answer->heroes),
      [&](WidgetArenaHeroInfo& icon, const state::PlayerHeroData& hero) { icon.SetInfo(hero, playerId); });
}

void WidgetRankPersonDetail::SetInfo(const boards::wire::ArenaPlayer& player) {
  ShowHeroes(widgetArenaHeroInfos, player.heroes, player.id);
  Open(player, player.battlePower, player.arenaRankLast);
}

void WidgetRankGuildDetail::SetInfo(const boards::wire::GuildBaseInfo& guild, std::int64_t rank) {
  banner->SetInfo(int(guild.head));
  labelName->text = guild.name;
  labelPlayerNum->text = guild::MemberCount(guild.count);
  labelGuildId->text = std::to_string(guild.id);
  labelGuildDes->text = guild.announcement;
  labelGuildCreater->text = guild.leader;
  labelGuildRank->text = boards::RankText(rank);
  SetInfo({});
}

}  // namespace features
