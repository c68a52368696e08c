#include "core/utf16.h"

#include <numeric>

namespace core {
namespace {

constexpr char32_t Replacement = 0xFFFD;

std::size_t Units(char32_t character) { return character > 0xFFFF ? 2 : 1; }

std::uint32_t AddToHash(std::uint32_t hash, char16_t unit) { return hash * 31 + unit; }

}  // namespace

char32_t TakeCharacter(std::string_view& text) {
  auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
  unsigned char first = byte(0);
  std::size_t length = first < 0x80 ? 1 : first >= 0xF0 && first < 0xF8 ? 4 : first >= 0xE0 ? 3 : 2;
  char32_t character = length == 1 ? first : first & (0x7F >> length);
  bool valid = first < 0x80 || (first >= 0xC0 && first < 0xF8 && length <= text.size());
  for (std::size_t i = 1; valid && i < length; ++i) {
    valid = (byte(i) & 0xC0) == 0x80;
    character = character << 6 | (byte(i) & 0x3F);
  }
  constexpr char32_t Smallest[] = {0, 0, 0x80, 0x800, 0x10000};
  valid = valid && character >= Smallest[length] && character <= 0x10FFFF && (character < 0xD800 || character > 0xDFFF);
  text.remove_prefix(valid ? length : 1);
  return valid ? character : Replacement;
}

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

std::size_t Utf16Length(std::string_view text) {
  std::size_t length = 0;
  while (!text.empty()) length += Units(TakeCharacter(text));
  return length;
}

std::string_view Utf16Prefix(std::string_view text, std::size_t units) {
  std::string_view rest = text;
  while (!rest.empty()) {
    std::string_view after = rest;
    std::size_t needed = Units(TakeCharacter(after));
    if (needed > units) break;
    units -= needed;
    rest = after;
  }
  return text.substr(0, text.size() - rest.size());
}

std::uint32_t Utf16Hash(std::string_view text) {
  std::u16string units = ToUtf16(text);
  return std::accumulate(units.begin(), units.end(), std::uint32_t{0}, AddToHash);
}

std::uint32_t Utf16HashBackwards(std::string_view text) {
  std::u16string units = ToUtf16(text);
  return std::accumulate(units.rbegin(), units.rend(), std::uint32_t{0}, AddToHash);
}

}  // namespace core
