/*
 * Moves values over time. Each tween has a State that its handles and the list of playing tweens
 * share; ActiveTweens::Run() calls Advance() on the listed ones once a frame. Advance() spends the
 * delay, Seek() turns the time into a pass and an eased share, and the virtual Show() applies it
 * to a value, a shake, a path or a sequence. A sequence moves its parts itself, so they are left
 * out of the list's work and ignore most requests through their own handles. Killing only marks a
 * state; Clean() takes it off the list later.
 */
#include "engine/scene/tween.h"

#include <limits>
#include <unordered_set>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/world.h"

namespace engine {

using Kind = Loop;

// Where a tween stands on its way: `at` counts seconds from 0 to Total(), over all passes and without the delay.
struct Tween::State {
  Owner owner;
  Easing easing;
  double duration = 0;  // of one pass
  // A speed above 0 replaces the duration once the start value is read, as only then the distance
  // is known.
  float delay = 0, speed = 0;
  // Below 0 the tween goes on without end.
  int passes = 1;
  Kind loop = Kind::Again;
  bool relative = false, realTime = false;
  Event<> onStart, onStep, onDone, onRewound;

  double at = 0, waited = 0;
  bool started = false;  // the start value is known
  // `ended` is set at either end, `completed` only at the far one. A killed tween counts as ended
  // but not as completed.
  bool playing = true, backwards = false, completed = false, ended = false, killed = false;
  bool part = false;  // of a sequence, which moves it
  // True while Playing() holds it, so that it is not entered twice.
  bool listed = false;
  int64_t since = 0;  // moves from the next frame on

  // All tweens, also those that are paused or have ended, as long as a handle can play them again.
  static std::unordered_set<State*>& All() {
    static auto& all = *new std::unordered_set<State*>;
    return all;
  }
  State() { All().insert(this); }
  virtual ~State() { All().erase(this); }
  virtual void ReadStart() {}
  // `share` is already mirrored and eased, and may leave 0 to 1 if the easing does. `quiet` keeps
  // callbacks from running while things are only put in place.
  virtual void Show(int64_t pass, double share, bool quiet) = 0;
  virtual void Withdraw() {}  // takes back what must not stay when it is broken off

  // Raises neither onDone nor onRewound. The state stays in the list until Clean(), so this can be
  // called while Run() goes through it.
  void Kill() {
    killed = ended = true;
    Withdraw();
  }

  bool Gone() const { return killed || owner.Gone(); }
  // The duration is tested first, so an endless tween without length has the total 0 and finishes
  // at once. An infinite total therefore implies a duration above 0.
  double Total() const {
    if (duration <= 0) return 0;
    return passes < 0 ? std::numeric_limits<double>::infinity() : duration * passes;
  }

  void Begin() {
    if (started) return;
    // Set before the calls below, so a callback that comes back here does not start it twice.
    started = true;
    ReadStart();
    onStart.Raise();
  }

  void Seek(double to, bool quiet = false) {
    Begin();
    // A callback of onStart may have killed the tween or destroyed its owner.
    if (Gone()) return;
    at = to;
    const double passed = duration > 0 ? at / duration : passes;
    // The end belongs to the last pass, not to the next one.
    const int64_t pass = std::max<int64_t>(0, completed ? std::llround(passed) - 1 : int64_t(passed));
    double share = completed ? 1 : passed - double(pass);
    // Mirrored before easing, so the way back retraces the same curve. Two passes back and forth
    // therefore end at the start value.
    if (loop == Kind::BackAndForth && pass % 2) share = 1 - share;
    Show(pass, easing.At(float(share)), quiet);
    if (!quiet) onStep.Raise();
  }

  // Ends the tween at this time, in its present direction, and calls the callback.
  void Finish(double to) {
    // The flags come before Seek(), which needs `completed` to pick the last pass, and whose
    // callbacks may start the tween again and clear `ended`.
    playing = false;
    ended = true;
    completed = !backwards;
    Seek(to);
    // A step's callback may have played it again.
    if (ended && !Gone()) (backwards ? onRewound : onDone).Raise();
  }

