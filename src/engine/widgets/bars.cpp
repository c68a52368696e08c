/*
 * Turns a value from 0 to 1 into the fill and thumb of a bar, and touches back into such a value.
 * Changes of the value go through Take(), which redraws with the virtual ShowValue() and then
 * raises `changed`; the touch code only computes what to hand to SetValue(). LateUpdate() redraws
 * when the bar's own box has changed.
 */
#include "engine/widgets/bars.h"

#include "engine/widgets/interface.h"

namespace engine {

COMPONENT(ProgressBar, Touchable, (fill, thumb, vertical, steps, SetValue))
COMPONENT(Slider, ProgressBar)
COMPONENT(ScrollBar, Slider, (hidesAlone))

void ProgressBar::Created() {
  fill.SetDefault(GetObject(), "fill");
  thumb.SetDefault(GetObject(), "thumb");
  ShowValue();
}

void ProgressBar::LateUpdate() {
  const Rect box = BoxOf(GetObject());
  if (std::exchange(mShownIn, box) != box) ShowValue();
}

void ProgressBar::SetValue(float value) {
  value = value > 0 ? std::min(value, 1.0f) : 0;
  if (steps < 2) return Take(value, 0);
  // Rounds to the nearest step: with 5 steps, 0.6 gives lround(2.4) = 2, which SetStep() stores as
  // 2 / 4 = 0.5.
  SetStep(int(std::lround(value * float(steps - 1))));
}

void ProgressBar::SetStep(int step) {
  if (steps < 2) return;
  step = std::clamp(step, 0, steps - 1);
  Take(float(step) / float(steps - 1), step);
}

void ProgressBar::Take(float value, int step) {
  if (value == mValue && step == mStep) return;
  mValue = value;
  mStep = step;
  ShowValue();
  changed.Raise();
}

void ProgressBar::ShowValue() {
  if (fill) {
    if (fill->fill == Look::Fill::All) fill->fill = vertical ? Look::Fill::Vertical : Look::Fill::Horizontal;
    fill->share = mValue;
  }
  if (!thumb) return;
  const Rect track = BoxOf(GetObject());
  const Vec3 at = thumb->Position();
  thumb->SetPosition(vertical ? Vec3(at.x, Lerp(track.bottom, track.top, mValue), at.z)
                              : Vec3(Lerp(track.left, track.right, mValue), at.y, at.z));
}

bool Slider::TakesDrag(const Press& press) {
  const Vec2 moved = glm::abs(press.position - press.start);
  return vertical ? moved.y >= moved.x : moved.x >= moved.y;
}

void Slider::Follow(const Press& press) {
  const Rect track = BoxOf(GetObject());
  const Vec2 at = Interface::ToObject(GetObject(), press.position);
  SetValue(vertical ? (at.y - track.bottom) / std::max(track.Height(), 1.0f)
                    : (at.x - track.left) / std::max(track.Width(), 1.0f));
}

// The thumb is as long as the share of the content that is in view, and never too short for a finger.
void ScrollBar::ShowValue() {
  if (hidesAlone && thumb) thumb->SetActive(mShare < 0.999f);
  if (!thumb) return;
  const Rect track = BoxOf(GetObject());
  const float whole = vertical ? track.Height() : track.Width();
  // On a track of 200 a share of 0.1 makes the thumb 32 long, not 20, and at value 0.5 its middle
  // lies at 16 + 168 * 0.5 = 100. The outer min() keeps it within a track shorter than 32.
  const float length = std::min(whole, std::max(whole * mShare, 32.0f));
  const float at = length / 2 + (whole - length) * Value();
  thumb->SetSize(vertical ? Vec2(thumb->Size().x, length) : Vec2(length, thumb->Size().y));
  const Vec3 place = thumb->Position();
  thumb->SetPosition(vertical ? Vec3(place.x, track.top - at, place.z) : Vec3(track.left + at, place.y, place.z));
}

void ScrollBar::SetShare(float share) {
  if (share == mShare) return;
  mShare = share;
  ShowValue();
}

// A press on the thumb only notes where it was gripped, so the value does not jump; a press
// elsewhere brings the thumb there at once.
void ScrollBar::OnPress(const Press& press) {
  mGrip = 0;
  if (!thumb) return;
  const Vec2 from = Interface::ToObject(*thumb, press.position);
  const Rect grip = BoxOf(*thumb);
  if (grip.Contains(from))
    mGrip = vertical ? from.y : from.x;
  else
    Follow(press);
}

void ScrollBar::Follow(const Press& press) {
  if (!thumb) return Slider::Follow(press);
  const Rect track = BoxOf(GetObject());
  const Vec2 at = Interface::ToObject(GetObject(), press.position);
  const float length = vertical ? thumb->Size().y : thumb->Size().x;
  const float room = std::max((vertical ? track.Height() : track.Width()) - length, 1.0f);
  // The reverse of ShowValue(): with a track of 200, a thumb of 32, a grip of 10 and the finger
  // 110 from the left, (110 - 10 - 16) / 168 = 0.5. Vertical bars add the grip, because they
  // measure down from the top while y grows upwards.
  SetValue(((vertical ? track.top - at.y + mGrip : at.x - track.left - mGrip) - length / 2) / room);
}

}  // namespace engine
