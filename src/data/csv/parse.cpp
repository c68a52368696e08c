#include "data/csv/parse.h"

#include <charconv>

namespace data {

FormatError::FormatError(std::string_view text, std::string_view kind)
    : std::runtime_error(fmt::format("\"{}\" is not {}", text, kind)) {}

namespace {

std::string_view Trimmed(std::string_view text) {
  constexpr std::string_view Space = " \t\n\v\f\r";
  text.remove_prefix(std::min(text.find_first_not_of(Space), text.size()));
  return text.substr(0, text.find_last_not_of(Space) + 1);
}

template <class T>
T ParseNumber(std::string_view text, std::string_view kind) {
  if (text.empty()) return 0;
  std::string_view digits = Trimmed(text);
  if (digits.starts_with('+')) {
    digits.remove_prefix(1);
    if (digits.starts_with('-')) throw FormatError(text, kind);
  }
  T value{};
  const char* end = digits.data() + digits.size();
  auto [stop, error] = std::from_chars(digits.data(), end, value);
  if (error != std::errc() || stop != end || !std::isfinite(static_cast<double>(value))) throw FormatError(text, kind);
  return value;
}

}  // namespace

int ParseInt(std::string_view text) { return ParseNumber<int>(text, "a whole number of 32 bits"); }
float ParseFloat(std::string_view text) { return ParseNumber<float>(text, "a number"); }
double ParseDouble(std::string_view text) { return ParseNumber<double>(text, "a number"); }

bool ParseBool(std::string_view text) {
  if (text.empty()) return false;
  std::string word(Trimmed(text));
  for (char& c : word) c = c >= 'A' && c <= 'Z' ? c + ('a' - 'A') : c;
  if (word != "true" && word != "false") throw FormatError(text, "true or false");
  return word == "true";
}

std::vector<std::string_view> Split(std::string_view text, std::string_view separators) {
  std::vector<std::string_view> parts;
  for (std::size_t end; (end = text.find_first_of(separators)) != text.npos; text.remove_prefix(end + 1)) {
    parts.push_back(text.substr(0, end));
  }
  parts.push_back(text);
  return parts;
}

}  // namespace data
