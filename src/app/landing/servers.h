// The game servers that the gateway names, the news of their operators, and where each account has played.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/ordered_map.h"
#include "core/time_clock.h"
#include "engine/scene/routine.h"

namespace app {

struct ServerInfo {
  int Id = 0;
  std::string NameId;
  int Area = 0;  // its number in the list; lists are sorted by it
  std::string Name;
  std::string Ip;
  int Port = 0;
  std::string ChatIp;
  int ChatPort = 0;
  std::string Status;    // "Closed" and "Maintained" let nobody in
  std::string Flag;      // "New"
  std::string Ol_State;  // "Normal" or "Full"

  bool IsDown() const { return Status == "Closed" || Status == "Maintained"; }
};

struct AnnouncementInfo {
  int Id = 0;
  std::string Category, Title, Content;
  core::DateTime StartTime, Endtime;  // shown between them, by the server's clock
  bool IsHide = false;
  int Order = 0;  // the highest comes first
};

struct LoggedServerInfo {
  std::string PlayerName;
  int PlayerLevel = 0;
  std::string ServerNameId;
  int64_t LastLoginTime = 0;  // server time
};

struct PlayerLoggedServerInfo {
  std::string AccountId;
  int64_t LastLoginTime = 0;  // when the account was first seen here
  std::vector<LoggedServerInfo> LoggedServers;
};

struct GameServerData {
  static constexpr size_t MAX_LOGGED_SERVERS = 20;  // for each account
  using Announcements = std::vector<AnnouncementInfo>;

  static inline std::vector<ServerInfo> Servers;          // the highest area first
  static inline std::optional<ServerInfo> CurrentServer;  // the one that was chosen
  static inline Announcements ChannelAnnouncements;       // of the whole group of servers
  static inline Announcements ServerAnnouncements;        // of CurrentServer
  static inline core::OrderedMap<std::string, PlayerLoggedServerInfo> LoggedServersInfo;  // by account

  static void Init();  // clears everything except `LoggedServersInfo`

  // The announcements to show now, the highest `Order` first.
  static Announcements GetActiveChannelAnnounments() { return Active(ChannelAnnouncements); }
  static Announcements GetActiveAllAnnounments();
  // Whether the player has seen the group's news since the game's day began.
  static bool HasShowedChannelAnnouncementToday();
  static void SetShowedChannelAnnouncementToday();

  static void ReadLoggedServers();
  static void UpdateLoggedServer();  // notes that the player has played on the current server
  static void SaveLoggedServers();

 private:
  static Announcements Active(Announcements all);
};

// Fetches the list of servers. The player can try again for as long as there is none.
engine::Routine<> LandingGetServersPharse();

}  // namespace app
