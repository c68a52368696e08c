/*
 * Turns a share of time into a share of the way, by formula or along a hand-drawn curve.
 * Easing::At() hands a curve to Along(), and splits a named ease into a family and a direction, so
 * that In() needs one formula per family. The loader takes a list for a curve and anything else
 * for a name.
 */
#include "engine/scene/ease.h"

#include <cmath>

#include "engine/base/maths.h"
#include "engine/scene/field.h"

namespace engine {
namespace {

// Neighbouring arcs meet at 1, as 7.5625 is 2.75 squared: at t = 1 / 2.75 the first gives 1, the
// second 0.25 + 0.75.
float Bounce(float t) {  // falls to 1 and bounces three times
  constexpr float width = 2.75f;
  const auto arc = [t](float middle, float lowest) {
    const float from = t - middle / width;
    return 7.5625f * from * from + lowest;
  };
  if (t < 1 / width) return arc(0, 0);
  if (t < 2 / width) return arc(1.5f, 0.75f);
  if (t < 2.5f / width) return arc(2.25f, 0.9375f);
  return arc(2.625f, 0.984375f);
}

float Back(float t, float overshoot) { return t * t * ((overshoot + 1) * t - overshoot); }

float Elastic(float t, float period) {
  return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * float(M_PI) / period);
}

// Every family is given by its "in" form; "out" is the same backwards, "in-out" one after the other.
float In(int family, float t, bool half) {
  switch (family) {
    case 0:
      return 1 - std::cos(t * float(M_PI) / 2);
    case 1:
      return t * t;
    case 2:
      return t * t * t;
    case 3:
      return t * t * t * t;
    case 4:
      return t * t * t * t * t;
    case 5:
      return Back(t, half ? 2.5949095f : 1.70158f);
    case 6:
      return Elastic(t, half ? 0.45f : 0.3f);
    case 7:
      return 1 - Bounce(1 - t);
    default:
      return std::exp2(10 * (t - 1));
  }
}

float Along(const std::vector<CurveKey>& keys, float time) {
  if (keys.empty()) return time;
  if (time <= keys.front().time) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  // Needs no bound: time is below the last key's here, so a.time <= time < b.time and length is
  // above 0.
  size_t next = 1;
  while (keys[next].time <= time) ++next;
  const CurveKey &a = keys[next - 1], &b = keys[next];
  const float length = b.time - a.time;
  return Smooth(a.value, length * a.slopeOut, b.value, length * b.slopeIn, (time - a.time) / length);
}

}  // namespace

float Easing::At(float t) const {
  if (mCurve) return Along(*mCurve, t);
  // Keeps the ends exact: the last family's formula would give 2^-10 at 0.
  if (mEase == Ease::Linear || t <= 0 || t >= 1) return t;
  // Relies on the order of the enum: OutQuad is 5, so index 4, family 1, remainder 1 for "out".
  const int index = int(mEase) - int(Ease::InSine), family = index / 3;
  switch (index % 3) {
    case 0:
      return In(family, t, false);
    case 1:
      return 1 - In(family, 1 - t, false);
    default:
      return t < 0.5f ? In(family, 2 * t, true) / 2 : 1 - In(family, 2 - 2 * t, true) / 2;
  }
}

void Loader<Easing>::Read(const FieldSource& from) {
  if (!from.IsList()) {
    Loader<Ease> named;
    named.Read(from);
    value = named.value;
    return;
  }
  std::vector<CurveKey> curve;
  for (const FieldSource& key : from.List(false)) {
    std::vector<float> numbers = key.Numbers(2, 3);
    // A key without a slope gets 0 and is level there.
    numbers.resize(3);
    if (!curve.empty() && numbers[0] <= curve.back().time) from.Fault("the keys of a curve stand in order of time");
    curve.push_back({numbers[0], numbers[1], numbers[2], numbers[2]});
  }
  value = Easing(std::move(curve));
}

}  // namespace engine
