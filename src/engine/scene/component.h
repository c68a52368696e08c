// Behaviour of an Object. A subclass overrides the hooks it needs; the frame hooks of others are never called, so they
// cost nothing. Overridden hooks must be public and not overloaded. Describe a class once, in its .cpp, with COMPONENT
// (type.h).
//
// Life: constructor (no object yet), fields bound from the template, Created(), [Shown()], Started() before the first
// Update(), Update() every frame while active and enabled, [Hidden()], Destroyed(), destructor (once the frame is
// over).
#pragma once
#include "engine/base/event.h"
#include "engine/scene/object.h"
#include "engine/scene/routine.h"

namespace engine {

class Component : public Referable {
 public:
  // Inside the call that makes the object, with all fields bound.
  virtual void Created() {}
  // Once, later, never inside the call that made it: a creator can set it up first. A subclass's own version
  // replaces the base's wholly.
  virtual void Started() {}
  virtual void Shown() {}        // became active and enabled
  virtual void Hidden() {}       // no longer; also before Destroyed()
  virtual void FixedUpdate() {}  // every 0.04 s of game time
  virtual void Update() {}
  virtual void LateUpdate() {}  // after all updates
  virtual void Destroyed() {}

  // Cameras and what moves them declare `static constexpr bool LateFirst = true`: their LateUpdate() comes first, so
  // that markers use their new place.
  static constexpr bool LateFirst = false;

  Object& GetObject() const { return *mObject; }
  template <class T>
  T* Get() const {
    return mObject->Get<T>();
  }

  void Show(bool shown) { mObject->SetActive(shown); }  // its whole object
  void SetEnabled(bool enabled);
  bool EnabledSelf() const { return mEnabled; }
  bool Running() const { return mEnabled && mObject->Active(); }

  // Calls later, in game seconds: never inside this call, also while hidden, never after destruction.
  void After(float seconds, Callback<> call);
  void Every(float first, float period, Callback<> call);
  void Cancel(const Callback<>& call);  // all pending calls equal to it
  void CancelCalls();

  // Runs a routine up to its first wait now, and the rest when its waits are over. It ends with this component.
  RoutineRef Run(AnyRoutine routine);
  void StopRoutines();

 protected:
  // True while the component is on an object and not destroyed. The samples that templates are checked with have no
  // object.
  bool Stands() const { return mObject && !Expired(); }

 private:
  friend class Object;
  friend struct World;
  Object* mObject = nullptr;
  uint8_t mHooks = 0;  // HooksOf its class
  bool mEnabled = true;
  bool mCreated = false;  // Created() has run
  bool mShown = false;    // active and enabled, as Shown() and Hidden() were last told
  bool mStarted = false;
};

// "HomeManager", without its namespaces.
std::string ClassName(const std::type_info& type);

// The hooks that a class overrides: the others are members of Component itself.
enum Hooks : uint8_t { HasStarted = 1, HasFixedUpdate = 2, HasUpdate = 4, HasLateUpdate = 8, IsLateFirst = 16 };
template <class T>
constexpr uint8_t HooksOf() {
  const auto own = [](auto hook, int bit) { return std::is_same_v<decltype(hook), void (Component::*)()> ? 0 : bit; };
  return uint8_t(own(&T::Started, HasStarted) | own(&T::FixedUpdate, HasFixedUpdate) | own(&T::Update, HasUpdate) |
                 own(&T::LateUpdate, HasLateUpdate) | (T::LateFirst ? IsLateFirst : 0));
}

template <class T>
T* Object::Get() const {
  for (const auto& component : mComponents)
    if (T* found = dynamic_cast<T*>(component.get())) return found;
  return nullptr;
}

template <class T>
T* Object::GetBelow() const {
  if (T* found = Get<T>()) return found;
  for (const auto& child : mChildren)
    if (child->ActiveSelf())
      if (T* found = child->GetBelow<T>()) return found;
  return nullptr;
}

template <class T>
std::vector<T*> Object::AllBelow(bool hiddenToo) const {
  std::vector<T*> found;
  Visit(
      [&](const Object& object) {
        for (const auto& component : object.mComponents)
          if (T* one = dynamic_cast<T*>(component.get())) found.push_back(one);
      },
      hiddenToo);
  return found;
}

template <class T>
T* Object::GetAbove() const {
  for (const Object* object = this; object; object = object->mParent)
    if (T* found = object->Get<T>()) return found;
  return nullptr;
}

template <class T>
T& Object::Add() {
  auto component = std::make_unique<T>();
  T& added = *component;
  Attach(std::move(component), HooksOf<T>());
  return added;
}

}  // namespace engine
