#include "engine/scene/type.h"

#include <typeindex>

namespace engine {
namespace {

std::map<std::string, Type, std::less<>>& ByName() {
  static auto& types = *new std::map<std::string, Type, std::less<>>;
  return types;
}
std::unordered_map<std::type_index, const Type*>& ById() {
  static auto& types = *new std::unordered_map<std::type_index, const Type*>;
  return types;
}

int DepthOf(const Type* type) {
  int depth = 0;
  for (; type; type = type->Base()) ++depth;
  return depth;
}

}  // namespace

const Type& Type::Register(Type type) {
  const auto [entry, added] = ByName().emplace(type.name, type);
  if (!added) throw std::logic_error("two component classes are named " + type.name);
  return *(ById()[*type.id] = &entry->second);
}

const Type* Type::Base() const {
  const auto found = ById().find(*baseId);
  return found == ById().end() ? nullptr : found->second;
}

const Type* Type::Find(std::string_view name) {
  const auto found = ByName().find(name);
  return found == ByName().end() ? nullptr : &found->second;
}

const Type* Type::Of(const Component& component) {
  const auto [entry, added] = ById().emplace(typeid(component), nullptr);
  if (added)
    for (const auto& [name, type] : ByName())
      if (type.includes(component) && DepthOf(&type) > DepthOf(entry->second)) entry->second = &type;
  return entry->second;
}

std::vector<const Type*> Type::All() {
  std::vector<const Type*> all;
  for (const auto& [name, type] : ByName()) all.push_back(&type);
  return all;
}

const Field* Type::FindField(std::string_view field) const {
  for (const Type* type = this; type; type = type->Base())
    for (const Field& one : type->fields)
      if (one.name == field) return &one;
  return nullptr;
}

bool Type::Call(Component& target, std::string_view method, const Argument& argument) {
  const Type* own = Of(target);
  for (const bool exact : {true, false})
    for (const Type* type = own; type; type = type->Base())
      for (const Method& one : type->methods)
        if (one.name == method && one.call(target, argument, exact)) return true;
  return false;
}

}  // namespace engine
