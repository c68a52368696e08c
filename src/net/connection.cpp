/*
 * Carries framed packages over one TCP socket and lets coroutines ask the server questions.
 * Handshake(), Ping() and Fix() send through Ask() and sleep until mReplies holds the answer.
 * Update() fills that map, so the owner must keep calling it while any of them waits. Calls and
 * pushes don't pass through Ask(): HandlePackage() queues them for the two getters. Errors below
 * Update() travel as exceptions and end as false plus text in mLastError.
 */
#include "net/connection.h"

#include "engine/base/bytes.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"

namespace net {

using engine::ByteReader;
using engine::PutNumber;
using engine::Routine;
using engine::Time;

// Returns false so that a bool method can record its error and leave in one statement. Success
// doesn't clear the text.
bool Connection::Fail(std::string error) {
  mLastError = std::move(error);
  return false;
}

Routine<> Connection::Open(std::string host, int port, std::string clientKey, float timeout) {
  // The coroutine holds a bare `this`; this reference keeps the object alive while it sleeps.
  // Handshake() and Ask() have none and rely on their caller's.
  const auto self = shared_from_this();
  mSocket.Connect(host, port);
  const double end = Time::realNow + timeout;
  co_await engine::Until([this, end] { return !mSocket.Connecting() || Time::realNow >= end; });
  if (IsConnected())
    co_await Handshake(clientKey, timeout);
  else
    Fail(mSocket.Error().empty() ? "Connection timeout" : mSocket.Error());
  // The cipher is made last in the handshake, so its absence covers every way to fail.
  if (!mCipher) Disconnect();
}

Routine<> Connection::Handshake(std::string clientKey, float timeout) {
  const KeyAgreement agreement;
  std::string payload;
  PutNumber(payload, agreement.Public());
  payload += ClientKeyDigest(clientKey);
  const std::optional<std::string> reply = co_await Ask(HEADER_HANDSHAKE, payload, timeout);
  // A reply has 4 + 8 = 12 bytes with a connection id and 8 without; any other size is refused
  // before reading.
  const size_t idSize = mPackageIds ? sizeof mConnId : 0;
  if (reply && reply->size() == idSize + 8) {
    ByteReader in(*reply);
    if (idSize > 0) mConnId = in.Number<uint32_t>();
    mKey = agreement.Key(in.Number<uint64_t>());
    mCipher.emplace(mKey);
  } else if (reply) {
    Fail("Handshake failed: invalid data");
  }
}

Routine<bool> Connection::Ping(float timeout) {
  const auto self = shared_from_this();
  std::string payload;
  for (int i = 0; i < 8; ++i) payload += char(engine::Random::Int(0, 256));
  // Any pong counts: its bytes aren't compared with those sent.
  co_return (co_await Ask(HEADER_PING, payload, timeout)).has_value();
}

Routine<std::optional<std::string>> Connection::Fix(std::shared_ptr<const Connection> old, float timeout,
                                                    uint32_t packageId) {
  const auto self = shared_from_this();
  const uint32_t connId = old->mConnId;
  std::string payload;
  PutNumber(payload, connId);
  PutNumber(payload, packageId);
  payload += PayloadKeyDigest(old->mKey);
  const std::optional<std::string> reply = co_await Ask(HEADER_FIX, payload, timeout);
  // front() needs no check for emptiness, since FrameReader rejects frames without a payload.
  if (!reply || reply->front() != 1) co_return std::nullopt;
  // The session keeps its old id, so a later resume from this connection names that id together
  // with this connection's new key.
  mConnId = connId;
  co_return reply->size() > 1 ? std::optional(reply->substr(1)) : std::nullopt;
}

Routine<std::optional<std::string>> Connection::Ask(Header question, std::string payload, float timeout) {
  if (!SendPackage(question, payload)) co_return std::nullopt;
  const uint8_t type = question + 1;
  const double end = Time::realNow + timeout;
  co_await engine::Until([&] { return mReplies.contains(type) || !IsConnected() || Time::realNow >= end; });
  // Looked up before the error cases, so a reply that arrives in the last frame still counts.
  // Extracting it makes the next question wait for its own.
  if (auto taken = mReplies.extract(type)) co_return std::move(taken.mapped());
  // After a lost connection the error already recorded stays; only a timeout writes one here.
  if (IsConnected())
    Fail(question == HEADER_HANDSHAKE ? "Handshake failed: timeout"
         : question == HEADER_PING    ? "Ping timeout"
                                      : "Fix timeout");
  co_return std::nullopt;
}

std::optional<uint32_t> Connection::Send(std::string payload) {
  if (!mCipher) {
    Fail("No call goes out before the handshake");
    return {};
  }
  mCipher->Encode(payload);
  if (!SendPackage(HEADER_RPC, payload)) return {};
  // Read after sending, because SendPackage() may have just drawn the first id.
  return mCurrentPackageId;
}

bool Connection::SendPackage(Header type, std::string_view payload) try {
  if (!IsConnected()) return Fail("Not connected");
  if (mCurrentPackageId == 0) mCurrentPackageId = uint32_t(engine::Random::IntBetween(1, INT32_MAX));
  const std::string frame = PackFrame(type, mPackageIds ? std::optional(mCurrentPackageId) : std::nullopt, payload);
  return mSocket.Send(frame) || Fail(mSocket.Error());
} catch (const std::length_error& error) {
  return Fail(error.what());
}

bool Connection::Update() try {
  // One receive can bring several frames, so buffered ones are handed out, one per call, before
  // the socket is read again.
  if (std::optional<Frame> frame = mReader.Next())
    HandlePackage(std::move(*frame));
  else if (mSocket.Readable())
    Receive();
  return true;
} catch (const std::exception& error) {
  return Fail(error.what());
}

void Connection::Receive() {
  const int count = mSocket.Receive(mReader.Free());
  if (count == 0) throw std::runtime_error("Socket is closed by remote peer");
  if (count < 0) throw std::runtime_error(mSocket.Error());
  mReader.Received(size_t(count));
}

void Connection::HandlePackage(Frame frame) {
  mCurrentPackageId = frame.packageId;
  switch (frame.type) {
    case HEADER_PONG:
    case HEADER_HANDSHAKE_RES:
    case HEADER_FIX_RES:
      mReplies.try_emplace(frame.type, std::move(frame.payload));
      break;
    case HEADER_RPC:
      // Without a key the payload can't be read, so a call before the handshake is dropped.
      if (!mCipher) break;
      mCipher->Encode(frame.payload);
      mRPCPackages.push_back(std::move(frame.payload));
      break;
    case HEADER_NOTIFY:
      mNotifyPackages.push_back(ByteReader(frame.payload, "push").Number<uint64_t>());
      break;
  }
}

template <class T>
static std::optional<T> TakeFirst(std::deque<T>& queue) {
  if (queue.empty()) return {};
  std::optional<T> first(std::move(queue.front()));
  queue.pop_front();
  return first;
}

std::optional<std::string> Connection::GetRPCPackage() { return TakeFirst(mRPCPackages); }
uint64_t Connection::GetNotifyCode() { return TakeFirst(mNotifyPackages).value_or(0); }

}  // namespace net