  void Advance(double seconds) {
    // The delay counts only forwards; going back ignores it.
    if (waited < delay && !backwards) {
      waited += seconds;
      if (waited < delay - ClockTolerance) return;
      // What the frame has left after the delay goes into the movement: with a delay of 0.5 and
      // 0.48 waited, a frame of 0.05 moves by 0.03. The lower bound is for a delay that ended
      // within the tolerance.
      seconds = std::max(0., waited - delay);
      waited = delay;
    }
    Begin();  // may find its duration from its speed
    const double to = at + (backwards ? -seconds : seconds);
    // The tolerance lets a sum of frame times that falls short by rounding finish now and not a
    // frame later.
    if (backwards && to <= ClockTolerance)
      Finish(0);
    else if (!backwards && to >= Total() - ClockTolerance)
      Finish(Total());
    else
      Seek(to);
  }
};

namespace {

// Shares ownership, so a tween whose handle was dropped plays on to its end.
std::vector<std::shared_ptr<Tween::State>>& Playing() {
  static auto& playing = *new std::vector<std::shared_ptr<Tween::State>>;
  return playing;
}

// A tween that is still listed keeps its `since`, so pausing and playing it within one frame costs
// no frame.
void Start(const std::shared_ptr<Tween::State>& state) {
  state->playing = true;
  state->completed = state->ended = false;
  if (std::exchange(state->listed, true)) return;
  state->since = Time::frame;
  Playing().push_back(state);
}

struct ValueState : Tween::State {
  std::function<TweenValue()> get;
  std::function<void(const TweenValue&)> set;
  // `end` is what the caller gave and `goal` what is aimed at; they differ for relative tweens.
  // `shown` is the value set last, from which Retarget() goes on.
  TweenValue start, end, goal, shown;
  bool startGiven = false;

  static TweenValue Mix(const TweenValue& a, const TweenValue& b, double share) {
    if (!a.turns) {
      // The ends are returned as they are, so a tween lands exactly on its goal without rounding.
      // A share beyond 1 overshoots by the same formula.
      TweenValue mixed = share == 1 ? b : a;
      if (share != 0 && share != 1) mixed.v = a.v + (b.v - a.v) * share;
      return mixed;
    }
    return glm::slerp(a.As<Quat>(), b.As<Quat>(), float(share));
  }

  // Reads the value when the movement begins, not when the tween is made. Relative from 10 with an
  // end of 5 aims at 15, and rotations are multiplied. A distance of 300 at speed 100 then lasts 3
  // seconds.
  void ReadStart() override {
    if (!startGiven) start = get();
    goal = end;
    if (relative && start.turns)
      goal = start.As<Quat>() * end.As<Quat>();
    else if (relative)
      goal.v += start.v;
    if (speed > 0) duration = glm::distance(start.v, goal.v) / speed;
  }
  void Show(int64_t pass, double share, bool) override {
    shown = Mix(start, goal, share);
    // Each pass goes on where the last one stopped: from 0 to 10, pass 2 at share 0.5 shows 5 + 20
    // = 25.
    if (loop == Kind::Onward) shown.v += (goal.v - start.v) * double(pass);
    set(shown);
  }
};

// Runs tweens and calls along one line of time. Show() brings it to the right pass, and Reach()
// moves within a pass.
struct SequenceState : Tween::State {
  struct Entry {
    // For a call both are equal. For a tween, `upTo` includes its delay and passes.
    double from, upTo;
    std::shared_ptr<Tween::State> tween;
    Callback<> call;
  };
  std::vector<Entry> entries;  // in the order in which they begin
  double lastFrom = 0;         // where the one appended last begins
  // The value before 0 makes entries that begin at 0 count as not yet reached, so that a call
  // there is run.
  double shownAt = -1;         // in the present pass; before 0 while nothing has begun
  int64_t shownPass = 0;

