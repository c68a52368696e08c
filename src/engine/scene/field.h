// How the fields of components are read from templates. Every type of field has a Loader: Read() runs once, when the
// template is parsed, and Write() for every copy. There is one for bool, numbers, texts, enums (BOOST_DESCRIBE_ENUM),
// Vec2 to Vec4, Colour, Template, Ref<T>, OptionalRef<T>, std::vector, std::array and records (RECORD in type.h).
//
// A type of your own gets one by specialising Loader; what its Read() finds wrong it reports with from.Fault():
//
//   template <> struct Loader<SpriteName> : ValueLoader<SpriteName> {
//     void Read(const FieldSource& from) {
//       value.name = from.Text();
//       if (!Atlas::Has(value.name)) from.Fault("no sprite " + value.name);
//     }
//   };
#pragma once
#include <array>
#include <boost/describe.hpp>
#include <boost/mp11/algorithm.hpp>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/maths.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "engine/scene/ease.h"

namespace engine {

// A reference that a template may leave empty; a plain Ref<T> field must bind.
template <class T>
class OptionalRef : public Ref<T> {
 public:
  using Ref<T>::Ref;
  OptionalRef(const Ref<T>& other) : Ref<T>(other) {}
};

// An object of a template, or one of its components, by number.
struct TemplatePlace {
  int object = -1;     // -1: none
  int component = -1;  // -1: the object itself
};

// The objects of one copy, while it is made.
struct TemplateCopy {
  std::vector<Object*> objects;

  template <class T>
  T* Get(TemplatePlace place) const {
    if (place.object < 0) return nullptr;
    Object* object = objects[place.object];
    if constexpr (std::is_same_v<T, Object>)
      return object;
    else
      return dynamic_cast<T*>(object->Components()[place.component].get());
  }
};

// What a template says about one field, with its place for messages. A value of the wrong kind is reported, and
// answered with an empty one.
class FieldSource {
 public:
  bool Absent() const { return !mValue && mMatch < 0; }  // the template does not name the field
  bool IsNull() const;
  bool IsList() const;
  bool Flag() const;
  std::string Text() const;
  double Number() const;
  double WholeNumber(double from, double upTo) const;
  std::vector<float> Numbers(size_t from, size_t upTo) const;  // a list of so many
  // The values of a list. For references also a path, `*` included: all its matches in the order of the tree.
  std::vector<FieldSource> List(bool references) const;
  // The fields of a record. Its references bind by name below the object that the record's member "below" names, or
  // without it where the field's own search begins. In place of a record the template may give only the path of that
  // object; if it leaves the field out, the object with the field's name is taken. Empty when there is no such object.
  std::vector<FieldSource> Members(const std::vector<std::string_view>& names) const;

  // The object that the field names by its path, or that has the field's own name; and there the first component that
  // fits. Without `fits` the object itself is meant.
  using Fits = bool (*)(const Component& component);
  TemplatePlace Bind(Fits fits, bool optional) const;

  // Reports "<file>: <object>, <component>.<field>: <text>".
  void Fault(const std::string& text) const;

 private:
  friend class TemplateReader;
  class TemplateReader* mReader = nullptr;
  const void* mValue = nullptr;  // JSON
  std::string mName;             // of the field itself
  std::string mPlace;            // "ViewMail/Detail, Label.size"
  int mBelow = 0;                // the object below which searches begin
  int mMatch = -1;               // the object already found, by a path with `*`
};

template <class F>
struct Loader;

// The base of most loaders, which keeps a value and copies it. `Binds` tells whether a field that the template does not
// name is searched for by its name.
template <class F>
struct ValueLoader {
  static constexpr bool Binds = false;
  F value{};
  void Write(F& field, const TemplateCopy&) const { field = value; }
};

template <>
struct Loader<bool> : ValueLoader<bool> {
  void Read(const FieldSource& from) { value = from.Flag(); }
};

template <>
struct Loader<std::string> : ValueLoader<std::string> {
  void Read(const FieldSource& from) { value = from.Text(); }
};

template <std::integral F>
struct Loader<F> : ValueLoader<F> {
  void Read(const FieldSource& from) {
    this->value = F(from.WholeNumber(double(std::numeric_limits<F>::min()), double(std::numeric_limits<F>::max())));
  }
};

template <std::floating_point F>
struct Loader<F> : ValueLoader<F> {
  void Read(const FieldSource& from) { this->value = F(from.Number()); }
};

template <class F>
  requires std::is_enum_v<F>
struct Loader<F> : ValueLoader<F> {
  void Read(const FieldSource& from) {
    const std::string name = from.Text();
    std::string known;
    bool found = false;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<F>>([&](auto one) {
      known += known.empty() ? one.name : std::string(", ") + one.name;
      if (name == one.name) {
        this->value = one.value;
        found = true;
      }
    });
    if (!found) from.Fault("\"" + name + "\" is none of " + known);
  }
};

template <int N>
struct Loader<glm::vec<N, float, glm::defaultp>> : ValueLoader<glm::vec<N, float, glm::defaultp>> {
  void Read(const FieldSource& from) {
    const std::vector<float> numbers = from.Numbers(N, N);
    for (int i = 0; i < N; ++i) this->value[i] = numbers[i];
  }
};

template <>
struct Loader<Colour> : ValueLoader<Colour> {
  void Read(const FieldSource& from);
};

// The name of an ease, or a curve: a list of [time, value] or [time, value, slope], in order of time.
template <>
struct Loader<Easing> : ValueLoader<Easing> {
  void Read(const FieldSource& from);
};

template <class T, bool Optional>
struct RefLoader {
  static constexpr bool Binds = true;
  TemplatePlace place;

