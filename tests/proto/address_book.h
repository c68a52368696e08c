// The published example of the format: two persons with three phones.
#pragma once
#include "proto/address_book.sproto.h"

inline QuillornSprotoType::AddressBook PublishedExample() {
  using namespace QuillornSprotoType;
  using proto::Make;
  const auto phone = [](const char* number, int type) { return Make<PhoneNumber>({.number = number, .type = type}); };
  return {.person = {
              Make<Person>({.name = "Alice", .id = 10000, .phone = {phone("123456789", 1), phone("87654321", 2)}}),
              Make<Person>({.name = "Bob", .id = 20000, .phone = {phone("01234567890", 3)}}),
          }};
}
