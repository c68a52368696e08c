#include "localserver/world/store.h"

#include <nettle/sha2.h>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "proto/sproto.h"

namespace localserver {

using engine::Files;

namespace {

constexpr int64_t WorldVersion = 1;

// The file is the encoded world and this sum of it.
std::string SumOf(std::string_view bytes) {
  sha256_ctx context;
  sha256_init(&context);
  sha256_update(&context, bytes.size(), reinterpret_cast<const uint8_t*>(bytes.data()));
  std::string sum(SHA256_DIGEST_SIZE, '\0');
  sha256_digest(&context, sum.size(), reinterpret_cast<uint8_t*>(sum.data()));
  return sum;
}

std::optional<World> ReadWorld(std::string_view file) try {
  if (file.size() < SHA256_DIGEST_SIZE) return {};
  const std::string_view bytes = file.substr(0, file.size() - SHA256_DIGEST_SIZE);
  if (!file.ends_with(SumOf(bytes))) return {};
  World world;
  proto::Decode(bytes, world);
  if (world.version != WorldVersion) return {};
  return world;
} catch (const std::runtime_error&) {
  return {};
}

}  // namespace

Store::Store(std::filesystem::path file) : mFile(std::move(file)), mWorld{.version = WorldVersion} {
  Load();
  mBytes = proto::Encode(mWorld);
  if (!mFile.empty()) mWriter = std::thread(&Store::WriteInBackground, this);
}

Store::~Store() {
  if (!mWriter.joinable()) return;
  Flush();
  {
    const std::scoped_lock lock(mLock);
    mIsEnding = true;
  }
  mChanged.notify_all();
  mWriter.join();
}

void Store::Load() {
  std::error_code ignored;
  if (!std::filesystem::exists(mFile, ignored)) return;
  if (auto world = ReadWorld(Files::Read(mFile).value_or(""))) {
    mWorld = std::move(*world);
    return;
  }
  mWasDamaged = true;
  Files::KeepAside(mFile);
  if (std::filesystem::exists(mFile, ignored)) mFile.clear();  // it could not be moved, so it must not be replaced
}

void Store::Change(const std::function<void(World&)>& change) {
  World copy;
  proto::Decode(mBytes, copy);
  change(copy);
  std::string bytes = proto::Encode(copy);
  mWorld = std::move(copy);
  if (bytes == mBytes) return;
  mBytes = std::move(bytes);
  if (!mWriter.joinable()) return;
  ReportFailure();
  {
    const std::scoped_lock lock(mLock);
    mUnwritten = mBytes;
  }
  mChanged.notify_all();
}

void Store::Flush() {
  {
    std::unique_lock lock(mLock);
    mChanged.wait(lock, [this] { return mUnwritten.empty() && !mIsWriting; });
  }
  ReportFailure();
}

void Store::WriteInBackground() {
  std::unique_lock lock(mLock);
  while (true) {
    mChanged.wait(lock, [this] { return !mUnwritten.empty() || mIsEnding; });
    if (mUnwritten.empty()) return;
    const std::string bytes = std::exchange(mUnwritten, {});
    mIsWriting = true;
    lock.unlock();
    const std::string failure = Files::WriteWholeUnlogged(mFile, bytes + SumOf(bytes), mFile.string() + ".new");
    lock.lock();
    mFailure = failure;
    mIsWriting = false;
    mChanged.notify_all();
  }
}

// The log belongs to the main thread. A failed write is made up for by the next change.
void Store::ReportFailure() {
  std::unique_lock lock(mLock);
  const std::string failure = std::exchange(mFailure, {});
  lock.unlock();
  if (!failure.empty()) engine::Log::Error("{} cannot be written: {}", mFile.string(), failure);
}

}  // namespace localserver
