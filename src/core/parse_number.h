#pragma once

#include <charconv>
#include <optional>
#include <string_view>

namespace core {

inline constexpr std::string_view White = " \t\r\n";

// Without white space at both ends.
inline std::string_view Trim(std::string_view text) {
  std::size_t first = text.find_first_not_of(White);
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(White) + 1 - first);
}

// A decimal number, whatever the device's language, with white space around it and a sign. None for anything else and
// for what is out of range.
template <class T>
std::optional<T> ParseNumber(std::string_view text) {
  text = Trim(text);
  bool hasPlus = text.starts_with('+');
  if (hasPlus) text.remove_prefix(1);
  std::size_t first = !hasPlus && text.starts_with('-');
  if (first >= text.size() || text[first] < '.' || text[first] > '9') return {};  // "inf", "nan", "+-1"
  T number;
  const char* end = text.data() + text.size();
  auto [last, error] = std::from_chars(text.data(), end, number);
  return error == std::errc() && last == end ? std::optional(number) : std::nullopt;
}

}  // namespace core
