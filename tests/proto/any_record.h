// A record of any type with something in every field, down to the innermost one.
#pragma once
#include "proto/record_type.h"

namespace proto {

// Goes through the field table instead of named members, so it serves any generated type. The same
// seed gives the same record. It ends because a schema type can refer only to types declared above
// it.
inline void Fill(const RecordType& type, void* record, std::int64_t seed = 1) {
  for (const FieldType& field : type.fields) {
    void* value = static_cast<char*>(record) + field.offset;
    // The unsigned constants make the whole sum unsigned, so it wraps around instead of
    // overflowing.
    seed = seed * 6364136223846793005u + 1442695040888963407u;
    const std::int64_t number = seed >> (seed & 63);  // all widths, both signs
    switch (field.kind) {
      case Kind::Integer:
        *static_cast<Integer*>(value) = number;
        break;
      case Kind::Boolean:
        *static_cast<Boolean*>(value) = number % 2 != 0;
        break;
      case Kind::Text:
        *static_cast<Text*>(value) = fmt::format("{} {}", field.name, number);
        break;
      case Kind::Integers:
        *static_cast<List<std::int64_t>*>(value) = {number, 0, -1};
        break;
      case Kind::Booleans:
        *static_cast<List<bool>*>(value) = {number > 0, true};
        break;
      case Kind::Texts:
        *static_cast<List<std::string>*>(value) = {std::string(field.name), "", "中文"};
        break;
      default: {
        char* records = static_cast<char*>(field.inside->make(value, 2));
        // Each record gets its own seed, since a list with a key refuses a repeated id when it is
        // read back.
        for (std::size_t i = 0; i < field.inside->count(value); ++i)
          Fill(*field.record, records + i * field.record->size, seed + static_cast<std::int64_t>(i));
      }
    }
  }
}

}  // namespace proto
