// The other end of the wire: a server that does what a test tells it.
#pragma once
#include "engine/base/bytes.h"
#include "net/connection.h"

namespace net {

// One accepted connection.
class Peer {
 public:
  explicit Peer(std::unique_ptr<engine::TcpSocket> socket) : mSocket(std::move(socket)) {}

  void Write(std::string_view bytes) { mSocket->Send(bytes); }
  void Write(uint8_t type, std::string payload, uint32_t packageId = 1) {
    if (type == HEADER_RPC) cipher->Encode(payload);
    Write(PackFrame(type, packageId, payload));
  }
  void Close() { mSocket->Close(); }

  std::string ReadBytes() {
    uint8_t bytes[65536];
    const int count = mSocket->Readable() ? mSocket->Receive(bytes) : 0;
    return {reinterpret_cast<const char*>(bytes), size_t(std::max(count, 0))};
  }
  // The next frame that the client sent, with calls deciphered.
  std::optional<Frame> Read() {
    std::optional<Frame> frame = mReader.Next();
    for (; !frame && mSocket->Readable(); frame = mReader.Next()) {
      const int count = mSocket->Receive(mReader.Free());
      if (count <= 0) break;
      mReader.Received(size_t(count));
    }
    if (frame && frame->type == HEADER_RPC && cipher) cipher->Encode(frame->payload);
    return frame;
  }

  // Answers a handshake.
  void Welcome(const Frame& handshake, uint32_t connId) {
    const KeyAgreement agreement;
    key = agreement.Key(engine::ByteReader(handshake.payload).Number<uint64_t>());
    clientDigest = handshake.payload.substr(8);
    cipher.emplace(key);
    std::string reply;
    engine::PutNumber(reply, connId);
    engine::PutNumber(reply, agreement.Public());
    Write(HEADER_HANDSHAKE_RES, reply);
  }

  std::string key, clientDigest;  // after Welcome()
  std::optional<RC4> cipher;

 private:
  std::unique_ptr<engine::TcpSocket> mSocket;
  FrameReader mReader;
};

}  // namespace net
