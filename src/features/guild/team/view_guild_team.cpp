#include "features/guild/team/view_guild_team.h"

#include "app/landing/landing.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/device/input.h"
#include "features/guild/main/guild_errors.h"
#include "features/guild/team/hero_choice.h"
#include "features/guild/team/line_ups.h"
#include "features/guild/team/team_board.h"
#include "features/guild/team/team_creation.h"
#include "features/guild/team/team_list.h"
#include "features/guild/team/team_panel.h"
#include "features/guild/team/team_stage.h"
#include "features/home/hud/home_hud.h"
#include "features/home/screens.h"
#include "net/game_client.h"
#include "ui/boxes/message_box.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/sound/quiet_music.h"
#include "ui/view_manager.h"

namespace features {

using state::GuildTeamData;
using ui::ViewManager;

VIEW(features::ViewGuildTeam, ui::View, "View/GuildTeam/ViewGuildTeam")

static const bool lobbyProvided = [] {
  app::Landing::started.Add([] { ViewGuildTeam::IsTutorial = false; });
  return Screens::Provide<screen::GuildTeam>(
      [](const screen::GuildTeam&) { return &ViewManager::Show<ViewGuildTeam>(); });
}();

void ViewGuildTeam::OnStart() {
  const bool isTutorial = std::exchange(IsTutorial, false);
  if (IsClosing()) return;
  if (!isTutorial) net::GameClient::Instance().OnReceiveNotify.Add(this, &ViewGuildTeam::OnNotify);
  if (HomeHUD* hud = HomeHUD::Find()) hud->ShowGuildTeamBackground();
  ui::HushMusicFor(*this);
  afterClose.Add(this, [this] {
    if (HomeHUD* hud = HomeHUD::Find()) hud->CloseGuildTeamBackground();
    net::GameClient::Instance().OnReceiveNotify.Remove(this, &ViewGuildTeam::OnNotify);
  });
}

void ViewGuildTeam::Update() {
  if (engine::Input::WentDown(engine::Key::Space) && !engine::TextInput::Focused()) UpdateInfo();
}

void ViewGuildTeam::OnNotify(uint64_t code) {
  if (code == NOTIFY_REFRESH && !team::Data().IsLoading && !guild::IsBeingForcedOut()) RefreshTeamData();
}

bool ViewGuildTeam::CanClickHero() const {
  const auto isUp = [](const auto&... panels) { return (panels->GetObject().Active() || ...); };
  const HomeHUD* hud = HomeHUD::Find();
  return !guildTeamIn->HasPopup() &&
         !isUp(guildPlayerLineUp, guildTeamSetting, guildTeamChooseHero, guildTeamListPanel, guildTeamRules,
               guildTeamFindRobot) &&
         !ViewManager::GetView<ui::MessageBox>() && !ui::SystemMsgBox::IsExist() && !(hud && hud->HasTutorial()) &&
         !IsClosing() && !guild::IsBeingForcedOut() && !Screens::Find<screen::GuildTower>();
}

void ViewGuildTeam::UpdateInfo() { Refresh(true); }

void ViewGuildTeam::RefreshTeamData() {
  Run(Fetch(true, {this, [this] { Refresh(false); }}));
}

void ViewGuildTeam::RefreshTeamDataByForce(engine::Callback<> redraw) { Run(Fetch(false, std::move(redraw))); }

engine::Routine<> ViewGuildTeam::Fetch(bool isAsync, engine::Callback<> redraw) {
  if (co_await GuildTeamData::GetGuildTeamInfoFromSever(isAsync) && !IsClosing()) redraw();
}

void ViewGuildTeam::CloseFormsOfNewcomers() {
  const auto close = [](ui::WidgetPlayTween& form) {
    if (form.GetObject().Active()) form.Close();
  };
  close(*guildTeamCreat);
  close(*guildTeamChooseHero);
}

void ViewGuildTeam::Refresh(bool isTween) {
  if (team::Data().HasMyTeam()) {
    if (mViewCurrentTeamState != State::MYSELF) CloseFormsOfNewcomers();
    return ShowFace(State::MYSELF, team::Data().MyselfInfo->team, isTween);
  }
  for (const team::Team& listed : team::Data().GuildTeamList())
    if (mCurrentGuildTeam && listed->id == mCurrentGuildTeam->id) return ShowFace(State::OTHER, listed, isTween);
  ShowFace(State::NO, nullptr, isTween);
}

void ViewGuildTeam::ShowFace(State state, team::Team shown, bool isTween) {
  if (IsClosing()) return;
  mViewCurrentTeamState = state;
  mCurrentGuildTeam = std::move(shown);
  if (state == State::NO) {
    guildTeamIn->Hide();
    guildTeamChat->Hide();
    guildHeroSetPos->ClearAllHeroesModel();
    guildTeamListPanel->SetInfo(*this, true, {this, &ViewGuildTeam::Close}, isTween);
    return;
  }
  if (!guildTeamIn->IsListOpen()) guildTeamListPanel->HideImmediately();
  guildTeamIn->SetInfo(*this, mCurrentGuildTeam, state == State::OTHER, isTween);
  guildTeamChat->UpdateInfo();
}

void ViewGuildTeam::EnterMyTeam() {
  if (team::Data().HasMyTeam()) UpdateInfo();
}

void ViewGuildTeam::EnterOhterTeam(team::Team teamData) { ShowFace(State::OTHER, std::move(teamData)); }

void ViewGuildTeam::BackFromOtherGuildTeam() {
  mCurrentGuildTeam = nullptr;
  UpdateInfo();
}

void ViewGuildTeam::SeeOtherTeam(engine::Callback<> closeCallback, bool isTween) {
  const auto close = [this, closeCallback] {
    closeCallback();
    guildTeamListPanel->Close();
  };
  guildTeamListPanel->SetInfo(*this, false, {this, close}, isTween);
}

void ViewGuildTeam::ShowRules() { guildTeamRules->SetInfo({}); }

void ViewGuildTeam::CheckTutorial() {
  if (HomeHUD* hud = HomeHUD::Find()) hud->CheckTutorialGuildTeam();
}

void ViewGuildTeam::CreatTeamSuccess() {
  guildCreatTeamSuccess->Play();
  UpdateInfo();
}

void ViewGuildTeam::JoinTeamSuccess() {
  mCurrentGuildTeam = nullptr;
  guildJoinTeamSuccess->Play();
  UpdateInfo();
}

void ViewGuildTeam::MakeTeamSuccess() {
  Refresh(false);
  guildMakeTeamSuccess->Play();
}

void ViewGuildTeam::QuitTeamSuccess(bool isEstablish) {
  ViewManager::GreenMessage(data::Loc::Str(data::ERId::LOC_PAN_GUILD_TEAM_ALREADY_QUIT_TEAM));
  if (isEstablish) return Close();
  guildTeamIn->ClearCurrentTeam();
  BackFromOtherGuildTeam();
  RefreshTeamDataByForce({this, [this] { Refresh(false); }});
}

}  // namespace features
