// Behaviour of an Object. A subclass overrides the hooks it needs; only those are called, so an empty hook costs
// nothing. Overridden hooks must be public. Describe a class once, in its .cpp, with COMPONENT (type.h).
//
// Life: constructor, fields bound from the template, Created(), [Shown()], Started() before the first Update(),
// Update() every frame while active and enabled, [Hidden()], Destroyed(), destructor.
#pragma once
#include "engine/base/event.h"
#include "engine/scene/object.h"
#include "engine/scene/routine.h"

namespace engine {

class Component : public Referable {
 public:
  virtual ~Component() = default;

  // Inside the call that makes the object, with all fields bound.
  virtual void Created() {}
  // Once, later, never inside the call that made it: a creator can set it up first. A subclass's own version
  // replaces the base's wholly.
  virtual void Started() {}
  virtual void Shown() {}   // became active and enabled
  virtual void Hidden() {}  // no longer; also before Destroyed()
  virtual void FixedUpdate() {}  // every 0.04 s of game time
  virtual void Update() {}
  virtual void LateUpdate() {}  // after all updates, cameras first
  virtual void Destroyed() {}

  Object& GetObject() const { return *mObject; }
  template <class T> T* Get() const { return mObject->Get<T>(); }

  void SetEnabled(bool enabled);
  bool EnabledSelf() const { return mEnabled; }
  bool Running() const { return mEnabled && mObject->Active(); }

  // Calls later, in game seconds: never inside this call, also while hidden, never after destruction.
  void After(float seconds, Callback<> call);
  void Every(float first, float period, Callback<> call);
  void Cancel(const Callback<>& call);  // all pending calls equal to it
  void CancelCalls();

  // Runs a routine up to its first wait now, and the rest when its waits are over. It ends with this component.
  RoutineRef Run(Routine routine);
  void StopRoutines();

 private:
  friend class Object;
  friend struct World;
  Object* mObject = nullptr;
  bool mEnabled = true, mStarted = false, mShown = false;
  uint16_t mHooks = 0;  // which hooks its class overrides
};

}  // namespace engine
