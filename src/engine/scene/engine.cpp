/*
 * Runs a frame in fixed order on clocks moved beforehand, and can take everything back to zero.
 * The game time left over in sUncounted carries into the next frame's fixed steps.
 */
#include "engine/scene/engine.h"

#include "engine/scene/world.h"

namespace engine {

static double sUncounted = 0;  // game time that no fixed step has counted yet

void Engine::Step(float realSeconds) {
  ++Time::frame;
  Time::realDelta = realSeconds;
  Time::realNow += realSeconds;
  Time::delta = std::min(realSeconds, 1 / 3.f) * Time::scale;
  Time::now += Time::delta;

  input.Raise();

  // With steps of 0.04 s, 0.1 s runs two and leaves 0.02, a stepShare of 0.5. The tolerance can
  // leave a little less than 0, hence the clamp below.
  for (sUncounted += Time::delta; sUncounted >= Time::FixedStep - ClockTolerance; sUncounted -= Time::FixedStep) {
    ++Time::step;
    World::FixedUpdate();
    fixedStep.Raise();
    Routines::RunFixedStep();
  }
  Time::stepShare = std::clamp(float(sUncounted) / Time::FixedStep, 0.f, 1.f);

  World::Start();
  DelayedCalls::Run();
  Routines::RunFrame();
  ActiveTweens::Run();
  Routines::RunAfterTweens();

  World::Update();
  World::Start();
  World::LateUpdate();
  World::Start();  // what the late updates made is drawn too

  layout.Raise();
  draw.Raise();

  Routines::RunEndOfFrame();
  World::RemoveDestroyed();
  SceneChanges::Run();
}

void Engine::Reset() {
  shuttingDown = true;
  World::DestroyEverything();
  // Cleared after the objects, so that calls added during their destruction go too.
  Routines::Clear();
  DelayedCalls::Clear();
  ActiveTweens::Clear();
  SceneChanges::Clear();
  shuttingDown = false;

  Time::now = Time::realNow = sUncounted = 0;
  Time::delta = Time::realDelta = Time::stepShare = 0;
  Time::scale = 1;
  Time::frame = Time::step = 0;
}

}  // namespace engine