  void Read(const FieldSource& from) {
    if constexpr (std::is_same_v<T, Object>)
      place = from.Bind(nullptr, Optional);
    else
      place = from.Bind([](const Component& one) { return dynamic_cast<const T*>(&one) != nullptr; }, Optional);
  }
  void Write(Ref<T>& field, const TemplateCopy& copy) const { field = copy.Get<T>(place); }
};
template <class T>
struct Loader<Ref<T>> : RefLoader<T, false> {};
template <class T>
struct Loader<OptionalRef<T>> : RefLoader<T, true> {};

template <class E>
struct Loader<std::vector<E>> {
  static constexpr bool Binds = Loader<E>::Binds;
  std::vector<Loader<E>> items;

  void Read(const FieldSource& from) {
    for (const FieldSource& item : from.List(Binds)) items.emplace_back().Read(item);
  }
  void Write(std::vector<E>& field, const TemplateCopy& copy) const {
    field.resize(items.size());
    for (size_t i = 0; i < items.size(); ++i) items[i].Write(field[i], copy);
  }
};

// The field stays empty unless the template names it.
template <class E>
struct Loader<std::optional<E>> : Loader<E> {
  void Write(std::optional<E>& field, const TemplateCopy& copy) const { Loader<E>::Write(field.emplace(), copy); }
};

template <class E, size_t N>
struct Loader<std::array<E, N>> {
  static constexpr bool Binds = Loader<E>::Binds;
  std::array<Loader<E>, N> items;

  void Read(const FieldSource& from) {
    const std::vector<FieldSource> list = from.List(Binds);
    if (list.size() != N) return from.Fault(std::to_string(list.size()) + " values instead of " + std::to_string(N));
    for (size_t i = 0; i < N; ++i) items[i].Read(list[i]);
  }
  void Write(std::array<E, N>& field, const TemplateCopy& copy) const {
    for (size_t i = 0; i < N; ++i) items[i].Write(field[i], copy);
  }
};

// One field of a component or record, read and ready to be written into copies.
struct FieldValue {
  virtual ~FieldValue() = default;
  virtual void Write(void* owner, const TemplateCopy& copy) const = 0;
};

// A member that declares itself (FIELD in type.h), `offset` bytes into its component. It is compiled once for each type
// of field, however many screens have one.
template <class F>
struct DeclaredValue : FieldValue {
  Loader<F> loader;
  ptrdiff_t offset = 0;

  static std::unique_ptr<FieldValue> Read(const FieldSource& from, ptrdiff_t offset) {
    if (from.Absent() && !Loader<F>::Binds) return nullptr;
    auto* value = new DeclaredValue;
    std::unique_ptr<FieldValue> owned(value);
    value->offset = offset;
    value->loader.Read(from);
    return owned;
  }
  void Write(void* owner, const TemplateCopy& copy) const override {
    loader.Write(*reinterpret_cast<F*>(static_cast<char*>(owner) + offset), copy);
  }
};

// Writes through a data member, or a setter with one parameter. Components are passed as Component*.
template <class C, auto Member>
struct MemberValue : FieldValue {
  template <class B, class F>
    requires(!std::is_function_v<F>)
  static F TypeOf(F B::*);
  template <class B, class R, class P>
  static std::remove_cvref_t<P> TypeOf(R (B::*)(P));
  using F = decltype(TypeOf(Member));
  Loader<F> loader;

  static std::unique_ptr<FieldValue> Read(const FieldSource& from, ptrdiff_t = 0) {
    if (from.Absent() && !Loader<F>::Binds) return nullptr;
    auto value = std::make_unique<MemberValue>();
    value->loader.Read(from);
    return value;
  }
  void Write(void* owner, const TemplateCopy& copy) const override {
    C* target;
    if constexpr (std::is_base_of_v<Component, C>)
      target = static_cast<C*>(static_cast<Component*>(owner));
    else
      target = static_cast<C*>(owner);
    if constexpr (std::is_member_function_pointer_v<decltype(Member)>) {
      F field{};
      loader.Write(field, copy);
      (target->*Member)(std::move(field));
    } else {
      loader.Write(target->*Member, copy);
    }
  }
};

template <class R>
  requires boost::describe::has_describe_members<R>::value
struct Loader<R> {
  using MemberList = boost::describe::describe_members<R, boost::describe::mod_public>;
  template <class M>
  using BindsOf = boost::mp11::mp_bool<Loader<typename MemberValue<R, M::pointer>::F>::Binds>;
  static constexpr bool Binds = boost::mp11::mp_any_of<MemberList, BindsOf>::value;
  std::vector<std::shared_ptr<const FieldValue>> members;

  void Read(const FieldSource& from) {
    std::vector<std::string_view> names;
    boost::mp11::mp_for_each<MemberList>([&](auto member) { names.push_back(member.name); });
    const std::vector<FieldSource> sources = from.Members(names);
    if (sources.empty()) return;
    size_t i = 0;
    boost::mp11::mp_for_each<MemberList>([&](auto member) {
      if (auto value = MemberValue<R, decltype(member)::pointer>::Read(sources[i++]))
        members.push_back(std::move(value));
    });
  }
  void Write(R& field, const TemplateCopy& copy) const {
    for (const auto& member : members) member->Write(&field, copy);
  }
};

}  // namespace engine
