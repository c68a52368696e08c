// Keeps the world in memory and on the disk. A change works on a copy, which takes the world's place once it is
// written: what a player has been told is safe, and what cannot be written is refused.
//
// Two files take turns, so each holds the world as the other had it one change earlier. Whatever happens to one of
// them, a crash in the middle of writing or a damaged byte, costs one change at most.
#pragma once
#include <filesystem>
#include <functional>

#include "localserver/world/world.h"

namespace localserver {

class Store {
 public:
  // The second file has the same name with ".twin". An empty path keeps nothing on disk. When neither file makes sense,
  // both are renamed, and a new world begins.
  explicit Store(const std::filesystem::path& file);

  const World& Read() const { return mWorld; }
  // Throws Refused when the change can't be written; the world is then as it was.
  void Change(const std::function<void(World&)>& change);
  // Throws Refused while the files exist but can't be read, as when another user owns them. Each call tries to read
  // them again. Until that succeeds, Read() gives an empty world.
  void CheckReadable();
  bool WasDamaged() const { return mWasDamaged; }

 private:
  bool Load();
  void Write(std::string bytes);

  std::filesystem::path mFiles[2];
  World mWorld;
  std::string mBytes;     // mWorld, encoded
  uint64_t mWritten = 0;  // how often the world was written; odd times go to the second file
  bool mIsLoaded = false, mWasDamaged = false, mIsFailing = false;
};

}  // namespace localserver
