// Components of which there is one.
//
//   class HomeManager : public SceneSingleton<HomeManager> { ... };   in its scene's template; ends with the scene
//   class SFXManager : public Singleton<SFXManager> { ... };          a service: made at its first use, and it stays
#pragma once
#include "engine/scene/scenes.h"

namespace engine {

template <class T>
class SceneSingleton : public Component {
 public:
  // The existing component, hidden or not, already while its Created() runs; the oldest of several. Null in other
  // scenes, and perhaps while Destroyed() of other components runs.
  static T* Find() {
    for (SceneSingleton* one : All())
      if (one->Stands()) return static_cast<T*>(one);
    return nullptr;
  }
  static bool IsExist() { return Find() != nullptr; }
  // Throws when there is none.
  static T& Instance() {
    if (T* found = Find()) return *found;
    throw std::runtime_error("this scene has no " + ClassName(typeid(T)));
  }

 protected:
  SceneSingleton() { All().push_back(this); }
  ~SceneSingleton() override { std::erase(All(), this); }

 private:
  static std::vector<SceneSingleton*>& All() {
    static auto& all = *new std::vector<SceneSingleton*>;
    return all;
  }
};

// No template makes a service, so it has no parts to bind.
template <class T>
class Singleton : public SceneSingleton<T> {
 public:
  // Makes the service if there is none, on an object of its own with the name "__" + class name.
  static T& Instance() {
    if (T* found = SceneSingleton<T>::Find()) return *found;
    Object& object = Object::Make("__" + ClassName(typeid(T)));
    Scenes::Keep(object);
    return object.Add<T>();
  }
};

}  // namespace engine
