/*
 * Lets the player pick a game server and keeps the pick. LandingSelectServerPharse shows
 * ViewSelectServer and waits for its login button; OnSetServer is where a choice takes effect, in
 * the settings, in GameServerData::CurrentServer and in the address of GameClient. The full list,
 * ViewChangeServer, reports a tapped server back through onSelectServer and closes.
 * GameServerData::Servers must not be empty, since both views take its first entry as a fallback.
 */
#include "app/landing/server_views.h"

#include "app/landing/login.h"
#include "app/services/publisher_sdk.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/base/settings.h"
#include "engine/widgets/interface.h"
#include "net/game_client.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/view_manager.h"

namespace app {

using data::Loc;
using engine::Settings;
using ui::ViewManager;
using namespace data::ERId;

VIEW(app::ViewSelectServer, ui::View, "View/Landing/ViewSelectServer")
COMPONENT(app::WidgetServerInfo, engine::Component)
VIEW(app::ViewChangeServer, ui::View, "View/Landing/ViewChangeServer")

namespace {

// The id finds the server again when a gateway translates names. The name serves settings that have no id yet.
constexpr const char* LastServerIdKey = "LastSelectedServerNameId";
constexpr const char* LastServerKey = "LastSelectedServerName";

// Being down comes first, so a closed server is grey whatever its load; a state other than Normal,
// even an empty one, shows red.
const char* StatusMark(const ServerInfo& server) {
  return server.IsDown() ? "ui_Servicer_Gray" : server.Ol_State == "Normal" ? "ui_Servicer_Green" : "ui_Servicer_Red";
}

}  // namespace

void ViewSelectServer::SetInfo(const std::vector<ServerInfo>& serverList) {
  auto last = std::ranges::find(serverList, Settings::Text(LastServerIdKey), &ServerInfo::NameId);
  if (last == serverList.end()) last = std::ranges::find(serverList, Settings::Text(LastServerKey), &ServerInfo::Name);
  // The list is sorted by area, so the first entry is the newest server. Even this fallback goes
  // through OnSetServer and is stored as the last choice.
  OnSetServer(last != serverList.end() ? *last : serverList.at(0));
}

void ViewSelectServer::OnStart() {
  buttonSelectServer->click.Set(this, &ViewSelectServer::OnTapSelectServer);
  btnLoginNo->click.Set([] { ui::SystemMsgBox::Show(LOC_SERVER_DOWN, LOC_OK); });
}

// A server that is down can be chosen, too: only the way in is closed.
void ViewSelectServer::OnSetServer(const ServerInfo& info) {
  Settings::Set(LastServerIdKey, info.NameId);
  Settings::Set(LastServerKey, info.Name);
  labelNum->text = std::to_string(info.Area);
  labelServerName->text = info.Name;
  labelServerStatus->name = StatusMark(info);
  buttonLogin->Show(!info.IsDown());
  btnLoginNo->Show(info.IsDown());
  GameServerData::CurrentServer = info;
  net::GameClient::Instance().SetServerAddress(info.Ip, info.Port);
}

void ViewSelectServer::OnTapSelectServer() {
  Show(false);
  auto& list = ViewManager::Show<ViewChangeServer>();
  list.onSelectServer = {this, &ViewSelectServer::OnSetServer};
  list.afterClose.Add(this, [this] { Show(true); });
  list.SetInfo(GameServerData::Servers);
}

void WidgetServerInfo::SetInfo(const ServerInfo& s, int playerLevel,
                               engine::Callback<const ServerInfo&> onChooseServer) {
  labelServerName->text = s.Name;
  labelServerAreaNumber->text = std::to_string(s.Area);
  // Rows in the area groups carry level 0, so levels appear only among the servers played on.
  labelPlayerLevel->text = playerLevel > 0 ? fmt::format("Lv{}", playerLevel) : "";
  spriteStatus->name = StatusMark(s);
  newServerMark->SetActive(playerLevel == 0 && s.Flag == "New");
  selected->SetActive(GameServerData::CurrentServer && GameServerData::CurrentServer->NameId == s.NameId);
  // Copies the server and the callback, because the click comes after the references passed in
  // have ended.
  button->click.Set(this, [s, onChooseServer] { onChooseServer(s); });
}

void ViewChangeServer::SetInfo(const std::vector<ServerInfo>& serverList) {
  buttongrid->Fill<engine::Toggle>(GroupsOf(serverList), [&](engine::Toggle& tab, const Group& group) {
    tab.GetObject().GetBelow<engine::Label>()->text = group.name;
    // Copies the rows, since the groups exist only while this call fills the list.
    tab.changed.Set(this, [this, rows = group.rows](bool on) {
      if (on) Display(rows);
    });
    tab.SetOn(group.isOpen);
  });
}

// Scrolls the open tab into sight: with many groups it may lie far down its column.
void ViewChangeServer::OnStart() {
  const std::vector<engine::Toggle*> tabs = buttongrid->Rows<engine::Toggle>();
  const auto open = std::ranges::find_if(tabs, &engine::Toggle::On);
  // The first tab needs no scrolling, and leaving here for it also keeps the division below from a
  // zero divisor when there is just one tab.
  if (open == tabs.begin() || open == tabs.end()) return;
  engine::Interface::LayOut();
  // A share of the column: the third of five tabs gives 2 / 4 = 0.5.
  buttongrid->view->SetPosition(float(open - tabs.begin()) / float(tabs.size() - 1));
}

std::vector<ViewChangeServer::Group> ViewChangeServer::GroupsOf(const std::vector<ServerInfo>& serverList) const {
  std::vector<Group> groups;
  const std::vector<Row> played = PlayedOn(serverList);
  if (!played.empty()) groups.push_back({Loc::Str(LOC_WIDGET_SERVER_LIST_LOGGED_SERVERS), played});

  // Areas count from 1: area 20 gives 19 / 20 = 0, the group 1-20, and area 21 gives 1, the group
  // 21-40.
  const auto numberOf = [this](const ServerInfo& server) { return (server.Area - 1) / MaxShowNumber; };
  std::map<int, std::vector<Row>, std::greater<>> byNumber;
  for (const ServerInfo& server : serverList) byNumber[numberOf(server)].push_back({server});
  // The argument of value_or is evaluated even when there is a current server, so an empty list
  // throws here.
  const int current = numberOf(GameServerData::CurrentServer.value_or(serverList.at(0)));
  for (const auto& [number, rows] : byNumber)
    groups.push_back(
        {fmt::format("{}-{}", number * MaxShowNumber + 1, (number + 1) * MaxShowNumber), rows, number == current});
  return groups;
}

// Lists the servers that the account has played on, the latest first, each with the player's level there.
std::vector<ViewChangeServer::Row> ViewChangeServer::PlayedOn(const std::vector<ServerInfo>& serverList) {
  const auto history = GameServerData::LoggedServersInfo.find(LoginMgr::UsePublisherLoginSDK ? SDKPlayerData::UserId1
                                                                                             : StoredAccount::Id());
  if (history == GameServerData::LoggedServersInfo.end()) return {};
  std::vector<LoggedServerInfo> logged = history->second.LoggedServers;
  std::ranges::stable_sort(logged, std::greater(), &LoggedServerInfo::LastLoginTime);
  std::vector<Row> rows;
  // A server that has left the list drops out, as no entry matches its id.
  for (const LoggedServerInfo& one : logged)
    for (const ServerInfo& server : serverList)
      if (server.NameId == one.ServerNameId) rows.push_back({server, one.PlayerLevel});
  return rows;
}

void ViewChangeServer::Display(const std::vector<Row>& rows) {
  grid->Fill<WidgetServerInfo>(rows, [&](WidgetServerInfo& widget, const Row& row) {
    widget.SetInfo(row.server, row.playerLevel, {this, &ViewChangeServer::OnTapServer});
  });
}

void ViewChangeServer::OnTapServer(const ServerInfo& info) {
  // Goes first: info lives in the click handler of the tapped row, and the selection must be up to
  // date when closing shows it again.
  onSelectServer(info);
  Close();
}

engine::Routine<> LandingSelectServerPharse() {
  engine::Ref<ViewSelectServer> view = ViewManager::GetView<ViewSelectServer>();
  if (!view) {
    view = &ViewManager::Show<ViewSelectServer>();
    // Only a new view reads the stored choice. After a return from the login the hidden one is
    // shown again as it was.
    view->SetInfo(GameServerData::Servers);
  }
  view->Show(true);
  co_await Next(view->buttonLogin->click);
  view->Show(false);
}

}  // namespace app
