// The panel of one team in the lobby: its numbers and all that the player can do with it, and two small popups.
#pragma once
#include "features/guild/team/team_rules.h"
#include "ui/widgets/widget_play_tween.h"

namespace features {

class ViewGuildTeam;
class WidgetGuildTeamLineUp;
class WidgetGuildTeamList;

class WidgetGuildTeamIn : public ui::WidgetPlayTween {
 public:
  PART(engine::Label, labelTeamName, labelCurrentBattlePower, labelEstablishDes);
  PART(engine::Label, labelTodayMyselfStarNum, labelTodayMyTeamStarNum, labelYesterdayMyTeamStarNum,
       labelYesterdayRank);
  PART(engine::Label, labelRealTeammateBonusTitle, labelRealTeammateBonusNum);
  PART(engine::Object, todayMyselfStarParent, bonusCollection, realTeammateBonus);
  PART(engine::Object, establishAndEnterGameButton, imgEstablishLight);
  PART(engine::Button, buttonRightClose, buttonBack, buttonRule, buttonSeeGuildTeam, buttonShowHeroChosen);
  PART(engine::Button, buttonJoinTeam, buttonQuitTeam, buttonAutoFindTeamMate, buttonEstablish, buttonEnterGame);
  PART(WidgetGuildTeamLineUp, guildTeamLineUp);
  OPTIONAL_PART(WidgetGuildTeamList, guildTeamList);

  team::Team CurrentGuildTeamInfo;

  using WidgetPlayTween::SetInfo;
  void SetInfo(ViewGuildTeam& guildTeam, team::Team teamData, bool isOther, bool isShowTween);
  void UpdateInfo();                        // the texts
  void ShowOtherTeam(team::Team teamData);  // its heroes, and the buttons that lead to the tower
  void ClearCurrentTeam() { CurrentGuildTeamInfo = nullptr; }
  void Hide();
  bool HasPopup() const;
  bool IsListOpen() const { return mIsOpenTeamListPanel; }  // the list stays open while the team is redrawn

  void OnTapHeroChosen();
  void OnTapJoinTeam();
  engine::Routine<> OnTapQuitTeam();
  void OnTapAutoFindTeamMate();
  engine::Routine<> OnTapEstablish();
  void OnTapEnterGame();
  void OnTapSeeOtherTeam();
  void OnTapGuildTeam();

 private:
  void ShowControls(bool isOther);
  void ShowWayToTower();
  void ShowBonus();
  void WireButtons();
  engine::Routine<> CallRobots();
  void ShowMadeTeam();

  engine::Ref<ViewGuildTeam> mViewGuildTeam;
  bool mIsOpenTeamListPanel = false;
};

// Asks before free seats are given to robots.
class WidgetGuildTeamFindRobot : public ui::WidgetPlayTween {
 public:
  PART(engine::Button, buttonOk);

  void Ask(Callback onOk);
};

class WidgetGuildTeamRules : public ui::WidgetPlayTween {};

}  // namespace features
