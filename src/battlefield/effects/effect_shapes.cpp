/*
 * Builds the geometry of one thing, with the method of ShapeBrush that fits the layer's shape.
 * Sprites, streaks and decals go through Picture(), which places an atlas image on two axes. The
 * other flat shapes are rows of rungs that Join() connects into quads, and the round ones get
 * their rungs from Around(). Both ways end in Put(), which adds the thing's place, colour and
 * light. Solids skip all this and become instances among the view's figures.
 */
#include "battlefield/effects/effect_shapes.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/shape.h"

namespace battlefield {

using engine::Corner;
using engine::Vec3;

namespace {

// Holds references only, so it must not outlive the call that draws the thing.
class ShapeBrush {
 public:
  ShapeBrush(const EffectLayer& layer, const EffectThing& thing, engine::SceneView& view, engine::Drawing& flat)
      : mLayer(layer), mThing(thing), mView(view), mFlat(flat) {}

  // The sprite is drawn nearer to the camera and smaller to match, or the ground would cut a straight edge into it.
  void Sprite() {
    const Vec3 toEye = mView.eye - mThing.at;
    // A thing of size 2 at distance 10 moves 0.11 of the way to the eye and shrinks to 1.78, so it
    // looks as large as before. The limit of 0.5 keeps a close or large sprite from reaching the
    // eye.
    const float nearer = std::min(mThing.size * 0.55f / glm::length(toEye), 0.5f);
    const float size = mThing.size * (1 - nearer);
    const Vec3 right = Across(Vec3(0, 1, 0));
    const Vec3 up = glm::cross(mView.forward, right);
    const float cos = std::cos(mThing.roll) * size;
    const float sin = std::sin(mThing.roll) * size;
    Picture(right * cos + up * sin, (up * cos - right * sin) * mLayer.height, toEye * nearer);
  }

  void Streak() {
    // A thing that hardly moves has no direction to normalize, so its x axis is used instead.
    const Vec3 along = glm::length(mThing.way) > 1e-5f ? glm::normalize(mThing.way) : mThing.turn * Vec3(1, 0, 0);
    Picture(Across(along) * mLayer.width, along * mThing.size);
  }

  // The top of the sprite points ahead.
  void Decal() { Picture(mThing.turn * Vec3(0, 0, -mThing.size), mThing.turn * Vec3(mThing.size, 0, 0)); }

  void Ring() {
    // Limited to the radius, or the inner edge would pass the centre and come out on the other
    // side.
    const float width = mLayer.width > 0 ? std::min(mLayer.width, mThing.size) : mThing.size;
    Around([&](Vec3 out, float body) {
      return Rung{{out * mThing.size, 1}, {out * (mThing.size - width * body), mLayer.inner}};
    });
  }

  void Wall() {
    const Vec3 up = mThing.turn * Vec3(0, mLayer.height, 0);
    Around([&](Vec3 out, float body) {
      const Vec3 foot = out * mThing.size;
      // With a top of 0.5 a wall of radius 2 narrows to 1 at its upper edge. Where a taper brings
      // `body` to 0, the upper edge meets the foot.
      return Rung{{foot, 1}, {foot + (foot * (mLayer.top - 1) + up) * body, mLayer.inner}};
    });
  }

  // The dome is clear in the middle and dense at its outline, as a soap bubble is.
  void Dome() {
    constexpr int Bands = 5;
    const auto point = [&](Vec3 out, int band) {
      const float slope = glm::half_pi<float>() * static_cast<float>(band) / Bands;
      const Vec3 normal = out * std::cos(slope) + Vec3(0, std::sin(slope), 0);
      // 0 where the surface faces the camera or points straight away from it, 1 at the outline;
      // opacity thus runs from 0.1 to 1.
      const float edge = 1 - std::abs(glm::dot(normal, mView.forward));
      return Point{normal * Vec3(1, mLayer.height, 1) * mThing.size, 0.1f + 0.9f * edge * edge};
    };
    for (int band = 0; band < Bands; ++band)
      Around([&](Vec3 out, float) { return Rung{point(out, band), point(out, band + 1)}; });
  }

