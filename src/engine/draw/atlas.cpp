/*
 * Turns picture files and SVG text into bitmaps, textures and sprites in the atlas. ReadPicture
 * decodes PNG directly and the rest through SDL_image, with drawings scaled first; alpha is
 * multiplied in before pixels go to OpenGL or the atlas. Textures keep their pixels until Id first
 * needs them on the graphics card. Sprites are listed once by file name, read and measured when
 * first found, and drawn by ImageOf whenever the atlas revision differs from the one they were
 * drawn for.
 */
#include "engine/draw/atlas.h"

#include <SDL_image.h>
#include <png.h>

#include <charconv>
#include <map>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/draw/atlas_store.h"
#include "engine/draw/gl.h"

namespace engine {

// The value of an attribute of the svg element; empty when it has none.
static std::string_view SvgAttribute(std::string_view svg, std::string_view name) {
  const size_t start = svg.find("<svg");
  if (start == svg.npos) return {};
  const std::string_view tag = svg.substr(start, svg.find('>', start) - start);
  for (size_t at = tag.find(name); at != tag.npos; at = tag.find(name, at + 1)) {
    const size_t quote = at + name.size() + 1;
    // Takes whole names only: a search for "width" passes over "stroke-width", where a hyphen
    // stands before it. The equals sign must follow directly, and the value ends at the same kind
    // of quote that opened it.
    if (!std::isspace(uint8_t(tag[at - 1])) || quote >= tag.size() || tag[quote - 1] != '=') continue;
    const std::string_view value = tag.substr(quote + 1);
    return value.substr(0, value.find(tag[quote]));
  }
  return {};
}

// Skips whatever does not begin a number, so commas, spaces and units all separate: "0,0 64 32px"
// gives 0, 0, 64 and 32.
static std::vector<float> Numbers(std::string_view text) {
  std::vector<float> numbers;
  for (const char *at = text.data(), *end = at + text.size(); at < end;) {
    float number;
    const auto [next, error] = std::from_chars(at, end, number);
    if (error == std::errc()) numbers.push_back(number);
    at = error == std::errc() ? next : at + 1;
  }
  return numbers;
}

// The width and height count if both are there, otherwise the last two of the four numbers in the
// viewBox; zero when neither helps. Units are ignored.
static Vec2 SvgSize(std::string_view svg) {
  const std::vector<float> width = Numbers(SvgAttribute(svg, "width")), height = Numbers(SvgAttribute(svg, "height")),
                           box = Numbers(SvgAttribute(svg, "viewBox"));
  if (!width.empty() && !height.empty()) return {width[0], height[0]};
  return box.size() == 4 ? Vec2(box[2], box[3]) : Vec2(0);
}

static bool IsPng(std::string_view bytes) { return bytes.starts_with("\x89PNG"); }

// The size of a sprite in interface units.
static Vec2 SpriteSize(std::string_view picture) {
  // The sides stand at bytes 16 and 20, highest byte first. A PNG has two pixels to a unit: 200 by
  // 100 pixels make a sprite of 100 by 50.
  if (!IsPng(picture) || picture.size() < 24) return SvgSize(picture);
  const auto pixels = [&](size_t at) {
    return float(uint8_t(picture[at + 2]) << 8 | uint8_t(picture[at + 3]));  // its header's sides have four bytes
  };
  return Vec2(pixels(16), pixels(20)) / 2.0f;
}

// Reads straight into the bitmap: by way of an SDL surface a portrait takes up to twice as long.
static Bitmap ReadPng(std::string_view bytes) {
  constexpr uint32_t LongestSide = 8192;
  png_image image{.version = PNG_IMAGE_VERSION};
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return {};
  // Checked before the memory is allocated, as the header alone could ask for gigabytes. Leaving
  // between begin and finish needs png_image_free; png_image_finish_read frees by itself, even
  // when it fails.
  if (std::max(image.width, image.height) > LongestSide) {
    png_image_free(&image);
    return {};
  }
  image.format = PNG_FORMAT_RGBA;
  // Not cleared before: touching fresh memory takes as long as reading a picture into it.
  const std::shared_ptr<uint32_t[]> pixels(new uint32_t[size_t(image.width) * image.height]);
  const Bitmap picture{int(image.width), int(image.height), pixels};
  if (!png_image_finish_read(&image, nullptr, pixels.get(), 0, nullptr)) return {};
  return picture;
}

// Looks at the beginning only, so the svg element has to start there and give its size.
static bool IsDrawing(std::string_view bytes) { return SvgSize(bytes.substr(0, 4096)).x > 0; }

// The drawing at another scale. It fills whole pixels in both directions: in its own shape it would leave the last
// column or row half empty, and a sprite that is stretched over the screen would show that as a gap.
static std::string Scaled(std::string_view svg, float scale) {
  // Rounded up: 10.3 by 20 units at scale 2 would be 20.6 by 40 pixels and become 21 by 40.
  const Vec2 size = SvgSize(svg), pixels = glm::ceil(size * scale);
  std::string more = fmt::format(R"( width="{}" height="{}" preserveAspectRatio="none")", pixels.x, pixels.y);
  // Without a viewBox a larger width would only add empty space around a drawing of the old size.
  if (SvgAttribute(svg, "viewBox").empty()) more += fmt::format(R"( viewBox="0 0 {} {}")", size.x, size.y);
  size_t end = std::min(svg.find('>', svg.find("<svg")), svg.size());
  // An element that closes itself takes the new attributes before its slash.
  if (svg[end - 1] == '/') --end;
  return std::string(svg).insert(end, more);  // of two attributes with one name, the last one counts
}

Bitmap ReadPicture(std::string_view bytes, float scale) {
  if (IsPng(bytes)) return ReadPng(bytes);
  // Declared out here because bytes may point into it until the picture is decoded. The scale
  // matters to drawings only; other pictures keep their pixels.
  const std::string drawing = IsDrawing(bytes) ? Scaled(bytes, scale) : "";
  if (!drawing.empty()) bytes = drawing;
  SDL_Surface* read = IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1);
  if (read && read->format->format != SDL_PIXELFORMAT_RGBA32)
    SDL_FreeSurface(std::exchange(read, SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0)));
  if (!read) return {};
  const std::shared_ptr<SDL_Surface> surface(read, SDL_FreeSurface);
  // Rows of four-byte pixels have no padding.
  return {read->w, read->h, std::shared_ptr<uint32_t[]>(surface, static_cast<uint32_t*>(read->pixels))};
}