  void Insert(double from, std::shared_ptr<Tween::State> tween, Callback<> call) {
    double upTo = from;
    if (tween) {
      // From now on Run() passes it over, Clean() takes it off the list, and the sequence alone
      // moves it.
      tween->part = true;
      tween->playing = false;
      // An endless part counts as one pass, or what is appended after it would have no beginning.
      // Delay and passes are read here, so setting them later does not change the part's place.
      upTo += tween->delay + (tween->passes < 0 ? tween->duration : tween->Total());
    }
    duration = std::max(duration, upTo);
    // Entries with the same beginning keep the order in which they were added.
    const auto after = std::ranges::upper_bound(entries, from, {}, &Entry::from);
    entries.insert(after, {from, upTo, std::move(tween), std::move(call)});
  }

  void Show(int64_t pass, double share, bool quiet) override {
    // Goes through skipped passes one by one, so their callbacks run even when one long frame
    // spans several.
    for (; shownPass < pass; ++shownPass) {
      if (loop == Kind::BackAndForth) {
        // Back and forth, even passes end at the duration and odd ones at 0, and the next pass
        // begins right there.
        Reach(shownPass % 2 ? 0 : duration, quiet);
        continue;
      }
      Reach(duration, quiet);
      // To repeat, the parts are put back without callbacks. For Onward they are instead marked as
      // not started, so each reads its start again from where things stand now.
      if (loop == Kind::Again)
        Reach(0, true);
      else
        for (Entry& entry : entries)
          if (entry.tween) entry.tween->started = false;
      shownAt = -1;
    }
    // Going back, a pass is left at its beginning, and the one before it is entered at its end
    // without callbacks.
    for (; shownPass > pass; --shownPass) {
      if (loop == Kind::BackAndForth) {
        Reach(shownPass % 2 ? duration : 0, quiet);
        continue;
      }
      Reach(0, quiet);
      Reach(duration, true);
    }
    // An easing may overshoot, but a sequence has nothing before 0 or after its duration.
    Reach(std::clamp(share, 0., 1.) * duration, quiet);
  }

  void Withdraw() override {
    for (const Entry& entry : entries)
      if (entry.tween) entry.tween->Withdraw();
  }

  // Parts are moved in the order in which they begin, backwards in reverse: each reads what those before it left.
  void Reach(double to, bool quiet) {
    if (to == shownAt) return;
    // Arriving back at 0 is stored as -1, so that the calls at 0 run again on the next way
    // forward.
    const double from = std::exchange(shownAt, to == 0 && to < shownAt ? -1 : to);
    if (to > from) {
      for (size_t i = 0; i < entries.size() && !Gone(); ++i) {
        // A copy, since a callback may insert entries and move the list; it also keeps the tween
        // alive meanwhile.
        const Entry entry = entries[i];
        // Takes what begins at `to` or before and was not yet over at `from`. A call at 1 runs on
        // the step from 0.9 to 1, but not on that from 1 to 1.1.
        if (to < entry.from || from >= std::max(entry.upTo, entry.from)) continue;
        if (entry.tween)
          MovePart(*entry.tween, to - entry.from, to >= entry.upTo, false, quiet);
        else if (!quiet)
          Guard("sequence", entry.call);
      }
    } else {
      for (size_t i = entries.size(); i-- > 0 && !Gone();) {
        const Entry entry = entries[i];
        // Calls are not run backwards.
        if (entry.tween && to < entry.upTo && from > entry.from)
          MovePart(*entry.tween, to - entry.from, to <= entry.from, true, quiet);
      }
    }
  }

