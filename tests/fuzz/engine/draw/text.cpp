// The layout of texts gets words that players have written: names, chat, guild notices.
#include "engine/draw/text.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  using namespace engine;
  if (size < 2 || size > 2000) return 0;
  static Text text;
  const std::string_view words(reinterpret_cast<const char*>(data) + 2, size - 2);
  text.Set(
      words,
      {.size = 20, .box = {0, 0, float(data[0]), float(data[1])}, .shrink = data[0] % 2 == 1, .maxLines = data[1] % 4});
  const Rect end = text.CaretAt(text.Length());
  text.CharacterAt(end.Centre());
  text.LinkAt(end.Centre());
  // Escaped words must look like the same words without markup.
  Text escaped;
  escaped.Set(Text::Escape(words), {});
  Text plain;
  plain.Set(words, {.markup = false});
  if (escaped.Plain() != plain.Plain()) __builtin_trap();
  return 0;
}