// Scales each colour by its alpha, so that filtering at an edge mixes in no colour from clear
// pixels. A value of 200 at alpha 128 becomes (25600 + 127) / 255 = 100. To be done once per
// picture: a second time would darken it.
void Bitmap::MultiplyAlpha() {
  for (uint32_t& pixel : All()) {
    const uint32_t alpha = pixel >> 24;
    if (alpha == 255) continue;
    const auto part = [&](int shift) { return ((pixel >> shift & 0xFF) * alpha + 127) / 255 << shift; };
    pixel = alpha == 0 ? 0 : part(0) | part(8) | part(16) | alpha << 24;
  }
}

// Textures.

std::shared_ptr<Texture> Texture::Load(std::string_view path) {
  // Holds no texture alive. Failures are not remembered, so a missing or damaged picture is looked
  // for again at the next call.
  static std::map<std::string, std::weak_ptr<Texture>, std::less<>> shown;
  const auto found = shown.find(path);
  if (found != shown.end())
    if (std::shared_ptr<Texture> texture = found->second.lock()) return texture;
  const std::optional<std::string> bytes = Resources::Picture(path);
  std::shared_ptr<Texture> texture = bytes ? FromFile(*bytes) : nullptr;
  if (bytes && !texture) Log::Error("{}: damaged picture", path);
  if (texture) shown[std::string(path)] = texture;
  return texture;
}

std::shared_ptr<Texture> Texture::Preload(std::string_view path) {
  std::shared_ptr<Texture> texture = Load(path);
  // Uploads now instead of at the first drawing; before OpenGL is ready, that is left to the first
  // Id.
  if (texture && gl::ready) texture->Id();
  return texture;
}

std::shared_ptr<Texture> Texture::FromFile(std::string_view bytes) {
  return FromPixels(ReadPicture(bytes, Atlas::PixelsPerUnit()));
}

std::shared_ptr<Texture> Texture::FromPixels(Bitmap picture) {
  if (!picture.pixels) return nullptr;
  picture.MultiplyAlpha();
  std::shared_ptr<Texture> texture(new Texture);
  texture->mWidth = picture.width;
  texture->mHeight = picture.height;
  texture->mPixels = std::move(picture.pixels);
  return texture;
}

