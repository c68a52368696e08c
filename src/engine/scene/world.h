// What stands behind objects, components and frames. Only for the files of this folder.
#pragma once
#include "engine/scene/component.h"

namespace engine {

// The objects of all scenes, and the components whose hooks a frame calls.
struct World {
  // Roots of all scenes, in the order they were made.
  static std::vector<std::unique_ptr<Object>>& Roots();

  // Making an object takes three steps, so that a whole tree stands and is bound before anything runs in it: New() and
  // Attach() for each object, Adopt() for its root, Create() for all their components.
  static std::unique_ptr<Object> New(std::string name, const Object* parent);  // throws where nothing may be made
  static void Adopt(std::unique_ptr<Object> object, Object* parent);
  static void Attach(Object& object, std::unique_ptr<Component> component, uint8_t hooks, bool enabled = true);
  static void Create(Object& object);
  static void Create(Component& component);

  static void Refresh(Object& object);        // its own flag or its parent changed
  static void Refresh(Component& component);  // calls Shown() or Hidden() when due
  static void SetKept(Object& object) { object.mKept = true; }

  // Steps of a frame.
  static void Start();  // until none is left
  static void FixedUpdate();
  static void Update();
  static void LateUpdate();
  static void RemoveDestroyed();

  static void DestroyScene();       // all but kept objects
  static void DestroyEverything();  // and frees it
};

struct DelayedCalls {
  // A call ends with its `owner`; null for a call without one.
  static void Add(Component* owner, float first, float period, Callback<> call);
  static void Cancel(const Component* owner, const Callback<>* call);  // null: any
  static void Run();
  static void Clean();  // drops what belongs to destroyed owners
  static void Clear();
};

struct Routines {
  static RoutineRef Start(Component* owner, AnyRoutine routine);
  static void Stop(const Component* owner);
  static void RunFrame();
  static void RunAfterTweens();  // what waited for tweens or other routines that are now over
  static void RunFixedStep();
  static void RunEndOfFrame();
  static void Clean();
  static void Clear();
};

struct ActiveTweens {
  static void Run();
  static void Clean();
  static void Clear();
};

struct SceneChanges {
  static void Run();
  static void Clear();
};

// Frames of single precision add up to a little less than the wait they make; it is over all the same.
constexpr double ClockTolerance = 1e-4;
inline double DueAfter(double now, float seconds) { return now + std::max(0., seconds - ClockTolerance); }

// Runs a hook; an error in it is logged with the component's class and object.
void ReportHook(const Component& component, std::string_view hook);
template <class F>
void RunHook(const Component& component, std::string_view hook, F&& f) {
  try {
    f();
  } catch (...) {
    ReportHook(component, hook);
  }
}

}  // namespace engine
