#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/scene/scenes.h"
#include "engine/scene/templates.h"

namespace core {

// The notifications that a pool sends to its components.
class IPoolObject {
 public:
  virtual ~IPoolObject() = default;
  virtual void OnGainObject() = 0;
  virtual void OnReturnObject() = 0;
  virtual void OnCreateObject() = 0;  // once, right after it was made
};

// The source of a pool's objects: a template that carries a T.
template <class T>
struct PoolSource {
  engine::Template prefab;
  std::string name;                 // of the table record; free objects are called "~" and this
  std::string root;                 // the child of the object tagged "BattleMap" under which free objects stand
  std::function<void(T&)> prepare;  // runs before OnCreateObject()
};

// Keeps the objects of one table record, so that effects and projectiles, which come and go many times in a battle,
// aren't made anew each time. The object returned longest ago is handed out first.
//
// A pool begins with `minNum` objects. Whenever all are in use it makes two more, until it has at least `maxNum`. It
// owns its objects, also those in use, and destroys them only in Clear() and Shrink().
template <class T>
class PoolObjChunk {
 public:
  PoolObjChunk(PoolSource<T> source, int minNum, int maxNum)
      : mSource(std::move(source)), mMinNum(minNum), mMaxNum(maxNum) {
    Enlarge(minNum);
  }

  int TotalCount() const { return static_cast<int>(mObjects.size()); }
  int ActiveCount() const { return TotalCount() - static_cast<int>(mFree.size()); }

  // Null when all are in use and the pool is full.
  T* GainObject() {
    while (!mFree.empty() && !mFree.front()) mFree.pop_front();  // destroyed together with its scene
    if (mFree.empty()) {
      if (TotalCount() >= mMaxNum) return nullptr;
      Expand();
    }
    T* object = mFree.front().Get();
    mFree.pop_front();
    object->OnGainObject();
    return object;
  }

  // Takes back an object that GainObject() of this pool gave; call it once for each gain. Adds a "~" to the object's
  // name.
  void ReturnObject(T& component) {
    component.OnReturnObject();
    engine::Object& object = component.GetObject();
    object.name.insert(0, "~");
    if (object.Parent() != mRoot) object.SetParent(mRoot.Get());
    mFree.push_back(&component);
  }

  void Expand() { Enlarge(TotalCount() + 2); }
  void Enlarge(int count) {
    while (TotalCount() < count) CreatePoolObject();
  }
  // Destroys free objects until `minNum` are left.
  void Shrink() {
    while (TotalCount() > mMinNum && !mFree.empty()) {
      std::erase(mObjects, mFree.front());
      if (mFree.front()) mFree.front()->GetObject().Destroy();
      mFree.pop_front();
    }
  }
  void Clear() {
    for (const engine::Ref<T>& object : mObjects)
      if (object) object->GetObject().Destroy();
    mObjects.clear();
    mFree.clear();
  }

 private:
  void CreatePoolObject() {
    if (!mRoot) {
      engine::Object* map = engine::Scenes::FindTag("BattleMap");
      mRoot = map ? map->FindChild(mSource.root) : nullptr;
      if (!mRoot) throw std::runtime_error("The battle map has no " + mSource.root);
    }
    T& object = mSource.prefab.template Make<T>(mRoot.Get());
    object.GetObject().name = "~" + mSource.name;
    if (mSource.prepare) mSource.prepare(object);
    object.OnCreateObject();
    mFree.push_back(&object);
    mObjects.push_back(&object);
  }

  PoolSource<T> mSource;
  int mMinNum, mMaxNum;
  engine::Ref<engine::Object> mRoot;
  std::deque<engine::Ref<T>> mFree;
  std::vector<engine::Ref<T>> mObjects;  // in the order they were made
};

}  // namespace core
