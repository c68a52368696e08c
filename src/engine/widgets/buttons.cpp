/*
 * Handles taps on buttons, toggles and radio buttons and shows their state. A tap that counts
 * raises the event shared by the class first, and the control's own handlers run last. Groups keep
 * no list of members: ForOthers() searches the view whenever one of a group is selected.
 */
#include "engine/widgets/buttons.h"

#include "engine/base/clock.h"
#include "engine/widgets/interface.h"

namespace engine {

COMPONENT(Button, Touchable, (face, sink, sound, leads), (Click))
COMPONENT(Toggle, Touchable, (group, mayBeNone, selected, unselected, sound, SetOn))
COMPONENT(RadioButton, Touchable, (group, selected, unselected, disabled), (Check))

// A button that nobody listens to is a picture: it neither sinks nor makes a sound.
static bool IsHeard(const Button& button) {
  // Another touchable on the same object counts as a listener too, unless it is a HitBox.
  const auto hears = [&](const auto& component) {
    return component.get() != &button && dynamic_cast<const Touchable*>(component.get()) &&
           !dynamic_cast<const HitBox*>(component.get());
  };
  return !button.click.Empty() || std::ranges::any_of(button.GetObject().Components(), hears);
}

void Button::Click() {
  if (!EnabledSelf() || !IsHeard(*this)) return;
  clicked.Raise(*this);
  click.Raise();
}

// The button sinks within a frame, and rises a little more softly.
void Button::Sink() {
  const float goal = mPresses > 0 && IsHeard(*this) ? sink : 0;
  if (mSunk == goal) return;
  // The full rise takes 0.08 seconds of real time whatever `sink` is: with a sink of 5 and a frame
  // of 0.016 seconds it is 1 unit a frame.
  const float sunk = goal > mSunk ? goal : std::max(goal, mSunk - sink * Time::realDelta / 0.08f);
  Widget* widget = face ? face.Get() : Get<Widget>();
  if (!widget) widget = &GetObject().Add<Widget>();
  // Applies only the difference, so a shift that the widget has from elsewhere is kept.
  widget->shift.y -= sunk - mSunk;
  mSunk = sunk;
}

// Calls `f` for the others of the same group in the same view.
template <class T, class F>
static void ForOthers(const T& one, F&& f) {
  for (T* other : Interface::ViewOf(one.GetObject()).template AllBelow<T>(true))
    if (other != &one && other->group == one.group) f(*other);
}

void Toggle::Created() {
  selected.SetDefault(GetObject(), "selected");
  unselected.SetDefault(GetObject(), "unselected");
  ShowState();
}

void Toggle::Started() {
  mReports = true;
  // Called although the state stays the same, for the one report at the start.
  Set(mOn);
}

void Toggle::SetOn(bool on) {
  if (mReports) {
    if (on != mOn) Set(on);
  } else {
    mOn = on;
    ShowState();
  }
}

void Toggle::Set(bool on) {
  // The others go off first, so handlers of `changed` find the group settled. This cannot go round
  // in circles: SetOn(false) leads to Set(false), which looks for no others.
  if (on && group) ForOthers(*this, [](Toggle& other) { other.SetOn(false); });
  mOn = on;
  ShowState();
  changed.Raise(on);
}

void Toggle::ShowState() {
  if (selected) selected->SetActive(mOn);
  if (unselected) unselected->SetActive(!mOn);
}

void Toggle::OnClick(const Press&) {
  if (mOn && group && !mayBeNone) return;
  tapped.Raise(*this);
  SetOn(!mOn);
}

void RadioButton::Created() {
  selected.SetDefault(GetObject(), "selected");
  unselected.SetDefault(GetObject(), "unselected");
  disabled.SetDefault(GetObject(), "disabled");
}

void RadioButton::SetState(State state) {
  if (state == mState) return;
  mState = state;
  // Going back to None leaves the parts as they were last shown.
  if (state == State::None) return;
  if (selected) selected->SetActive(state == State::Selected);
  if (unselected) unselected->SetActive(state == State::Unselected);
  if (disabled) disabled->SetActive(state == State::Disabled);
}

void RadioButton::Check() {
  SetState(State::Selected);
  ForOthers(*this, [](RadioButton& other) {
    if (other.Running() && other.mState != State::Disabled) other.SetState(State::Unselected);
  });
}

void RadioButton::OnClick(const Press&) {
  if (mState == State::Selected || mState == State::Disabled) return;
  tapped.Raise(*this);
  Check();
  click.Raise();
}

}  // namespace engine
