/*
 * Turns the layers of an effect into world-space shapes for one frame. Play() starts a new clock
 * with a new seed, Advance() moves it on and records where the effect has been, and Draw() asks
 * ThingOf() for each thing and hands it to DrawEffectThing(). Stop() leaves the painter enabled;
 * Draw() just adds nothing more once the fade is over.
 */
#include "battlefield/effects/effect_painter.h"

#include <algorithm>

#include "battlefield/effects/effect_shapes.h"
#include "engine/base/random.h"

COMPONENT(battlefield::EffectPainter, engine::Visible)

namespace battlefield {

using engine::Quat;
using engine::Vec3;

void EffectPainter::Created() {
  for (const EffectLayer& layer : layers)
    if (layer.trail) mTrailSeconds = std::max(mTrailSeconds, layer.life.y);
  Clear();
}

void EffectPainter::Play() {
  mTime = {.seed = static_cast<uint32_t>(engine::Random::Int(0, 1 << 30))};
  mPath.clear();
  SetEnabled(true);
  // Records the starting place, so that a trail has a footprint before the first draw.
  Advance(0);
}

void EffectPainter::Advance(float seconds) {
  mTime.age += seconds;
  if (mTrailSeconds == 0) return;
  // One footprint from before the window is kept, so that PlaceAt() can interpolate at its edge.
  // At age 5 with a window of 1, footprints at 3.8, 3.9 and 4.1 lose only the first.
  mPath.push_back({mTime.age, GetObject().WorldPosition()});
  while (mPath.size() > 2 && mPath[1].age < mTime.age - mTrailSeconds) mPath.pop_front();
}

void EffectPainter::Stop(float fadeSeconds) {
  // A second call keeps the first stopping age but may change the length of the fade. The lower
  // limit below avoids a division by zero in Draw().
  mTime.stoppedAt = std::min(mTime.stoppedAt, mTime.age);
  mFadeSeconds = std::max(fadeSeconds, 0.001f);
}

void EffectPainter::Clear() {
  SetEnabled(false);
  tint = {};
  isOnHero = false;
  figurePoints.clear();
}

// The path must not be empty and its ages must not fall. Ages outside it get the nearest end.
Vec3 EffectPainter::PlaceAt(float age) const {
  const auto after = std::ranges::upper_bound(mPath, age, {}, &Footprint::age);
  if (after == mPath.end()) return mPath.back().place;
  if (after == mPath.begin()) return after->place;
  const Footprint& before = *std::prev(after);
  return engine::Lerp(before.place, after->place, (age - before.age) / (after->age - before.age));
}

void EffectPainter::Draw(engine::SceneView& view) {
  constexpr float GroundClearance = 0.12f;
  static engine::Drawing flat;  // the view copies it
  flat.Clear();
  const float left = mTime.age > mTime.stoppedAt ? 1 - (mTime.age - mTime.stoppedAt) / mFadeSeconds : 1;
  if (left <= 0) return;
  const Vec3 place = GetObject().WorldPosition();
  const Quat turn = GetObject().WorldRotation();
  EffectTime time = mTime;
  for (const EffectLayer& layer : layers) {
    // Comes before the hero test, so skipping a heroic layer does not change the random places of
    // later layers.
    time.seed += 31337;
    if (layer.heroic && !isOnHero) continue;
    Quat axes = turn;
    if (layer.ground) axes = engine::FromEuler({0, engine::ToEuler(turn).y, 0});
    for (int index = 0; index < layer.count; ++index) {
      std::optional<EffectThing> thing = ThingOf(layer, index, time);
      if (!thing) continue;
      Vec3 origin = layer.trail ? PlaceAt(thing->born) : place;
      if (layer.ground) origin.y = GroundClearance;
      // The thing's own seed picks the point, so it keeps the same one in every frame.
      if (layer.place == EffectPlace::Figure && !figurePoints.empty())
        thing->at += figurePoints[thing->seed % figurePoints.size()];
      thing->at = origin + axes * thing->at;
      thing->way = axes * thing->way;
      thing->turn = axes * thing->turn;
      thing->colour = thing->colour * tint;
      thing->presence *= left;
      DrawEffectThing(layer, *thing, view, flat);
    }
  }
  view.Add(*this, flat, engine::Mat4(1), {});
}

}  // namespace battlefield
