#include "localserver/connection/link.h"

#include "engine/base/bytes.h"

namespace localserver {

using net::Frame;

// Bytes that a client has not taken yet. With more than that it is not listening.
static constexpr std::size_t MostUnsent = 1'000'000;

// Counts bytes down to the break of a connection.
static std::size_t Take(std::optional<std::size_t>& left, std::size_t count) {
  if (!left) return count;
  count = std::min(count, *left);
  *left -= count;
  return count;
}

void Link::Receive() {
  if (!mSocket->Readable()) return;
  const int count = mSocket->Receive(mReader.Free());
  if (count <= 0) return Close();
  lastHeard = std::chrono::steady_clock::now();
  mReader.Received(Take(mFaults.in, std::size_t(count)));
  mBreaks = mFaults.in == 0;
  if (mBreaks) mFaults.in.reset();
}

std::optional<Frame> Link::Next() {
  while (std::optional<Frame> frame = mReader.Next()) {
    if (frame->type == net::HEADER_PING) {
      Write(net::HEADER_PONG, frame->payload);
    } else if (frame->type == net::HEADER_HANDSHAKE) {
      Welcome(*frame);
    } else {
      if (!mCipher) throw std::runtime_error("the handshake comes first");
      if (frame->type == net::HEADER_RPC) mCipher->Encode(frame->payload);
      return frame;
    }
  }
  return {};
}

void Link::Welcome(const Frame& handshake) {
  const net::KeyAgreement agreement;
  engine::ByteReader in(handshake.payload, "handshake");
  key = agreement.Key(in.Number<std::uint64_t>());
  clientDigest = in.Left();
  std::string reply;
  engine::PutNumber(reply, id);
  engine::PutNumber(reply, agreement.Public());
  if (mFaults.badHandshake) reply.pop_back();
  Write(net::HEADER_HANDSHAKE_RES, reply);
  mCipher.emplace(key);
}

void Link::Write(std::uint8_t type, std::string payload) {
  if (type == net::HEADER_RPC) mCipher->Encode(payload);
  mOut += net::PackFrame(type, ++mPackageId, payload);
}

void Link::Flush() {
  if (mBreaks) Close();
  if (mOut.empty() || mFaults.hold || !IsOpen()) return;
  const std::size_t piece = mFaults.piece > 0 ? std::min(mFaults.piece, mOut.size()) : mOut.size();
  const std::size_t count = Take(mFaults.out, piece);
  if (count > 0) mOut.erase(0, mSocket->SendSome(std::string_view(mOut).substr(0, count)));
  if (mOut.size() > MostUnsent) Close();
  if (mFaults.out == 0) {
    mFaults.out.reset();
    Close();
  }
}

}  // namespace localserver
