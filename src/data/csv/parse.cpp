/*
 * Turns the text of a cell into a number or a truth value. An empty text gives zero or false
 * before any parsing; whatever the engine's parser refuses becomes a FormatError that quotes the
 * text and says what was expected.
 */
#include "data/csv/parse.h"

namespace data {

FormatError::FormatError(std::string_view text, std::string_view kind)
    : std::runtime_error(fmt::format("\"{}\" is not {}", text, kind)) {}

namespace {

template <class T>
T ParseNumber(std::string_view text, std::string_view kind) {
  if (text.empty()) return 0;
  if (const std::optional<T> number = engine::ParseNumber<T>(text)) return *number;
  throw FormatError(text, kind);
}

}  // namespace

int ParseInt(std::string_view text) { return ParseNumber<int>(text, "a whole number of 32 bits"); }
float ParseFloat(std::string_view text) { return ParseNumber<float>(text, "a number"); }
double ParseDouble(std::string_view text) { return ParseNumber<double>(text, "a number"); }

bool ParseBool(std::string_view text) {
  // Only a text without any characters counts as empty here; one of blanks alone is trimmed to
  // nothing below and throws.
  if (text.empty()) return false;
  const std::string word = engine::LowerCase(engine::Trim(text));
  if (word != "true" && word != "false") throw FormatError(text, "true or false");
  return word == "true";
}

}  // namespace data
