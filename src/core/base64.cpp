/*
 * Wraps Nettle's Base64 functions, with buffers sized beforehand.
 */
#include "core/base64.h"

#include <nettle/base64.h>

#include <cstdint>
#include <stdexcept>

namespace core {

std::string EncodeBase64(std::string_view bytes) {
  std::string text(BASE64_ENCODE_RAW_LENGTH(bytes.size()), '\0');
  base64_encode_raw(text.data(), bytes.size(), reinterpret_cast<const std::uint8_t*>(bytes.data()));
  return text;
}

std::string DecodeBase64(std::string_view text) {
  std::string bytes(BASE64_DECODE_LENGTH(text.size()), '\0');
  std::size_t size = bytes.size();
  base64_decode_ctx context;
  base64_decode_init(&context);
  // `size` goes in as the room available and comes out as the bytes written: "TQ==" gets room for
  // 3 and yields 1. The final call rejects a text that breaks off early.
  if (!base64_decode_update(&context, &size, reinterpret_cast<std::uint8_t*>(bytes.data()), text.size(), text.data()) ||
      !base64_decode_final(&context)) {
    throw std::invalid_argument("Not a Base64 text");
  }
  bytes.resize(size);
  return bytes;
}

}  // namespace core
