/*
 * Builds the flat corners that a Drawing keeps, and the runs that tell which texture and material
 * each stretch of them uses. A Put makes a Painter, which splits the place into pieces by the
 * Look's mode, maps each piece to corners, cuts it to the filled share and appends it. Close has
 * to follow, since it assigns the new corners to a run. Clear comes before rebuilding and notes
 * the atlas revision, which Stale compares.
 */
#include "engine/draw/drawing.h"

#include "engine/draw/shape.h"

namespace engine {

void SetCorners(std::span<Corner> corners, const AtlasPlace& picture, Rect at) {
  const Rect& uv = picture.part;
  const uint8_t layer = uint8_t(picture.layer);
  corners[0] = {.at = {at.left, at.bottom, 0}, .uv = {uv.left, uv.bottom}, .colour = ~0u, .layer = layer};
  corners[1] = {.at = {at.right, at.bottom, 0}, .uv = {uv.right, uv.bottom}, .colour = ~0u, .layer = layer};
  corners[2] = {.at = {at.right, at.top, 0}, .uv = {uv.right, uv.top}, .colour = ~0u, .layer = layer};
  corners[3] = {.at = {at.left, at.top, 0}, .uv = {uv.left, uv.top}, .colour = ~0u, .layer = layer};
}

// Mixes byte by byte, so that no channel spills into the next. The 0.5 rounds to the nearest: half
// way between 0 and 255 lies 128.
static uint32_t Between(uint32_t a, uint32_t b, float t) {
  uint32_t mixed = 0;
  for (int shift = 0; shift < 32; shift += 8)
    mixed |= uint32_t(Lerp(float(a >> shift & 0xFF), float(b >> shift & 0xFF), t) + 0.5f) << shift;
  return mixed;
}

// Keeps the side where the dot product of corner and normal is at most `limit`, adding a corner
// where an edge crosses the line. With outA = -1 and outB = 3, t is 0.25. A corner exactly on the
// line is kept once, as a crossing needs strictly opposite signs. Corners beyond 16 are dropped.
void Shape::Cut(float nx, float ny, float limit) {
  std::array<Corner, 16> kept;
  int keptCount = 0;
  for (int i = 0; i < count; ++i) {
    const Corner &a = corners[i], &b = corners[(i + 1) % count];
    const float outA = a.at.x * nx + a.at.y * ny - limit, outB = b.at.x * nx + b.at.y * ny - limit;
    if (outA <= 0 && keptCount < 16) kept[keptCount++] = a;
    if ((outA < 0 && outB > 0) || (outA > 0 && outB < 0)) {
      const float t = outA / (outA - outB);
      Corner cut = a;
      cut.at = Lerp(a.at, b.at, t);
      cut.uv = Lerp(a.uv, b.uv, t);
      if (a.colour != b.colour) cut.colour = Between(a.colour, b.colour, t);
      if (keptCount < 16) kept[keptCount++] = cut;
    }
  }
  corners = kept;
  count = keptCount;
}

// Fans out from corner 0, two triangles to a shape, which suits convex outlines only. Five corners
// give 0 1 2 3 and 0 3 4 4; fewer than three give nothing.
void Shape::AppendTo(std::vector<Corner>& list) const {
  for (int i = 1; i + 1 < count; i += 2)
    list.insert(list.end(), {corners[0], corners[i], corners[i + 1], corners[std::min(i + 2, count - 1)]});
}

void Drawing::Clear() {
  mCorners.clear();
  mRuns.clear();
  mMaterial = nullptr;
  mAtlasRevision = Atlas::Revision();
}

bool Drawing::Stale() const { return mAtlasRevision != Atlas::Revision(); }

void Drawing::Use(const Material* material) { mMaterial = material; }

// The span points into mCorners, so it holds only until corners are added again.
std::span<Corner> Drawing::Add(int shapes, const std::shared_ptr<Texture>& texture) {
  const size_t first = mCorners.size();
  mCorners.resize(first + size_t(shapes) * 4);
  Close(texture);
  return std::span(mCorners).subspan(first);
}

// A run starts where the one before it ends. Two atlas shapes and then a textured one give the
// ends 8 and 12.
void Drawing::Close(const std::shared_ptr<Texture>& texture) {
  if (mRuns.empty() || mRuns.back().texture != texture || mRuns.back().material != mMaterial)
    mRuns.push_back({texture, mMaterial, 0});
  mRuns.back().end = int(mCorners.size());
}

namespace {

// Puts the parts of one picture where its Look wants them.
class Painter {
 public:
  Painter(std::vector<Corner>& corners, Rect place, const Look& look, AtlasPlace source, Vec2 size, Rect part)
      : mCorners(corners), mPlace(place), mLook(look), mSource(source), mSize(size), mPart(part) {}

