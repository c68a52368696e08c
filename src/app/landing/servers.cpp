/*
 * Fetches the list of servers and keeps what the landing shares about them in GameServerData: the
 * servers, the chosen one, the news and the history of each account. The history goes through the
 * settings as JSON. ReadLoggedServers has to run before SaveLoggedServers, which writes the whole
 * map and would otherwise replace the stored accounts with those of this run.
 * LandingGetServersPharse ends only with at least one server, on which the choice of a server
 * depends.
 */
#include "app/landing/servers.h"

#include <nlohmann/json.hpp>

#include "app/landing/gateway.h"
#include "app/landing/landing.h"
#include "app/services/device_time.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/base/log.h"
#include "engine/base/settings.h"
#include "state/game_data.h"
#include "ui/boxes/system_msg_box.h"

namespace app {

using core::TimeClock;
using data::Loc;
using engine::Settings;
using nlohmann::ordered_json;
using state::GameData;
using namespace data::ERId;

namespace {

// This key and the JSON field names are what devices already hold; a renamed one leaves the stored
// history unread.
constexpr const char* HistoryKey = "PLAYER_LOGGED_SERVERS";
constexpr const char* NewsSeenKey = "LastChannelAnnocementDisplayTime";

int64_t ServerNow() { return core::TimeUtility::ToServerTime(TimeClock::Now()); }

std::vector<ServerInfo> ReadServers(const nlohmann::json& list) {
  // Without this an object would be walked through its values as if it were a list.
  if (!list.is_array()) throw std::runtime_error("The list of servers is no list");
  std::vector<ServerInfo> servers;
  for (const auto& one : list)
    servers.push_back({.Id = WholeNumber(one, "id"),
                       .NameId = Text(one, "name_id"),
                       .Area = WholeNumber(one, "area"),
                       .Name = Text(one, "name"),
                       .Ip = Text(one, "ip"),
                       .Port = WholeNumber(one, "port"),
                       .ChatIp = Text(one, "chat_ip"),
                       .ChatPort = WholeNumber(one, "chat_port"),
                       .Status = Text(one, "status"),
                       .Flag = Text(one, "flag"),
                       .Ol_State = Text(one, "online_user_num_state")});
  std::ranges::stable_sort(servers, std::greater(), &ServerInfo::Area);
  return servers;
}

}  // namespace

void GameServerData::Init() {
  CurrentServer = {};
  Servers.clear();
  ChannelAnnouncements.clear();
  ServerAnnouncements.clear();
}

// Takes a copy, so hidden or expired news stay in the stored lists. Both ends are exclusive: news
// that starts at 10:00 is still left out at 10:00 sharp.
GameServerData::Announcements GameServerData::Active(Announcements all) {
  const core::DateTime now = TimeClock::Now();
  std::erase_if(all,
                [&](const AnnouncementInfo& one) { return one.IsHide || one.StartTime >= now || one.Endtime <= now; });
  std::ranges::stable_sort(all, std::greater(), &AnnouncementInfo::Order);
  return all;
}

GameServerData::Announcements GameServerData::GetActiveAllAnnounments() {
  // The server's news go first, and as the sort is stable they stay ahead of the group's with the
  // same Order.
  Announcements all = ServerAnnouncements;
  all.insert(all.end(), ChannelAnnouncements.begin(), ChannelAnnouncements.end());
  return Active(std::move(all));
}

bool GameServerData::HasShowedChannelAnnouncementToday() {
  const core::DateTime seen = core::DateTime(std::chrono::seconds(Settings::Number(NewsSeenKey)));
  return DeviceTime::GameDay(seen) == DeviceTime::GameDay(TimeClock::OnWall(TimeClock::Now()));
}

void GameServerData::SetShowedChannelAnnouncementToday() {
  // Passes through OnWall like the current time in the check above; the two must be changed
  // together.
  Settings::Set(NewsSeenKey, core::TimeUtility::ToServerTime(TimeClock::OnWall(TimeClock::Now())));
  Settings::Flush();
}

void GameServerData::ReadLoggedServers() {
  LoggedServersInfo = {};
  const std::string stored = Settings::Text(HistoryKey);
  if (stored.empty()) return;
  try {
    for (const auto& account : ordered_json::parse(stored)) {
      PlayerLoggedServerInfo info{account.at("account_id"), account.at("last_login_time"), {}};
      for (const auto& one : account.at("logged_servers"))
        info.LoggedServers.push_back(
            {one.at("player_name"), one.at("player_level"), one.at("server_name_id"), one.at("last_login_time")});
      // If an account is stored twice, the first entry stays. Accounts read before an unreadable
      // one stay as well.
      LoggedServersInfo.try_emplace(info.AccountId, info);
    }
  } catch (const ordered_json::exception&) {
    engine::Log::Warning("Can not read logged info");
  }
}

void GameServerData::UpdateLoggedServer() {
  if (!GameData::IsLoaded() || !CurrentServer) return;
  const std::string& account = GameData::Player.AccountId;
  // Inserts only for an unknown account, so its own LastLoginTime stays that of the first sight;
  // only the server's entry is renewed.
  PlayerLoggedServerInfo& info =
      LoggedServersInfo.try_emplace(account, PlayerLoggedServerInfo{account, ServerNow(), {}}).first->second;
  std::vector<LoggedServerInfo>& servers = info.LoggedServers;
  const auto known = std::ranges::find(servers, CurrentServer->NameId, &LoggedServerInfo::ServerNameId);
  LoggedServerInfo& here = known != servers.end() ? *known : servers.emplace_back();
  here = {GameData::Player.Name, GameData::Player.Level, CurrentServer->NameId, ServerNow()};
  // With a 21st server the one with the oldest login goes. Up to 20 the order is left alone, so
  // readers must sort for themselves.
  if (servers.size() > MAX_LOGGED_SERVERS) {
    std::ranges::stable_sort(servers, std::greater(), &LoggedServerInfo::LastLoginTime);
    servers.resize(MAX_LOGGED_SERVERS);
  }
}

void GameServerData::SaveLoggedServers() {
  UpdateLoggedServer();
  ordered_json accounts = ordered_json::array();
  for (const auto& [id, info] : LoggedServersInfo) {
    ordered_json servers = ordered_json::array();
    for (const LoggedServerInfo& one : info.LoggedServers)
      servers.push_back({{"player_name", one.PlayerName},
                         {"player_level", one.PlayerLevel},
                         {"server_name_id", one.ServerNameId},
                         {"last_login_time", one.LastLoginTime}});
    accounts.push_back(
        {{"account_id", id}, {"last_login_time", info.LastLoginTime}, {"logged_servers", std::move(servers)}});
  }
  // Bytes that are not valid UTF-8, in a player's name for instance, would make the default
  // handler throw; this one writes a replacement character.
  Settings::Set(HistoryKey, accounts.dump(-1, ' ', false, ordered_json::error_handler_t::replace));
  Settings::Flush();
}

engine::Routine<> LandingGetServersPharse() {
  for (;;) {
    const GatewayAnswer answer = co_await AskGateway(
        fmt::format("/getserverlist?group={}&channel={}&sdk={}&sdk_channel={}", Landing::SERVER_GROUP_NUM,
                    Landing::CHANNEL_ID_NUM, Landing::PUBLISHER_SDK, Landing::SDK_CHANNEL_ID),
        8, 0.5f);
    // Carries the message out of the try block, because a co_await cannot stand in a catch
    // handler.
    std::string wrong;
    try {
      GameServerData::Servers = ReadServers(answer.Read());
      if (!GameServerData::Servers.empty()) co_return;
      wrong = "No active servers";
    } catch (const std::exception&) {
      wrong = Loc::Str(answer.state == GatewayAnswer::Failed ? LOC_GET_SERVER_FAILED : LOC_PARSE_SERVER_FAILED);
    }
    co_await ui::SystemMsgBox::Tell(wrong, LOC_TXT_REACQUIRE);
  }
}

}  // namespace app
