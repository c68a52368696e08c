#include "engine/draw/fonts.h"

#include <SDL_ttf.h>

#include "engine/base/log.h"
#include "engine/base/resources.h"

namespace engine {

// A file holds one face for each region.
enum Region { Korean = 1, Simplified = 2, TraditionalChinese = 3 };
static bool traditional = false;

static TTF_Font* Open(Font font, Region region) {
  static constexpr const char* files[2][3] = {{"NotoSansCJK-Medium", "NotoSansCJK-Regular", "NotoSansCJK-Bold"},
                                              {"NotoSerifCJK-Black", "NotoSerifCJK-Bold", "NotoSerifCJK-Regular"}};
  if (!TTF_WasInit()) TTF_Init();
  for (const char* file : files[int(font)]) {
    const auto shipped = Resources::Find(std::string("Fonts/") + file, Resources::Kind::Font);
    const std::string path = shipped ? shipped->string() : fmt::format("/usr/share/fonts/opentype/noto/{}.ttc", file);
    if (TTF_Font* opened = TTF_OpenFontIndex(path.c_str(), 24, region)) {
      TTF_SetFontHinting(opened, TTF_HINTING_LIGHT);
      return opened;
    }
  }
  Log::Error("No font {}: text stays invisible", files[int(font)][0]);
  return nullptr;
}

static TTF_Font* Face(Font font, int pixels, uint32_t code) {
  struct Slot {
    TTF_Font* font = nullptr;
    bool tried = false;
    int pixels = 0;
  };
  static std::array<std::array<Slot, 4>, 2> slots;
  const Region region = code & Fonts::Narrow ? Korean : traditional ? TraditionalChinese : Simplified;
  Slot& slot = slots[size_t(font)][region];
  if (!std::exchange(slot.tried, true)) slot.font = Open(font, region);
  if (slot.font && std::exchange(slot.pixels, pixels) != pixels) TTF_SetFontSize(slot.font, pixels);
  return slot.font;
}

static uint64_t GlyphKey(Font font, int pixels, int outline, uint32_t code) {
  return uint64_t(code) << 32 | uint64_t(pixels & 0xFFFF) << 8 | uint64_t(outline & 0x7F) << 1 | uint64_t(font);
}

bool Fonts::Has(Font font, uint32_t code) {
  TTF_Font* face = Face(font, 24, code);
  return !face || TTF_GlyphIsProvided32(face, code);
}

int Fonts::Advance(Font font, int pixels, uint32_t code) {
  static std::unordered_map<uint64_t, int> known;
  const auto [entry, isNew] = known.try_emplace(GlyphKey(font, pixels, traditional, code), 0);
  if (!isNew) return entry->second;
  TTF_Font* face = Face(font, pixels, code);
  if (!face || TTF_GlyphMetrics32(face, code & ~Narrow, nullptr, nullptr, nullptr, nullptr, &entry->second) != 0)
    entry->second = code < 0x2E80 ? pixels / 2 : pixels;
  return entry->second;
}

static Glyph Render(TTF_Font* face, int outline, uint32_t code) {
  int left = 0;
  const int ascent = TTF_FontAscent(face);
  TTF_SetFontOutline(face, outline);
  TTF_GlyphMetrics32(face, code, &left, nullptr, nullptr, nullptr, nullptr);
  SDL_Surface* surface = TTF_RenderGlyph32_Blended(face, code, {255, 255, 255, 255});
  TTF_SetFontOutline(face, 0);
  if (!surface) return {};

  const int width = surface->w, height = surface->h;
  std::vector<uint32_t> pixels;
  int top = height, bottom = 0;
  for (int y = 0; y < height; ++y) {
    const auto* row = reinterpret_cast<const uint32_t*>(static_cast<uint8_t*>(surface->pixels) + y * surface->pitch);
    for (int x = 0; x < width; ++x) {
      const uint32_t alpha = row[x] >> 24;
      pixels.push_back(alpha * 0x01010101u);
      if (alpha) {
        top = std::min(top, y);
        bottom = y + 1;
      }
    }
  }
  SDL_FreeSurface(surface);
  if (top >= bottom) return {};
  const auto rows = std::span(pixels).subspan(size_t(top) * size_t(width), size_t(bottom - top) * size_t(width));
  // The surface begins at the pen, or at ink left of it; its baseline lies at the ascent. An outline moves both.
  const float x = float(std::min(left, 0) - outline), baseline = float(ascent + outline);
  return {Atlas::Put(width, bottom - top, rows),
          {x, baseline - float(bottom), x + float(width), baseline - float(top)}};
}

Glyph Fonts::Draw(Font font, int pixels, int outline, uint32_t code) {
  static std::unordered_map<uint64_t, Glyph> drawn;
  static uint32_t revision = 0;
  if (std::exchange(revision, Atlas::Revision()) != Atlas::Revision()) drawn.clear();
  const auto [entry, isNew] = drawn.try_emplace(GlyphKey(font, pixels, outline, code));
  if (isNew)
    if (TTF_Font* face = Face(font, pixels, code)) entry->second = Render(face, outline, code & ~Narrow);
  return entry->second;
}

void Fonts::SetTraditional(bool wanted) {
  if (std::exchange(traditional, wanted) != wanted) Atlas::Reset(Atlas::PixelsPerUnit());
}

}  // namespace engine
