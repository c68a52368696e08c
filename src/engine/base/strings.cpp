/*
 * Reads numbers and walks UTF-8 texts. Counting and stepping all go through TakeCharacter(), so
 * they agree on what a character is, even in damaged text.
 */
#include "engine/base/strings.h"

namespace engine {

template <class T>
std::optional<T> ReadFraction(std::string_view text) {
  std::istringstream in{std::string(text)};
  in.imbue(std::locale::classic());
  T number;
  // Only the listed characters may occur, and nothing may be left over: "1.5x" and "inf" give
  // none.
  const bool isWhole = text.find_first_not_of("0123456789.eE+-") == text.npos && in >> number && in.peek() == EOF;
  return isWhole ? std::optional(number) : std::nullopt;
}
template std::optional<float> ReadFraction(std::string_view text);
template std::optional<double> ReadFraction(std::string_view text);

char32_t TakeCharacter(std::string_view& text) {
  constexpr char32_t Replacement = 0xFFFD;
  const auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
  const unsigned char first = byte(0);
  const size_t length = first < 0x80 ? 1 : first >= 0xF0 && first < 0xF8 ? 4 : first >= 0xE0 ? 3 : 2;
  // Keeps the data bits of the first byte: 0x7F >> 2 is 0x1F for two bytes, 0x7F >> 3 is 0x0F for
  // three.
  char32_t character = length == 1 ? first : first & (0x7F >> length);
  bool valid = first < 0x80 || (first >= 0xC0 && first < 0xF8 && length <= text.size());
  for (size_t i = 1; valid && i < length; ++i) {
    valid = (byte(i) & 0xC0) == 0x80;
    character = character << 6 | (byte(i) & 0x3F);
  }
  // The least value that needs each length. It rejects longer forms than necessary, such as C0 80
  // for 0.
  constexpr char32_t Smallest[] = {0, 0, 0x80, 0x800, 0x10000};
  valid = valid && character >= Smallest[length] && character <= 0x10FFFF && (character < 0xD800 || character > 0xDFFF);
  // A bad sequence costs one byte, so the next character is not swallowed: E2 82 without its third
  // byte gives two replacements.
  text.remove_prefix(valid ? length : 1);
  return valid ? character : Replacement;
}

void AppendCharacter(std::string& text, char32_t code) {
  if (code < 0x80) {
    text += char(code);
  } else if (code < 0x800) {
    text += {char(0xC0 | code >> 6), char(0x80 | (code & 0x3F))};
  } else if (code < 0x10000) {
    // U+20AC becomes E2 82 AC.
    text += {char(0xE0 | code >> 12), char(0x80 | (code >> 6 & 0x3F)), char(0x80 | (code & 0x3F))};
  } else {
    text += {char(0xF0 | code >> 18), char(0x80 | (code >> 12 & 0x3F)), char(0x80 | (code >> 6 & 0x3F)),
             char(0x80 | (code & 0x3F))};
  }
}

int CountCharacters(std::string_view text) {
  int count = 0;
  for (; !text.empty(); ++count) TakeCharacter(text);
  return count;
}

int CountUtf16Units(std::string_view text) {
  int count = 0;
  while (!text.empty()) count += TakeCharacter(text) > 0xFFFF ? 2 : 1;
  return count;
}

size_t NextCharacter(std::string_view text, size_t place) {
  if (place >= text.size()) return text.size();
  std::string_view rest = text.substr(place);
  TakeCharacter(rest);
  return text.size() - rest.size();
}

// Walks from the start, so its steps match NextCharacter() even in damaged text, at a cost that
// grows with `place`. In "aé", place 3 gives 1.
size_t PreviousCharacter(std::string_view text, size_t place) {
  size_t previous = 0;
  for (size_t at = 0; at < std::min(place, text.size()); at = NextCharacter(text, at)) previous = at;
  return previous;
}

}  // namespace engine
