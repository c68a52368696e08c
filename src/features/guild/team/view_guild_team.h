// The lobby of the guild's teams, from which a team sets out for the tower. It has two faces: the list of teams, and
// one team with its heroes on a stage. The home HUD opens it on freshly fetched teams. Its panels send the calls, and
// report each change to RefreshTeamDataByForce().
#pragma once
#include "features/guild/team/team_rules.h"
#include "ui/view.h"

namespace features {

class WidgetGuildCreatTeam;
class WidgetGuildCreatTeamSuccess;
class WidgetGuildHeroSetPos;
class WidgetGuildPlayerLineUp;
class WidgetGuildTeamChat;
class WidgetGuildTeamChooseHero;
class WidgetGuildTeamFindRobot;
class WidgetGuildTeamIn;
class WidgetGuildTeamListPanel;
class WidgetGuildTeamRules;
class WidgetGuildTeamSetting;

class ViewGuildTeam : public ui::View {
 public:
  enum class State { NO, MYSELF, OTHER };  // the list, the player's team, another one
  static constexpr uint64_t NOTIFY_REFRESH = 1001;
  // The next lobby ignores pushes, which would take away the team that a tutorial has made on the client alone.
  static inline bool IsTutorial = false;

  PART(WidgetGuildTeamIn, guildTeamIn);
  PART(WidgetGuildTeamListPanel, guildTeamListPanel);
  PART(WidgetGuildHeroSetPos, guildHeroSetPos);
  PART(WidgetGuildPlayerLineUp, guildPlayerLineUp);
  PART(WidgetGuildTeamChat, guildTeamChat);
  PART(WidgetGuildTeamSetting, guildTeamSetting);
  PART(WidgetGuildCreatTeam, guildTeamCreat);
  PART(WidgetGuildTeamChooseHero, guildTeamChooseHero);
  PART(WidgetGuildTeamFindRobot, guildTeamFindRobot);
  PART(WidgetGuildTeamRules, guildTeamRules);
  PART(WidgetGuildCreatTeamSuccess, guildCreatTeamSuccess, guildJoinTeamSuccess, guildMakeTeamSuccess);

  State ViewCurrentTeamState() const { return mViewCurrentTeamState; }
  bool CanClickHero() const;

  void UpdateInfo() override;  // shows the player's own team if he has one, even while he looks at another
  void OnUncovered() override { Refresh(false); }  // without the tweens of UpdateInfo(), which lock input
  void RefreshTeamData();                          // fetches in the background, and redraws without tweens
  // For every change that the server has accepted. Fetches the teams with input locked, then runs `redraw`. When that
  // fails, the lobby keeps its look until the next push or visit.
  void RefreshTeamDataByForce(engine::Callback<> redraw);

  void EnterMyTeam();
  void EnterOhterTeam(team::Team teamData);
  void BackFromOtherGuildTeam();
  void SeeOtherTeam(engine::Callback<> closeCallback, bool isTween);  // the list as a popup over the team
  void ShowRules();
  void CheckTutorial();

  // These redraw the lobby, and play a banner or show a message about what has happened.
  void CreatTeamSuccess();
  void JoinTeamSuccess();
  void MakeTeamSuccess();
  void QuitTeamSuccess(bool isEstablish);  // call it when GameData has no team for the player any more

  void OnStart() override;
  void Update() override;

 private:
  void Refresh(bool isTween);
  engine::Routine<> Fetch(bool isAsync, engine::Callback<> redraw);
  void CloseFormsOfNewcomers();
  void ShowFace(State state, team::Team shown, bool isTween = true);
  void OnNotify(uint64_t code);

  State mViewCurrentTeamState = State::NO;
  team::Team mCurrentGuildTeam;
};

}  // namespace features
