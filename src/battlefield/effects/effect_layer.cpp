/*
 * Computes how one thing of a layer looks at a given age, and reads sprite and prop fields from
 * records. ThingOf() first settles when the thing was born, then draws its birthplace, life, size,
 * way and turn from one EffectDice. Nothing is kept between frames, so a thing must make the same
 * draws in the same order at every age; a draw that depended on the age would make it jump.
 */
#include "battlefield/effects/effect_layer.h"

#include <algorithm>
#include <cmath>

void engine::Loader<const engine::AtlasSprite*>::Read(const FieldSource& from) {
  const std::string name = from.Text();
  if (!Sprites::Has(name)) return from.Fault("no sprite " + name);
  value = Sprites::Find(name);
}

// Colours are stored in the order of the pieces, because ShapeBrush::Solid() looks up both with
// the same index. A failed load is reported as a fault of this field.
void engine::Loader<std::shared_ptr<const battlefield::EffectProp>>::Read(const FieldSource& from) {
  try {
    battlefield::EffectProp prop{.model = ModelData::Load("Effects/" + from.Text())};
    for (const ModelData::Piece& piece : prop.model->pieces)
      prop.colours.push_back(prop.model->ColourOf(piece.colour, "player"));
    value = std::make_shared<const battlefield::EffectProp>(std::move(prop));
  } catch (const std::exception& error) {
    from.Fault(error.what());
  }
}

