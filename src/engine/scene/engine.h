// One frame of everything, in one order. Upper layers hang their part into it.
//
//  1 input           SDL events, touch table, widget events
//  2 fixed steps     0.04 s of game time each
//  3 Started()       of what became active, parents first, until none is left
//  4 delayed calls, routines, tweens
//  5 Update(), then Started() again, so that nothing is drawn before its start
//  6 LateUpdate()    cameras first
//  7 layout          grids and tables that asked for it
//  8 drawing
//  9 routines waiting for the end of the frame, then removal of destroyed objects and the change of scenes
#pragma once
#include "engine/base/clock.h"
#include "engine/base/event.h"
#include "engine/scene/routine.h"

namespace engine {

struct Engine {
  // The only clock: moves Time by so many real seconds (at most 1/3 s count) and runs one frame.
  static void Step(float realSeconds);

  static inline Event<> input;
  static inline Event<> fixedStep;  // after the components' FixedUpdate()
  static inline Event<> layout;
  static inline Event<> draw;

  // Delayed calls and routines without a component; those of a component are its own members. They live until they are
  // over, or as long as the owner of the callback.
  static void After(float seconds, Callback<> call);
  static RoutineRef Run(AnyRoutine routine);

  // Destroys every object and forgets all calls, routines and tweens; clocks start at 0. Ends a program, and
  // begins each test.
  static void Reset();
  static inline bool shuttingDown = false;
};

}  // namespace engine