  static void MovePart(Tween::State& part, double at, bool over, bool backwards, bool quiet) {
    at -= part.delay;
    // Within its delay a part that has not started is left alone, so it reads its start value only
    // when its own movement begins.
    if (part.Gone() || (!part.started && at < 0)) return;
    // Set before Seek(), which picks the last pass by it. Finish() is not used for parts, so their
    // final callbacks are raised below.
    part.completed = over && !backwards;
    part.ended = over;
    part.Seek(std::clamp(at, 0., part.passes < 0 ? part.duration : part.Total()), quiet);
    if (over && !quiet) (backwards ? part.onRewound : part.onDone).Raise();
  }
};

}  // namespace

// Options.

Tween& Tween::Eased(Easing easing) {
  mState->easing = std::move(easing);
  return *this;
}
Tween& Tween::Delay(float seconds) {
  mState->delay = seconds;
  return *this;
}
Tween& Tween::Loop(int passes, Kind kind) {
  mState->passes = passes;
  mState->loop = kind;
  return *this;
}
Tween& Tween::Relative() {
  mState->relative = true;
  return *this;
}
// Takes effect when the start is read, so it must be set before the movement begins.
Tween& Tween::BySpeed(float unitsPerSecond) {
  mState->speed = unitsPerSecond;
  return *this;
}
Tween& Tween::RealTime() {
  mState->realTime = true;
  return *this;
}
// It drops off the list at the next Clean(); from then on only a handle keeps it, and Play() lists
// it again.
Tween& Tween::Paused() {
  mState->playing = false;
  return *this;
}
Tween& Tween::OnStart(Callback<> call) {
  mState->onStart.Add(std::move(call));
  return *this;
}
Tween& Tween::OnStep(Callback<> call) {
  mState->onStep.Add(std::move(call));
  return *this;
}
Tween& Tween::OnDone(Callback<> call) {
  mState->onDone.Add(std::move(call));
  return *this;
}
Tween& Tween::OnRewound(Callback<> call) {
  mState->onRewound.Add(std::move(call));
  return *this;
}

// Sets the value at once, even while a delay is still running. Tweens that do not move a single
// value ignore it.
Tween& Tween::From(TweenValue start) {
  if (auto* state = dynamic_cast<ValueState*>(mState.get())) {
    state->start = state->shown = start;
    state->startGiven = true;
    state->set(start);
  }
  return *this;
}

// Requests. Callbacks may drop the last handle, so each keeps the state while it works.

void Tween::Play() {
  const auto state = mState;
  if (!state || state->Gone() || state->part || (state->playing && state->listed)) return;
  // At the end of its present direction there is nothing left to play. A completed tween needs
  // Restart() or Backward().
  const bool there = state->backwards ? state->started && state->at <= 0 : state->completed;
  if (!there) Start(state);
}

void Tween::Pause() {
  if (mState) mState->playing = false;
}

void Tween::Forward() {
  if (mState) mState->backwards = false;
  Play();
}

void Tween::Backward() {
  if (mState) mState->backwards = true;
  Play();
}

void Tween::Rewind() {
  const auto state = mState;
  if (!state || state->Gone() || state->part) return;
  // Read before Seek() sets the time to 0; a tween that never left its start raises nothing.
  const bool away = state->at > 0;
  state->playing = state->completed = state->backwards = false;
  state->ended = true;
  state->waited = 0;
  if (state->started) state->Seek(0, true);
  if (away) state->onRewound.Raise();
}

// The delay counts anew, but the start value stays the one read the first time, and onStart is not
// raised again.
void Tween::Restart() {
  const auto state = mState;
  if (!state || state->Gone() || state->part) return;
  state->completed = state->backwards = false;
  state->waited = 0;
  if (state->started) state->Seek(0, true);
  Start(state);
}

void Tween::Complete() {
  const auto state = mState;
  if (!state || state->Gone() || state->part || state->completed) return;
  // First, since the total may depend on a speed and the start value.
  state->Begin();
  state->backwards = false;
  const double total = state->Total();
  // An endless tween goes to the end of its present pass: at 2.5 with a duration of 1 it finishes
  // at 3.
  state->Finish(std::isfinite(total) ? total : (std::floor(state->at / state->duration) + 1) * state->duration);
}

void Tween::Kill() {
  if (mState) mState->Kill();
}

// The time leaves out the delay. The tween stays paused there until it is played, unless the time
// reaches the end, which completes it with its callbacks.
void Tween::GoTo(float seconds) {
  const auto state = mState;
  if (!state || state->Gone() || state->part) return;
  state->Begin();
  if (seconds >= state->Total() - ClockTolerance) return Complete();
  state->playing = state->completed = state->ended = false;
  state->Seek(std::max(seconds, 0.f));
}

void Tween::Retarget(TweenValue end, float seconds) {
  const auto state = std::dynamic_pointer_cast<ValueState>(mState);
  if (!state || state->Gone() || state->part) return;
  // Goes on from what was shown last, so a change on the way makes no jump.
  state->start = state->started || state->startGiven ? state->shown : state->get();
  state->startGiven = true;
  // Set directly, because ReadStart() does not run again for a tween that has started.
  state->goal = state->end = end;
  state->relative = state->backwards = false;
  // A negative time keeps the present duration or speed.
  if (seconds >= 0) {
    state->duration = seconds;
    state->speed = 0;
  }
  if (state->speed > 0) state->duration = glm::distance(state->start.v, end.v) / state->speed;
  state->at = 0;
  // The delay counts as spent, so the new movement begins without a wait.
  state->waited = state->delay;
  Start(state);
}

bool Tween::Playing() const { return mState && mState->playing && !mState->Gone(); }
bool Tween::Completed() const { return mState && mState->completed; }
bool Tween::Ended() const { return !mState || mState->ended || mState->Gone(); }
bool Tween::Alive() const { return mState && !mState->Gone(); }
float Tween::Seconds() const {
  const double total = mState ? mState->Total() : 0;
  return std::isfinite(total) ? float(total) : -1;
}
float Tween::Share() const {
  if (!mState || mState->completed) return 1;
  const double total = mState->Total();
  // An endless tween gives the share of its present pass. The lower bound avoids 0 / 0 for one
  // without length.
  return float(std::isfinite(total) ? mState->at / std::max(total, 1e-9) : std::fmod(mState->at / mState->duration, 1));
}

// Sequences.

Sequence::Sequence(Referable* owner) : Tween(std::make_shared<SequenceState>()) {
  mState->owner = owner;
  Start(mState);
}
static SequenceState& Of(const std::shared_ptr<Tween::State>& state) { return static_cast<SequenceState&>(*state); }

Sequence& Sequence::Append(Tween tween) {
  // The present end of the sequence, pauses included: after a tween of 1 second and an
  // Interval(0.5), the next one begins at 1.5. Join() then uses the same beginning.
  Of(mState).lastFrom = mState->duration;
  return Join(std::move(tween));
}
Sequence& Sequence::Join(Tween tween) { return Insert(float(Of(mState).lastFrom), std::move(tween)); }
Sequence& Sequence::Insert(float at, Tween tween) {
  if (tween.mState) Of(mState).Insert(at, tween.mState, {});
  return *this;
}
Sequence& Sequence::Interval(float seconds) {
  mState->duration += seconds;
  return *this;
}
Sequence& Sequence::Call(Callback<> call) {
  Of(mState).Insert(mState->duration, nullptr, std::move(call));
  return *this;
}

// The list of what moves.

Tween Tweens::Make(Referable* owner, std::function<TweenValue()> get, std::function<void(const TweenValue&)> set,
                   TweenValue end, float seconds) {
  auto state = std::make_shared<ValueState>();
  state->get = std::move(get);
  state->set = std::move(set);
  state->end = end;
  return Start(std::move(state), owner, seconds);
}

void Tweens::Kill(const Referable* owner) {
  // Goes through all states and not only the listed ones, because a paused tween could still be
  // played by its handle.
  for (Tween::State* state : Tween::State::All())
    if (state->owner == owner) state->Kill();
}
void Tweens::KillAll() {
  for (const auto& state : Playing()) state->Kill();
}

Tween Tweens::Start(std::shared_ptr<Tween::State> state, Referable* owner, float seconds) {
  state->owner = owner;
  state->duration = seconds;
  engine::Start(state);
  return Tween(std::move(state));
}

void ActiveTweens::Run() {
  // The count is fixed and the list indexed, since callbacks may add tweens and move the list;
  // those added wait for the next frame.
  const size_t count = Playing().size();
  for (size_t i = 0; i < count; ++i) {
    Tween::State& state = *Playing()[i];
    if (!state.playing || state.part || state.Gone() || state.since == Time::frame) continue;
    // A tween whose step fails under Guard is killed, so it does not fail again in each frame.
    if (!Guard("tween", [&] { state.Advance(state.realTime ? Time::realDelta : Time::delta); })) state.Kill();
  }
  Clean();
}

void ActiveTweens::Clean() {
  std::erase_if(Playing(), [](const auto& state) {
    // For tweens whose owner has gone without a Kill(). Withdrawing a second time changes nothing,
    // as a shake has then no offset left.
    if (state->Gone()) state->Withdraw();
    state->listed = state->playing && !state->part && !state->Gone();
    return !state->listed;
  });
}

void ActiveTweens::Clear() { Playing().clear(); }

// Tweens of objects.

// The types of the parameters choose the Vec3 form of a setter that has overloads.
static Tween Along(Object& object, Vec3 (Object::*get)() const, void (Object::*set)(Vec3), Vec3 to, float seconds) {
  return TweenTo(&object, get, set, to, seconds);
}
// Reads the whole position anew at each step and changes one axis, so tweens of x and y can run
// side by side on one object.
static Tween MoveAxis(Object& object, int axis, float to, float seconds) {
  return TweenTo(
      &object, [=](Object* o) { return o->Position()[axis]; },
      [=](Object* o, float value) {
        Vec3 position = o->Position();
        position[axis] = value;
        o->SetPosition(position);
      },
      to, seconds);
}

Tween MoveTo(Object& object, Vec3 to, float seconds) {
  return Along(object, &Object::Position, &Object::SetPosition, to, seconds);
}
Tween MoveWorldTo(Object& object, Vec3 to, float seconds) {
  return Along(object, &Object::WorldPosition, &Object::SetWorldPosition, to, seconds);
}
Tween ScaleTo(Object& object, Vec3 to, float seconds) {
  return Along(object, &Object::Scale, &Object::SetScale, to, seconds);
}
Tween MoveXTo(Object& object, float to, float seconds) { return MoveAxis(object, 0, to, seconds); }
Tween MoveYTo(Object& object, float to, float seconds) { return MoveAxis(object, 1, to, seconds); }
// Goes through slerp, which takes the shorter way: from no rotation, 270 degrees about z come out
// as 90 the other way.
Tween TurnTo(Object& object, Vec3 degrees, float seconds) {
  return TweenTo(&object, &Object::Rotation, &Object::SetRotation, FromEuler(degrees), seconds);
}

namespace {

// Moves the object by differences and not to positions, so it adds to whatever else moves it.
// `applied` is the offset now contained in the position, and Withdraw() takes just that out.
struct ShakeState : Tween::State {
  Ref<Object> object;
  std::vector<Vec3> offsets;
  Vec3 applied{0};

