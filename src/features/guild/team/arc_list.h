// The teams as one column that bends along an arc, and the panel for a player without a team that is built around it.
// The lobby's template has neither; they are Widget/GuildTeam/ArcList and Widget/GuildTeam/Out.
#pragma once
#include "engine/widgets/list.h"
#include "features/guild/team/team_rules.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class ViewGuildTeam;

class WidgetGuildTeamList : public ui::WidgetPlayTween {
 public:
  PART(engine::List, scrollViewGrid);
  float FIELD(bend, -76.5f);  // how far the middle of the column is moved aside, in interface units

  using WidgetPlayTween::SetInfo;
  void SetInfo(ViewGuildTeam& guildTeam, bool isCreat);  // `isCreat`: the first row offers to create a team
  void RefreshTeamData();
  void Hide() { Close(); }
  void LateUpdate() override;

 private:
  void OnTapGuildTeamUnit(team::Team guildTeam);

  engine::Ref<ViewGuildTeam> mGuildTeam;
  bool mIsCreat = false;
};

class WidgetGuildTeamOut : public engine::Component {
 public:
  PART(engine::Label, labelName, labelLevel, labelHeroNum, labelBattlePower);
  PART(engine::Button, buttonJoinTeam);
  PART(WidgetGuildTeamList, guildTeamList);

  // Puts `chosen` on the lobby's stage, or the player's three strongest heroes when it is null.
  void SetInfo(ViewGuildTeam& guildTeam, team::Team chosen);
};

}  // namespace features
