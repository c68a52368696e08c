// Letters of the fonts, measured at once and drawn into the atlas when first shown. Sizes are whole pixels, so
// that every letter is sharp.
#pragma once
#include "engine/draw/atlas_store.h"
#include "engine/draw/text.h"

namespace engine {

struct Glyph {
  AtlasPlace place;
  Rect ink;  // pixels from the pen on the baseline; empty when nothing is seen
};

struct Fonts {
  // Quotes and dashes are as wide as a Chinese character, unless they stand in Latin text: then add this flag to their
  // code.
  static constexpr uint32_t Narrow = 1u << 31;

  static int Advance(Font font, int pixels, uint32_t code);
  static Glyph Draw(Font font, int pixels, int outline, uint32_t code);
  static void SetTraditional(bool traditional);
};

}  // namespace engine
