#include "engine/draw/atlas_store.h"

#include <stb/stb_rect_pack.h>

#include "engine/draw/gl.h"

namespace engine {

// Smaller copies of each picture keep shrunk sprites and far letters smooth. Places start at multiples of 4 pixels
// and keep 4 apart, so that each picture has its own texels in all of them.
static constexpr int Levels = 3;
static constexpr int Gap = 4;

namespace {

struct Page {
  std::vector<stbrp_node> nodes = std::vector<stbrp_node>(Atlas::Size / Gap);
  stbrp_context packer;
};

struct Upload {
  int layer, level, x, y, width, height;
  std::vector<uint32_t> pixels;
};

}  // namespace

static std::vector<std::unique_ptr<Page>> pages;
static std::vector<Upload> uploads;
static uint32_t revision = 1;
static float pixelsPerUnit = 1;
static unsigned texture = 0;
static int textureLayers = 0;

uint32_t Atlas::Revision() { return revision; }
float Atlas::PixelsPerUnit() { return pixelsPerUnit; }

void Atlas::Reset(float scale) {
  pixelsPerUnit = scale;
  pages.clear();
  uploads.clear();
  ++revision;
}

void Atlas::Tidy() {
  // Layers of 21 MB. At one pixel a unit, all screens and three battles fill three of them. At four times the pixels of
  // a common monitor, a round of the home base's screens needs more than eight.
  const float most = pixelsPerUnit > 2.5f ? 12 : 8;
  const size_t usual = size_t(std::clamp(4 * pixelsPerUnit * pixelsPerUnit, 4.0f, most));
  static size_t needed = 0;
  static int frames = 0;
  ++frames;
  if (pages.size() <= std::max(usual, needed)) return;
  // An atlas that is full again within 300 frames may grow to twice its size: the scene needs it.
  needed = frames < 300 ? pages.size() * 2 : 0;
  frames = 0;
  Reset(pixelsPerUnit);
}

static std::pair<int, stbrp_rect> FindRoom(int width, int height) {
  stbrp_rect rect{.w = stbrp_coord((width + Gap - 1) / Gap + 2), .h = stbrp_coord((height + Gap - 1) / Gap + 2)};
  for (size_t i = 0;; ++i) {
    if (i == pages.size()) {
      Page& page = *pages.emplace_back(std::make_unique<Page>());
      stbrp_init_target(&page.packer, Atlas::Size / Gap, Atlas::Size / Gap, page.nodes.data(), int(page.nodes.size()));
    }
    if (stbrp_pack_rects(&pages[i]->packer, &rect, 1)) return {int(i), rect};
  }
}

// The next smaller copy: each pixel is the mean of four.
static Upload Halved(const Upload& from) {
  Upload half{from.layer, from.level + 1, from.x / 2, from.y / 2, from.width / 2, from.height / 2, {}};
  half.pixels.resize(size_t(half.width) * half.height);
  uint32_t* to = half.pixels.data();
  for (int y = 0; y < half.height; ++y) {
    const uint32_t *above = &from.pixels[size_t(y) * 2 * from.width], *below = above + from.width;
    for (int x = 0; x < half.width; ++x, above += 2, below += 2) {
      // Two of the four bytes at a time, which leaves room for their sum.
      constexpr uint32_t Two = 0x00FF00FF, Round = 0x00020002;
      const auto mean = [&](int shift) {
        const auto part = [&](uint32_t pixel) { return pixel >> shift & Two; };
        return (part(above[0]) + part(above[1]) + part(below[0]) + part(below[1]) + Round) >> 2 & Two;
      };
      *to++ = mean(0) | mean(8) << 8;
    }
  }
  return half;
}

AtlasPlace Atlas::Put(int width, int height, const uint32_t* pixels, int stride) {
  if (width <= 0 || height <= 0 || width > Size - 3 * Gap || height > Size - 3 * Gap)
    throw std::runtime_error(fmt::format("a picture of {} x {} does not fit into the atlas", width, height));
  const auto [layer, room] = FindRoom(width, height);
  Upload level{layer, 0, room.x * Gap, room.y * Gap, room.w * Gap, room.h * Gap, {}};
  level.pixels.reserve(size_t(level.width) * level.height);
  for (int y = 0; y < level.height; ++y) {
    const uint32_t* row = pixels + ptrdiff_t(std::clamp(y - Gap, 0, height - 1)) * stride;
    level.pixels.insert(level.pixels.end(), Gap, row[0]);
    level.pixels.insert(level.pixels.end(), row, row + width);
    level.pixels.insert(level.pixels.end(), size_t(level.width - Gap - width), row[width - 1]);
  }
  const float left = float(level.x + Gap), top = float(level.y + Gap);
  const AtlasPlace place{layer, {left / Size, (top + float(height)) / Size, (left + float(width)) / Size, top / Size}};
  uploads.push_back(std::move(level));
  for (int i = 1; i < Levels; ++i) uploads.push_back(Halved(uploads.back()));
  return place;
}

AtlasPlace Atlas::White() {
  static AtlasPlace place;
  static uint32_t madeFor = 0;
  if (madeFor != revision) {
    constexpr uint32_t pixel = 0xFFFFFFFF;
    place = Put(1, 1, &pixel, 1);
    // The corners all take the middle of the spot, so that none reaches its edge.
    place.part.left = place.part.right = (place.part.left + place.part.right) / 2;
    place.part.bottom = place.part.top = (place.part.bottom + place.part.top) / 2;
    madeFor = revision;
  }
  return place;
}

// A texture array keeps its number of layers: more of them mean a new one, into which the old layers are copied.
static void Grow(int layers) {
  unsigned grown;
  glGenTextures(1, &grown);
  glBindTexture(GL_TEXTURE_2D_ARRAY, grown);
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, Levels, GL_RGBA8, Atlas::Size, Atlas::Size, layers);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  if (texture) {
    GLint before;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
    unsigned reader;
    glGenFramebuffers(1, &reader);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, reader);
    for (int layer = 0; layer < textureLayers; ++layer)
      for (int level = 0; level < Levels; ++level) {
        glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, texture, level, layer);
        glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, layer, 0, 0, Atlas::Size >> level, Atlas::Size >> level);
      }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, GLuint(before));
    glDeleteFramebuffers(1, &reader);
    glDeleteTextures(1, &texture);
  }
  texture = grown;
  textureLayers = layers;
}

unsigned Atlas::TextureId() {
  if (textureLayers < int(pages.size()) || !texture) Grow(std::max<int>(1, int(pages.size())));
  if (!uploads.empty()) {
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
    for (const Upload& u : uploads)
      glTexSubImage3D(GL_TEXTURE_2D_ARRAY, u.level, u.x, u.y, u.layer, u.width, u.height, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                      u.pixels.data());
    uploads.clear();
  }
  return texture;
}

void Atlas::FreeTexture() {
  if (texture) glDeleteTextures(1, &texture);
  texture = 0;
  textureLayers = 0;
  Reset(pixelsPerUnit);
}

}  // namespace engine
