// Shows a part of content that is larger than the object. What lies below its object is cut off at the object's size;
// its first child is the content and moves. Content starts at the upper left corner.
#pragma once
#include "engine/widgets/bars.h"
#include "engine/widgets/flick.h"
#include "engine/widgets/touchable.h"

namespace engine {

class ScrollView : public Touchable {
 public:
  enum class Way { Vertical, Horizontal, Both };
  BOOST_DESCRIBE_NESTED_ENUM(Way, Vertical, Horizontal, Both)

  Way way = Way::Vertical;
  Vec2 margin{0, 0};        // free room before and after the content
  PartRef<Object> content;  // the first child when there is none
  PartRef<ScrollBar> bar;
  bool snaps = false;       // comes to rest with a row in its middle
  Handlers<> dragFinished;  // by the finger
  Handlers<> reachedEnd;    // the wheel or the bar leads to the end of the content

  // How far the content has moved from its start: up and to the right are positive, so a list that shows its end has a
  // positive y.
  Vec2 Offset() const { return mOffset; }
  void SetOffset(Vec2 offset);                      // at once, also beyond the ends, from where it springs back
  void SpringTo(Vec2 offset, float strength = 10);  // 10: two thirds of the way in 0.1 s
  void CentreOn(Object& row, float strength = 10);
  void Stop();  // no more gliding and springing
  // Scrolls to the start: now, and again after this frame's layout, so that rows that were just added count.
  void Reset();
  // Share of the way from the start, 0, to the end, 1.
  float Position() const;
  void SetPosition(float share);

  bool Dragging() const { return mDragging; }

  bool Clips() const override { return true; }

  bool TakesDrag(const Press& press) override;
  void OnDragStart(const Press&) override;
  void OnDrag(const Press& press) override;
  void OnDragEnd(const Press& press) override;
  bool OnScroll(float steps) override;
  bool Catches() override;  // while it glides

  void Created() override;

 private:
  friend struct Interface;
  void Settle(float seconds);  // once a frame, after the layout

  Object* Content() const;
  void Measure(bool anew = false);
  Vec2 Along(Vec2 distance) const;  // without the side it doesn't scroll to
  Vec2 Clamped(Vec2 offset) const;
  Vec2 OffsetFor(Object& row) const;
  Object* NearestTo(Vec2 offset) const;
  void Place();

  Vec2 mOffset{0};
  Flick mFlick;
  Vec2 mStart{0}, mEnd{0};  // place of the content at its start; offset at its end
  Rect mBounds;             // of content that neither has a size nor arranges itself
  uint32_t mMeasured = 0;   // its tree revision at the layout that measured it
  std::optional<Vec2> mTarget;
  float mStrength = 10;
  bool mDragging = false, mResets = true, mSnapping = false;
};

}  // namespace engine