std::shared_ptr<Texture> Texture::Target(int width, int height) {
  std::shared_ptr<Texture> texture(new Texture);
  // OpenGL refuses storage with a side of 0.
  texture->mWidth = std::max(width, 1);
  texture->mHeight = std::max(height, 1);
  texture->mTarget = true;
  return texture;
}

Texture::~Texture() {
  // The number means something in its own context only; in a later one it could belong to another
  // texture.
  if (mId && gl::ready && mContext == gl::context) glDeleteTextures(1, &mId);
}

unsigned Texture::Id(bool repeated) {
  // Comes first, because Upload sets mRepeated to what a new texture has; the exchange then sees
  // whether the wrapping must change.
  if (mContext != gl::context) Upload();
  if (std::exchange(mRepeated, repeated) != repeated) {
    glBindTexture(GL_TEXTURE_2D_ARRAY, mId);
    for (const GLenum way : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
      glTexParameteri(GL_TEXTURE_2D_ARRAY, way, repeated ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  }
  return mId;
}

void Texture::Upload() {
  // Counts the mipmaps down to a single pixel: a longest side of 256 needs 9. A target has just
  // one level and therefore a filter without mipmaps.
  int levels = 1;
  while (!mTarget && std::max(mWidth, mHeight) >> levels) ++levels;
  glGenTextures(1, &mId);
  mContext = gl::context;
  glBindTexture(GL_TEXTURE_2D_ARRAY, mId);
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, levels, GL_RGBA8, mWidth, mHeight, 1);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, mTarget ? GL_LINEAR : GL_LINEAR_MIPMAP_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  mRepeated = true;  // as GL begins
  // A target has no pixels; its storage is left for drawing into.
  if (!mPixels) return;
  glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, 0, mWidth, mHeight, 1, GL_RGBA, GL_UNSIGNED_BYTE, mPixels.get());
  glGenerateMipmap(GL_TEXTURE_2D_ARRAY);
  mPixels = nullptr;
}

// Sprites.

namespace {

// An empty picture means not read yet. The image is current while drawnFor equals
// Atlas::Revision().
struct Entry : AtlasSprite {
  std::string path;     // of its file, as Resources takes it; empty for one made from code
  std::string picture;  // the content of the file, read when first shown
  SpriteImage image;
  uint32_t drawnFor = 0;  // the atlas revision of `image`
};

}  // namespace

static std::map<std::string, std::unique_ptr<Entry>, std::less<>>& Entries() {
  static std::map<std::string, std::unique_ptr<Entry>, std::less<>> entries = [] {
    std::map<std::string, std::unique_ptr<Entry>, std::less<>> found;
    for (const std::string& path : Resources::List("Sprites", Resources::Kind::Picture)) {
      auto entry = std::make_unique<Entry>();
      // "Sprites/Units/archer" is found as "archer", so names must be unique across folders; the
      // first one listed wins.
      entry->name = path.substr(path.rfind('/') + 1);
      entry->path = path;
      const auto [other, added] = found.try_emplace(entry->name, std::move(entry));
      if (!added) Log::Error("{}: another sprite has this name, {}", path, other->second->path);
    }
    return found;
  }();
  return entries;
}

static void Measure(Entry& entry) {
  entry.size = SpriteSize(entry.picture);
  const auto sides = [&](std::string_view attribute) {
    const std::vector<float> n = Numbers(SvgAttribute(entry.picture, attribute));
    // Anything but exactly four numbers counts as no border or margin.
    return n.size() == 4 ? Vec4(n[0], n[1], n[2], n[3]) : Vec4(0);
  };
  entry.border = sides("data-border");
  entry.margin = sides("data-margin");
  if (entry.size.x <= 0 || entry.size.y <= 0)
    Log::Error("{}: this sprite has no width and height", entry.path.empty() ? entry.name : entry.path);
}

const AtlasSprite* Sprites::Find(std::string_view name) {
  if (name.empty()) return nullptr;
  auto& entries = Entries();
  const auto found = entries.find(name);
  if (found == entries.end()) {
    // Warns once per name, as a sprite may be asked for in every frame.
    static std::map<std::string, bool, std::less<>> missed;
    if (!missed.contains(name)) {
      missed[std::string(name)] = true;
      Log::Warning("no sprite \"{}\"", name);
    }
    return nullptr;
  }
  Entry& entry = *found->second;
  if (entry.picture.empty()) {
    const auto file = Resources::Find(entry.path, Resources::Kind::Picture);
    // An unreadable file becomes an empty drawing: it has no size, which Measure logs, and as the
    // text is not empty the file is not read again.
    entry.picture = (file ? Files::Read(*file) : std::nullopt).value_or("<svg/>");
    Measure(entry);
  }
  return &entry;
}

