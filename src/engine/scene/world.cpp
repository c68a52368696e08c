/*
 * Takes components through their lives: created, shown, started, updated, hidden, destroyed.
 * Refresh() works out what is visible and queues components that are shown but not yet started;
 * Start() empties that queue into the lists which the update steps walk. Destruction has two
 * stages: DestroyNow() takes a branch out of the tree and runs its last hooks, and
 * RemoveDestroyed() purges the lists and frees the memory. The lists hold bare pointers, so an
 * object must stay in memory while one of them still names its components.
 */
#include "engine/scene/world.h"

#include "engine/scene/engine.h"

namespace engine {
namespace {

// Never destroyed: at the program's end nobody knows which static goes first.
struct Lists {
  std::vector<std::unique_ptr<Object>> roots;
  std::vector<Component*> starting;  // shown, not started
  std::vector<Component*> fixedUpdate, update, lateFirst, late;
  std::vector<Object*> dying;
  std::vector<std::unique_ptr<Object>> destroyed;  // out of the tree, freed after the frame
};
Lists& All() {
  static Lists& lists = *new Lists;
  return lists;
}

}  // namespace

void ReportHook(const Component& component, std::string_view hook) {
  ReportException(fmt::format("{}::{} of {}", ClassName(typeid(component)), hook, component.GetObject().Path()));
}

std::vector<std::unique_ptr<Object>>& World::Roots() { return All().roots; }

std::unique_ptr<Object> World::New(std::string name, const Object* parent) {
  if (Engine::shuttingDown) throw std::runtime_error("no object is made while the program shuts down: " + name);
  if (parent && parent->mGone) throw std::runtime_error("no object is made below a destroyed one: " + name);
  std::unique_ptr<Object> object(new Object);
  object->name = std::move(name);
  object->layer = parent ? parent->layer : 0;
  return object;
}

void World::Adopt(std::unique_ptr<Object> object, Object* parent) {
  Object& child = *object;
  child.mParent = parent;
  (parent ? parent->mChildren : All().roots).push_back(std::move(object));
  child.ChangeTree();
}

void World::Attach(Object& object, std::unique_ptr<Component> component, uint8_t hooks, bool enabled) {
  component->mObject = &object;
  component->mEnabled = enabled;
  component->mHooks = hooks;
  object.mComponents.push_back(std::move(component));
  object.ChangeTree();
}

void World::Create(Component& component) {
  // Set before the hook, so that a component whose Created() throws still gets Shown() and, in the
  // end, Destroyed().
  component.mCreated = true;
  RunHook(component, "Created", [&] { component.Created(); });
}

// The components are gathered before any hook runs, since a hook may change the tree. The first
// Refresh() settles which objects are active but passes over components that are not created yet;
// the last loop comes back to tell them.
void World::Create(Object& object) {
  std::vector<Component*> components;
  object.Visit(
      [&](const Object& one) {
        for (const auto& component : one.mComponents) components.push_back(component.get());
      },
      true);
  Refresh(object);
  for (Component* component : components)
    if (!component->Expired()) Create(*component);
  for (Component* component : components) Refresh(*component);
}

// The whole branch gets its new state first, then its components are told: hooks find no half-changed tree, and may
// change it again.
void World::Refresh(Object& object) {
  std::vector<Component*> changed;
  const auto update = [&](auto& self, Object& one, bool parentActive) -> void {
    const bool active = parentActive && one.mActive && !one.mGone;
    // An unchanged state means that nothing below changes either, so the branch is not entered.
    // When a parent is switched on, a child with mActive false goes from false to false and is
    // left alone.
    if (active == one.mActiveInScene) return;
    one.mActiveInScene = active;
    for (const auto& component : one.mComponents) changed.push_back(component.get());
    for (const auto& child : one.mChildren) self(self, *child, active);
  };
  update(update, object, !object.mParent || object.mParent->mActiveInScene);
  for (Component* component : changed) Refresh(*component);
}

void World::Refresh(Component& component) {
  const bool shown = component.mEnabled && component.mObject->mActiveInScene;
  if (!component.mCreated || component.Expired() || shown == component.mShown) return;
  component.mShown = shown;
  // A component without hooks is not queued. One that is hidden and shown again before Start() is
  // queued twice; Start() skips the second entry by mStarted.
  if (shown && !component.mStarted && component.mHooks) All().starting.push_back(&component);
  if (shown)
    RunHook(component, "Shown", [&] { component.Shown(); });
  else
    RunHook(component, "Hidden", [&] { component.Hidden(); });
}

// Goes round until the queue is empty, so what a Started() hook shows is started in the same call.
// Within a round depths 2, 0, 1 run as 0, 1, 2, and equal depths keep their order in the queue. An
// entry hidden by now is dropped; Refresh() queues it again when it is next shown.
void World::Start() {
  static std::vector<std::pair<int, Component*>>& batch = *new std::vector<std::pair<int, Component*>>;
  std::vector<Component*>& starting = All().starting;
  while (!starting.empty()) {
    batch.clear();
    for (Component* component : starting) batch.emplace_back(component->GetObject().Depth(), component);
    starting.clear();
    std::ranges::stable_sort(batch, {}, &std::pair<int, Component*>::first);
    for (const auto& entry : batch) {
      Component* component = entry.second;
      if (component->mStarted || !component->mShown) continue;
      component->mStarted = true;
      const auto list = [&](Hooks hook, std::vector<Component*>& hooked) {
        if (component->mHooks & hook) hooked.push_back(component);
      };
      list(HasFixedUpdate, All().fixedUpdate);
      list(HasUpdate, All().update);
      list(HasLateUpdate, component->mHooks & IsLateFirst ? All().lateFirst : All().late);
      if (component->mHooks & HasStarted) RunHook(*component, "Started", [&] { component->Started(); });
    }
  }
}

// Hidden components stay in the lists. What joins meanwhile waits for the next frame.
template <class F>
static void RunAll(const std::vector<Component*>& list, std::string_view hook, F call) {
  const size_t count = list.size();
  for (size_t i = 0; i < count; ++i) {
    // The try block surrounds the inner loop, so it is not entered anew for each call. If entry 3
    // of 10 throws, it is reported, the outer loop moves i to 4 and the inner loop goes on from
    // there.
    try {
      for (; i < count; ++i) {
        // They lie scattered: fetching ahead saves a fifth of the time of 10,000 updates.
        __builtin_prefetch(list[std::min(i + 8, count - 1)]);
        call(*list[i]);
      }
    } catch (...) {
      ReportHook(*list[i], hook);
    }
  }
}

void World::FixedUpdate() {
  RunAll(All().fixedUpdate, "FixedUpdate", [](Component& one) {
    // Destroyed components stay listed until RemoveDestroyed(), but DestroyNow() has already
    // cleared mShown for them.
    if (one.mShown) one.FixedUpdate();
  });
}
void World::Update() {
  RunAll(All().update, "Update", [](Component& one) {
    if (one.mShown) one.Update();
  });
}
void World::LateUpdate() {
  for (const auto* list : {&All().lateFirst, &All().late})
    RunAll(*list, "LateUpdate", [](Component& one) {
      if (one.mShown) one.LateUpdate();
    });
}

void Object::Destroy(float delay) {
  if (delay > 0) return Engine::After(delay, {this, [this] { Destroy(); }});
  if (!mDying) All().dying.push_back(this);
  mDying = true;
  if (mParent) ++mParent->mChildrenRevision;
}

void Object::DestroyChildren() {
  for (const auto& child : mChildren) child->Destroy();
}

// Takes the last child afresh each time, as hooks may change the list. Once this object is gone
// its children stay in the list and their DestroyNow() returns at once, so without the mGone check
// the loop would not end.
void Object::DestroyChildrenNow() {
  while (!mChildren.empty() && !mGone) mChildren.back()->DestroyNow();
}

// Its memory, and that of everything below, stays until the frame is over: callbacks that run right now may go on.
void Object::DestroyNow() {
  if (mGone) return;
  std::vector<Component*> components;
  std::vector<Object*> objects;
  Visit(
      [&](const Object& one) {
        objects.push_back(const_cast<Object*>(&one));
        for (const auto& component : one.mComponents) components.push_back(component.get());
      },
      true);
  // The whole branch is marked before any hook runs: from here on New() refuses to build below it,
  // and a hook that calls DestroyNow() on one of these objects gets an immediate return.
  for (Object* object : objects) object->mGone = object->mDying = true;

  auto& siblings = mParent ? mParent->mChildren : All().roots;
  const auto place = std::ranges::find(siblings, this, &std::unique_ptr<Object>::get);
  All().destroyed.push_back(std::move(*place));
  siblings.erase(place);
  ChangeTree();

  World::Refresh(*this);  // Hidden()
  for (Component* component : components)
    if (component->mCreated) RunHook(*component, "Destroyed", [&] { component->Destroyed(); });
  // Only after the last hook: Refresh() ignores expired components, so expiring them sooner would
  // swallow Hidden().
  for (Component* component : components) component->Expire();
  for (Object* object : objects) object->Expire();
}

void World::RemoveDestroyed() {
  Lists& all = All();
  while (!all.dying.empty() || !all.destroyed.empty()) {
    // By index, as hooks may call Destroy() and lengthen the list while it is walked.
    for (size_t i = 0; i < all.dying.size(); ++i) all.dying[i]->DestroyNow();
    all.dying.clear();
    // Keeps the objects in memory to the end of this round, until the lists and the cleaners below
    // have let go of them. Whatever is destroyed meanwhile gets another round.
    const std::vector<std::unique_ptr<Object>> freed = std::exchange(all.destroyed, {});
    for (auto* list : {&all.starting, &all.fixedUpdate, &all.update, &all.lateFirst, &all.late})
      std::erase_if(*list, [](const Component* component) { return component->Expired(); });
    // Their routines still hold local values that may look at the objects.
    Routines::Clean();
    DelayedCalls::Clean();
    ActiveTweens::Clean();
  }
}

// What the hooks of the old scene make while it goes is destroyed too.
void World::DestroyScene() {
  for (;;) {
    const auto root = std::ranges::find(All().roots, false, &Object::Kept);
    if (root == All().roots.end()) return;
    (*root)->DestroyNow();
  }
}

void World::DestroyEverything() {
  while (!All().roots.empty()) All().roots.front()->DestroyNow();
  RemoveDestroyed();
}

}  // namespace engine
