#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

// Texts are UTF-8. Some limits, masks and hashes of the game count UTF-16 units instead: one for most characters, two
// for those beyond U+FFFF, such as emoji. Bytes that are no UTF-8 count as U+FFFD each.
namespace core {

std::u16string ToUtf16(std::string_view text);
std::size_t Utf16Length(std::string_view text);

// hash * 31 + unit over all units, from 0, modulo 2^32; and the same from the last unit to the first.
std::uint32_t Utf16Hash(std::string_view text);
std::uint32_t Utf16HashBackwards(std::string_view text);

}  // namespace core
