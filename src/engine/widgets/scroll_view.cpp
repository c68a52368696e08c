#include "engine/widgets/scroll_view.h"

#include "engine/draw/renderer.h"
#include "engine/widgets/layout.h"

namespace engine {

COMPONENT(ScrollView, Touchable, (way, margin, content, bar, snaps), (Reset, Stop))

static constexpr float WheelStep = 80;    // interface units
static constexpr float GlideLoss = 2.6f;  // a glide loses 93 % of its speed in a second
static constexpr float LeastThrow = 60;   // units a second: slower fingers put it down
static constexpr float SpringBack = 14;

Object* ScrollView::Content() const {
  if (content) return content.Get();
  for (const auto& child : GetObject().Children())
    if (!child->Dying()) return child.get();
  return nullptr;
}

void ScrollView::Created() {
  if (!bar) return;
  bar->view = this;
  bar->changed.Add(this, [this] {
    if (std::abs(bar->Value() - Position()) <= 1e-4f) return;
    SetPosition(bar->Value());
    if (mOffset == mEnd) reachedEnd.Raise();
  });
}

void ScrollView::Measure(bool anew) {
  Object* moved = Content();
  if (!moved) return;
  const Rect view = BoxOf(GetObject());
  const Arranger* arranger = moved->Get<Arranger>();
  const bool sized = moved->Size().x > 0 && moved->Size().y > 0;
  if (!arranger && !sized && (anew || mMeasured != moved->TreeRevision())) mBounds = BoundsBelow(*moved, moved);
  const Rect all = arranger ? arranger->Whole() : sized ? BoxOf(*moved) : mBounds;
  const Vec2 room =
      glm::max(Vec2(all.Width(), all.Height()) + margin * 2.0f - Vec2(view.Width(), view.Height()), Vec2(0));
  mStart = {view.left + margin.x - all.left, view.top - margin.y - all.top};
  mEnd = {-room.x, room.y};
  if (way == Way::Vertical) mEnd.x = 0;
  if (way == Way::Horizontal) mEnd.y = 0;
}

Vec2 ScrollView::Along(Vec2 distance) const {
  return {way == Way::Vertical ? 0 : distance.x, way == Way::Horizontal ? 0 : distance.y};
}

Vec2 ScrollView::Clamped(Vec2 offset) const {
  return {std::clamp(offset.x, mEnd.x, 0.0f), std::clamp(offset.y, 0.0f, mEnd.y)};
}

void ScrollView::SetOffset(Vec2 offset) {
  mOffset = offset;
  mTarget.reset();
  mFlick = {};
  mResets = false;
  Place();
}

void ScrollView::SpringTo(Vec2 offset, float strength) {
  mTarget = offset;
  mStrength = strength;
  mFlick = {};
}

Vec2 ScrollView::OffsetFor(Object& row) const {
  const Rect box = BoundsBelow(row, &GetObject()), view = BoxOf(GetObject());
  return mOffset + Along(view.Centre() - box.Centre());
}

void ScrollView::CentreOn(Object& row, float strength) {
  SpringTo(snaps ? OffsetFor(row) : Clamped(OffsetFor(row)), strength);
}

void ScrollView::Stop() {
  mTarget.reset();
  mFlick = {};
}

void ScrollView::Reset() {
  Stop();
  Measure(true);
  mOffset = Vec2(0);
  mResets = true;
  Place();
}

float ScrollView::Position() const {
  const float whole = way == Way::Horizontal ? mEnd.x : mEnd.y, now = way == Way::Horizontal ? mOffset.x : mOffset.y;
  return whole == 0 ? 0 : std::clamp(now / whole, 0.0f, 1.0f);
}

void ScrollView::SetPosition(float share) {
  Measure();
  SetOffset(way == Way::Horizontal ? Vec2(mEnd.x * share, mOffset.y) : Vec2(mOffset.x, mEnd.y * share));
}

bool ScrollView::Catches() { return glm::length(std::exchange(mFlick, {}).speed) > LeastThrow; }

bool ScrollView::TakesDrag(const Press& press) {
  const Vec2 moved = glm::abs(press.position - press.start);
  return way == Way::Both || (way == Way::Vertical) == (moved.y >= moved.x);
}

void ScrollView::OnDragStart(const Press&) {
  Stop();
  Measure(true);
  mDragging = true;
}

void ScrollView::OnDrag(const Press& press) {
  Vec2 moved = Along(press.delta);
  // Beyond its ends the content follows the finger ever less.
  const Vec2 beyond = glm::abs(mOffset - Clamped(mOffset));
  moved /= Vec2(1) + beyond / 60.0f;
  mOffset += moved;
  mFlick.Drag(moved);
  Place();
}

void ScrollView::OnDragEnd(const Press& press) {
  mDragging = false;
  mSnapping = snaps;
  mFlick.LetGo();
  if (glm::length(mFlick.speed) < LeastThrow) mFlick = {};
  if (!press.cutOff) dragFinished.Raise();
}

bool ScrollView::OnScroll(float steps) {
  Measure();
  const Vec2 from = mTarget.value_or(mOffset);
  const Vec2 to =
      Clamped(way == Way::Horizontal ? from + Vec2(steps * WheelStep, 0) : from - Vec2(0, steps * WheelStep));
  if (to == from) return false;
  SpringTo(to, 18);
  if (to == mEnd) reachedEnd.Raise();
  return true;
}

Object* ScrollView::NearestTo(Vec2 offset) const {
  Object* nearest = nullptr;
  float shortest = 0;
  if (Object* moved = Content())
    for (const auto& row : moved->Children()) {
      if (!row->ActiveSelf() || row->Dying()) continue;
      const Vec2 distance = OffsetFor(*row) - offset;
      if (const float length = glm::dot(distance, distance); !nearest || length < shortest) {
        nearest = row.get();
        shortest = length;
      }
    }
  return nearest;
}

void ScrollView::Settle(float seconds) {
  if (seconds <= 0) return;
  if (mDragging) {
    mFlick.Measure(seconds);
    return Place();
  }
  Measure();
  // The bounds count as known only here, after the layout: before it, new rows have no places.
  if (const Object* moved = Content()) mMeasured = moved->TreeRevision();
  if (mResets) {
    mOffset = Vec2(0);
    mResets = false;
  }
  // The row where the glide would end.
  if (std::exchange(mSnapping, false))
    if (Object* row = NearestTo(mOffset + mFlick.speed * 0.15f)) CentreOn(*row);
  if (mTarget) {
    mOffset = Lerp(*mTarget, mOffset, Flick::Left(mStrength, seconds));
    if (glm::length(*mTarget - mOffset) < 0.3f) {
      mOffset = *mTarget;
      mTarget.reset();
    }
  } else {
    mOffset += mFlick.Glide(seconds, GlideLoss);
    const Vec2 inside = Clamped(mOffset);
    if (inside != mOffset) {
      mFlick.speed *= Flick::Left(SpringBack, seconds);
      mOffset = Lerp(inside, mOffset, Flick::Left(SpringBack, seconds));
      if (glm::length(inside - mOffset) < 0.3f && glm::length(mFlick.speed) < 5) mOffset = inside;
    }
    if (glm::length(mFlick.speed) < 5) mFlick = {};
  }
  Place();
}

// Whole pixels keep letters sharp.
void ScrollView::Place() {
  Object* moved = Content();
  if (!moved) return;
  const float pixels = Renderer::PixelsPerUnit();
  const Vec2 place = glm::round((mStart + mOffset) * pixels) / pixels;
  moved->SetPosition({place.x, place.y, moved->Position().z});
  if (!bar) return;
  const Rect view = BoxOf(GetObject());
  const float seen = way == Way::Horizontal ? view.Width() : view.Height();
  const float hidden = way == Way::Horizontal ? -mEnd.x : mEnd.y;
  bar->SetShare(seen / std::max(seen + hidden, 1.0f));
  bar->SetValue(Position());
}

}  // namespace engine
