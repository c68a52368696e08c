#include "engine/scene/routine.h"

#include "engine/scene/engine.h"
#include "engine/scene/tween.h"
#include "engine/scene/world.h"

namespace engine {

// A routine with the parts it waits for, from its start to its end.
struct RoutineRun {
  enum class State { Running, Stopped, Completed, Failed } state = State::Running;
  enum class Wait { Nothing, Frame, GameTime, RealTime, EndOfFrame, FixedStep, Test, End } wait = Wait::Nothing;
  int64_t frame = 0;           // Frame: which; other waits: since when
  int ends = 0;                // EndOfFrame: how many are left
  double time = 0;             // GameTime, RealTime
  std::function<bool()> test;  // Test: tried once a frame; End: of a tween or another run
  std::exception_ptr testError;

  Owner owner;
  bool executing = false;
  RoutinePromise* outer = nullptr;    // owns all that runs inside it
  RoutinePromise* current = nullptr;  // the part that goes on next

  ~RoutineRun() { Free(); }

  void Free() {
    if (RoutinePromise* part = std::exchange(outer, nullptr)) part->handle.destroy();
  }
  void End(State how) {
    state = how;
    if (!executing) Free();
  }
  void WaitFor(Wait kind) {
    wait = kind;
    frame = Time::frame;
  }

  // Runs the routine up to its next wait.
  void Continue() {
    executing = true;
    while (state == State::Running) {
      if (owner.Gone()) {
        state = State::Stopped;
        break;
      }
      wait = Wait::Nothing;
      const RoutinePromise& part = *current;
      part.handle.resume();
      if (part.handle.done()) {
        current = part.caller;
        if (!current) state = part.error ? State::Failed : State::Completed;
      } else if (wait != Wait::Nothing) {
        break;
      }
    }
    executing = false;
    if (state == State::Running) return;
    if (state == State::Failed) Guard("routine", [&] { std::rethrow_exception(outer->error); });
    Free();
  }

  bool TestHolds() {
    try {
      return test();
    } catch (...) {
      testError = std::current_exception();
      return true;
    }
  }

