// Standard Base64: bytes as text, for places that keep only text.
#pragma once
#include <string>
#include <string_view>

namespace core {

std::string EncodeBase64(std::string_view bytes);
std::string DecodeBase64(std::string_view text);  // throws std::invalid_argument for anything else

}  // namespace core