// Neither reads the file nor warns, unlike Find.
bool Sprites::Has(std::string_view name) { return Entries().contains(name); }

std::vector<std::string> Sprites::Names() {
  std::vector<std::string> names;
  for (const auto& [name, entry] : Entries()) names.push_back(name);
  return names;
}

const AtlasSprite& Sprites::Add(std::string name, std::string svg) {
  // A known name is rewritten in place, so pointers from Find stay valid and see the new drawing.
  std::unique_ptr<Entry>& entry = Entries()[name];
  if (!entry) entry = std::make_unique<Entry>();
  entry->name = std::move(name);
  entry->picture = std::move(svg);
  // Parts the old image from the revision it was drawn for, so that ImageOf draws the new content.
  entry->drawnFor = 0;
  Measure(*entry);
  return *entry;
}

// The smallest part of a picture that holds everything visible, in pixels from the upper left: left, top, right,
// bottom.
static std::array<int, 4> Visible(const Bitmap& picture) {
  // Right and bottom are exclusive: with pixels 2 to 5 visible in a row of 8, left is 2 and right
  // is 6. A picture without visible pixels keeps left at its width and right at 0, which Draw
  // takes as empty.
  std::array<int, 4> part{picture.width, picture.height, 0, 0};
  const auto clear = [](uint32_t pixel) { return pixel >> 24 == 0; };
  for (int y = 0; y < picture.height; ++y) {
    const std::span<const uint32_t> row = picture.All().subspan(size_t(y) * picture.width, size_t(picture.width));
    const int left = int(std::ranges::find_if_not(row, clear) - row.begin());
    if (left == picture.width) continue;
    const int right = int(std::find_if_not(row.rbegin(), row.rend(), clear).base() - row.begin());
    part = {std::min(part[0], left), std::min(part[1], y), std::max(part[2], right), y + 1};
  }
  return part;
}

static SpriteImage Draw(const Entry& entry) {
  // Lowers the scale until the longer side fits the atlas with 16 pixels to spare: were its size
  // 1024, a sprite 2016 units wide would be drawn at 1008 / 2016 = 0.5 at most.
  const float largest = float(Atlas::Size - 16) / std::max({entry.size.x, entry.size.y, 1.0f});
  const float scale = std::min(Atlas::PixelsPerUnit(), largest);
  Bitmap picture = entry.size.x > 0 ? ReadPicture(entry.picture, scale) : Bitmap();
  if (!picture.pixels) {
    Log::Error("{}: this sprite cannot be drawn", entry.path.empty() ? entry.name : entry.path);
    return {};
  }
  picture.MultiplyAlpha();
  const auto [left, top, right, bottom] = Visible(picture);
  if (left >= right) return {};
  // Only the visible part goes into the atlas; the full width is passed along as the distance
  // between rows.
  const uint32_t* first = picture.pixels.get() + ptrdiff_t(top) * picture.width + left;
  // The picture has whole pixels, the sprite's size need not.
  const Vec2 unit = entry.size / Vec2(picture.width, picture.height);
  const float height = float(picture.height);
  // Bitmap rows count from the top, sprite units from the bottom: of 40 rows with 5 to 30 visible,
  // the image spans 10 to 35 pixels in height, times the unit.
  return {
      Atlas::Put(right - left, bottom - top, first, picture.width),
      {float(left) * unit.x, (height - float(bottom)) * unit.y, float(right) * unit.x, (height - float(top)) * unit.y}};
}

const SpriteImage& ImageOf(const AtlasSprite& sprite) {
  // The sprite must come from Find or Add, as its name is looked up without a check.
  Entry& entry = *Entries().find(sprite.name)->second;
  if (entry.drawnFor != Atlas::Revision()) {
    // Noted before drawing, so a sprite that cannot be drawn is logged once per revision and not
    // at every call.
    entry.drawnFor = Atlas::Revision();
    entry.image = Draw(entry);
  }
  return entry.image;
}

}  // namespace engine
