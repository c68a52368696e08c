#include "core/utf16.h"

#include <numeric>

#include "engine/base/strings.h"

namespace core {

using engine::TakeCharacter;

namespace {

std::size_t Units(char32_t character) { return character > 0xFFFF ? 2 : 1; }

std::uint32_t AddToHash(std::uint32_t hash, char16_t unit) { return hash * 31 + unit; }

}  // namespace

std::u16string ToUtf16(std::string_view text) {
  std::u16string result;
  result.reserve(text.size());
  while (!text.empty()) {
    char32_t character = TakeCharacter(text);
    if (Units(character) == 2) {
      result += static_cast<char16_t>(0xD7C0 + (character >> 10));
      character = 0xDC00 | (character & 0x3FF);
    }
    result += static_cast<char16_t>(character);
  }
  return result;
}

std::size_t Utf16Length(std::string_view text) { return engine::CountUtf16Units(text); }

std::uint32_t Utf16Hash(std::string_view text) {
  std::u16string units = ToUtf16(text);
  return std::accumulate(units.begin(), units.end(), std::uint32_t{0}, AddToHash);
}

std::uint32_t Utf16HashBackwards(std::string_view text) {
  std::u16string units = ToUtf16(text);
  return std::accumulate(units.rbegin(), units.rend(), std::uint32_t{0}, AddToHash);
}

}  // namespace core
