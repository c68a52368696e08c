// The wire form of records. What comes in may be anything: damaged bytes throw std::runtime_error, and reading them
// takes memory in proportion to their length at most.
#pragma once
#include "proto/record_type.h"

namespace proto {

// An empty list is not written, so it arrives as an absent one.
std::string Encode(RecordRef record);

// Reads the record at the start of `bytes`, which may go on behind it, and returns its length. Fields that the schema
// doesn't know are passed over.
std::size_t Decode(std::string_view bytes, const RecordType& type, void* emptyRecord);
AnyRecord Decode(std::string_view bytes, const RecordType& type);

// Replaces the whole record. When it throws, the record is as it was.
template <Record T>
std::size_t Decode(std::string_view bytes, T& record) {
  T read;
  const std::size_t length = Decode(bytes, T::Type, &read);
  record = std::move(read);
  return length;
}

// A copy that shares nothing with the record.
template <Record T>
T Copy(const T& record) {
  T copy;
  Decode(Encode(record), copy);
  return copy;
}

// Whether both say the same on the wire.
template <Record T>
bool Equal(const T& a, const T& b) {
  return Encode(a) == Encode(b);
}

// Prints a record for debugging: the fields that are present, by name, with passwords masked.
std::string ToJson(RecordRef record);

}  // namespace proto
