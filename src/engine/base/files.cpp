#include "engine/base/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/mman.h>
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

static std::error_code LastError() { return {errno, std::generic_category()}; }

std::optional<std::string> Files::Read(const fs::path& file) {
  std::error_code ignored;
  return Read(file, ignored);
}

std::optional<std::string> Files::Read(const fs::path& file, std::error_code& why) {
  const int descriptor = open(file.c_str(), O_RDONLY | O_CLOEXEC);
  if (descriptor < 0) {
    why = LastError();
    return {};
  }
  std::string bytes;
  std::error_code unknown;
  const auto expected = fs::file_size(file, unknown);
  size_t read = 0;
  bytes.resize(unknown ? 4096 : size_t(expected) + 1);  // one spare byte finds the end without growing the buffer
  ssize_t got;
  while ((got = ::read(descriptor, bytes.data() + read, bytes.size() - read)) > 0) {
    read += size_t(got);
    if (read == bytes.size()) bytes.resize(2 * read);
  }
  if (got < 0) why = LastError();
  close(descriptor);
  if (got < 0) return {};
  bytes.resize(read);
  return bytes;
}

std::string_view Files::Map(const fs::path& file) {
  std::error_code unknown;
  const auto size = size_t(fs::file_size(file, unknown));
  const int descriptor = unknown ? -1 : open(file.c_str(), O_RDONLY | O_CLOEXEC);
  if (descriptor < 0) return {};
  void* const bytes = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, descriptor, 0);
  close(descriptor);
  return bytes == MAP_FAILED ? std::string_view() : std::string_view(static_cast<const char*>(bytes), size);
}

static bool FlushToDisk(int descriptor) { return !Files::survivePowerCuts || fsync(descriptor) == 0; }

static std::error_code WriteAndFlush(const fs::path& file, std::string_view bytes) {
  const int descriptor = open(file.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
  if (descriptor < 0) return LastError();
  const auto length = off_t(bytes.size());
  bool good = true;
  while (good && !bytes.empty()) {
    const ssize_t written = write(descriptor, bytes.data(), bytes.size());
    good = written >= 0;
    if (good) bytes.remove_prefix(size_t(written));
  }
  good = good && ftruncate(descriptor, length) == 0 && FlushToDisk(descriptor);
  std::error_code error = good ? std::error_code() : LastError();
  if (close(descriptor) != 0 && good) error = LastError();
  return error;
}

// A new name is safe only once its folder is flushed too.
static std::error_code Rename(const fs::path& from, const fs::path& to) {
  if (std::rename(from.c_str(), to.c_str()) != 0) return LastError();
  const int folder = open(to.has_parent_path() ? to.parent_path().c_str() : ".", O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (folder < 0) return LastError();
  const std::error_code error = FlushToDisk(folder) ? std::error_code() : LastError();
  close(folder);
  return error;
}

// Renaming would also replace a file of another user, and nobody would ever have read what it holds.
static std::error_code CheckReplaceable(const fs::path& file) {
  const int descriptor = open(file.c_str(), O_RDONLY | O_CLOEXEC);
  if (descriptor < 0) return Files::IsOutOfReach(LastError()) ? LastError() : std::error_code();
  close(descriptor);
  return {};
}

static std::error_code Replace(const fs::path& file, std::string_view bytes, const fs::path& unfinished) {
  if (const std::error_code error = CheckReplaceable(file)) return error;
  std::error_code ignored;
  if (file.has_parent_path()) fs::create_directories(file.parent_path(), ignored);
  std::error_code error = WriteAndFlush(unfinished, bytes);
  if (!error) error = Rename(unfinished, file);
  if (error) fs::remove(unfinished, ignored);
  return error;
}

static fs::path Beside(fs::path file) { return file += ".new"; }

bool Files::WriteWhole(const fs::path& file, std::string_view bytes) { return WriteWhole(file, bytes, Beside(file)); }

bool Files::WriteWhole(const fs::path& file, std::string_view bytes, const fs::path& unfinished) {
  const std::error_code before = std::exchange(writeError, Replace(file, bytes, unfinished));
  if (!writeError) return true;
  ++failedWrites;
  Log::Error("{} cannot be written: {}", file.string(), writeError.message());
  if (!before) writeFailed.Raise();
  return false;
}

std::error_code Files::Overwrite(const fs::path& file, std::string_view bytes) {
  std::error_code ignored;
  if (fs::exists(file, ignored)) {
    const std::error_code error = WriteAndFlush(file, bytes);
    if (error != std::errc::io_error) return error;
  }
  return Replace(file, bytes, Beside(file));
}

bool Files::IsMissing(std::error_code error) {
  return error == std::errc::no_such_file_or_directory || error == std::errc::not_a_directory;
}

bool Files::IsOutOfReach(std::error_code error) {
  return error && !IsMissing(error) && error != std::errc::is_a_directory && error != std::errc::io_error;
}

bool Files::IsDiskFull(std::error_code error) {
  return error == std::errc::no_space_on_device || error == std::errc::file_too_large || error.value() == EDQUOT;
}

bool Files::Remove(const fs::path& file) {
  std::error_code error;
  fs::remove(file, error);
  if (error) Log::Error("{} cannot be removed: {}", file.string(), error.message());
  return !error;
}

bool Files::KeepAside(const fs::path& damaged) {
  fs::path aside = damaged;
  std::error_code error;
  // Never its own name: on a share that is away for a moment, no file seems to exist.
  for (int n = 1; aside == damaged || fs::exists(aside, error); ++n)
    aside.replace_extension(fmt::format("damaged-{}", n));
  fs::rename(damaged, aside, error);
  if (error)
    Log::Error("{} is damaged and cannot be renamed: {}", damaged.string(), error.message());
  else
    Log::Error("{} is damaged and was kept as {}", damaged.string(), aside.filename().string());
  return !error;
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
