// Scenes: one at a time, built by a function or from a template of the same name; another can be laid on top.
#pragma once
#include <functional>
#include <string_view>

#include "engine/scene/component.h"
#include "engine/scene/routine.h"

namespace engine {

struct Scenes {
  // Names ignore letter case. A scene without a builder of its own is the template "Scenes/<name>".
  static void Define(std::string name, std::function<void()> build);

  // Switches at the end of this frame: objects of the old scene go, kept ones stay, then the new one is built.
  // The routine ends in the next frame, when the new scene's objects stand. Run it from something that is kept:
  //   Engine::Run(Scenes::Load("Home"));
  static Routine<> Load(std::string name);
  static Routine<> LoadOnTop(std::string name);  // the running scene stays
  static const std::string& Current();

  // Carries an object, with all below it, across changes of scenes.
  static void Keep(Object& object);

  // Search the active objects; null when there is none.
  static Object* Find(std::string_view nameOrPath);
  static Object* FindTag(std::string_view tag);
  template <class T>
  static T* FindFirst();  // first component of that type
  template <class T>
  static std::vector<T*> FindAll(bool hiddenToo = false);
  static std::vector<Object*> Roots();  // kept ones first
};

template <class T>
T* Scenes::FindFirst() {
  for (const Object* root : Roots())
    if (root->ActiveSelf())
      if (T* found = root->GetBelow<T>()) return found;
  return nullptr;
}

template <class T>
std::vector<T*> Scenes::FindAll(bool hiddenToo) {
  std::vector<T*> all;
  for (const Object* root : Roots())
    if (hiddenToo || root->ActiveSelf())
      for (T* one : root->AllBelow<T>(hiddenToo)) all.push_back(one);
  return all;
}

}  // namespace engine