  void Plain() { Piece({0, 0, mSize.x, mSize.y}, mPlace); }

  void Sliced(Vec4 border) {
    // Borders keep their size as long as the place has room for both.
    const float across = std::min(1.0f, mPlace.Width() / std::max(border.x + border.z, 1e-6f));
    // Borders of 10 and 10 in a place 15 high shrink by 0.75 to 7.5 each; the middle is left
    // without height and Piece skips it. The 1e-6 avoids dividing by zero when there are no
    // borders.
    const float up = std::min(1.0f, mPlace.Height() / std::max(border.y + border.w, 1e-6f));
    const float fromX[] = {0, border.x, mSize.x - border.z, mSize.x};
    const float fromY[] = {0, border.y, mSize.y - border.w, mSize.y};
    const float toX[] = {mPlace.left, mPlace.left + border.x * across, mPlace.right - border.z * across, mPlace.right};
    const float toY[] = {mPlace.bottom, mPlace.bottom + border.y * up, mPlace.top - border.w * up, mPlace.top};
    for (int y = 0; y < 3; ++y)
      for (int x = 0; x < 3; ++x)
        Piece({fromX[x], fromY[y], fromX[x + 1], fromY[y + 1]}, {toX[x], toY[y], toX[x + 1], toY[y + 1]});
  }

  void Tiled() {
    // A picture without area would never advance the loops, and tiny tiles would flood the list
    // with corners; both are stretched instead.
    if (mSize.x * mSize.y <= 0 || mPlace.Width() * mPlace.Height() / (mSize.x * mSize.y) > 16384) return Plain();
    for (float y = mPlace.bottom; y < mPlace.top - 1e-4f; y += mSize.y)
      for (float x = mPlace.left; x < mPlace.right - 1e-4f; x += mSize.x) {
        // The last tiles are cut, not squeezed: tiles of 10 in a width of 25 end with one 5 wide
        // that shows the picture's left half.
        const Rect to{x, y, std::min(x + mSize.x, mPlace.right), std::min(y + mSize.y, mPlace.top)};
        Piece({0, 0, to.Width(), to.Height()}, to);
      }
  }

 private:
  // `from` in the units of the picture's whole size.
  void Piece(Rect from, Rect to) {
    // The source covers only mPart of the picture, so what lies outside it gets no corners.
    const Rect seen{std::max(from.left, mPart.left), std::max(from.bottom, mPart.bottom),
                    std::min(from.right, mPart.right), std::min(from.top, mPart.top)};
    if (seen.left >= seen.right || seen.bottom >= seen.top || to.Width() <= 0 || to.Height() <= 0) return;
    const auto placed = [](float at, float a, float b, float toA, float toB) {
      return toA + (at - a) / (b - a) * (toB - toA);
    };
    const auto put = [&](float x, float y) {
      Vec2 at{placed(x, from.left, from.right, to.left, to.right), placed(y, from.bottom, from.top, to.bottom, to.top)};
      // Mirrors about the whole place, not the piece, so that slices and tiles change sides too.
      // Gradient and fill work on the mirrored positions and keep their direction.
      if (mLook.mirrorX) at.x = mPlace.left + mPlace.right - at.x;
      if (mLook.mirrorY) at.y = mPlace.bottom + mPlace.top - at.y;
      const Rect& uv = mSource.part;
      Corner& corner = mShape.corners[mShape.count++];
      corner = {.at = Vec3(at, 0),
                .uv = {placed(x, mPart.left, mPart.right, uv.left, uv.right),
                       placed(y, mPart.bottom, mPart.top, uv.bottom, uv.top)},
                .colour = ColourAt(at.y),
                .layer = uint8_t(mSource.layer),
                .additive = uint8_t(mLook.additive ? 255 : 0),
                .grey = uint8_t(std::clamp(mLook.grey, 0.0f, 1.0f) * 255)};
    };
    mShape.count = 0;
    put(seen.left, seen.bottom);
    put(seen.right, seen.bottom);
    put(seen.right, seen.top);
    put(seen.left, seen.top);
    Fill();
  }