  void Lane() {
    const Vec3 end = mThing.turn * Vec3(mThing.size, 0, 0);
    // Two halves share the middle line, because opacity can only change between the corners of a
    // quad.
    for (const float side : {-0.5f, 0.5f}) {
      const Vec3 edge = mThing.turn * Vec3(0, 0, mLayer.width * side);
      Join({{edge, 1}, {Vec3(0), mLayer.inner}}, {{end + edge, 1}, {end, mLayer.inner}});
    }
  }

  // The beam comes to a point at both ends.
  void Beam() {
    const Vec3 end = mThing.turn * mLayer.to;
    const Vec3 side = Across(end) * (mThing.size / 2);
    // Shares of the length, each with its share of the width below. A beam of length 10 has its
    // full width from 0.7 to 9.
    constexpr float Stations[] = {0, 0.02f, 0.07f, 0.9f, 1};
    constexpr float Widths[] = {0, 0.6f, 1, 1, 0};
    for (const float half : {-1.f, 1.f}) {
      const auto rung = [&](size_t i) {
        return Rung{{end * Stations[i], 1}, {end * Stations[i] + side * Widths[i] * half, mLayer.inner}};
      };
      for (size_t i = 1; i < std::size(Stations); ++i) Join(rung(i - 1), rung(i));
    }
  }

  // A coloured stroke with a white core.
  void Bolt() {
    constexpr int Kinks = 9;
    const Vec3 end = mThing.turn * mLayer.to;
    const Vec3 side = Across(end);
    for (const float width : {0.5f, 0.2f}) {
      // Both strokes restart from the same seed, so the core follows the same kinks as the
      // coloured stroke.
      EffectDice dice(mThing.seed);
      Rung last;
      for (int i = 0; i <= Kinks; ++i) {
        // Odd and even kinks swing to opposite sides, by 1 to 7 percent of the length.
        const float swing = i == 0 ? 0 : (i % 2 ? 1.f : -1.f) * dice.Between({0.01f, 0.07f}) * glm::length(end);
        const Vec3 at = end * (static_cast<float>(i) / Kinks) + side * swing;
        const Vec3 half = side * mThing.size * width * (i == 0 || i == Kinks ? 0.3f : 1);
        const Rung next{{at - half, 1}, {at + half, 1}};
        if (i > 0) Join(last, next);
        last = next;
      }
      // Takes effect for the second, narrower stroke.
      mColour = engine::Colour().WithAlpha(mColour.a);
    }
  }

  void Solid() {
    // Solids are drawn with an alpha of 1, so they fade by shrinking.
    const float size = mThing.size * mThing.presence;
    if (size < 0.01f) return;
    const engine::Mat4 world = engine::Placed(mThing.at, mThing.turn, Vec3(size, size * mLayer.height, size));
    const float pixels = mView.PixelsAt(mThing.at) * size;
    const auto& pieces = mLayer.prop->model->pieces;
    for (size_t i = 0; i < pieces.size(); ++i) {
      engine::SolidInstance solid = pieces[i].look;
      // glm stores columns, while the instance takes the upper three rows.
      const engine::Mat4 rows = glm::transpose(world * pieces[i].place);
      for (int row = 0; row < 3; ++row) solid.rows[row] = rows[row];
      const engine::Colour colour = mLayer.prop->colours[i] * mThing.colour;
      solid.colour = Pack(colour.WithAlpha(1));
      solid.glow = Pack(colour.WithAlpha(mLayer.light));
      // Picks the level of detail from the thickness on screen: at 40 pixels a unit, half sizes of
      // 0.3 and 0.5 give 32 and thus detail 1.
      const float thickness = pixels * (solid.halfSize.x + solid.halfSize.z);
      const int detail = thickness < 10 ? 0 : thickness < 44 ? 1 : 2;
      mView.figures.Add(pieces[i].solid, detail, engine::FigureBatch::Pass::Solid, solid);
    }
  }

 private:
  struct Point {
    Vec3 at{0};  // from the thing's place
    float opacity = 1;
  };
  // Bands are ladders: each quad joins two rungs.
  struct Rung {
    Point first, second;
  };

