// Zero packing of call payloads: eight bytes become one byte that tells which of them are not 0, followed by those.
#pragma once
#include <string>
#include <string_view>

namespace proto {

std::string Pack(std::string_view bytes);

// The result may have extra zeros at its end, up to a multiple of eight bytes. Throws std::runtime_error on damaged
// bytes; the result takes at most eight times their length.
std::string Unpack(std::string_view packed);

}  // namespace proto
