// Frames, as the client and its servers send them over a stream:
//
//   offset 0  length of all that follows the length, 16 bits
//          2  type, 8 bits
//          3  package id, 32 bits
//          7  payload, at least one byte
//
// Numbers are little-endian. Bytes travel in strings. Frames of an earlier form have no package id: it reads as 0.
#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace net {

enum Header : uint8_t {
  HEADER_PING = 1,           // 8 random bytes
  HEADER_PONG = 2,           // anything
  HEADER_HANDSHAKE = 3,      // public value (8), digest of the client key (8)
  HEADER_HANDSHAKE_RES = 4,  // connection id (4), public value (8)
  HEADER_RPC = 5,            // a call, an answer or a chat message, enciphered
  HEADER_FIX = 6,            // old connection id (4), wanted package id (4), digest of the old payload key (20)
  HEADER_FIX_RES = 7,        // 1 when accepted (1), the lost answer in the clear
  HEADER_NOTIFY = 8,         // push code (8)
};

struct Frame {
  uint8_t type = 0;
  uint32_t packageId = 0;
  std::string payload;
};

// Throws std::length_error above 65530 bytes of payload: the length field can't say more.
std::string PackFrame(uint8_t type, std::optional<uint32_t> packageId, std::string_view payload);

// Puts a stream together again, however it was cut.
class FrameReader {
 public:
  explicit FrameReader(bool packageIds = true) : mHeadSize(packageIds ? 5 : 1) {}

  // Where received bytes go, and how many went there. No room is left once a frame is longer than any can be.
  std::span<uint8_t> Free() { return {mBytes.get() + mEnd, Size - mEnd}; }
  void Received(size_t count) { mEnd += count; }

  // The next whole frame. Throws std::runtime_error for one without a payload.
  std::optional<Frame> Next();

 private:
  static constexpr size_t Size = 65536;
  size_t mHeadSize;  // what stands between length and payload
  std::unique_ptr<uint8_t[]> mBytes = std::make_unique_for_overwrite<uint8_t[]>(Size);
  size_t mEnd = 0;
};

}  // namespace net
