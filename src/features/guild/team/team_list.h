// The guild's teams as a grid of cells. It fills the lobby of a player without a team, and is a popup for one with.
#pragma once
#include "engine/scene/templates.h"
#include "engine/widgets/images.h"
#include "engine/widgets/scroll_view.h"
#include "features/guild/team/team_rules.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class ViewGuildTeam;

// A member's head in a cell. A tap opens his profile, with the heroes that he has brought.
class WidgetTeamPlayer : public engine::Component {
 public:
  PART(engine::Sprite, spriteHead, spriteFrame);
  PART(engine::Label, labelName, labelLevel);
  PART(engine::Button, button);

  void SetInfo(team::Member player);  // null hides it
};

class WidgetGuildTeamListUnit : public engine::Component {
 public:
  PART(engine::Object, teamDetail, teamCreat, teamEmpty, myTeamFlag);
  PART(engine::Label, labelCurrentNum, labelTeamName, labelTeamLevelLimit, labelTeamBattlePowerLimit);
  PART(engine::Button, buttonEnterTeam, buttonCreat);
  std::vector<engine::Ref<WidgetTeamPlayer>> FIELD(teamPlayers);

  // `shown` is a team or a placeholder of team::ListCells(). If `onEnter` is empty, a team has no button.
  void SetInfo(ViewGuildTeam& viewTeam, const team::Team& shown, engine::Callback<team::Team> onEnter);
};

class WidgetGuildTeamListPanel : public ui::WidgetPlayTween {
 public:
  PART(engine::Object, fullComponent, popupComponent, teamGrid);
  PART(engine::Button, buttonFullHelp, buttonFullClose, buttonPopupClose);
  PART(engine::ScrollView, scrollView);
  engine::Template FIELD(cell);

  engine::Ref<WidgetGuildTeamListUnit> WidgetCreatTeam;  // null for a player with a team

  using WidgetPlayTween::SetInfo;
  // `eventClose` runs when the close button is tapped. Without `isTween` the list keeps its scroll position.
  void SetInfo(ViewGuildTeam& viewTeam, bool isFull, Callback eventClose, bool isTween);
  void HideImmediately() { Show(false); }

 private:
  void CreatWidget(ViewGuildTeam& viewTeam, bool isFull);

  std::vector<engine::Ref<WidgetGuildTeamListUnit>> mCells;  // reused: an update must not interrupt a press or a call
};

}  // namespace features
