// The description of a record type for the encoder and decoder: a generated table of its fields.
#pragma once
#include <span>

#include "proto/record.h"

namespace proto {

enum class Kind : std::uint8_t { Integer, Boolean, Text, Integers, Booleans, Texts, Record, Records, RecordsById };

// Reaches the records inside a field: one behind a pointer, or a list of them.
struct Inside {
  std::size_t (*count)(const void* field);
  const void* (*at)(const void* field, std::size_t index);  // null where someone put a null
  void* (*make)(void* field, std::size_t count);            // makes `count` records side by side, returns the first
};

template <class Pointer>
inline constexpr Inside InsidePointer{
    [](const void* field) { return std::size_t{*static_cast<const Pointer*>(field) != nullptr}; },
    [](const void* field, std::size_t) -> const void* { return static_cast<const Pointer*>(field)->get(); },
    [](void* field, std::size_t) -> void* {
      return (*static_cast<Pointer*>(field) = std::make_shared_for_overwrite<typename Pointer::element_type>()).get();
    }};

// The records of a list that came in share one block of memory, which lives as long as any of them.
template <class List>
inline constexpr Inside InsideList{
    [](const void* field) { return static_cast<const List*>(field)->size(); },
    [](const void* field, std::size_t index) -> const void* { return (*static_cast<const List*>(field))[index].get(); },
    [](void* field, std::size_t count) -> void* {
      using Pointer = typename List::value_type;
      std::vector<Pointer>& records = static_cast<List*>(field)->Set();
      if (count == 0) return nullptr;
      auto block = std::make_shared_for_overwrite<typename Pointer::element_type[]>(count);
      auto* const first = block.get();
      records.reserve(count);
      for (std::size_t i = 0; i + 1 < count; ++i) records.emplace_back(block, first + i);
      records.emplace_back(std::move(block), first + count - 1);
      return first;
    }};

struct FieldType {
  std::string_view name;
  std::uint16_t tag;
  Kind kind;
  std::uint16_t offset;                // in the record's struct
  const RecordType* record = nullptr;  // type of the records inside
  const Inside* inside = nullptr;
};

struct RecordType {
  std::string_view name;              // "QuillornSprotoType.HeroUpgrade+request"
  std::span<const FieldType> fields;  // by rising tag
  std::size_t maxEntries;             // on the wire: one for each field and for each gap between their tags
  std::size_t size;                   // of the struct
  std::shared_ptr<void> (*make)();    // an empty one
};

template <class T>
std::shared_ptr<void> MakeAny() {
  return std::make_shared<T>();
}

template <class T>
concept Record = std::same_as<decltype(T::Type), const RecordType>;

// Any record, seen for the length of a call.
struct RecordRef {
  template <Record T>
  RecordRef(const T& record) : type(T::Type), data(&record) {}
  RecordRef(const RecordType& type, const void* data) : type(type), data(data) {}

  const RecordType& type;
  const void* data;
};

// Any record, kept. `As<HeroUpgrade::response>()` is null when it is another one.
struct AnyRecord {
  template <Record T>
  std::shared_ptr<T> As() const {
    return type == &T::Type ? std::static_pointer_cast<T>(data) : nullptr;
  }
  operator RecordRef() const { return {*type, data.get()}; }

  const RecordType* type = nullptr;
  std::shared_ptr<void> data;
};

}  // namespace proto
