// Zero packing of call payloads: eight bytes become one that tells which of them are not 0, and those.
#pragma once
#include <string>
#include <string_view>

namespace proto {

std::string Pack(std::string_view bytes);

// Zeros may follow what was packed, up to a multiple of eight bytes. Throws std::runtime_error on damaged bytes; the
// result takes at most eight times their length.
std::string Unpack(std::string_view packed);

}  // namespace proto
