// Everything in a scene is an Object: a place in a tree that carries components. Parents own their children,
// objects own their components, and everybody else keeps a Ref, which reads null once the object is gone.
#pragma once
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/maths.h"
#include "engine/base/ref.h"
#include "engine/scene/argument.h"

namespace engine {

class Component;
struct Type;

class Object : public Referable {
 public:
  // A new object, last among the children of `parent`, with the parent's layer; without a parent it is a root of
  // the running scene. Objects that come from a template are made by Templates::Make. It throws when the parent has
  // been destroyed, and while the program shuts down: nothing is made any more then.
  static Object& Make(std::string name, Object* parent = nullptr);
  ~Object() override;

  std::string name;
  std::string tag;  // one object per tag; find it with Scenes::FindTag
  int layer = 0;    // which cameras draw it

  // Tree.
  Object* Parent() const { return mParent; }
  // Becomes the last child, also under the same parent. `null` makes it a root of the running scene.
  void SetParent(Object* parent, bool keepWorldPlace = false);
  void SetChildIndex(int index);
  int ChildIndex() const;
  int Depth() const { return mParent ? mParent->Depth() + 1 : 0; }  // how many stand above it
  // Includes hidden children and those that are destroyed at the end of this frame (see Dying). A loop over them
  // must not add, move or remove any: DestroyChildrenNow() empties an object.
  std::span<const std::unique_ptr<Object>> Children() const { return mChildren; }
  bool IsBelow(const Object* ancestor) const;  // an object is below itself
  // Changes whenever an object or component from here down is added, removed, reordered, shown or hidden.
  uint32_t TreeRevision() const { return mTreeRevision; }
  // The same for its direct children alone.
  uint32_t ChildrenRevision() const { return mChildrenRevision; }
  bool Kept() const { return mKept; }  // stays when the scene changes (Scenes::Keep)

  // Hidden objects take their subtree along: no updates, no drawing, no touches. Children keep their own flag.
  // Delayed calls, routines and tweens go on.
  void SetActive(bool active);
  bool ActiveSelf() const { return mActive; }
  bool Active() const { return mActiveInScene; }  // it and all above it

  // Destroys the object at the end of this frame, or of the frame in which `delay` game seconds are over. Until then
  // lookups find it.
  void Destroy(float delay = 0);
  // Takes the object out of the tree at once, and frees its memory after the frame: safe from its own callbacks.
  void DestroyNow();
  void DestroyChildren();
  void DestroyChildrenNow();
  bool Dying() const { return mDying; }  // layouts and counts skip these

  // Place relative to the parent.
  Vec3 Position() const { return mPosition; }
  Quat Rotation() const { return mRotation; }
  Vec3 Scale() const { return mScale; }
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  void SetScale(Vec3 scale);
  void SetScale(float scale) { SetScale(Vec3(scale)); }
  // Moves the object in the world but leaves Position() alone: for shakes, which take back what they have added.
  void Displace(Vec3 by);

  // Interface objects: width and height in interface units, centred on the place; widgets draw and are hit in it.
  Vec2 Size() const { return mSize; }
  void SetSize(Vec2 size);

  // Place in the world.
  const Mat4& World() const;
  Vec3 WorldPosition() const { return Vec3(World()[3]); }
  Quat WorldRotation() const;
  void SetWorldPosition(Vec3 position);
  void SetWorldRotation(Quat rotation);

  // Components, in the order they were added. Subclasses count.
  template <class T>
  T* Get() const;
  template <class T>
  T* GetBelow() const;  // here, then active objects below, depth first
  template <class T>
  std::vector<T*> AllBelow(bool hiddenToo = false) const;  // the same order
  template <class T>
  T* GetAbove() const;  // here, then the nearest ancestor that has one
  template <class T>
  T& Add();  // its Created() has run on return
  Component& Add(const Type& type);
  std::span<const std::unique_ptr<Component>> Components() const { return mComponents; }

  // Finds an object below this one by its path ("Total/BTN_OK/LAB_OK") or by a single name: direct children first, then
  // deeper ones. Hidden objects count.
  Object* Find(std::string_view path) const;
  Object* FindChild(std::string_view path, bool hiddenToo = true) const;  // only from the direct children on
  std::string Path() const;                                               // from its root, for messages

  // Calls the method of that name of every component that has one (type.h), with at most one argument; its type picks
  // the overload. False when there was none, which is no error.
  bool Send(std::string_view method, const Argument& argument = {});
  // The same here, then on each parent.
  bool SendUp(std::string_view method, const Argument& argument = {});

  // Calls `f` for this object and all below it, depth first. Hidden branches are left out unless asked for. `f` must
  // not change the tree.
  template <class F>
  void Visit(F&& f, bool hiddenToo = false) const {
    f(*this);
    for (const auto& child : mChildren)
      if (hiddenToo || child->mActive) child->Visit(f, hiddenToo);
  }

 private:
  friend class Component;
  friend struct World;
  Object() = default;
  void Attach(std::unique_ptr<Component> component, uint8_t hooks);
  void Touch();  // the place changed: here and below
  void ChangeTree() {
    if (mParent) ++mParent->mChildrenRevision;
    for (Object* object = this; object; object = object->mParent) ++object->mTreeRevision;
  }

  Object* mParent = nullptr;
  std::vector<std::unique_ptr<Object>> mChildren;
  std::vector<std::unique_ptr<Component>> mComponents;
  Vec3 mPosition{0};
  Vec3 mDisplacement{0};
  Quat mRotation{1, 0, 0, 0};
  Vec3 mScale{1};
  Vec2 mSize{0};
  mutable Mat4 mWorld{1};
  uint32_t mTreeRevision = 0, mChildrenRevision = 0;
  mutable bool mWorldStale = true;  // then everything below is stale too
  bool mActive = true, mActiveInScene = false;
  bool mDying = false, mGone = false, mKept = false;
};

}  // namespace engine
