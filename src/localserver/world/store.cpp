#include "localserver/world/store.h"

#include <fmt/chrono.h>
#include <nettle/sha2.h>

#include <fstream>

#include "data/tables/texts_system.h"
#include "engine/base/bytes.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "proto/sproto.h"

namespace localserver {

using engine::Files, engine::Log;
namespace fs = std::filesystem;

namespace {

constexpr int64_t WorldVersion = 1;
// Bytes. The worlds of a hundred players are a few million long; a longer file isn't one and would fill the memory.
constexpr uintmax_t LargestFile = 200'000'000;

// What a file holds: the encoded world, how often it had been written, and the sum of both.
struct SavedFile {
  World world;
  uint64_t written = 0;  // older games left this out
};

std::string SumOf(std::string_view bytes) {
  sha256_ctx context;
  sha256_init(&context);
  sha256_update(&context, bytes.size(), reinterpret_cast<const uint8_t*>(bytes.data()));
  std::string sum(SHA256_DIGEST_SIZE, '\0');
  sha256_digest(&context, sum.size(), reinterpret_cast<uint8_t*>(sum.data()));
  return sum;
}

// Reading anything else would take long, or never end, as with a pipe.
bool MayHoldWorld(const fs::path& file) {
  std::error_code ignored;
  return fs::is_regular_file(file, ignored) && fs::file_size(file, ignored) <= LargestFile;
}

// How often the world in a file had been written, as the file's end says. Only Parse() knows whether that holds.
uint64_t CountIn(const fs::path& file) {
  if (!MayHoldWorld(file)) return 0;
  std::string end(sizeof(uint64_t) + SHA256_DIGEST_SIZE, '\0');
  std::ifstream stream(file, std::ios::binary);
  stream.seekg(-std::streamoff(end.size()), std::ios::end).read(end.data(), std::streamsize(end.size()));
  return engine::ByteReader(end).Number<uint64_t>();
}

std::optional<SavedFile> Parse(std::string_view file) try {
  if (file.size() < SHA256_DIGEST_SIZE) return {};
  const std::string_view bytes = file.substr(0, file.size() - SHA256_DIGEST_SIZE);
  if (!file.ends_with(SumOf(bytes))) return {};
  SavedFile saved;
  engine::ByteReader rest(bytes.substr(proto::Decode(bytes, saved.world)), "world");
  if (!rest.Left().empty()) saved.written = rest.Number<uint64_t>();
  if (saved.world.version != WorldVersion) return {};
  return saved;
} catch (const std::runtime_error&) {
  return {};
}

}  // namespace

Store::Store(const fs::path& file) : mFiles{file, file.empty() ? file : fs::path(file).replace_extension("twin")} {
  mIsLoaded = Load();
}

bool Store::IsReadable() {
  if (!mIsLoaded) mIsLoaded = Load();
  return mIsLoaded;
}

void Store::CheckReadable() { Allow(IsReadable(), LOC_SAVE_UNREADABLE); }

bool Store::Load() {
  std::optional<SavedFile> newest;
  std::vector<fs::path> unreadable, senseless;
  for (const fs::path& file : mFiles) {
    std::error_code error;
    const bool isTooLarge = fs::is_regular_file(file, error) && fs::file_size(file, error) > LargestFile && !error;
    error.clear();
    const std::optional<std::string> bytes = isTooLarge ? "" : Files::Read(file, error);
    if (Files::IsMissing(error)) continue;
    if (Files::IsOutOfReach(error)) {
      Log::Error("{} cannot be read: {}", file.string(), error.message());
      return false;
    }
    std::optional<SavedFile> saved = Parse(bytes.value_or(""));
    if (saved && file != mFiles[saved->written % 2]) ++saved->written;  // renamed by hand: the next save spares it
    if (!saved)
      (bytes ? senseless : unreadable).push_back(file);
    else if (!newest || saved->written > newest->written)
      newest = std::move(saved);
  }
  if (unreadable.size() > 1) {  // not two bad sectors but a disk that is away
    Log::Error("{} and its twin cannot be read.", mFiles[0].string());
    return false;
  }
  // What can't be read can't be overwritten either.
  for (const fs::path& file : unreadable)
    if (!Files::KeepAside(file) && !newest) return false;
  // Beside a sound file it is mostly a change that was cut short. The next one replaces it.
  if (newest) senseless.clear();
  for (const fs::path& file : senseless)
    if (!Files::KeepAside(file)) return false;
  mWasDamaged = !newest && !(unreadable.empty() && senseless.empty());
  if (!newest) newest = SavedFile{.world = {.version = WorldVersion}};
  mWorld = std::move(newest->world);
  mWritten = newest->written;
  mSavedBytes = mBytes = proto::Encode(mWorld);
  return true;
}

void Store::Change(const Step& change, const Step& visit) {
  if (IsSaving()) throw std::logic_error("The world is being saved.");
  CheckReadable();
  World copy;
  proto::Decode(mBytes, copy);
  if (visit) visit(copy);
  const std::string before = visit ? proto::Encode(copy) : mBytes;
  change(copy);
  std::string bytes = proto::Encode(copy);
  mIsChanged |= bytes != before;
  mWorld = std::move(copy);
  mBytes = std::move(bytes);
}

void Store::Save(std::function<void(int)> saved, bool besideFrames) {
  if (!std::exchange(mIsChanged, false) || mFiles[0].empty()) return saved(None);
  const auto write = [this, bytes = mBytes]() mutable {
    if (const std::error_code error = KeepOtherWorld()) return error;
    engine::PutNumber(bytes, mWritten + 1);
    const std::error_code error = Files::Overwrite(NextFile(), bytes + SumOf(bytes));
    // What was refused may stand in the file. A step of two passes its count, and comes to the same file again.
    mWritten += error ? 2 : 1;
    return error;
  };
  mSaved = std::move(saved);
  mOutcome = std::async(besideFrames ? std::launch::async : std::launch::deferred, write);
  if (!besideFrames) Finish();
}

// A higher count than ours was written elsewhere.
std::error_code Store::KeepOtherWorld() {
  for (const fs::path& file : mFiles) {
    if (CountIn(file) <= mWritten) continue;  // reading the whole file would take longer than the write
    const std::string bytes = Files::Read(file).value_or("");
    const std::optional<SavedFile> saved = Parse(bytes);
    if (!saved || saved->written <= mWritten) continue;
    const std::string extension = fmt::format("other-{:%F-%H}", std::chrono::system_clock::now());
    if (const auto error = Files::Overwrite(fs::path(file).replace_extension(extension), bytes)) return error;
    mWritten = saved->written;
  }
  return {};
}

bool Store::HasOtherWorld() const {
  const fs::path folder = mFiles[0].parent_path();
  const std::string name = mFiles[0].stem().string();
  return std::ranges::any_of(Files::List(folder), [&](const std::string& other) {
    const fs::path file = folder / other;
    if (!other.starts_with(name) || other.starts_with(name + ".damaged-")) return false;
    if (file == mFiles[0] || file == mFiles[1]) return false;
    return MayHoldWorld(file) && Parse(Files::Read(file).value_or(""));  // a tool may have copied half of it so far
  });
}

bool Store::Poll() {
  using namespace std::chrono_literals;
  if (!IsSaving()) return true;
  if (mOutcome.wait_for(0s) == std::future_status::timeout) return false;
  Finish();
  return true;
}

void Store::SaveNow() {
  if (IsSaving()) Finish();
  int refusal = None;
  Save([&](int why) { refusal = why; }, false);
  Allow(refusal == None, refusal);
}

void Store::Finish() {
  const std::error_code error = mOutcome.get();
  const bool wasFailing = std::exchange(mIsFailing, bool(error));
  if (!error) {
    mSavedBytes = mBytes;
  } else {
    if (!wasFailing) Log::Error("{} cannot be written: {}", NextFile().string(), error.message());
    mWorld = {};
    proto::Decode(mSavedBytes, mWorld);
    mBytes = mSavedBytes;
  }
  const int refusal = Files::IsDiskFull(error) ? LOC_SAVE_DISK_FULL : LOC_SAVE_FOLDER_LOCKED;
  std::exchange(mSaved, {})(error ? refusal : None);
}

}  // namespace localserver
