// Keeps the world in memory and on the disk. A change works on a copy, which takes the world's place in memory. Save()
// writes all changes at once and tells when they are safe; until then nobody may hear of them. What cannot be written
// is taken back.
//
//   store.Change([&](World& world) { ... });
//   store.Save([=](int refusal) { ... }, true);
//
// Two files take turns, so each holds the world as the other had it one save earlier. Whatever happens to one of them,
// a crash in the middle of writing or a damaged byte, costs one save at most.
//
// Another machine may write the same folder while this game stands open, as when a tool synchronises it. Its world is
// then kept beside ours as "world.other-2026-12-29-18", the last one of each hour, and ours goes on from its count.
#pragma once
#include <filesystem>
#include <functional>
#include <future>

#include "localserver/world/world.h"

namespace localserver {

class Store {
 public:
  using Step = std::function<void(World&)>;

  // The second file has the same name with ".twin". An empty path keeps nothing on disk. When neither file makes sense,
  // both are renamed, and a new world begins.
  explicit Store(const std::filesystem::path& file);

  // The world with all changes, also those that are not safe yet.
  const World& Read() const { return mWorld; }
  // Keeps what `change` does only when it returns. `visit` is done before it on the same copy: what only follows the
  // clock, and is not worth a write of its own. Call it only while nothing is being saved.
  void Change(const Step& change, const Step& visit = {});

  // `saved` hears the text that refuses the changes, or None once they are on the disk. With `besideFrames` a thread
  // waits for the disk, and `saved` is called from a later Poll(); otherwise, and when there is nothing to write, at
  // once.
  void Save(std::function<void(int refusal)> saved, bool besideFrames);
  bool IsSaving() const { return mOutcome.valid(); }
  // Once a step. False while the disk is at work.
  bool Poll();
  // Waits for the disk. Throws Refused when the changes can't be written.
  void SaveNow();

  // False while the files exist but can't be read, as when another user owns them or a share is away. Each call tries
  // to read them again. Until that succeeds, Read() gives an empty world.
  bool IsReadable();
  void CheckReadable();  // throws Refused unless it is
  bool WasDamaged() const { return mWasDamaged; }
  // Beside ours lies one that was kept aside, by this start of the game or an earlier one, or that a tool has put there
  // under a name of its own, such as "world.sync-conflict-20261229-180412-ABCDEFG.bin".
  bool HasOtherWorld() const;

 private:
  bool Load();
  std::error_code KeepOtherWorld();
  void Finish();
  const std::filesystem::path& NextFile() const { return mFiles[(mWritten + 1) % 2]; }

  std::filesystem::path mFiles[2];
  World mWorld;
  std::string mBytes;       // mWorld, encoded
  std::string mSavedBytes;  // the same as last written
  uint64_t mWritten = 0;    // counts the writes, on the thread that writes; odd ones go to the second file
  bool mIsLoaded = false, mWasDamaged = false, mIsChanged = false, mIsFailing = false;
  std::future<std::error_code> mOutcome;  // of the write that is under way
  std::function<void(int)> mSaved;        // who waits for it
};

}  // namespace localserver
