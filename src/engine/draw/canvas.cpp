/*
 * Gathers quads from many drawings into one list of corners, with items that mark which stretch
 * belongs to which order, texture and material. Adding moves, tints and clips the corners on the
 * processor, so nothing of the drawing is needed later except its texture and material. Draw sorts
 * the items, uploads all corners at once and issues one call for each item that is left, running
 * hooks in between. The corners come in fours throughout, as the index arithmetic relies on it.
 * Clear has to come between frames, or the old items are drawn again.
 */
#include "engine/draw/canvas.h"

#include "engine/draw/atlas_store.h"
#include "engine/draw/shaders.h"
#include "engine/draw/shape.h"

namespace engine {

// Tints run from 0 to 256, where 256 changes nothing: (255 * 256 + 128) / 256 is 255 again. A part
// of 200 with tint 128 becomes 100. With alphaAlone the three lower bytes stay as they are.
static uint32_t Tinted(uint32_t colour, const std::array<uint32_t, 4>& tint, bool alphaAlone) {
  uint32_t mixed = 0;
  for (int i = 0; i < 4; ++i) {
    const uint32_t part = colour >> i * 8 & 0xFF;
    mixed |= (alphaAlone && i < 3 ? part : (part * tint[i] + 128) / 256) << i * 8;
  }
  return mixed;
}

static Rect Bounds(const Corner* corners) {
  Rect bounds{corners->at.x, corners->at.y, corners->at.x, corners->at.y};
  for (int i = 1; i < 4; ++i) {
    const Vec3 at = corners[i].at;
    bounds = {std::min(bounds.left, at.x), std::min(bounds.bottom, at.y), std::max(bounds.right, at.x),
              std::max(bounds.top, at.y)};
  }
  return bounds;
}

static bool Apart(const Rect& a, const Rect& b) {
  // Rectangles that merely touch count as apart, since they share no area.
  return a.right <= b.left || a.left >= b.right || a.top <= b.bottom || a.bottom >= b.top;
}

Mat4 Canvas::Snapped(const Mat4& world, float letterPixelsPerUnit) const {
  // Only upright letters at their own size have pixels to meet: anything else moves smoothly.
  if (letterPixelsPerUnit <= 0 || mGridPixels <= 0 || world[0].y != 0 || world[1].x != 0 ||
      std::abs(world[0].x * mGridPixels / letterPixelsPerUnit - 1) > 0.01f)
    return world;
  Mat4 snapped = world;
  // Rounds the distance from the middle of the grid, not the position itself. With 2 pixels a unit
  // and the middle at 0, x = 3.3 becomes round(6.6) / 2 = 3.5. The shift is at most half a pixel.
  for (int i = 0; i < 2; ++i)
    snapped[3][i] = std::round((world[3][i] - mGridMiddle[i]) * mGridPixels) / mGridPixels + mGridMiddle[i];
  return snapped;
}

void Canvas::Add(const Drawing& drawing, const Mat4& world, const Placement& placement) {
  if (drawing.Empty() || placement.tint.a <= 0) return;
  const Mat4 place = Snapped(world, drawing.letterPixelsPerUnit);
  const bool tinted = placement.tint != Colour();
  std::array<uint32_t, 4> tint{};
  // The factor is 256, not 255, so that a full part is exactly neutral in Tinted. Reading by index
  // needs r, g, b and a to lie next to each other in this order.
  for (int i = 0; i < 4; ++i) tint[i] = uint32_t(std::clamp((&placement.tint.r)[i], 0.0f, 1.0f) * 256);
  const uint8_t grey = uint8_t(std::clamp(placement.grey, 0.0f, 1.0f) * 255);

  int from = 0;
  for (const Drawing::Run& run : drawing.Runs()) {
    // Noted before the corners are added, because clipping may leave out quads or change their
    // number. `from` carries on over the runs, since each run gives only its end.
    const int first = int(mCorners.size());
    Corner moved[4];
    for (; from < run.end; from += 4) {
      for (int i = 0; i < 4; ++i) {
        const Corner& corner = drawing.Corners()[size_t(from + i)];
        moved[i] = corner;
        moved[i].at =
            Vec3(place[0]) * corner.at.x + Vec3(place[1]) * corner.at.y + Vec3(place[2]) * corner.at.z + Vec3(place[3]);
        if (tinted) moved[i].colour = Tinted(corner.colour, tint, corner.untinted);
        moved[i].grey = std::max(corner.grey, grey);
      }
      if (mClips.empty()) {
        mCorners.insert(mCorners.end(), moved, moved + 4);
      } else {
        AddClipped(moved);
      }
    }
    int texture = -1;
    if (run.texture) {
      // Each texture is listed once, so equal indices mean equal textures and items can be joined
      // by them. The list shares ownership until Clear, even if the drawing lets go of its
      // texture.
      texture = int(std::ranges::find(mTextures, run.texture) - mTextures.begin());
      if (texture == int(mTextures.size())) mTextures.push_back(run.texture);
    }
    AddItem({placement.order, first, int(mCorners.size()), texture, run.material, -1});
  }
}

// Quads wholly outside are dropped and those wholly inside are copied unchanged; cutting is left
// for those that cross an edge.
void Canvas::AddClipped(const Corner* corners) {
  const Rect& clip = mClips.back();
  const Rect bounds = Bounds(corners);
  if (Apart(bounds, clip)) return;
  if (clip.left <= bounds.left && bounds.right <= clip.right && clip.bottom <= bounds.bottom &&
      bounds.top <= clip.top) {
    mCorners.insert(mCorners.end(), corners, corners + 4);
    return;
  }
  Shape shape;
  std::copy_n(corners, 4, shape.corners.begin());
  shape.count = 4;
  // Each cut is a half plane a * x + b * y <= c, so x >= left is passed as -x <= -left.
  shape.Cut(-1, 0, -clip.left);
  shape.Cut(1, 0, clip.right);
  shape.Cut(0, -1, -clip.bottom);
  shape.Cut(0, 1, clip.top);
  shape.AppendTo(mCorners);
}

void Canvas::Add(std::function<void()> draw, int64_t order) {
  mHooks.push_back(std::move(draw));
  // The empty range holds no corners but remembers when the hook was added, which Sort uses among
  // equal orders.
  const int here = int(mCorners.size());
  AddItem({order, here, here, -1, nullptr, int(mHooks.size()) - 1});
}

void Canvas::AddItem(Item item) {
  if (item.first == item.end && item.hook < 0) return;
  if (!mItems.empty()) {
    Item& last = mItems.back();
    // Joining is possible because corners are only ever appended: the new item starts where the
    // last one ends. A hook in between prevents it, so that its place in the order is kept.
    if (last.hook < 0 && item.hook < 0 && last.order == item.order && last.texture == item.texture &&
        last.material == item.material) {
      last.end = item.end;
      return;
    }
  }
  mItems.push_back(item);
}

void Canvas::PushClip(const Mat4& world, Rect rect) {
  const Rect clip = Moved(rect, world);
  // Stores the overlap with the outer clip, so that the innermost entry alone is enough for
  // testing and cutting.
  mClips.push_back(mClips.empty() ? clip : Overlap(clip, mClips.back()));
}

// Needs a matching PushClip before it, as the list must not be empty here.
void Canvas::PopClip() { mClips.pop_back(); }

bool Canvas::Sees(const Mat4& world, Rect rect) const {
  return mClips.empty() || !Apart(Moved(rect, world), mClips.back());
}

void Canvas::Clear() {
  mItems.clear();
  mCorners.clear();
  mTextures.clear();
  mHooks.clear();
  mClips.clear();
}

// Brings the corners into the order of the items and joins what can be drawn at once.
void Canvas::Sort() {
  if (!std::ranges::is_sorted(mItems, {}, &Item::order)) {
    // Hooks have no corners: what was added before one at the same place comes first.
    std::ranges::sort(mItems, {},
                      [](const Item& item) { return std::tuple(item.order, item.first, item.end, item.hook); });
    mSorted.clear();
    mSorted.reserve(mCorners.size());
    for (Item& item : mItems) {
      const int first = int(mSorted.size());
      mSorted.insert(mSorted.end(), mCorners.begin() + item.first, mCorners.begin() + item.end);
      item.first = first;
      item.end = int(mSorted.size());
    }
    // Swapping keeps both buffers, so later frames can reuse their memory.
    std::swap(mCorners, mSorted);
  }
  size_t kept = 0;
  for (const Item& item : mItems) {
    Item* last = kept ? &mItems[kept - 1] : nullptr;
    // Order no longer matters here, since the items already stand in sequence and their corners
    // follow one another. Neighbours of orders 1 and 2 with the same texture and material become
    // one call.
    if (last && last->hook < 0 && item.hook < 0 && last->texture == item.texture && last->material == item.material) {
      last->end = item.end;
    } else {
      mItems[kept++] = item;
    }
  }
  mItems.resize(kept);
}

void Canvas::Draw(bool inDepth) {
  if (mItems.empty()) return;
  // Must come before the upload, because it rearranges the corners.
  Sort();
  static gl::Stream stream(GL_ARRAY_BUFFER);
  const unsigned atlas = Atlas::TextureId();
  stream.Write(mCorners.data(), mCorners.size() * sizeof(Corner));
  bool bound = false;
  for (const Item& item : mItems) {
    if (item.hook >= 0) {
      mHooks[size_t(item.hook)]();
      // A hook may leave other buffers, attributes and state behind, so the next quads set up
      // their own again.
      bound = false;
      continue;
    }
    if (!bound) {
      stream.Bind();
      gl::Point({{0, 3, GL_FLOAT, false, offsetof(Corner, at)},
                 {1, 2, GL_FLOAT, false, offsetof(Corner, uv)},
                 {2, 4, GL_UNSIGNED_BYTE, true, offsetof(Corner, colour)},
                 {3, 4, GL_UNSIGNED_BYTE, false, offsetof(Corner, layer)}},
                sizeof(Corner));
      gl::BindQuadIndices(int(mCorners.size() / 4));
      gl::SetState({.depthTest = inDepth, .depthWrite = false, .blend = true});
      bound = true;
    }
    Shaders::UseFlat(item.material);
    glBindTexture(GL_TEXTURE_2D_ARRAY, item.texture < 0 ? atlas : mTextures[size_t(item.texture)]->Id());
    const int quads = (item.end - item.first) / 4;
    // The offset is in bytes: 4 corners make 6 indices of 4 bytes, so corner 8 starts at index 12,
    // which is byte 48.
    glDrawElements(GL_TRIANGLES, quads * 6, GL_UNSIGNED_INT, reinterpret_cast<const void*>(size_t(item.first) * 6));
    gl::Count(quads * 2);
  }
}

}  // namespace engine