  // A unit vector that lies across this direction on the screen.
  Vec3 Across(Vec3 along) const {
    const Vec3 side = glm::cross(along, mView.forward);
    // A direction straight along the view has no side, and normalizing a zero vector would give
    // invalid numbers.
    return glm::length(side) > 1e-4f ? glm::normalize(side) : Vec3(1, 0, 0);
  }

  void Put(Corner& corner, const Point& point) const {
    corner.at = mThing.at + point.at;
    corner.colour = Pack(mColour.WithAlpha(mColour.a * point.opacity));
    // The light must lie between 0 and 1 to fit the byte; 0.5 gives 127.
    corner.additive = static_cast<uint8_t>(mLayer.light * 255);
  }

  // Needs a layer with a sprite. SetCorners() leaves positions within the sprite in the corners,
  // which must be read before Put() overwrites them. In a sprite 64 wide, a corner at 16 gets the
  // share -0.25.
  void Picture(Vec3 right, Vec3 up, Vec3 middle = Vec3(0)) {
    const engine::SpriteImage& image = ImageOf(*mLayer.sprite);
    const std::span<Corner> corners = mFlat.Add(1);
    SetCorners(corners, image.place, image.part);
    for (Corner& corner : corners) {
      const engine::Vec2 share = engine::Vec2(corner.at) / mLayer.sprite->size - 0.5f;
      Put(corner, {middle + right * share.x + up * share.y});
    }
  }

  void Join(const Rung& from, const Rung& to) {
    const std::span<Corner> corners = mFlat.Add(1);
    SetCorners(corners, engine::Atlas::White(), {});
    // The corners go around the quad; with the last two swapped it would cross itself.
    Put(corners[0], from.first);
    Put(corners[1], from.second);
    Put(corners[2], to.second);
    Put(corners[3], to.first);
  }

  // `rungAt` gets the way outwards and the share of its full body that the band has there.
  void Around(auto&& rungAt) {
    // Larger circles get more steps: a radius of 100 pixels gives 35 for a full circle and 17 for
    // a sweep of 180 degrees. Narrow sweeps still get 8.
    const float forCircle = std::clamp(std::sqrt(mView.PixelsAt(mThing.at) * mThing.size) * 3.5f, 12.f, 64.f);
    const int steps = std::max(static_cast<int>(forCircle * mLayer.sweep / 360), 8);
    const Vec3 ahead = mThing.turn * Vec3(1, 0, 0);
    const Vec3 aside = mThing.turn * Vec3(0, 0, 1);
    Rung last;
    for (int i = 0; i <= steps; ++i) {
      const float share = static_cast<float>(i) / static_cast<float>(steps);
      const float angle = glm::radians(mLayer.sweep) * (share - 0.5f);
      // 0 at both ends, 1 in the middle and 0.75 at a quarter.
      const float body = mLayer.taper ? 4 * share * (1 - share) : 1;
      const Rung next = rungAt(ahead * std::cos(angle) + aside * std::sin(angle), body);
      if (i > 0) Join(last, next);
      last = next;
    }
  }

  const EffectLayer& mLayer;
  const EffectThing& mThing;
  engine::SceneView& mView;
  engine::Drawing& mFlat;
  // Must be declared after mThing, because members are initialized in the order of their
  // declaration.
  engine::Colour mColour = mThing.colour.WithAlpha(mThing.colour.a * mThing.presence);
};

}  // namespace

void DrawEffectThing(const EffectLayer& layer, const EffectThing& thing, engine::SceneView& view,
                     engine::Drawing& flat) {
  // In the order of EffectShape.
  static constexpr void (ShapeBrush::* Shapes[])() = {
      &ShapeBrush::Sprite, &ShapeBrush::Streak, &ShapeBrush::Decal, &ShapeBrush::Ring, &ShapeBrush::Wall,
      &ShapeBrush::Dome,   &ShapeBrush::Lane,   &ShapeBrush::Beam,  &ShapeBrush::Bolt, &ShapeBrush::Solid};
  // The shape's number is the index into the table, so a new shape needs its entry at the same
  // position.
  ShapeBrush brush(layer, thing, view, flat);
  (brush.*Shapes[static_cast<size_t>(layer.shape)])();
}

}  // namespace battlefield
