// The popups that rows of the leaderboards open. They lie hidden in the screen and are filled anew at each opening.
#pragma once
#include "engine/widgets/list.h"
#include "features/boards/boards.h"
#include "features/guild/main/guild_emblem.h"
#include "features/profile/player_icons.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

// The base of both popups about a player: his head, name, guild, level and place.
class WidgetRankPlayerDetail : public ui::WidgetPlayTween {
 public:
  PART(WidgetPlayerHead, head);
  PART(engine::Label, labelName, labelGuildName, labelLevel, labelVip, labelAllBattlePower, labelRank);

 protected:
  template <class Player>
  void Open(const Player& player, std::int64_t power, std::int64_t rank);
};

// A player with all his heroes, which it asks the server for.
class WidgetRankMemberDetail : public WidgetRankPlayerDetail {
 public:
  PART(engine::List, heroIconGrid);

  using WidgetPlayTween::SetInfo;
  void SetInfo(std::int64_t rank, const boards::wire::PlayerBaseInfo& player, std::int64_t power);

 private:
  engine::Routine<> FetchHeroes(std::int64_t playerId);
  engine::RoutineRef mFetching;
};

// A player of the arena with his line-up and last week's place.
class WidgetRankPersonDetail : public WidgetRankPlayerDetail {
 public:
  std::vector<engine::Ref<WidgetArenaHeroInfo>> FIELD(widgetArenaHeroInfos);

  using WidgetPlayTween::SetInfo;
  void SetInfo(const boards::wire::ArenaPlayer& player);
};

class WidgetRankGuildDetail : public ui::WidgetPlayTween {
 public:
  PART(WidgetGuildEmblem, banner);
  PART(engine::Label, labelName, labelPlayerNum, labelGuildId, labelGuildDes, labelGuildCreater, labelGuildRank);

  using WidgetPlayTween::SetInfo;
  void SetInfo(const boards::wire::GuildBaseInfo& guild, std::int64_t rank);
};

}  // namespace features
