#include "net/frames.h"

#include <fmt/format.h>

#include <cstring>
#include <stdexcept>

namespace net {

static constexpr size_t LengthSize = 2;

std::string PackFrame(uint8_t type, std::optional<uint32_t> packageId, std::string_view payload) {
  const size_t length = (packageId ? 5 : 1) + payload.size();
  if (length > UINT16_MAX) throw std::length_error(fmt::format("{} bytes are too many for one frame", payload.size()));
  std::string frame;
  frame.reserve(LengthSize + length);
  PutNumber(frame, uint16_t(length));
  PutNumber(frame, type);
  if (packageId) PutNumber(frame, *packageId);
  return frame += payload;
}

std::optional<Frame> FrameReader::Next() {
  if (mEnd <= LengthSize) return {};
  const std::string_view bytes(reinterpret_cast<const char*>(mBytes.get()), mEnd);
  const size_t length = GetNumber<uint16_t>(bytes);
  if (length > 0 && mEnd < LengthSize + length) return {};

  std::optional<Frame> frame;
  if (length > mHeadSize) {
    frame = Frame{.type = uint8_t(bytes[LengthSize])};
    if (mHeadSize > 1) frame->packageId = GetNumber<uint32_t>(bytes, LengthSize + 1);
    frame->payload = bytes.substr(LengthSize + mHeadSize, length - mHeadSize);
  }
  if (length > 0) {
    mEnd -= LengthSize + length;
    std::memmove(mBytes.get(), mBytes.get() + LengthSize + length, mEnd);
  }
  if (!frame) throw std::runtime_error(fmt::format("Invalid package length {}", length));
  return frame;
}

void CheckNumber(std::string_view bytes, size_t offset, size_t size) {
  if (bytes.size() < offset + size)
    throw std::runtime_error(fmt::format("A payload of {} bytes ends too early", bytes.size()));
}

}  // namespace net
