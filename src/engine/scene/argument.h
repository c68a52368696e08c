// The one argument of a call by name: anything at all, seen by its type. It lives no longer than the call.
//
//   object.SendUp("OnHeroCardTap", hero);  // finds (Hero&), (const Hero&), (Hero*), (Ref<Hero>), (Person&)
//   object.Send("SetShare", 0.5f);         // numbers fit every kind of number, texts fit std::string
#pragma once
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>

#include "engine/base/ref.h"

namespace engine {

class Argument {
 public:
  Argument() = default;  // none
  template <class T>
    requires(!std::is_same_v<std::remove_cvref_t<T>, Argument>)
  Argument(T&& value) {
    using V = std::remove_cvref_t<T>;
    if constexpr (std::is_convertible_v<const V&, std::string_view>) {
      mText = value;
      mType = &typeid(std::string);
    } else if constexpr (std::is_pointer_v<V>) {
      Show(value);
    } else if constexpr (requires { Ref(value.Get()); }) {
      Show(value.Get());
    } else {
      if constexpr (std::is_arithmetic_v<V>) {
        mNumber = double(value);
        mIsNumber = true;
      }
      Show(&value);
    }
  }
  bool Empty() const { return !mType; }

  // Calls `f` with the value in the form that a parameter of type P takes. False when it does not fit; `exact` leaves
  // out base classes and other kinds of numbers.
  template <class P, class F>
  bool Pass(bool exact, F&& f) const;

 private:
  template <class T>
  void Show(T* target) {
    using V = std::remove_cv_t<T>;
    mTarget = target;
    mType = &typeid(V);
    if constexpr (std::is_polymorphic_v<V>)
      if (target) {
        mTarget = dynamic_cast<const void*>(target);
        mType = &typeid(*target);
      }
    if constexpr (std::is_class_v<V>) {
      mKnownAs = target;
      mThrow = [](const void* known) { throw const_cast<V*>(static_cast<const V*>(known)); };
    }
  }
  template <class V>
  bool Find(bool exact, V*& found) const;

  std::string_view mText;
  double mNumber = 0;
  bool mIsNumber = false;
  const void* mTarget = nullptr;   // the whole object, of type mType
  const void* mKnownAs = nullptr;  // the same as the caller knows it
  const std::type_info* mType = nullptr;
  void (*mThrow)(const void* known) = nullptr;
};

template <class V>
bool Argument::Find(bool exact, V*& found) const {
  if (!mType) return false;
  if (*mType == typeid(V)) {
    found = static_cast<V*>(const_cast<void*>(mTarget));
    return true;
  }
  if (exact || !mThrow) return false;
  // Only a catch clause knows at run time whether one class is a base of another, with or without virtual functions.
  try {
    mThrow(mKnownAs);
  } catch (V* base) {
    found = base;
    return true;
  } catch (...) {
  }
  return false;
}

template <class P, class F>
bool Argument::Pass(bool exact, F&& f) const {
  using V = std::remove_cvref_t<P>;
  if constexpr (std::is_same_v<V, std::string> || std::is_same_v<V, std::string_view>) {
    if (!mType || *mType != typeid(std::string)) return false;
    V text(mText);
    f(text);
  } else if constexpr (std::is_arithmetic_v<V>) {
    if (!mIsNumber || (exact && *mType != typeid(V))) return false;
    V number = V(mNumber);
    if (*mType == typeid(V)) number = *static_cast<const V*>(mTarget);
    f(number);
  } else if constexpr (std::is_pointer_v<V> || requires(V v) { Ref(v.Get()); }) {
    std::remove_cv_t<std::remove_pointer_t<decltype([] {
      if constexpr (std::is_pointer_v<V>)
        return V();
      else
        return V().Get();
    }())>>* target = nullptr;
    if (!Find(exact, target)) return false;
    V pointer(target);
    f(pointer);
  } else {
    V* target = nullptr;
    if (!Find(exact, target) || !target) return false;
    f(*target);
  }
  return true;
}

}  // namespace engine
