// One layer of an effect: a number of like things, such as twelve stones that fly outwards or one ring that grows.
// Where each of them is follows from the effect's age and a seed alone, so an effect keeps no particles, stands still
// when its clock does, and costs nothing until it is drawn. generators/effects/effects.txt describes all layers.
//
// Lengths are world units, times seconds, angles degrees. An effect looks along its x axis. Of a pair of numbers each
// thing takes its own between them.
#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/draw/atlas.h"
#include "engine/draw/model_data.h"
#include "engine/scene/type.h"

namespace battlefield {

// A small solid figure without clips, from Models/Effects/.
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
  std::vector<engine::Colour> colours;  // evenly spread over its life; none is white
  float light = 0;                      // 0 to 1: how much it shines instead of being lit

  bool heroic = false;  // only on an effect that follows a hero

  // When.
  int count = 1;
  float delay = 0;
  float over = 0;        // the things appear within this time, the inner or rear ones first; a loop ends after it
  engine::Vec2 life{0};  // 0: until the effect ends
  bool loop = false;     // each thing comes again until the effect is stopped

  // Where. The ways are whole distances over a life.
  EffectPlace place = EffectPlace::Point;
  engine::Vec3 at{0}, area{0};
  float arc = 360;  // the part of a disc or rim about the x axis
  engine::Vec2 out{0}, up{0};
  engine::Vec3 go{0};
  engine::Vec2 lob{0};  // height of an arc on top of that
  bool brakes = false;  // fast at first and then slow, instead of evenly
  float orbit = 0;      // a second, about the effect's middle
  engine::Vec3 drop{0};
  float fall = 0;       // it comes from `drop` away in this time, faster and faster
  bool trail = false;   // it stays where the effect was when it appeared
  bool ground = false;  // it counts its height from the ground and stays level, wherever the effect is

  // How large.
  engine::Vec2 size{1};
  engine::Vec2 grow{1};  // factors at the start and at the end; it slows down on the way
  float pop = 0;         // it springs up from nothing in this time
  float dawn = 0;        // it fades in over this time
  float fade = 0.4f;     // share of its life in which it fades; solids shrink instead
  float pulse = 0;       // share by which it swells and shrinks
  float width = 0, height = 1;
  float top = 1;       // of a wall: the upper radius as a share of the lower one
  float inner = 0;     // opacity of a ring's inner edge, a wall's top and a lane's middle
  float sweep = 360;   // the part of a ring or wall about its x axis
  bool taper = false;  // that part thins out to both ends
  engine::Vec3 to{0};

  // How turned.
  engine::Vec3 turn{0}, spin{0};  // the spin is a second; flat sprites turn about y
  bool outward = false;           // its x axis points away from the middle
  float tumble = 0;               // a second, about an axis of its own, from any angle
  float tilt = 0;                 // it stands askew by up to so much
  float rock = 0;                 // it swings about z and comes to rest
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

// None before the thing's time and after it.
std::optional<EffectThing> ThingOf(const EffectLayer& layer, int index, EffectTime time);

// Numbers that look random and are the same for the same seed.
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
