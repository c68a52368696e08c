// Small work on texts, the same on every device: its language never counts.
#pragma once
#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

inline constexpr std::string_view WhiteSpace = " \t\n\v\f\r";

// Removes white space at both ends.
constexpr std::string_view Trim(std::string_view text) {
  const size_t first = text.find_first_not_of(WhiteSpace);
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(WhiteSpace) + 1 - first);
}

// The parts between the separators, each of which is one character; empty parts count.
inline std::vector<std::string_view> Split(std::string_view text, std::string_view separators) {
  std::vector<std::string_view> parts;
  for (size_t end; (end = text.find_first_of(separators)) != text.npos; text.remove_prefix(end + 1))
    parts.push_back(text.substr(0, end));
  parts.push_back(text);
  return parts;
}

// Changes only the letters A to Z.
inline std::string LowerCase(std::string_view text) {
  std::string lower(text);
  for (char& letter : lower)
    if (letter >= 'A' && letter <= 'Z') letter = char(letter + ('a' - 'A'));
  return lower;
}

// Replaces std::from_chars for float and double, which the standard libraries of some phones lack. Gives the same
// numbers.
template <class T>
std::optional<T> ReadFraction(std::string_view text);

// Reads a decimal number, with an optional sign, "." as its point and white space around it. None for any other text
// and for a number out of range.
template <class T>
std::optional<T> ParseNumber(std::string_view text) {
  text = Trim(text);
  const bool hasPlus = text.starts_with('+');
  if (hasPlus) text.remove_prefix(1);
  const size_t first = !hasPlus && text.starts_with('-');
  if (first >= text.size() || text[first] < '.' || text[first] > '9') return {};  // "inf", "nan", "+-1"
  T number;
  if constexpr (requires(const char* at) { std::from_chars(at, at, number); }) {
    const char* end = text.data() + text.size();
    const auto [last, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && last == end ? std::optional(number) : std::nullopt;
  } else {
    return ReadFraction<T>(text);
  }
}

// Takes the first character off a text that is not empty. Bytes that are no UTF-8 count as U+FFFD each.
char32_t TakeCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t code);
int CountCharacters(std::string_view text);
int CountUtf16Units(std::string_view text);  // a character beyond U+FFFF counts twice
// The byte offset of the character after or before the one at offset `place`. Both stop at the ends of the text.
size_t NextCharacter(std::string_view text, size_t place);
size_t PreviousCharacter(std::string_view text, size_t place);

}  // namespace engine
