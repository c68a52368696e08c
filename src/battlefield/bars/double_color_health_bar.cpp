/*
 * Shows a change of value in two steps: one layer jumps to the new value while the other slides
 * after it, and the strip between them is the gain or loss. SetValue decides which layer jumps.
 * Nothing is ticked per frame; SetValue and Draw ask the layers for their values at the current
 * game time.
 */
#include "battlefield/bars/double_color_health_bar.h"

#include "engine/base/clock.h"

namespace battlefield {

COMPONENT(battlefield::DoubleColorHealthBar, engine::Visible)

using engine::Colour;
using engine::Time;

constexpr double SlideSeconds = 0.8, SlideDelay = 0.2;

float DoubleColorHealthBar::Layer::Value() const {
  // The squared rest makes the slide start fast and end gently: after 0.4 of the 0.8 seconds, left
  // is 0.5 and a quarter of the way remains. Until start, the clamp holds the layer at its old
  // value.
  const float left = 1 - static_cast<float>(std::clamp((Time::now - start) / SlideSeconds, 0.0, 1.0));
  return engine::Lerp(to, from, left * left);
}

void DoubleColorHealthBar::Layer::SlideTo(float value, float threshold) {
  const bool isSliding = Time::now < start + SlideSeconds;
  const float shown = Value();
  // A running slide is redirected even for a tiny change, without a new delay and from the value
  // now shown, so that it neither jumps nor halts.
  if (!isSliding && std::abs(shown - value) < threshold) return Set(value);
  *this = {shown, value, Time::now + (isSliding ? 0 : SlideDelay)};
}

void DoubleColorHealthBar::SetValue(float value) {
  value = std::clamp(value, 0.0f, 1.0f);
  const float front = mFirst.Value();
  if (value == front) return;
  (value < front ? mFirst : mSecond).Set(value);
  (value < front ? mSecond : mFirst).SlideTo(value, animationThreshold);
}

void DoubleColorHealthBar::SetValueImmediately(float value) {
  mFirst.Set(std::clamp(value, 0.0f, 1.0f));
  mSecond = mFirst;
}

void DoubleColorHealthBar::Draw(engine::SceneView& view) {
  // The bar is drawn in the frame sprite's units, in which the layers are this high and the rim is this wide.
  constexpr float Inside = 10;
  constexpr engine::Vec2 Rim{9, 4};
  // With the default sizes, unit is 0.1 and half is 50, so a full bar is 100 long.
  const float unit = SliderWidth / Inside, half = SliderLength / unit / 2;
  const auto upTo = [&](float share) {
    // The last few hit points still show.
    const float length = share > 0 ? std::max(2 * half * share, 2.0f) : 0;
    return engine::Rect{-half, -Inside / 2, length - half, Inside / 2};
  };
  mDrawing.Clear();
  mDrawing.Put(engine::Sprites::Find(frame), {-half - Rim.x, -Inside / 2 - Rim.y, half + Rim.x, Inside / 2 + Rim.y},
               {.mode = engine::Look::Mode::Sliced});
  mDrawing.Put(upTo(mSecond.Value()), {.colour = secondColour});
  mDrawing.Put(upTo(mFirst.Value()), {.colour = Lerp(firstColour, Colour(), 0.3f), .bottomColour = firstColour});
  for (int i = 1; i < notches; ++i) {
    const float x = upTo(static_cast<float>(i) / static_cast<float>(notches)).right;
    mDrawing.Put({x - 0.6f, -Inside / 2, x + 0.6f, Inside / 2}, {.colour = {0.06f, 0.08f, 0.12f, 0.55f}});
  }
  view.Add(*this, mDrawing, GetObject().World() * engine::Placed({}, {1, 0, 0, 0}, engine::Vec3(unit)), {});
}

}  // namespace battlefield
