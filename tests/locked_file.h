// A file of another user, while this lives: the test program can't read it, but may change its folder. As root reads
// everything, the program is "nobody" meanwhile.
#pragma once
#include <unistd.h>

#include <filesystem>

struct LockedFile {
  explicit LockedFile(std::filesystem::path path) : file(std::move(path)) {
    std::filesystem::permissions(file.parent_path(), std::filesystem::perms::all);
    std::filesystem::permissions(file, std::filesystem::perms::none);
    isNobody = geteuid() == 0 && seteuid(65534) == 0;
  }
  ~LockedFile() {
    if (isNobody && seteuid(0) != 0) std::abort();
    std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  }
  LockedFile(const LockedFile&) = delete;

  std::filesystem::path file;
  bool isNobody;
};
