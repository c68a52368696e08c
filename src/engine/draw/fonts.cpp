#include "engine/draw/fonts.h"

#include <SDL_ttf.h>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/base/strings.h"

namespace engine {

// The files of Chinese letters hold one face for each region. European is a file of its own for what they lack: most
// letters with accents, and all of other alphabets.
enum Region { European = 0, Korean = 1, Simplified = 2, TraditionalChinese = 3 };
static bool traditional = false;

// A font that comes with the game, else one of the system's. Those lie below the folders in which programs share data.
static std::string_view Load(const std::filesystem::path& file) {
  if (const auto shipped = Resources::Find("Fonts/" + file.stem().string(), Resources::Kind::Font))
    return Files::Map(*shipped);
  const char* folders = std::getenv("XDG_DATA_DIRS");
  for (const std::string_view folder : Split(folders && *folders ? folders : "/usr/local/share:/usr/share", ":"))
    if (const std::string_view bytes = Files::Map(std::filesystem::path(folder) / "fonts" / file); !bytes.empty())
      return bytes;
  return {};
}

static TTF_Font* Open(Font font, Region region) {
  // The files of Chinese letters, and those of all others. The first file that exists counts.
  static const std::vector<std::filesystem::path> files[2][2] = {
      {{"opentype/noto/NotoSansCJK-Medium.ttc", "opentype/noto/NotoSansCJK-Regular.ttc",
        "opentype/noto/NotoSansCJK-Bold.ttc"},
       {"truetype/dejavu/DejaVuSans.ttf"}},
      {{"opentype/noto/NotoSerifCJK-Black.ttc", "opentype/noto/NotoSerifCJK-Bold.ttc",
        "opentype/noto/NotoSerifCJK-Regular.ttc"},
       {"truetype/dejavu/DejaVuSerif-Bold.ttf"}}};
  if (!TTF_WasInit()) TTF_Init();
  for (const auto& file : files[int(font)][region == European]) {
    // From memory: SDL would go back to the file, and the system, for each letter.
    const std::string_view bytes = Load(file);
    if (bytes.empty()) continue;
    if (TTF_Font* opened = TTF_OpenFontIndexRW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1, 24, region)) {
      TTF_SetFontHinting(opened, TTF_HINTING_LIGHT);
      return opened;
    }
  }
  Log::Error("No font {}: its letters stay invisible", files[int(font)][region == European][0].stem().string());
  return nullptr;
}

static TTF_Font* Face(Font font, Region region, int pixels) {
  struct Slot {
    TTF_Font* font = nullptr;
    int pixels = 0;
  };
  static std::array<std::array<Slot, 2>, 4> slots;
  static std::array<bool, 4> tried{};
  // Both at once: a screen that shows the first title has enough to do.
  if (!std::exchange(tried[region], true))
    for (const Font each : {Font::Text, Font::Title}) slots[region][size_t(each)].font = Open(each, region);
  Slot& slot = slots[region][size_t(font)];
  if (slot.font && std::exchange(slot.pixels, pixels) != pixels) TTF_SetFontSize(slot.font, pixels);
  return slot.font;
}

// The font and the code with which a character is drawn.
struct LetterSource {
  TTF_Font* face = nullptr;  // null: nothing is drawn
  uint32_t code = 0;
};
static LetterSource SourceOf(Font font, int pixels, uint32_t marked) {
  constexpr uint32_t Substitute = 0xFFFD;
  const uint32_t code = marked & ~Fonts::Narrow;
  const Region region = marked & Fonts::Narrow ? Korean : traditional ? TraditionalChinese : Simplified;
  TTF_Font* own = Face(font, region, pixels);
  const bool isAccent = code >= 0x300 && code < 0x370;  // for the letter before it; the Chinese fonts set it too late
  if (own && !isAccent && TTF_GlyphIsProvided32(own, code)) return {own, code};
  // The titles' font has fewer signs than the texts'.
  for (const Font other : {font, Font::Text})
    if (TTF_Font* face = Face(other, European, pixels); face && TTF_GlyphIsProvided32(face, code)) return {face, code};
  return {Face(font, European, pixels), Substitute};
}

static uint64_t GlyphKey(Font font, int pixels, int outline, uint32_t code) {
  return uint64_t(code) << 32 | uint64_t(pixels & 0xFFFF) << 8 | uint64_t(outline & 0x7F) << 1 | uint64_t(font);
}

int Fonts::Advance(Font font, int pixels, uint32_t code) {
  static std::unordered_map<uint64_t, int> known;
  const auto [entry, isNew] = known.try_emplace(GlyphKey(font, pixels, traditional, code), 0);
  if (!isNew) return entry->second;
  if (const LetterSource source = SourceOf(font, pixels, code); source.face)
    TTF_GlyphMetrics32(source.face, source.code, nullptr, nullptr, nullptr, nullptr, &entry->second);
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
  // The surface begins at the pen, or at ink left of it; its baseline lies at the ascent. An outline moves both.
  const float x = float(std::min(left, 0) - outline), baseline = float(ascent + outline);
  return {Atlas::Put(width, bottom - top, pixels.data() + ptrdiff_t(top) * width, width),
          {x, baseline - float(bottom), x + float(width), baseline - float(top)}};
}

Glyph Fonts::Draw(Font font, int pixels, int outline, uint32_t code) {
  static std::unordered_map<uint64_t, Glyph> drawn;
  static uint32_t revision = 0;
  if (std::exchange(revision, Atlas::Revision()) != Atlas::Revision()) drawn.clear();
  const auto [entry, isNew] = drawn.try_emplace(GlyphKey(font, pixels, outline, code));
  if (isNew)
    if (const LetterSource source = SourceOf(font, pixels, code); source.face)
      entry->second = Render(source.face, outline, source.code);
  return entry->second;
}

void Fonts::SetTraditional(bool wanted) {
  if (std::exchange(traditional, wanted) != wanted) Atlas::Reset(Atlas::PixelsPerUnit());
  Face(Font::Text, traditional ? TraditionalChinese : Simplified, 24);  // the files open before the first frame
}

}  // namespace engine
