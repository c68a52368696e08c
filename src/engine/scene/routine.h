// Routines: functions that wait. They run at once up to their first wait, then on whenever it is over.
//
//   Routine ViewChest::Open(int gems) {       // parameters by value; a member, not a capturing lambda
//     mLid->Play("open");
//     co_await Seconds(0.5f);
//     co_await ScaleTo(*mGems, 1, 0.2f);      // a tween, until its end
//     co_await CountUp(gems);                 // another routine, as a part of this one: its errors come up here
//     bool all = co_await mFlight;            // a run started elsewhere: did it complete?
//   }
//   Run(Open(gems));                          // from a component; it ends with the component
//
// A routine may destroy its own owner: it goes on up to its next wait and ends there. An error ends it for good
// and is logged.
#pragma once
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

#include "engine/base/ref.h"

namespace engine {

class Tween;
struct RoutineRun;

struct Frames {
  explicit Frames(int count = 1) : count(count) {}
  int count;  // 1: the next frame
};
struct Seconds {  // of game time; resumes in the first frame at or after it
  explicit Seconds(float seconds) : seconds(seconds) {}
  float seconds;
};
struct RealSeconds {
  explicit RealSeconds(float seconds) : seconds(seconds) {}
  float seconds;
};
struct EndOfFrame {  // after drawing
  explicit EndOfFrame(int count = 1) : count(count) {}
  int count;
};
struct FixedStep {};  // after the components' next FixedUpdate()
struct Until {        // first tried at once, then once a frame
  explicit Until(std::function<bool()> test) : test(std::move(test)) {}
  std::function<bool()> test;
};

// One run of a routine, as its starter sees it. Copies mean the same run, and it stays usable after the end.
class RoutineRef {
 public:
  bool Running() const;
  bool Completed() const;  // came to its end: neither stopped nor broken off by an error
  bool Failed() const;     // broken off by an error
  void Stop();             // ends at the wait where it stands, or at its next one
  explicit operator bool() const { return mRun != nullptr; }  // has ever been started

 private:
  friend struct Routines;
  std::shared_ptr<RoutineRun> mRun;
};

class [[nodiscard]] Routine {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  Routine(Routine&& other) noexcept : mHandle(std::exchange(other.mHandle, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(mHandle, other.mHandle);
    return *this;
  }
  ~Routine() {
    if (mHandle) mHandle.destroy();
  }

 private:
  friend struct Routines;
  friend struct RoutineRun;
  explicit Routine(Handle handle) : mHandle(handle) {}
  Handle mHandle;
};

// The compiler's side of a routine.
struct Routine::promise_type {
  Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }

  std::suspend_always await_transform(Frames wait);
  std::suspend_always await_transform(Seconds wait);
  std::suspend_always await_transform(RealSeconds wait);
  std::suspend_always await_transform(EndOfFrame wait);
  std::suspend_always await_transform(FixedStep wait);

  struct TestWait {
    bool ready;
    RoutineRun* run;
    bool await_ready() const noexcept { return ready; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const;  // throws what the test threw
  };
  TestWait await_transform(Until wait);
  TestWait await_transform(const Tween& tween);

  struct OtherWait : TestWait {
    RoutineRef other;
    bool await_resume() const { return other.Completed(); }
  };
  OtherWait await_transform(RoutineRef other);

  struct PartWait {
    Routine part;
    bool await_ready() const noexcept { return false; }
    void await_suspend(Handle caller) const;
    void await_resume() const {
      if (part.mHandle.promise().error) std::rethrow_exception(part.mHandle.promise().error);
    }
  };
  PartWait await_transform(Routine part) { return {std::move(part)}; }

  RoutineRun* run = nullptr;  // what this is a part of
  Handle caller;              // goes on when this has ended
  std::exception_ptr error;
};

}  // namespace engine
