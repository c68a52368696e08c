/*
 * Builds crash and user reports and hands them to the service in engine::Services::records. Logged
 * exceptions arrive through the listener that Init adds, while the two upload methods can also be
 * called directly. Both start from the fields of Record and add the state of the server and the
 * device at that moment. RecordFolder is such a service and turns each report into one file.
 */
#include "app/services/reports.h"

#include <nlohmann/json.hpp>

#include "app/landing/servers.h"
#include "app/services/device_time.h"
#include "engine/base/files.h"
#include "net/version.h"
#include "state/game_data.h"

namespace app {

using engine::Device;
using engine::Files;
using engine::Report;
using state::GameData;

namespace {

std::string ServerAddress() {
  // With no current server, the fields of a default ServerInfo are used, so a report can be made
  // at that time as well.
  const ServerInfo server = GameServerData::CurrentServer.value_or(ServerInfo{});
  return fmt::format("{}:{}", server.Ip, server.Port);
}

Report Record(const char* kind) {
  return {kind,
          {{"client_version", net::Version::Number},
           {"player_id", std::to_string(GameData::Player.Id)},
           {"player_account_id", GameData::Player.AccountId}}};
}

}  // namespace

void FatalErrorMgr::Init() {
  static FatalErrorMgr* instance = nullptr;
  // A second listener would report each exception again, with a limit of its own. The one object
  // is never deleted, as the log keeps calling it.
  if (instance) return;
  instance = new FatalErrorMgr;
  engine::Log::written.Add({instance, &FatalErrorMgr::HandleLog});
}

void FatalErrorMgr::HandleLog(const engine::LogEntry& entry) {
  // The level is tested first, so other entries do not use up the count. The first two exceptions
  // find 2 and 1 and are sent; the third finds 0 and is not. Direct calls of UploadCrashLog are
  // not counted.
  if (entry.level == engine::LogLevel::Exception && mMaxUploadNum-- > 0)
    UploadCrashLog(entry.text + "\n" + entry.stack);
}

void FatalErrorMgr::UploadUserLog(const std::string& type, const std::string& msg) {
  Report record = Record("UserLog");
  record.fields.insert(record.fields.end(), {{"type", type},
                                             {"msg", msg},
                                             {"server_ip", ServerAddress()},
                                             {"platform_name", Device::Platform()},
                                             {"platform_os", Device::System()},
                                             {"device_model", Device::Model()}});
  engine::Services::records->Send(std::move(record));
}

void FatalErrorMgr::UploadCrashLog(const std::string& errorMsg) {
  Report record = Record("Crash");
  record.fields.insert(record.fields.end(), {{"crash_stack", errorMsg},
                                             {"server_ip", ServerAddress()},
                                             {"platform_name", Device::Platform()},
                                             {"platform_memory_size", std::to_string(Device::Memory())},
                                             {"platform_os", Device::System()},
                                             {"device_name", Device::Name()},
                                             {"device_model", Device::Model()},
                                             {"battle_status", battleStatus()}});
  engine::Services::records->Send(std::move(record));
}

void RecordFolder::Send(Report report) {
  constexpr size_t Kept = 100;
  nlohmann::ordered_json record;
  for (const auto& [name, value] : report.fields) record[name] = value;
  const std::string time = core::TimeUtility::Format(DeviceTime::Now(), "%Y%m%d-%H%M%S");
  // The time and the padded number come first, so names sort by age: within one second, 002
  // follows 001 whatever the kinds are.
  const std::string name = fmt::format("{}-{:03}-{}.json", time, ++mSent, report.kind);
  const auto replace = nlohmann::ordered_json::error_handler_t::replace;  // a broken text is worth keeping, too
  Files::WriteWhole(mFolder / name, record.dump(1, ' ', false, replace));

  const std::vector<std::string> files = Files::List(mFolder);
  // Removes from the front, so the list must begin with the oldest names. With 103 files, i takes
  // 0, 1 and 2. Subtracting Kept from the size instead would wrap around when there are fewer than
  // 100.
  for (size_t i = 0; i + Kept < files.size(); ++i) Files::Remove(mFolder / files[i]);
}

}  // namespace app
