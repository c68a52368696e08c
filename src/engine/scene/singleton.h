// A manager of which there is one: class HomeManager : public Singleton<HomeManager> { ... }
// It goes with its scene; one that has to stay calls DontDestroySingleton() in Created().
#pragma once
#include "engine/scene/scenes.h"

namespace engine {

template <class T>
class Singleton : public Component {
 public:
  // The first active one in the scenes. Without any, one is made on an object of its own: "__" and the class's name.
  static T& Instance() {
    if (!sInstance) sInstance = Scenes::FindFirst<T>();
    if (!sInstance) sInstance = &Object::Make("__" + ClassName(typeid(T))).template Add<T>();
    return *sInstance;
  }
  // Whether Instance() has found or made one that still stands.
  static bool IsExist() { return bool(sInstance); }

 protected:
  void DontDestroySingleton() { Scenes::Keep(GetObject()); }

 private:
  static inline Ref<T> sInstance;
};

}  // namespace engine