  bool DueInFrame() {
    switch (wait) {
      case Wait::Frame:
        return Time::frame >= frame;
      case Wait::GameTime:
        return Time::now >= time && Time::frame > frame;
      case Wait::RealTime:
        return Time::realNow >= time && Time::frame > frame;
      case Wait::Test:
        return TestHolds();
      default:
        return false;
    }
  }
};

bool RoutineRef::Running() const { return mRun && mRun->state == RoutineRun::State::Running && !mRun->owner.Gone(); }
bool RoutineRef::Completed() const { return mRun && mRun->state == RoutineRun::State::Completed; }
bool RoutineRef::Failed() const { return mRun && mRun->state == RoutineRun::State::Failed; }
void RoutineRef::Stop() {
  if (const auto run = mRun; Running()) run->End(RoutineRun::State::Stopped);
}

AnyRoutine::~AnyRoutine() {
  if (mPromise) mPromise->handle.destroy();
}

using Promise = RoutinePromise;

std::suspend_always Promise::await_transform(Frames wait) {
  run->WaitFor(RoutineRun::Wait::Frame);
  run->frame += std::max(wait.count, 1);
  return {};
}
std::suspend_always Promise::await_transform(Seconds wait) {
  run->WaitFor(RoutineRun::Wait::GameTime);
  run->time = DueAfter(Time::now, wait.seconds);
  return {};
}
std::suspend_always Promise::await_transform(RealSeconds wait) {
  run->WaitFor(RoutineRun::Wait::RealTime);
  run->time = DueAfter(Time::realNow, wait.seconds);
  return {};
}
std::suspend_always Promise::await_transform(EndOfFrame wait) {
  run->WaitFor(RoutineRun::Wait::EndOfFrame);
  run->ends = wait.count;
  return {};
}
std::suspend_always Promise::await_transform(FixedStep) {
  run->WaitFor(RoutineRun::Wait::FixedStep);
  return {};
}
Promise::TestWait Promise::await_transform(Until wait) {
  if (wait.test()) return {true, run};
  run->WaitFor(RoutineRun::Wait::Test);
  run->test = std::move(wait.test);
  return {false, run};
}
Promise::TestWait Promise::await_transform(const Tween& tween) {
  if (tween.Ended()) return {true, run};
  run->WaitFor(RoutineRun::Wait::End);
  run->test = [tween] { return tween.Ended(); };
  return {false, run};
}
Promise::OtherWait Promise::await_transform(RoutineRef other) {
  if (!other.Running()) return {{true, run}, other};
  run->WaitFor(RoutineRun::Wait::End);
  run->test = [other] { return !other.Running(); };
  return {{false, run}, other};
}
void Promise::TestWait::await_resume() const {
  if (run->testError) std::rethrow_exception(std::exchange(run->testError, nullptr));
}
void Promise::PartWait::await_suspend(std::coroutine_handle<>) const {
  part.mPromise->run = caller->run;
  part.mPromise->caller = caller;
  caller->run->current = part.mPromise;
}
RoutinePromise& Promise::PartWait::Ended() const {
  if (part.mPromise->error) std::rethrow_exception(part.mPromise->error);
  return *part.mPromise;
}

static std::vector<std::shared_ptr<RoutineRun>>& Runs() {
  static auto& runs = *new std::vector<std::shared_ptr<RoutineRun>>;
  return runs;
}

// Continues the routines for which `due` returns true. Those that start meanwhile have had their turn already.
template <class F>
static bool ContinueWhere(F due) {
  bool any = false;
  const size_t count = Runs().size();
  for (size_t i = 0; i < count; ++i) {
    RoutineRun& run = *Runs()[i];
    if (run.state != RoutineRun::State::Running || run.executing || run.owner.Gone() || !due(run)) continue;
    run.Continue();
    any = true;
  }
  return any;
}

RoutineRef Routines::Start(Component* owner, AnyRoutine routine) {
  RoutineRef ref;
  ref.mRun = std::make_shared<RoutineRun>();
  RoutineRun& run = *ref.mRun;
  run.owner = owner;
  run.outer = run.current = std::exchange(routine.mPromise, nullptr);
  run.outer->run = &run;
  Runs().push_back(ref.mRun);
  run.Continue();
  return ref;
}

void Routines::Stop(const Component* owner) {
  const auto all = Runs();  // what ends may start and stop others
  for (const auto& run : all)
    if (run->state == RoutineRun::State::Running && run->owner == owner) run->End(RoutineRun::State::Stopped);
}

void Routines::RunFrame() {
  ContinueWhere([](RoutineRun& run) { return run.DueInFrame(); });
}

void Routines::RunAfterTweens() {
  while (ContinueWhere([](RoutineRun& run) { return run.wait == RoutineRun::Wait::End && run.TestHolds(); })) {
  }
  std::erase_if(Runs(), [](const auto& run) { return run->state != RoutineRun::State::Running; });
}

void Routines::RunFixedStep() {
  ContinueWhere([](RoutineRun& run) { return run.wait == RoutineRun::Wait::FixedStep; });
}

void Routines::RunEndOfFrame() {
  ContinueWhere([](RoutineRun& run) { return run.wait == RoutineRun::Wait::EndOfFrame && --run.ends <= 0; });
}

void Routines::Clean() {
  const auto all = Runs();
  for (const auto& run : all)
    if (run->state == RoutineRun::State::Running && run->owner.Gone()) run->End(RoutineRun::State::Stopped);
}

void Routines::Clear() {
  const auto all = std::exchange(Runs(), {});
  for (const auto& run : all) run->End(RoutineRun::State::Stopped);
}

RoutineRef Engine::Run(AnyRoutine routine) { return Routines::Start(nullptr, std::move(routine)); }

}  // namespace engine
