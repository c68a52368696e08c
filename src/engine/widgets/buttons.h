// What is pressed: buttons, toggles and radio buttons.
#pragma once
#include "engine/widgets/label.h"
#include "engine/widgets/touchable.h"
#include "engine/widgets/widget.h"

namespace engine {

// A button, which sinks while it is pressed. After SetEnabled(false) it is grey, but still keeps touches from what lies
// behind it.
class Button : public Touchable {
 public:
  // Where a click leads. The Escape key clicks a button that leads Out of its view, or Back one step within it, as from
  // a page or panel, or by answering No.
  enum class Leads { Onward, Out, Back };
  BOOST_DESCRIBE_NESTED_ENUM(Leads, Onward, Out, Back)

  Handlers<> click;
  PartRef<Widget> face;  // the part that sinks, by default the child "face"; without one the whole button sinks
  float sink = 5;        // interface units
  std::string sound;     // for whoever listens to `clicked`; empty: the usual knock
  Leads leads = Leads::Onward;

  // Runs the handlers of a tap, also while input is locked. Does nothing while the button is disabled.
  void Click();
  // Any button was clicked, before its handlers run: the game plays its sound.
  static inline Event<Button&> clicked;

  void Sink();  // each drawn frame

  void Created() override { face.SetDefault(GetObject(), "face"); }

  void OnPress(const Press&) override { ++mPresses; }
  void OnRelease(const Press&) override { --mPresses; }
  void OnClick(const Press&) override { Click(); }

 private:
  int mPresses = 0;
  float mSunk = 0;
};

// A switch that is on or off. Toggles of one group (other than 0) in one view go off when another goes on.
class Toggle : public Touchable {
 public:
  // Raised once for each change, also when code makes it, and once with the state when the toggle starts. Changes
  // before that are not reported one by one.
  Handlers<bool> changed;

  int group = 0;
  bool mayBeNone = false;                // a tap on the toggle that is on turns it off
  PartRef<Object> selected, unselected;  // shown in that state; by default the children of these names
  std::string sound;                     // for whoever listens to `tapped`
  static inline Event<Toggle&> tapped;   // by hand, not by code; before its handlers run

  bool On() const { return mOn; }
  void SetOn(bool on);

  void Created() override;
  void Started() override;
  void OnClick(const Press&) override;

 private:
  void Set(bool on);
  void ShowState();

  bool mOn = false, mReports = false;
};

// A button of a group, of which one is selected: selecting it unselects the others. Only an unselected one can be
// tapped.
class RadioButton : public Touchable {
 public:
  enum class State { None, Selected, Unselected, Disabled };

  int group = 0;
  PartRef<Object> selected, unselected, disabled;  // shown in that state; by default the children of these names
  Handlers<> click;                                // after a tap has selected it
  static inline Event<RadioButton&> tapped;        // by hand, not by code; before it is selected

  State GetState() const { return mState; }
  void SetState(State state);
  void Check();  // selects it, a disabled one too, without `click`
  void SetUsable(bool usable) { SetState(usable ? State::Unselected : State::Disabled); }

  void Created() override;
  void OnClick(const Press&) override;

 private:
  State mState = State::None;
};

}  // namespace engine
