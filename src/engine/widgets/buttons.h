// What is pressed: buttons, toggles and radio buttons.
#pragma once
#include "engine/widgets/label.h"
#include "engine/widgets/touchable.h"
#include "engine/widgets/widget.h"

namespace engine {

// Sinks while it is pressed. SetEnabled(false) takes its colour out; it still keeps touches from what lies behind it.
class Button : public Touchable {
 public:
  // Where it leads, for whoever leaves a screen without a finger, as by a key. Back undoes one step within its view: it
  // leaves a page or panel, or answers No.
  enum class Leads { Onward, Out, Back };
  BOOST_DESCRIBE_NESTED_ENUM(Leads, Onward, Out, Back)

  Handlers<> click;
  PartRef<Widget> face;  // the child "face": it sinks, onto the rest; without one the whole button does
  float sink = 5;        // interface units
  std::string sound;     // for whoever listens to `clicked`; empty: the usual knock
  Leads leads = Leads::Onward;

  // As if it was tapped: the same handlers, also while input is locked. Nothing while it is disabled.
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

// On or off. Toggles of one group (other than 0) in one view go off when another goes on.
class Toggle : public Touchable {
 public:
  // Reports each change once, also when code sets it, and once its state when it starts: set before, it only takes
  // note.
  Handlers<bool> changed;

  int group = 0;
  bool mayBeNone = false;                // a tap turns off the one that is on, too
  PartRef<Object> selected, unselected;  // shown in that state; the children of these names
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

// One of several looks of a button; selecting one unselects the others of its group. Only an unselected one can be
// tapped.
class RadioButton : public Touchable {
 public:
  enum class State { None, Selected, Unselected, Disabled };

  int group = 0;
  PartRef<Object> selected, unselected, disabled;  // shown in that state; the children of these names
  Handlers<> click;                                // tapped and selected by it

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
