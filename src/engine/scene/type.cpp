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

// While a sample is made: the members that have reported, each with its component.
std::vector<std::pair<const Component*, Field>>* sNoted = nullptr;

std::vector<Field> DeclaredFields(const Type& type) {
  std::vector<std::pair<const Component*, Field>> noted;
  std::unique_ptr<Component> sample;
  sNoted = &noted;
  Guard(type.name, [&] { sample = type.make(); });
  sNoted = nullptr;
  std::vector<Field> fields;
  for (auto& [owner, field] : noted)
    if (owner == sample.get()) fields.push_back(std::move(field));
  return fields;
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

void NoteField(const Component* owner, const void* member, const char* name, Field::Read read) {
  if (!sNoted) return;
  const ptrdiff_t offset = static_cast<const char*>(member) - reinterpret_cast<const char*>(owner);
  sNoted->emplace_back(owner, Field{name, read, offset});
}

const std::vector<Field>& Type::AllFields() const {
  static auto& known = *new std::map<const Type*, std::vector<Field>>;
  const auto [entry, added] = known.try_emplace(this);
  std::vector<Field>& all = entry->second;
  if (!added) return all;
  for (const Type* type = this; type; type = type->Base()) {
    auto place = all.begin();
    for (const Field& field : type->fields)
      if (std::ranges::find(all, field.name, &Field::name) == all.end()) place = all.insert(place, field) + 1;
  }
  if (make)
    for (Field& field : DeclaredFields(*this)) all.push_back(std::move(field));
  return all;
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
