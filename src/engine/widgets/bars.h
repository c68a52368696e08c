// Shares of a whole: progress bars, sliders, scroll bars.
#pragma once
#include "engine/widgets/images.h"
#include "engine/widgets/touchable.h"

namespace engine {

// Shows a value from 0 to 1. Others are clamped, and what is no number counts as 0.
class ProgressBar : public Touchable {
 public:
  Handlers<> changed;     // also when code sets the value
  PartRef<Sprite> fill;   // cut to the value's share; by default the child "fill"
  PartRef<Object> thumb;  // moves to the end of the fill; by default the child "thumb"
  bool vertical = false;  // from the bottom up
  int steps = 0;          // how many values there are, both ends included; 0: any. At least 2

  float Value() const { return mValue; }
  void SetValue(float value);
  void SetPart(double part, double whole) { SetValue(whole > 0 ? float(part / whole) : 0.0f); }
  // The whole number of the step, from 0: never computed back from Value().
  int Step() const { return mStep; }
  void SetStep(int step);

  bool Solid() const override { return false; }
  void Created() override;
  void LateUpdate() override;  // follows its own size

 protected:
  virtual void ShowValue();

 private:
  void Take(float value, int step);
  float mValue = 0;
  int mStep = 0;
  Rect mShownIn;
};

// A progress bar that is set by hand: pressed or dragged anywhere on it.
class Slider : public ProgressBar {
 public:
  bool Solid() const override { return true; }
  void OnPress(const Press& press) override { Follow(press); }
  bool TakesDrag(const Press& press) override;
  void OnDrag(const Press& press) override { Follow(press); }

 protected:
  virtual void Follow(const Press& press);
};

// How far a scroll view has come, from 0 at its start to 1 at its end, and how much of its content it shows. Setting
// its value scrolls. Vertical ones run from the top down.
class ScrollBar : public Slider {
 public:
  bool hidesAlone = true;  // out of sight while all content is in view
  Ref<Touchable> view;     // the scroll view, which takes the wheel over the bar, too

  void SetShare(float share);  // the scroll view does
  float Share() const { return mShare; }

  void OnPress(const Press& press) override;
  bool OnScroll(float steps) override { return view && view->OnScroll(steps); }

 protected:
  void ShowValue() override;
  void Follow(const Press& press) override;

 private:
  float mShare = 1;
  float mGrip = 0;  // where the thumb was gripped, from its middle
};

}  // namespace engine
