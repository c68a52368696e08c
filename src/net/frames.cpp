/*
 * Packs payloads into length-prefixed frames and cuts received bytes back into them. FrameReader
 * gathers bytes at the front of one fixed buffer, and Next() removes a frame as soon as it is
 * whole.
 */
#include "net/frames.h"

#include <fmt/format.h>

#include <cstring>
#include <stdexcept>

#include "engine/base/bytes.h"

namespace net {

static constexpr size_t LengthSize = 2;

std::string PackFrame(uint8_t type, std::optional<uint32_t> packageId, std::string_view payload) {
  // The length leaves out its own two bytes: 3 payload bytes with an id give 8, and 10 bytes on
  // the wire.
  const size_t length = (packageId ? 5 : 1) + payload.size();
  if (length > UINT16_MAX) throw std::length_error(fmt::format("{} bytes are too many for one frame", payload.size()));
  std::string frame;
  frame.reserve(LengthSize + length);
  engine::PutNumber(frame, uint16_t(length));
  engine::PutNumber(frame, type);
  if (packageId) engine::PutNumber(frame, *packageId);
  return frame += payload;
}

std::optional<Frame> FrameReader::Next() {
  if (mEnd <= LengthSize) return {};
  engine::ByteReader bytes({reinterpret_cast<const char*>(mBytes.get()), mEnd});
  const size_t length = bytes.Number<uint16_t>();
  if (length > 0 && mEnd < LengthSize + length) return {};

  std::optional<Frame> frame;
  if (length > mHeadSize) {
    frame = Frame{.type = bytes.Number<uint8_t>()};
    if (mHeadSize > 1) frame->packageId = bytes.Number<uint32_t>();
    frame->payload = bytes.Bytes(length - mHeadSize);
  }
  if (length > 0) {
    mEnd -= LengthSize + length;
    // With 20 bytes buffered and a length of 8, the last 10 move to the front. The payload was
    // copied out before this overwrites it.
    std::memmove(mBytes.get(), mBytes.get() + LengthSize + length, mEnd);
  }
  if (!frame) throw std::runtime_error(fmt::format("Invalid package length {}", length));
  return frame;
}

}  // namespace net
