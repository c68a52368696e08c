// Crash and error reports for the developers.
#pragma once
#include <filesystem>
#include <functional>
#include <string>

#include "engine/base/log.h"
#include "engine/device/services.h"

namespace app {

class FatalErrorMgr : public engine::Referable {
 public:
  static void Init();  // starts listening to logged errors

  static void UploadUserLog(const std::string& type, const std::string& msg);
  static void UploadCrashLog(const std::string& errorMsg);

  // Describes the running battle for a report. The battle code sets it.
  static inline std::function<std::string()> battleStatus = [] { return std::string(); };

 private:
  void HandleLog(const engine::LogEntry& entry);
  int mMaxUploadNum = 2;  // crash records that this run may still send
};

// Stands in for a report server: writes reports as JSON files into a folder, and keeps the newest hundred.
class RecordFolder : public engine::Reports {
 public:
  explicit RecordFolder(std::filesystem::path folder) : mFolder(std::move(folder)) {}
  void Send(engine::Report report) override;

 private:
  std::filesystem::path mFolder;
  int mSent = 0;  // a part of the file name: tells apart reports of the same second
};

}  // namespace app
