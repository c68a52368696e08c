// Two popups that only show heroes: those that a team has brought, and all of one member. A tap opens a hero's sheet.
#pragma once
#include "engine/widgets/list.h"
#include "features/guild/team/team_rules.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class WidgetGuildTeamLineUpRow : public engine::Component {
 public:
  PART(engine::Label, labelPlayerName, labelPlayerLevel, labelPlayerBattlePower);
  PART(engine::List, gridPlayerLineUp);

  void SetInfo(const team::Member& player);  // null: a free seat
};

// Widget/GuildTeam/LineUp. The leaderboards use it too.
class WidgetGuildTeamLineUp : public ui::WidgetPlayTween {
 public:
  std::vector<engine::Ref<WidgetGuildTeamLineUpRow>> FIELD(rows);

  using WidgetPlayTween::SetInfo;
  void SetInfo(const std::vector<team::Member>& players);
};

class WidgetGuildPlayerLineUp : public ui::WidgetPlayTween {
 public:
  PART(engine::Label, labelName, labelLevel, labelBattlePower, labelCurrentNum);
  PART(engine::List, heroIconGrid);

  using WidgetPlayTween::SetInfo;
  void SetInfo(const team::wire::PlayerAllHeroesInfo::response& data, const team::wire::GuildTeamPlayer& player);
};

}  // namespace features