namespace battlefield {

using engine::Colour;
using engine::Quat;
using engine::Vec3;

namespace {

// Where a thing appears.
struct Birthplace {
  Vec3 at{0};
  float angle = 0;  // radians from x towards z: the way outwards
  float rank = 0;   // 0 to 1: how late it comes among the things of its layer
};

}  // namespace

static Vec3 Outwards(float angle) { return {std::cos(angle), 0, std::sin(angle)}; }
// Half of the time already covers 0.875 of the way.
static float SlowingDown(float share) { return 1 - (1 - share) * (1 - share) * (1 - share); }

static Birthplace BirthplaceOf(const EffectLayer& layer, int index, EffectDice& dice) {
  const float count = static_cast<float>(layer.count);
  // Five things get 0, 0.25, 0.5, 0.75 and 1. A single thing gets 0, which avoids a division by
  // zero.
  const float order = layer.count > 1 ? static_cast<float>(index) / (count - 1) : 0;
  const float arc = glm::radians(layer.arc);
  // Steps of the golden ratio leave neither gaps nor heaps, however few the things are.
  const float scattered = arc * (glm::fract(static_cast<float>(index) * 0.618034f + dice.Share() * 0.12f) - 0.5f);
  switch (layer.place) {
    case EffectPlace::Disc: {
      // The root spreads things evenly over the area instead of crowding the middle. Without a
      // loop each index has its own ring: of four things, the first lands within radius 0.5 and
      // the last beyond 0.86. The radius is also the rank, so inner things come first.
      const float radius = std::sqrt(layer.loop ? dice.Share() : (static_cast<float>(index) + dice.Share()) / count);
      const Vec3 raised{0, layer.area.y * dice.Share(), 0};
      return {Outwards(scattered) * radius * layer.area.x + raised, scattered, radius};
    }
    case EffectPlace::Rim: {
      const float angle = layer.loop ? scattered : arc * ((static_cast<float>(index) + 0.5f) / count - 0.5f);
      return {Outwards(angle) * layer.area.x, angle, order};
    }
    case EffectPlace::Box: {
      Vec3 within = dice.InCube();
      // Each index gets its own slice along x, so the rank runs from rear to front: the first of
      // four things falls between -1 and -0.5.
      if (!layer.loop) within.x = (static_cast<float>(index) + dice.Share()) / count * 2 - 1;
      return {within * layer.area, scattered, order};
    }
    case EffectPlace::Row:
      return {layer.area * (order * 2 - 1), scattered, order};
    default:
      return {Vec3(0), scattered, order};
  }
}

static Colour ColourAt(const std::vector<Colour>& colours, float share) {
  if (colours.empty()) return {};
  // With three colours, a share of 0.75 gives place 1.5, halfway between the second and the third.
  // At share 1 the next index is clamped to the last colour.
  const float place = share * static_cast<float>(colours.size() - 1);
  const size_t first = static_cast<size_t>(place);
  return Lerp(colours[first], colours[std::min(first + 1, colours.size() - 1)], place - static_cast<float>(first));
}

static float SizeAt(const EffectLayer& layer, float age, float share, EffectDice& dice) {
  static const engine::Easing Springing(engine::Ease::OutBack);
  float size = dice.Between(layer.size) * engine::Lerp(layer.grow.x, layer.grow.y, SlowingDown(share));
  if (age < layer.pop) size *= Springing.At(age / layer.pop);
  if (layer.pulse > 0) size *= 1 + layer.pulse * std::sin(age * 9 + dice.Share() * 6);
  return size;
}

static void TurnThing(EffectThing& thing, const EffectLayer& layer, float angle, float age, EffectDice& dice) {
  Vec3 degrees = layer.turn + layer.spin * age;
  // Subtracted because a positive turn about y leads from x to -z, while this angle counts from x
  // to z.
  if (layer.outward) degrees.y -= glm::degrees(angle);
  if (layer.tilt > 0) degrees += dice.InCube() * layer.tilt;
  if (layer.rock != 0) degrees.z += layer.rock * std::cos(age * 13) * std::exp(-age * 1.8f);
  thing.roll = glm::radians(degrees.y);
  if (degrees != Vec3(0)) thing.turn = engine::FromEuler(degrees);
  if (layer.tumble == 0) return;
  const float start = dice.Share() * 360;
  thing.roll = glm::radians(start + layer.tumble * dice.Signed() * age);
  // The small offset keeps an all-zero draw from reaching normalize().
  const Vec3 axis = layer.shape == EffectShape::Solid ? dice.InCube() + 0.001f : Vec3(0, 1, 0);
  thing.turn = glm::angleAxis(thing.roll, glm::normalize(axis)) * thing.turn;
}

static void MoveThing(EffectThing& thing, const EffectLayer& layer, const Birthplace& start, float age, float life,
                      EffectDice& dice) {
  const float out = dice.Between(layer.out);
  const Vec3 way = Outwards(start.angle) * out + Vec3(0, dice.Between(layer.up), 0) + layer.go;
  const float lob = dice.Between(layer.lob);
  const auto placeAt = [&](float seconds) {
    // Without a life the share stays 0: such a thing does not travel, but it can still fall and
    // orbit.
    const float share = life > 0 ? seconds / life : 0;
    Vec3 at = start.at + way * (layer.brakes ? SlowingDown(share) : share);
    // The factor 4 makes the arc peak at `lob` halfway; a lob of 2 adds 1.5 at a quarter of the
    // life.
    at.y += 4 * lob * share * (1 - share);
    if (seconds < layer.fall) at += layer.drop * (1 - seconds * seconds / (layer.fall * layer.fall));
    if (layer.orbit != 0) at = glm::angleAxis(glm::radians(layer.orbit * seconds), Vec3(0, 1, 0)) * at;
    return layer.at + at;
  };
  thing.at = placeAt(age);
  if (layer.shape == EffectShape::Streak) thing.way = thing.at - placeAt(age - 0.02f);
}

std::optional<EffectThing> ThingOf(const EffectLayer& layer, int index, EffectTime time) {
  float born = layer.delay;
  uint32_t round = 0;
  if (layer.loop) {
    // A loop needs a longest life above 0, as it divides by it. With four things and a period of
    // 2, births are 0.5 apart. At age 5.2 thing 1 has finished two rounds since 0.5, so its
    // present birth is at 4.5 and it is 0.7 old.
    const float period = layer.life.y;
    born += period * static_cast<float>(index) / static_cast<float>(layer.count);
    if (time.age < born) return std::nullopt;
    round = static_cast<uint32_t>((time.age - born) / period);
    born += static_cast<float>(round) * period;
    if (layer.over > 0 && born > layer.delay + layer.over) return std::nullopt;
  } else if (time.age < born || (layer.life.y > 0 && time.age > born + layer.over + layer.life.y)) {
    return std::nullopt;
  }

  // The round is part of the seed, so a looping thing comes back with new random values. The first
  // number of one generator seeds the other, which sets neighbouring indices apart.
  EffectDice dice(EffectDice(time.seed + static_cast<uint32_t>(index) * 7919 + round * 104729).Next());
  const Birthplace start = BirthplaceOf(layer, index, dice);
  if (!layer.loop) born += layer.over * start.rank;
  const float age = time.age - born;
  const float life = dice.Between(layer.life);
  // Only births after the stop are dropped; things that are already out live on. In a loop, a life
  // shorter than the period leaves a gap before the next round.
  if (age < 0 || born > time.stoppedAt || (life > 0 && age >= life)) return std::nullopt;

  constexpr float SettlingTime = 0.4f;  // in which a thing that stays takes its last size and colour
  const float share = std::min(age / (life > 0 ? life : SettlingTime), 1.f);
  EffectThing thing{.born = born, .colour = ColourAt(layer.colours, share), .seed = dice.Next()};
  thing.size = SizeAt(layer, age, share, dice);
  // With a fade of 0.4, a thing at share 0.8 has a presence of 0.5.
  if (life > 0 && layer.fade > 0) thing.presence = std::min((1 - share) / layer.fade, 1.f);
  if (age < layer.dawn) thing.presence *= age / layer.dawn;
  MoveThing(thing, layer, start, age, life, dice);
  TurnThing(thing, layer, start.angle - glm::radians(layer.orbit * age), age, dice);
  return thing;
}

}  // namespace battlefield
