/*
 * Lets the player choose the game server and waits until the login button is tapped.
 * LandingSelectServerPharse shows ViewSelectServer, which can open ViewChangeServer with the full
 * list; a tap on a row there comes back through onSelectServer to OnSetServer. That method is
 * where a choice takes effect: it updates the labels, the stored setting,
 * GameServerData::CurrentServer and the address of the game client. GameServerData::Servers has to
 * be filled before, since an empty list makes at(0) throw.
 */
#include "app/server_views.h"

#include "app/login.h"
#include "app/publisher_sdk.h"
#include "app/waits.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/base/settings.h"
#include "net/game_client.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/view_manager.h"

namespace app {

using data::Loc;
using engine::Settings;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(app::ViewSelectServer, ui::View,
          (labelServerStatus, labelServerName, labelNum, buttonSelectServer, buttonLogin, btnLoginNo))
VIEW(app::ViewSelectServer, "View/Landing/ViewSelectServer")
COMPONENT(app::WidgetServerInfo, engine::Component,
          (spriteStatus, labelServerName, labelServerAreaNumber, labelPlayerLevel, newServerMark, selected, button))
COMPONENT(app::ViewChangeServer, ui::View, (MaxShowNumber, grid, buttongrid, ScollView, serverRow, groupButton))
VIEW(app::ViewChangeServer, "View/Landing/ViewChangeServer")

namespace {

constexpr const char* LastServerKey = "LastSelectedServerName";  // holds the NameId, which no language changes

const char* StatusMark(const ServerInfo& server) {
  // Being down outranks Ol_State, and whatever is not exactly "Normal" shows red.
  return server.IsDown() ? "ui_Servicer_Gray" : server.Ol_State == "Normal" ? "ui_Servicer_Green" : "ui_Servicer_Red";
}

}  // namespace

void ViewSelectServer::SetInfo(const std::vector<ServerInfo>& serverList) {
  const auto last = std::ranges::find(serverList, Settings::Text(LastServerKey), &ServerInfo::NameId);
  // Without a stored name, or when that server has left the list, the first entry is taken. It
  // goes through OnSetServer as well, so it is stored and addressed without a tap.
  OnSetServer(last != serverList.end() ? *last : serverList.at(0));
}

void ViewSelectServer::OnStart() {
  buttonSelectServer->click.Set({this, &ViewSelectServer::OnTapSelectServer});
  btnLoginNo->click.Set([] { ui::SystemMsgBox::Show(LOC_SERVER_DOWN, LOC_OK); });
}

// A server that is down can be chosen, too: only the way in is closed.
void ViewSelectServer::OnSetServer(const ServerInfo& info) {
  Settings::Set(LastServerKey, info.NameId);
  labelNum->text = std::to_string(info.Area);
  labelServerName->text = info.Name;
  labelServerStatus->name = StatusMark(info);
  buttonLogin->GetObject().SetActive(!info.IsDown());
  btnLoginNo->GetObject().SetActive(info.IsDown());
  GameServerData::CurrentServer = info;
  net::GameClient::Instance().SetServerAddress(info.Ip, info.Port);
}

void ViewSelectServer::OnTapSelectServer() {
  GetObject().SetActive(false);
  auto& list = ViewManager::Show<ViewChangeServer>();
  list.onSelectServer = {this, &ViewSelectServer::OnSetServer};
  list.afterClose.Add({this, [this] { GetObject().SetActive(true); }});
  list.SetInfo(GameServerData::Servers);
}

void WidgetServerInfo::SetInfo(const ServerInfo& s, int playerLevel,
                               engine::Callback<const ServerInfo&> onChooseServer) {
  labelServerName->text = s.Name;
  labelServerAreaNumber->text = std::to_string(s.Area);
  labelPlayerLevel->text = playerLevel > 0 ? fmt::format("Lv{}", playerLevel) : "";
  spriteStatus->name = StatusMark(s);
  newServerMark->SetActive(playerLevel == 0 && s.Flag == "New");
  selected->SetActive(GameServerData::CurrentServer && GameServerData::CurrentServer->NameId == s.NameId);
  // `s` is copied because it refers to a row that the caller holds, while the tap comes later.
  button->click.Set([s, onChooseServer] { onChooseServer(s); });
}

void ViewChangeServer::SetInfo(const std::vector<ServerInfo>& serverList) {
  const std::vector<Row> played = PlayedOn(serverList);
  if (!played.empty()) AddGroup(Loc::Str(LOC_WIDGET_SERVER_LIST_LOGGED_SERVERS), played, false);

  // Areas count from 1: with 20 to a group, areas 1 to 20 give group 0, named "1-20", and area 21
  // starts group 1, named "21-40".
  const auto groupOf = [this](const ServerInfo& server) { return (server.Area - 1) / MaxShowNumber; };
  std::map<int, std::vector<Row>, std::greater<>> groups;
  for (const ServerInfo& server : serverList) groups[groupOf(server)].push_back({server});
  // The group of the current server starts open. at(0) is evaluated even when there is a current
  // server, so the list must not be empty here.
  const int current = groupOf(GameServerData::CurrentServer.value_or(serverList.at(0)));
  for (auto& [group, rows] : groups)
    AddGroup(fmt::format("{}-{}", group * MaxShowNumber + 1, (group + 1) * MaxShowNumber), std::move(rows),
             group == current);
}

// The latest first, each with the player's level there.
std::vector<ViewChangeServer::Row> ViewChangeServer::PlayedOn(const std::vector<ServerInfo>& serverList) {
  const auto history = GameServerData::LoggedServersInfo.find(LoginMgr::UsePublisherLoginSDK ? SDKPlayerData::UserId1
                                                                                             : StoredAccount::Id());
  if (history == GameServerData::LoggedServersInfo.end()) return {};
  // A copy, so that sorting leaves the shared history as it is.
  std::vector<LoggedServerInfo> logged = history->second.LoggedServers;
  std::ranges::stable_sort(logged, std::greater(), &LoggedServerInfo::LastLoginTime);
  std::vector<Row> rows;
  for (const LoggedServerInfo& one : logged)
    for (const ServerInfo& server : serverList)
      if (server.NameId == one.ServerNameId) rows.push_back({server, one.PlayerLevel});
  return rows;
}

void ViewChangeServer::AddGroup(const std::string& name, std::vector<Row> rows, bool isOpen) {
  auto& toggle = groupButton.Make<engine::Toggle>(&buttongrid->GetObject());
  toggle.GetObject().GetBelow<engine::Label>()->text = name;
  // The handler keeps its own copy of the rows, since the caller's are gone by the time of a tap.
  // It is set before SetOn, so that a group opened from here can fill the grid too.
  toggle.changed.Set({this, [this, rows, toggle = &toggle] {
                        if (toggle->On()) Display(rows);
                      }});
  toggle.SetOn(isOpen);
}

void ViewChangeServer::Display(const std::vector<Row>& rows) {
  for (const auto& child : grid->GetObject().Children()) child->Destroy();
  for (const Row& row : rows)
    serverRow.Make<WidgetServerInfo>(&grid->GetObject())
        .SetInfo(row.server, row.playerLevel, {this, &ViewChangeServer::OnTapServer});
  grid->ArrangeLater();
  ScollView->Reset();
}

void ViewChangeServer::OnTapServer(const ServerInfo& info) {
  // The choice goes first: `info` belongs to the tapped row of this view, and the selection is
  // then up to date when afterClose shows it again.
  onSelectServer(info);
  Close();
}

engine::Routine LandingSelectServerPharse() {
  auto* view = ViewManager::GetView<ViewSelectServer>();
  // Coming back finds the hidden view with its last choice, so SetInfo runs only for a new one.
  if (!view) {
    view = &ViewManager::Show<ViewSelectServer>();
    view->SetInfo(GameServerData::Servers);
  }
  view->GetObject().SetActive(true);
  co_await Click(*view->buttonLogin);
  view->GetObject().SetActive(false);
}

}  // namespace app
