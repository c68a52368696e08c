// Values that move by themselves. A tween belongs to its owner, an object or a component, and ends with it without
// any callback. It starts by itself in the next frame, so all options can be set first:
//
//   MoveTo(*arrow, {0, 20, 0}, 0.3f).Relative().Eased(Ease::OutBack).Loop(-1, Loop::BackAndForth);
//   TweenTo(this, &HomeHud::shownGold, gold, 0.5f).OnDone({this, &HomeHud::CheckGold});
//   CountTo(this, 0, reward, 1, [this](int n) { label->SetText(std::to_string(n)); });
//   Sequence(this).Append(ScaleTo(*star, 1.2f, 0.1f)).Append(ScaleTo(*star, 1, 0.1f)).Call({this, &ViewWin::Next});
//
// The start value is read when the tween starts: after its delay, or at its turn in a sequence.
#pragma once
#include <functional>
#include <memory>

#include "engine/base/event.h"
#include "engine/base/maths.h"
#include "engine/scene/ease.h"
#include "engine/scene/object.h"

namespace engine {

enum class Loop {
  Again,         // from the start each time
  BackAndForth,  // every second pass runs backwards
  Onward         // each pass goes on from where the last one ended
};

// Any value that can be tweened, as up to four numbers. Whole ones are rounded when they are read back.
struct TweenValue {
  glm::dvec4 v{0};
  bool turns = false;  // a rotation: goes the short way round

  TweenValue() = default;
  TweenValue(double n) : v(n, 0, 0, 0) {}
  TweenValue(Vec2 p) : v(p, 0, 0) {}
  TweenValue(Vec3 p) : v(p, 0) {}
  TweenValue(Vec4 p) : v(p) {}
  TweenValue(Colour c) : v(c.r, c.g, c.b, c.a) {}
  TweenValue(Quat q) : v(q.x, q.y, q.z, q.w), turns(true) {}
  template <class T>
  T As() const;
};

// A handle to a tween. Copies refer to the same tween. It stays usable after the end: to play it again, rewind it or
// ask for its state.
class Tween {
 public:
  Tween() = default;  // none: every request does nothing, and it counts as ended

  // Options, set before it starts.
  Tween& Eased(Easing easing);
  Tween& Delay(float seconds);
  Tween& Loop(int passes, engine::Loop kind = engine::Loop::Again);  // -1: endless
  Tween& Relative();                                                 // the end value counts from the start value
  Tween& From(TweenValue start);                                     // applies it at once
  Tween& BySpeed(float unitsPerSecond);                              // instead of its duration; not inside a sequence
  Tween& RealTime();                                                 // goes on whatever the speed of game time
  Tween& Paused();                                                   // does not start by itself

  Tween& OnStart(Callback<> call);    // after the delay, with the start value read
  Tween& OnStep(Callback<> call);     // after each change of the value
  Tween& OnDone(Callback<> call);     // at the end of the last pass, also through Complete()
  Tween& OnRewound(Callback<> call);  // back at the start, through Rewind() or backwards

  // Requests.
  void Play();               // on, in the direction it had
  void Pause();              // where it stands
  void Forward();            // from where it stands
  void Backward();           // the same
  void Rewind();             // to the start, and pause
  void Restart();            // from the start, with its delay
  void Complete();           // to the end at once, with its callback; an endless one to the end of this pass
  void Kill();               // stops where it stands, without a callback, for good
  void GoTo(float seconds);  // to that moment, without playing on; at the end it is complete
  // Plays to a new end value, from the value shown now (or that From() has just set) and without delay; `seconds` < 0
  // keeps the duration. Not for sequences.
  void Retarget(TweenValue end, float seconds = -1);

  bool Playing() const;    // moves, or waits for its delay
  bool Completed() const;  // stands at its end
  bool Ended() const;      // its latest play is over, in either direction, or it was killed
  bool Alive() const;      // neither killed nor without its owner
  float Share() const;     // of its whole time, 0 to 1; of one pass when endless
  float Seconds() const;   // its whole time with all passes, without the delay; -1: endless
  explicit operator bool() const { return mState != nullptr; }

  struct State;

