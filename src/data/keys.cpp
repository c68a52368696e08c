/*
 * Finds keys by id or by name with a binary search. The sorted lists hold places in `keys`, so the
 * keys themselves can stay in the order of the sheet.
 */
#include "data/keys.h"

namespace data {

namespace {

template <class Value, class Member>
const Key* Search(std::span<const Key> keys, std::span<const std::uint16_t> sorted, const Value& value, Member member) {
  // This gives the first key that is not less than the value, so equality is tested afterwards:
  // among the ids 1, 3 and 7, a search for 5 stops at 7 and returns null.
  auto place = std::ranges::lower_bound(sorted, value, {}, [&](std::uint16_t i) { return keys[i].*member; });
  return place != sorted.end() && keys[*place].*member == value ? &keys[*place] : nullptr;
}

}  // namespace

const Key* KeyList::Find(int id) const { return Search(keys, byId, id, &Key::id); }
const Key* KeyList::Find(std::string_view name) const { return Search(keys, byName, name, &Key::name); }

std::string_view KeyNames::at(int id) const {
  if (const Key* key = mList.Find(id)) return key->name;
  throw std::runtime_error(fmt::format("no key has the id {}", id));
}

int KeyIds::at(std::string_view name) const {
  if (const Key* key = mList.Find(name)) return key->id;
  throw std::runtime_error(fmt::format("no key has the name {}", name));
}

}  // namespace data
