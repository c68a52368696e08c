// Keeps the world in memory and in one file. A change works on a copy, which takes the world's place only when the
// change returns; a thread of its own then replaces the file at once, so no frame waits for the disk.
#pragma once
#include <condition_variable>
#include <filesystem>
#include <functional>
#include <mutex>
#include <thread>

#include "localserver/world/world.h"

namespace localserver {

class Store {
 public:
  // An empty path keeps nothing on disk. A file that can't be read is renamed, and a new world begins.
  explicit Store(std::filesystem::path file);
  ~Store();

  const World& Read() const { return mWorld; }
  void Change(const std::function<void(World&)>& change);
  void Flush();  // waits until the file holds the last change
  bool WasDamaged() const { return mWasDamaged; }

 private:
  void Load();
  void WriteInBackground();
  void ReportFailure();

  std::filesystem::path mFile;
  World mWorld;
  std::string mBytes;  // mWorld, encoded
  bool mWasDamaged = false;

  std::mutex mLock;  // of the four members below
  std::string mUnwritten, mFailure;
  bool mIsWriting = false, mIsEnding = false;
  std::condition_variable mChanged;
  std::thread mWriter;
};

}  // namespace localserver
