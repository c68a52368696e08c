// Weak references. A Ref<T> reads as null once its target is gone, however many copies of it are kept.
// Using an empty one with -> or * throws. Main thread only.
#pragma once
#include <cstddef>
#include <typeinfo>
#include <utility>

namespace engine {

// Whatever a Ref can point to. The first Ref makes the anchor, which then outlives the object as long as any
// Ref is left; an object nobody refers to pays one null pointer.
class Referable {
 public:
  Referable() = default;
  Referable(const Referable&) {}
  Referable& operator=(const Referable&) { return *this; }
  virtual ~Referable() { Expire(); }

  struct Anchor {
    bool alive = true;
    int refs = 1;
    void Release() {
      if (--refs == 0) delete this;
    }
  };
  Anchor* GetAnchor() const {
    if (!mAnchor) mAnchor = new Anchor{.alive = !mExpired};
    return mAnchor;
  }
  bool Expired() const { return mExpired; }

 protected:
  // Makes every Ref read null from now on, ahead of the destructor.
  void Expire() {
    mExpired = true;
    if (mAnchor) {
      mAnchor->alive = false;
      std::exchange(mAnchor, nullptr)->Release();
    }
  }

 private:
  mutable Anchor* mAnchor = nullptr;
  bool mExpired = false;
};

[[noreturn]] void ThrowEmptyRef(const std::type_info& pointer);

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : mTarget(target), mAnchor(target ? target->GetAnchor() : nullptr) { Keep(); }
  Ref(const Ref& other) : mTarget(other.mTarget), mAnchor(other.mAnchor) { Keep(); }
  Ref(Ref&& other) noexcept
      : mTarget(std::exchange(other.mTarget, nullptr)), mAnchor(std::exchange(other.mAnchor, nullptr)) {}
  template <class U>
    requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
  Ref(const Ref<U>& other) : Ref(other.Get()) {}
  Ref& operator=(Ref other) noexcept {
    std::swap(mTarget, other.mTarget);
    std::swap(mAnchor, other.mAnchor);
    return *this;
  }
  ~Ref() {
    if (mAnchor) mAnchor->Release();
  }

  T* Get() const { return mAnchor && mAnchor->alive ? mTarget : nullptr; }
  T* operator->() const {
    T* target = Get();
    if (!target) ThrowEmptyRef(typeid(T*));
    return target;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return Get() != nullptr; }
  bool operator==(const Ref& other) const { return Get() == other.Get(); }
  bool operator==(const T* other) const { return Get() == other; }

 private:
  void Keep() {
    if (mAnchor) ++mAnchor->refs;
  }
  T* mTarget = nullptr;
  Referable::Anchor* mAnchor = nullptr;
};

// The owner of a callback or the like: nobody, or an object with which it ends.
class Owner {
 public:
  Owner() = default;
  Owner(const Referable* owner) : mRef(owner), mOwned(owner) {}
  bool Gone() const { return mOwned && !mRef; }
  bool operator==(const Owner&) const = default;
  bool operator==(const Referable* owner) const { return mRef == owner; }

 private:
  Ref<const Referable> mRef;
  bool mOwned = false;
};

}  // namespace engine
