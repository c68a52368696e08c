#include "engine/base/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>

#include "engine/base/log.h"

namespace engine {

namespace fs = std::filesystem;

static fs::path DefaultDataDir() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/') return fs::path(data) / "brakenhold";
  if (const char* home = std::getenv("HOME"); home && *home) return fs::path(home) / ".local/share/brakenhold";
  return fs::temp_directory_path() / "brakenhold";
}

static fs::path& CurrentDataDir() {
  static fs::path dir = DefaultDataDir();
  return dir;
}

const fs::path& Files::DataDir() { return CurrentDataDir(); }
void Files::SetDataDir(fs::path dir) { CurrentDataDir() = std::move(dir); }

std::optional<std::string> Files::Read(const fs::path& file) {
  const int descriptor = open(file.c_str(), O_RDONLY | O_CLOEXEC);
  if (descriptor < 0) return {};
  std::string bytes;
  std::error_code unknown;
  const auto expected = fs::file_size(file, unknown);
  size_t read = 0;
  bytes.resize(unknown ? 4096 : size_t(expected) + 1);  // one more finds the end without growing
  ssize_t got;
  while ((got = ::read(descriptor, bytes.data() + read, bytes.size() - read)) > 0) {
    read += size_t(got);
    if (read == bytes.size()) bytes.resize(2 * read);
  }
  close(descriptor);
  if (got < 0) return {};
  bytes.resize(read);
  return bytes;
}

static bool WriteAndFlush(const fs::path& file, std::string_view bytes) {
  const int descriptor = open(file.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  if (descriptor < 0) return false;
  bool good = true;
  while (good && !bytes.empty()) {
    const ssize_t written = write(descriptor, bytes.data(), bytes.size());
    good = written >= 0;
    if (good) bytes.remove_prefix(size_t(written));
  }
  good = good && fsync(descriptor) == 0;
  return close(descriptor) == 0 && good;
}

bool Files::WriteWhole(const fs::path& file, std::string_view bytes) {
  fs::path beside = file;
  beside += ".new";
  return WriteWhole(file, bytes, beside);
}

bool Files::WriteWhole(const fs::path& file, std::string_view bytes, const fs::path& unfinished) {
  const std::string reason = WriteWholeUnlogged(file, bytes, unfinished);
  if (!reason.empty()) Log::Error("{} cannot be written: {}", file.string(), reason);
  return reason.empty();
}

std::string Files::WriteWholeUnlogged(const fs::path& file, std::string_view bytes, const fs::path& unfinished) {
  std::error_code ignored;
  if (file.has_parent_path()) fs::create_directories(file.parent_path(), ignored);
  if (WriteAndFlush(unfinished, bytes) && std::rename(unfinished.c_str(), file.c_str()) == 0) return {};
  const std::string reason = std::strerror(errno);
  fs::remove(unfinished, ignored);
  return reason;
}

bool Files::Remove(const fs::path& file) {
  std::error_code error;
  fs::remove(file, error);
  if (error) Log::Error("{} cannot be removed: {}", file.string(), error.message());
  return !error;
}

void Files::KeepAside(const fs::path& damaged) {
  fs::path aside = damaged;
  std::error_code error;
  for (int n = 1; fs::exists(aside, error); ++n) aside.replace_extension(fmt::format("damaged-{}", n));
  fs::rename(damaged, aside, error);
  Log::Error("{} is damaged and was kept as {}", damaged.string(), aside.filename().string());
}

std::vector<std::string> Files::List(const fs::path& dir) {
  std::vector<std::string> names;
  std::error_code error;
  for (fs::directory_iterator entry(dir, error), end; !error && entry != end; entry.increment(error))
    names.push_back(entry->path().filename().string());
  std::ranges::sort(names);
  return names;
}

std::optional<fs::path> Files::Below(const fs::path& root, std::string_view name) {
  const fs::path relative(name);
  if (name.empty() || name.find('\0') != name.npos || relative.is_absolute()) return {};
  for (const fs::path& part : relative)
    if (part == "..") return {};
  return root / relative;
}

FolderLock::FolderLock(const fs::path& folder) {
  std::error_code ignored;
  fs::create_directories(folder, ignored);
  mDescriptor = open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  mRefused = mDescriptor >= 0 && flock(mDescriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

FolderLock::~FolderLock() {
  if (mDescriptor >= 0) close(mDescriptor);
}

}  // namespace engine
