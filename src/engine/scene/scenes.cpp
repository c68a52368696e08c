#include "engine/scene/scenes.h"

#include "engine/base/reach.h"
#include "engine/base/strings.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

struct Change {
  std::string name;
  bool onTop;
  bool over = false, failed = false;
};
std::map<std::string, std::function<void()>>& Builders() {
  static auto& builders = *new std::map<std::string, std::function<void()>>;
  return builders;
}
std::vector<std::shared_ptr<Change>> sChanges;
std::string sCurrent;

Routine<> Request(std::string name, bool onTop) {
  const auto change = std::make_shared<Change>(Change{std::move(name), onTop});
  sChanges.push_back(change);
  co_await Until([&] { return change->over; });
  if (change->failed) throw std::runtime_error("scene " + change->name + " could not be built");
}

}  // namespace

void Scenes::Define(std::string name, std::function<void()> build) { Builders()[LowerCase(name)] = std::move(build); }
Routine<> Scenes::Load(std::string name) { return Request(std::move(name), false); }
Routine<> Scenes::LoadOnTop(std::string name) { return Request(std::move(name), true); }
const std::string& Scenes::Current() { return sCurrent; }

void SceneChanges::Run() {
  // What a scene asks for while it is built waits for the next frame.
  for (const std::shared_ptr<Change>& change : std::exchange(sChanges, {})) {
    if (!change->onTop) {
      World::DestroyScene();
      World::RemoveDestroyed();
      sCurrent = change->name;
    }
    change->failed = !Guard("scene " + change->name, [&] {
      const auto builder = Builders().find(LowerCase(change->name));
      if (builder != Builders().end())
        builder->second();
      else
        Templates::Make("Scenes/" + change->name);
    });
    Reach::Note("scene", change->name);
    change->over = true;
  }
}

void SceneChanges::Clear() {
  sChanges.clear();
  sCurrent.clear();
}

void Scenes::Keep(Object& object) {
  object.SetParent(nullptr, true);
  World::SetKept(object);
}

std::vector<Object*> Scenes::Roots() {
  std::vector<Object*> roots;
  for (const auto& root : World::Roots()) roots.push_back(root.get());
  std::stable_partition(roots.begin(), roots.end(), std::mem_fn(&Object::Kept));
  return roots;
}

static Object* FindActive(std::span<const std::unique_ptr<Object>> among, std::string_view first,
                          std::string_view rest) {
  for (const auto& object : among) {
    if (!object->ActiveSelf()) continue;
    if (object->name == first)
      if (Object* found = rest.empty() ? object.get() : object->FindChild(rest, false)) return found;
    if (Object* found = FindActive(object->Children(), first, rest)) return found;
  }
  return nullptr;
}

Object* Scenes::Find(std::string_view nameOrPath) {
  const size_t slash = nameOrPath.find('/');
  return FindActive(World::Roots(), nameOrPath.substr(0, slash),
                    slash == nameOrPath.npos ? "" : nameOrPath.substr(slash + 1));
}

Object* Scenes::FindTag(std::string_view tag) {
  // Asked again and again for the same few, so the last answer is tried first.
  static auto& known = *new std::map<std::string, Ref<Object>, std::less<>>;
  const auto last = known.find(tag);
  if (last != known.end() && last->second && last->second->tag == tag && last->second->Active())
    return last->second.Get();
  Object* found = nullptr;
  for (const auto& root : World::Roots())
    if (root->ActiveSelf())
      root->Visit([&](const Object& object) {
        if (!found && object.tag == tag) found = const_cast<Object*>(&object);
      });
  if (found) known.insert_or_assign(std::string(tag), found);
  return found;
}

}  // namespace engine