  void Apply(Vec3 offset) {
    if (object && offset != applied) object->Displace(offset - applied);
    applied = offset;
  }
  void Show(int64_t, double share, bool) override {
    const float place = std::clamp(float(share), 0.f, 1.f) * float(offsets.size() - 1);
    // The bound keeps i + 1 valid at share 1. With 5 offsets, share 0.6 is place 2.4: from offset
    // 2 to 3, 0.4 of the way, which smoothing makes 0.352.
    const size_t i = std::min(size_t(place), offsets.size() - 2);
    const float between = place - float(i);
    Apply(Lerp(offsets[i], offsets[i + 1], between * between * (3 - 2 * between)));
  }
  void Withdraw() override { Apply(Vec3(0)); }
};

}  // namespace

Tween Shake(Object& object, float seconds, Vec3 strength, ShakeOptions options) {
  // Offsets at even distances in time; the first and the last are none.
  const int swings = std::max(2, int(float(options.vibrato) * seconds));
  std::vector<Vec3> offsets{Vec3(0)};
  float angle = Random::Float(0, 360);
  for (int i = 1; i < swings; ++i) {
    // About half a turn each time, so it swings to the other side, with some chance in the angle.
    angle += 180 + Random::Float(-options.randomness, options.randomness);
    const float tilt = glm::radians(Random::Float(-options.randomness, options.randomness)), turn = glm::radians(angle);
    // With 5 swings the strength falls to 0.8, 0.6, 0.4 and 0.2.
    const float left = options.fades ? 1 - float(i) / float(swings) : 1;
    offsets.push_back(strength * Vec3(std::cos(turn), std::sin(turn), std::sin(tilt)) * left);
  }
  offsets.push_back(Vec3(0));
  auto state = std::make_shared<ShakeState>();
  state->object = &object;
  state->offsets = std::move(offsets);
  return Tweens::Start(std::move(state), &object, seconds);
}

namespace {

// A smooth line through points, measured so that it can be followed at even speed.
struct Path {
  static constexpr int Steps = 16;  // between two points
  std::vector<Vec3> points;
  std::vector<float> lengths;  // from the start to each step

