// One layer of an effect: a number of similar things, such as twelve stones that fly outwards or one ring that grows.
// The place of each thing is computed from the effect's age and a seed alone. So an effect stores no particles, stands
// still when its clock does, and costs nothing until it is drawn. generators/effects/effects.txt describes all layers.
//
// Lengths are world units, times seconds, angles degrees. An effect faces along its x axis. A pair of numbers is a
// range: each thing takes a random value between the two.
#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/draw/atlas.h"
#include "engine/draw/model_data.h"
#include "engine/scene/type.h"

namespace battlefield {

// A small solid model without animation, from Models/Effects/.
struct EffectProp {
  std::shared_ptr<const engine::ModelData> model;
  std::vector<engine::Colour> colours;  // of its pieces
};

enum class EffectShape {
  Sprite,  // faces the camera; `size` wide
  Streak,  // a sprite along its way; `size` long and `width` wide
  Decal,   // a sprite that lies flat; `size` wide
  Ring,    // a flat band of radius `size` that reaches `width` inwards; 0 fills it
  Wall,    // an upright band of radius `size` that fades towards its `height`
  Dome,    // half a bubble of radius `size`
  Lane,    // a flat strip, `size` long and `width` wide
  Beam,    // a ray to `to`, `size` wide
  Bolt,    // the same, jagged
  Solid    // a prop, `size` times as large as its model
};
BOOST_DESCRIBE_ENUM(EffectShape, Sprite, Streak, Decal, Ring, Wall, Dome, Lane, Beam, Bolt, Solid)

enum class EffectPlace {
  Point,
  Disc,   // anywhere within the radius area.x, and up to area.y high
  Rim,    // evenly spaced at that radius
  Box,    // anywhere within the half sizes `area`
  Row,    // evenly spaced from -area to area
  Figure  // on the surface of a figure
};
BOOST_DESCRIBE_ENUM(EffectPlace, Point, Disc, Rim, Box, Row, Figure)

struct EffectLayer {
  EffectShape shape = EffectShape::Sprite;
  const engine::AtlasSprite* sprite = nullptr;
  std::shared_ptr<const EffectProp> prop;
  std::vector<engine::Colour> colours;  // spread evenly over the thing's life; empty: white
  float light = 0;                      // 0 to 1: how much it shines instead of being lit

  bool heroic = false;  // drawn only when the effect follows a hero

  // When.
  int count = 1;
  float delay = 0;
  float over = 0;        // the things appear within this time, the inner or rear ones first; a loop ends after it
  engine::Vec2 life{0};  // 0: until the effect ends
  bool loop = false;     // each thing starts again until the effect is stopped

  // Where: `out`, `up` and `go` are the whole distances that a thing travels in its life.
  EffectPlace place = EffectPlace::Point;
  engine::Vec3 at{0}, area{0};
  float arc = 360;  // degrees of a disc or rim that are used, centred on the x axis
  engine::Vec2 out{0}, up{0};
  engine::Vec3 go{0};
  engine::Vec2 lob{0};  // height of an arc that is added to the way
  bool brakes = false;  // fast at first and then slow, instead of evenly
  float orbit = 0;      // degrees a second about the effect's centre
  engine::Vec3 drop{0};
  float fall = 0;       // the thing falls to its place from `drop` away in this time, faster and faster
  bool trail = false;   // the thing stays where the effect was when the thing appeared
  bool ground = false;  // its height counts from the ground and it stays level, wherever the effect is

  // How large.
  engine::Vec2 size{1};
  engine::Vec2 grow{1};  // factors at the start and at the end; it slows down on the way
  float pop = 0;         // the thing grows from nothing in this time
  float dawn = 0;        // the thing fades in over this time
  float fade = 0.4f;     // share of its life in which it fades; solids shrink instead
  float pulse = 0;       // share by which its size goes up and down
  float width = 0, height = 1;
  float top = 1;       // of a wall: the upper radius as a share of the lower one
  float inner = 0;     // opacity of a ring's inner edge, a wall's top and a lane's middle
  float sweep = 360;   // degrees of a ring or wall that are drawn, centred on its x axis
  bool taper = false;  // the ring or wall gets thinner towards both ends
  engine::Vec3 to{0};

  // How turned.
  engine::Vec3 turn{0}, spin{0};  // degrees, and degrees a second; flat sprites turn about y
  bool outward = false;           // its x axis points away from the middle
  float tumble = 0;               // at most so many degrees a second about a random axis, from a random angle
  float tilt = 0;                 // the thing is tilted at random by up to this angle
  float rock = 0;                 // degrees by which it swings about z at first, before it comes to rest
};
RECORD(EffectLayer, (shape, sprite, prop, colours, light, heroic, count, delay, over, life, loop, place, at, area, arc,
                     out, up, go, lob, brakes, orbit, drop, fall, trail, ground, size, grow, pop, dawn, fade, pulse,
                     width, height, top, inner, sweep, taper, to, turn, spin, outward, tumble, tilt, rock))

// The clock of a playing effect.
struct EffectTime {
  float age = 0;
  float stoppedAt = 1e9f;  // nothing appears after this age
  uint32_t seed = 0;
};

// One thing of a layer at one moment, in the effect's space.
struct EffectThing {
  engine::Vec3 at{0};
  engine::Vec3 way{0};  // where a streak is heading
  engine::Quat turn{1, 0, 0, 0};
  float roll = 0;  // of a sprite, in radians
  float size = 1;
  float presence = 1;  // 0 to 1, as it fades
  float born = 0;      // the effect's age when it appeared
  engine::Colour colour;
  uint32_t seed = 0;
};

// Returns the thing `index` of the layer at that time, or none before it appears and after it has gone.
std::optional<EffectThing> ThingOf(const EffectLayer& layer, int index, EffectTime time);

// A random generator that gives the same numbers for the same seed.
class EffectDice {
 public:
  explicit EffectDice(uint32_t seed) : mState(seed) {}
  uint32_t Next() {
    uint32_t mixed = mState += 0x9E3779B9u;
    mixed = (mixed ^ mixed >> 16) * 0x21F0AAADu;
    mixed = (mixed ^ mixed >> 15) * 0x735A2D97u;
    return mixed ^ mixed >> 15;
  }
  float Share() { return static_cast<float>(Next() >> 8) / (1 << 24); }
  float Signed() { return Share() * 2 - 1; }
  float Between(engine::Vec2 range) { return engine::Lerp(range.x, range.y, Share()); }
  engine::Vec3 InCube() { return {Signed(), Signed(), Signed()}; }

 private:
  uint32_t mState;
};

}  // namespace battlefield

namespace engine {

template <>
struct Loader<const AtlasSprite*> : ValueLoader<const AtlasSprite*> {
  void Read(const FieldSource& from);
};

template <>
struct Loader<std::shared_ptr<const battlefield::EffectProp>>
    : ValueLoader<std::shared_ptr<const battlefield::EffectProp>> {
  void Read(const FieldSource& from);
};

}  // namespace engine