 protected:
  friend struct Tweens;
  friend class Sequence;
  explicit Tween(std::shared_ptr<State> state) : mState(std::move(state)) {}
  std::shared_ptr<State> mState;
};

// Tweens one after another or side by side, played as one: easing, loops, delay and callbacks hold for the whole.
// An empty one ends at once.
class Sequence : public Tween {
 public:
  explicit Sequence(Referable* owner);
  Sequence& Append(Tween tween);  // after all before
  Sequence& Join(Tween tween);    // together with the one appended last
  Sequence& Insert(float at, Tween tween);
  Sequence& Interval(float seconds);
  Sequence& Call(Callback<> call);  // when everything before is over
};

struct Tweens {
  // The general form: how to read the value, and how to write it. Without an owner it lives until it has ended.
  static Tween Make(Referable* owner, std::function<TweenValue()> get, std::function<void(const TweenValue&)> set,
                    TweenValue end, float seconds);
  // End tweens without their callbacks: all of `owner`, the paused ones too; or all that are playing.
  static void Kill(const Referable* owner);
  static void KillAll();

  // For the kinds of tweens in tween.cpp.
  static Tween Start(std::shared_ptr<Tween::State> state, Referable* owner, float seconds);
};

// Tweens a data member, or what a getter and a setter (methods or lambdas) read and write. TweenValue tells which types
// can be tweened.
template <class T, class C, class V>
Tween TweenTo(T* owner, V C::* member, std::type_identity_t<V> end, float seconds) {
  return Tweens::Make(
      owner, [=] { return TweenValue(owner->*member); }, [=](const TweenValue& v) { owner->*member = v.As<V>(); }, end,
      seconds);
}
template <class T, class Get, class Set>
Tween TweenTo(T* owner, Get get, Set set, std::decay_t<std::invoke_result_t<Get, T*>> end, float seconds) {
  using V = decltype(end);
  return Tweens::Make(
      owner, [=] { return TweenValue(std::invoke(get, owner)); },
      [=](const TweenValue& v) { std::invoke(set, owner, v.As<V>()); }, end, seconds);
}
// Calls `step` in every frame with the present value between `start` and `end`.
template <class V, class F>
Tween CountTo(Referable* owner, V start, std::type_identity_t<V> end, float seconds, F step) {
  return Tweens::Make(
      owner, [=] { return TweenValue(start); }, [=](const TweenValue& v) mutable { step(v.As<V>()); }, end, seconds);
}

// Places are relative to the parent. The one-axis forms write only their own axis, so they run side by side.
Tween MoveTo(Object& object, Vec3 to, float seconds);
Tween MoveXTo(Object& object, float to, float seconds);
Tween MoveYTo(Object& object, float to, float seconds);
Tween MoveWorldTo(Object& object, Vec3 to, float seconds);
Tween ScaleTo(Object& object, Vec3 to, float seconds);
inline Tween ScaleTo(Object& object, float to, float seconds) { return ScaleTo(object, Vec3(to), seconds); }
Tween TurnTo(Object& object, Vec3 degrees, float seconds);  // the short way round

// Shakes the object by up to `strength` per axis. Position() does not change, so it may move meanwhile; several shakes
// add up, and none leaves anything behind, however it ends.
struct ShakeOptions {
  int vibrato = 10;       // swings per second
  float randomness = 90;  // degrees by which the direction changes between swings
  bool fades = true;
};
Tween Shake(Object& object, float seconds, Vec3 strength, ShakeOptions options = {});

// Moves along a smooth line through the way points, starting where the object stands. Points relative to the
// parent, at even speed. `turn` also looks along the way. Without points it ends at once.
Tween FollowPath(Object& object, std::vector<Vec3> points, float seconds, bool turn = false);

template <class T>
T TweenValue::As() const {
  if constexpr (std::is_integral_v<T>)
    return T(std::llround(v.x));
  else if constexpr (std::is_arithmetic_v<T>)
    return T(v.x);
  else if constexpr (std::is_same_v<T, Colour>)
    return {float(v.x), float(v.y), float(v.z), float(v.w)};
  else if constexpr (std::is_same_v<T, Quat>)
    return Quat(float(v.w), float(v.x), float(v.y), float(v.z));
  else
    return T(v);
}

}  // namespace engine