  uint32_t ColourAt(float y) const {
    if (!mLook.bottomColour || mPlace.Height() <= 0) return Pack(mLook.colour);
    return Pack(Lerp(*mLook.bottomColour, mLook.colour, (y - mPlace.bottom) / mPlace.Height()));
  }

  // Cuts against the whole place, so that all pieces together show one share. In a place from 0 to
  // 100, a share of 0.3 keeps x up to 30; with fromEnd it keeps x from 70, written as -x <= -70.
  void Fill() {
    const float share = std::clamp(mLook.share, 0.0f, 1.0f);
    const Vec2 size{mPlace.Width(), mPlace.Height()};
    if (mLook.fill == Look::Fill::All || share >= 1) return mShape.AppendTo(mCorners);
    if (share <= 0) return;
    if (mLook.fill == Look::Fill::Radial) return FillRadial(share);
    const Vec2 axis = mLook.fill == Look::Fill::Horizontal ? Vec2(1, 0) : Vec2(0, 1);
    if (mLook.fromEnd) {
      mShape.Cut(-axis.x, -axis.y, -glm::dot(axis, Vec2(mPlace.right, mPlace.top) - size * share));
    } else {
      mShape.Cut(axis.x, axis.y, glm::dot(axis, Vec2(mPlace.left, mPlace.bottom) + size * share));
    }
    mShape.AppendTo(mCorners);
  }

  // The picture is cut into wedges of a quarter turn at most, so that each is convex.
  void FillRadial(float share) {
    const Vec2 middle = mPlace.Centre();
    const float turn = mLook.fromEnd ? -1.0f : 1.0f;
    // A share of 0.6 gives the wedges 0 to 0.25, 0.25 to 0.5 and 0.5 to 0.6.
    for (float start = 0; start < share; start += 0.25f) {
      Shape wedge = mShape;
      for (const auto& [angle, side] : {std::pair(start, 1.0f), std::pair(std::min(start + 0.25f, share), -1.0f)}) {
        // The ray clockwise from the top; the wedge lies right of its first and left of its last one.
        const float a = angle * 2 * glm::pi<float>() * turn;
        // At angle 0 the first side has the normal (-1, 0), which keeps what lies right of the
        // middle; `turn` flips this for counter-clockwise.
        const Vec2 normal = Vec2(-std::cos(a), std::sin(a)) * side * turn;
        wedge.Cut(normal.x, normal.y, glm::dot(normal, middle));
      }
      wedge.AppendTo(mCorners);
    }
  }

  std::vector<Corner>& mCorners;
  Rect mPlace;
  const Look& mLook;
  AtlasPlace mSource;
  Vec2 mSize;
  Rect mPart;
  Shape mShape;
};

}  // namespace

void Drawing::Put(const AtlasSprite* sprite, Rect place, const Look& look) {
  if (!sprite) return;
  const SpriteImage& image = ImageOf(*sprite);
  Painter painter(mCorners, place, look, image.place, sprite->size, image.part);
  switch (look.mode) {
    case Look::Mode::Plain:
      painter.Plain();
      break;
    case Look::Mode::Sliced:
      painter.Sliced(sprite->border);
      break;
    case Look::Mode::Tiled:
      painter.Tiled();
      break;
  }
  Close(nullptr);
}

void Drawing::Put(std::shared_ptr<Texture> texture, Rect place, const Look& look, Rect part) {
  if (!texture) return;
  // Pictures are stored top row first, but what a camera drew is stored bottom row first.
  const Rect uv = texture->IsTarget() ? part : Rect{part.left, 1 - part.bottom, part.right, 1 - part.top};
  // With a size of 1 by 1, the picture's units are shares. The Look's mode plays no part here.
  Painter painter(mCorners, place, look, {0, uv}, {1, 1}, {0, 0, 1, 1});
  painter.Plain();
  Close(texture);
}

void Drawing::Put(Rect place, const Look& look) {
  Painter painter(mCorners, place, look, Atlas::White(), {1, 1}, {0, 0, 1, 1});
  painter.Plain();
  Close(nullptr);
}

}  // namespace engine
