// The program's own files on disk. A file is replaced whole or left as it was: a crash or a full disk never leaves half
// of it (except with Overwrite). One that may be readable later stays as it is. Failures are return values; the reason
// is in the log.
#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/event.h"

namespace engine {

struct Files {
  // Where settings, saves and downloads live: what --data-dir names, else the user's data folder of the system.
  // The folder is made when something is first written into it.
  static const std::filesystem::path& DataDir();
  static void SetDataDir(std::filesystem::path dir);

  // None when there is no such file or it cannot be read.
  static std::optional<std::string> Read(const std::filesystem::path& file);
  // The same, and `why` then tells which: the file IsMissing(), or it IsOutOfReach(), or else it is damaged. It is not
  // touched when the file can be read.
  static std::optional<std::string> Read(const std::filesystem::path& file, std::error_code& why);
  static bool IsMissing(std::error_code error);
  // The file may be readable later: it belongs to another user, or to a share that is away. Not so a folder in its
  // place, nor a bad sector.
  static bool IsOutOfReach(std::error_code error);
  // The bytes of a large file, of which the system reads those that are used. They stay until the program ends; empty
  // when there is no such file.
  static std::string_view Map(const std::filesystem::path& file);
  // Writes beside the file, flushes to the disk, then renames. Makes missing folders. False: the old file stands.
  static bool WriteWhole(const std::filesystem::path& file, std::string_view bytes);
  // The same, for folders in which no unfinished file may appear: the bytes are first written to `unfinished`, which
  // must be on the same disk.
  static bool WriteWhole(const std::filesystem::path& file, std::string_view bytes,
                         const std::filesystem::path& unfinished);
  // Replaces the bytes in place, which takes a third of the time. A crash or a full disk can leave half of them, so the
  // file needs a twin that holds the state before. A file that the disk can't write any more gets a new place there.
  // Returns why it failed, and leaves it to the caller to tell. May run on any thread.
  static std::error_code Overwrite(const std::filesystem::path& file, std::string_view bytes);

  static inline std::error_code writeError;  // why the last WriteWhole failed; none when it succeeded
  static inline Event<> writeFailed;         // not raised again before a WriteWhole has succeeded
  static inline int failedWrites = 0;        // since the program's start
  // Whether the error means that the disk is full, so that the player can make room.
  static bool IsDiskFull(std::error_code error);
  // False: writes don't wait until the disk has them. They survive the program's end, but no power cut. For runs whose
  // data nobody keeps.
  static inline bool survivePowerCuts = true;

  // True when the file is gone, also when it never existed.
  static bool Remove(const std::filesystem::path& file);
  // Renames a damaged file to a free name beside it ("settings.damaged-1"), so that nothing stored is lost, and logs
  // it. False: it is still in its place.
  static bool KeepAside(const std::filesystem::path& damaged);
  // Names of the files and folders in a folder, sorted; empty when there is none.
  static std::vector<std::string> List(const std::filesystem::path& dir);

  // The place of `name` below `root`. None when the name is empty or would lead anywhere else ("..", an absolute
  // path): the one check for every name that comes from data or from outside.
  static std::optional<std::filesystem::path> Below(const std::filesystem::path& root, std::string_view name);
};

// Claims a folder for this process while it lives, so that two copies of the game never overwrite each other's files.
// The system releases the claim when the process ends, also after a crash.
class FolderLock {
 public:
  explicit FolderLock(const std::filesystem::path& folder);  // makes the folder; does not wait
  ~FolderLock();
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

  // True when another process holds the folder. False also where locking is impossible, as on a read-only disk.
  bool IsRefused() const { return mRefused; }

 private:
  int mDescriptor = -1;
  bool mRefused = false;
};

}  // namespace engine