  // Entry i is the length of the line up to place i / 16, where whole places are the given points;
  // the curve is measured as short straight pieces.
  explicit Path(std::vector<Vec3> through) : points(std::move(through)) {
    lengths.push_back(0);
    for (size_t i = 1; i <= (points.size() - 1) * Steps; ++i)
      lengths.push_back(lengths.back() + glm::distance(At(float(i - 1) / Steps), At(float(i) / Steps)));
  }
  // The direction at a point is that from the point before to the point after it.
  Vec3 Way(int i) const {
    // At either end the point itself stands in for the missing neighbour. The lower bound avoids
    // dividing by 0 where points coincide.
    const Vec3 before = points[size_t(std::max(i - 1, 0))], here = points[size_t(i)];
    const Vec3 after = points[std::min(size_t(i) + 1, points.size() - 1)];
    return (after - before) / std::max(glm::distance(before, here) + glm::distance(here, after), 1e-6f);
  }
  Vec3 At(float place) const {
    // The last point belongs to the last stretch, with 1 as its share.
    const int i = std::min(int(place), int(points.size()) - 2);
    const Vec3 from = points[size_t(i)], to = points[size_t(i) + 1];
    const float length = glm::distance(from, to);
    return Smooth(from, length * Way(i), to, length * Way(i + 1), place - float(i));
  }
  Vec3 AtShare(float share) const {
    const float length = std::clamp(share, 0.f, 1.f) * lengths.back();
    // Finds the first step at or beyond the wanted length, at least 1 so that one lies before it.
    // With lengths 0, 1, 3, a wanted 2 lies halfway between steps 1 and 2, at place 1.5 / 16.
    const size_t next =
        size_t(std::clamp(std::ranges::lower_bound(lengths, length) - lengths.begin(), 1L, long(lengths.size()) - 1));
    const float step = lengths[next] - lengths[next - 1];
    return At((float(next - 1) + (step > 0 ? (length - lengths[next - 1]) / step : 1)) / Steps);
  }
};

struct PathState : Tween::State {
  Object* object;  // the owner
  std::vector<Vec3> points;
  bool turn;
  std::optional<Path> path;  // none without points

