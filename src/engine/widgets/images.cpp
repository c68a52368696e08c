#include "engine/widgets/images.h"

#include "engine/base/log.h"

namespace engine {

COMPONENT(Sprite, Widget, (name, mode, fill, share, fromEnd, grows, mirrorX, mirrorY, additive, bottomColour))
COMPONENT(Picture, Widget, (fit, camera, path))

const Drawing* Sprite::Shape() {
  Look look{.bottomColour = bottomColour,
            .mode = mode,
            .fill = fill,
            .share = share,
            .fromEnd = fromEnd,
            .mirrorX = mirrorX,
            .mirrorY = mirrorY,
            .additive = additive};
  Rect place = Box();
  if (grows && fill != Look::Fill::All) {
    const float hidden = 1 - std::clamp(std::exchange(look.share, 1.0f), 0.0f, 1.0f);
    const bool across = fill == Look::Fill::Horizontal;
    float& end = across ? (fromEnd ? place.left : place.right) : (fromEnd ? place.bottom : place.top);
    end += (fromEnd ? hidden : -hidden) * (across ? place.Width() : place.Height());
  }
  if (!mDrawing.Stale() && name == mName && look == mLook && place == mPlace) return &mDrawing;
  mName = name;
  mLook = look;
  mPlace = place;
  mDrawing.Clear();
  if (const AtlasSprite* sprite = Sprites::Find(name)) {
    const Vec4& margin = sprite->margin;
    mDrawing.Put(sprite, {place.left - margin.x, place.bottom - margin.y, place.right + margin.z, place.top + margin.w},
                 look);
  }
  return &mDrawing;
}

Vec2 Sprite::Needed() {
  const AtlasSprite* sprite = Sprites::Find(name);
  if (!sprite) return Vec2(0);
  const Vec4& margin = sprite->margin;
  return sprite->size - Vec2(margin.x + margin.z, margin.y + margin.w);
}

bool Picture::SetPath(const std::string& file) {
  std::shared_ptr<Texture> loaded = Texture::Load(file);
  if (!loaded) return false;
  path.clear();
  texture = std::move(loaded);
  return true;
}

std::shared_ptr<Texture> Picture::Seen() {
  if (const std::string file = std::exchange(path, {}); !file.empty() && !SetPath(file))
    Log::Error("{}: there is no picture {}", GetObject().Path(), file);
  return camera ? camera->target : texture;
}

Vec2 Picture::Needed() {
  const std::shared_ptr<Texture> seen = Seen();
  if (!seen) return Vec2(0);
  const Vec2 size = GetObject().Size(), own = seen->Size();
  if (size.x > 0) return {size.x, size.x * own.y / own.x};
  return size.y > 0 ? Vec2(size.y * own.x / own.y, size.y) : own;
}

const Drawing* Picture::Shape() {
  const std::shared_ptr<Texture> seen = Seen();
  const Rect place = Box();
  if (mDrawing.Stale() || seen != mDrawn || place != mPlace || fit != mFit) {
    mDrawn = seen;
    mPlace = place;
    mFit = fit;
    mDrawing.Clear();
    if (!seen || place.Width() <= 0 || place.Height() <= 0) return &mDrawing;
    // How much wider the picture is than its place.
    const float wider = seen->Size().x / seen->Size().y / (place.Width() / place.Height());
    const Vec2 middle = place.Centre(), half = Vec2(place.Width(), place.Height()) / 2.0f;
    Rect to = place, part{0, 0, 1, 1};
    if (fit == Fit::Inside) {
      const Vec2 kept = half * Vec2(std::min(1.0f, wider), std::min(1.0f, 1 / wider));
      to = {middle.x - kept.x, middle.y - kept.y, middle.x + kept.x, middle.y + kept.y};
    } else if (fit == Fit::Cover) {
      const Vec2 cut = (Vec2(1) - Vec2(std::min(1.0f, 1 / wider), std::min(1.0f, wider))) / 2.0f;
      part = {cut.x, cut.y, 1 - cut.x, 1 - cut.y};
    }
    mDrawing.Put(seen, to, {}, part);
  }
  return &mDrawing;
}

}  // namespace engine