  void ReadStart() override {
    if (points.empty()) return;
    // The path begins where the object stands when the movement begins, and a speed is measured
    // along the curve.
    std::vector<Vec3> through = {object->Position()};
    through.insert(through.end(), points.begin(), points.end());
    path.emplace(std::move(through));
    if (speed > 0) duration = path->lengths.back() / speed;
  }
  void Show(int64_t, double share, bool) override {
    if (!path) return;
    object->SetPosition(path->AtShare(float(share)));
    if (!turn) return;
    // Looks a little ahead and behind. AtShare() clamps, so at the ends only one side counts;
    // without any movement the rotation is left alone.
    const Vec3 way = path->AtShare(float(share) + 0.01f) - path->AtShare(float(share) - 0.01f);
    if (glm::length(way) > 0) object->SetRotation(LookAlong(way));
  }
};

}  // namespace

Tween FollowPath(Object& object, std::vector<Vec3> points, float seconds, bool turn) {
  auto state = std::make_shared<PathState>();
  state->object = &object;
  state->turn = turn;
  // Without points there is nothing to follow: the tween ends at its first step and still calls
  // onDone.
  if (points.empty()) seconds = 0;
  state->points = std::move(points);
  return Tweens::Start(std::move(state), &object, seconds);
}

}  // namespace engine
