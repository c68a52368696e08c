#include "engine/scene/object.h"

#include <boost/core/demangle.hpp>

#include "engine/scene/type.h"
#include "engine/scene/world.h"

namespace engine {

Object::~Object() = default;

Object& Object::Make(std::string name, Object* parent) {
  std::unique_ptr<Object> object = World::New(std::move(name), parent);
  Object& made = *object;
  World::Adopt(std::move(object), parent);
  World::Refresh(made);
  return made;
}

void Object::SetParent(Object* parent, bool keepWorldPlace) {
  if (mGone) return;
  if (parent && (parent->mGone || parent->IsBelow(this)))
    throw std::runtime_error(Path() + " cannot move below " + parent->Path());
  const Mat4 before = World();
  auto& siblings = mParent ? mParent->mChildren : World::Roots();
  const auto place = std::ranges::find(siblings, this, &std::unique_ptr<Object>::get);
  std::unique_ptr<Object> self = std::move(*place);
  siblings.erase(place);
  ChangeTree();
  if (parent != mParent) mKept = false;
  World::Adopt(std::move(self), parent);
  Touch();

  if (keepWorldPlace) {
    const Mat4 local = parent ? glm::inverse(parent->World()) * before : before;
    glm::mat3 turn(local);
    for (int i = 0; i < 3; ++i) {
      mScale[i] = glm::length(turn[i]);
      if (mScale[i] > 0) turn[i] /= mScale[i];
    }
    if (glm::determinant(turn) < 0) {
      mScale.x = -mScale.x;
      turn[0] = -turn[0];
    }
    mRotation = glm::normalize(glm::quat_cast(turn));
    mPosition = Vec3(local[3]);
  }
  World::Refresh(*this);
}

int Object::ChildIndex() const {
  const auto& siblings = mParent ? mParent->mChildren : World::Roots();
  return int(std::ranges::find(siblings, this, &std::unique_ptr<Object>::get) - siblings.begin());
}

void Object::SetChildIndex(int index) {
  if (mGone) return;
  auto& siblings = mParent ? mParent->mChildren : World::Roots();
  const auto from = siblings.begin() + ChildIndex();
  const auto to = siblings.begin() + std::clamp(index, 0, int(siblings.size()) - 1);
  if (from < to)
    std::rotate(from, from + 1, to + 1);
  else
    std::rotate(to, from, from + 1);
  ChangeTree();
}

bool Object::IsBelow(const Object* ancestor) const {
  for (const Object* object = this; object; object = object->mParent)
    if (object == ancestor) return true;
  return false;
}

void Object::SetActive(bool active) {
  if (mActive == active) return;
  mActive = active;
  ChangeTree();
  World::Refresh(*this);
}

void Object::Touch() {
  if (mWorldStale) return;
  mWorldStale = true;
  for (const auto& child : mChildren) child->Touch();
}

void Object::SetPosition(Vec3 position) {
  if (position == mPosition) return;
  mPosition = position;
  Touch();
}

void Object::SetRotation(Quat rotation) {
  if (rotation == mRotation) return;
  mRotation = rotation;
  Touch();
}

void Object::SetScale(Vec3 scale) {
  if (scale == mScale) return;
  mScale = scale;
  Touch();
}

void Object::SetSize(Vec2 size) { mSize = size; }

void Object::Displace(Vec3 by) {
  mDisplacement += by;
  if (glm::length(mDisplacement) < 1e-4f) mDisplacement = Vec3(0);  // what rounding leaves of a sum of shakes
  Touch();
}

const Mat4& Object::World() const {
  if (mWorldStale) {
    const Mat4 local = Placed(mPosition + mDisplacement, mRotation, mScale);
    mWorld = mParent ? mParent->World() * local : local;
    mWorldStale = false;
  }
  return mWorld;
}

Quat Object::WorldRotation() const { return mParent ? mParent->WorldRotation() * mRotation : mRotation; }

void Object::SetWorldPosition(Vec3 position) {
  SetPosition(mParent ? Vec3(glm::inverse(mParent->World()) * Vec4(position, 1)) : position);
}

void Object::SetWorldRotation(Quat rotation) {
  SetRotation(mParent ? glm::inverse(mParent->WorldRotation()) * rotation : rotation);
}

void Object::Attach(std::unique_ptr<Component> component, uint8_t hooks) {
  if (mGone) throw std::runtime_error("no component is added to a destroyed object: " + Path());
  Component& added = *component;
  World::Attach(*this, std::move(component), hooks);
  World::Create(added);
  World::Refresh(added);
}

Component& Object::Add(const Type& type) {
  if (!type.make) throw std::runtime_error(type.name + " is abstract");
  std::unique_ptr<Component> component = type.make();
  Component& added = *component;
  Attach(std::move(component), type.hooks);
  return added;
}

Object* Object::FindChild(std::string_view path, bool hiddenToo) const {
  const size_t slash = path.find('/');
  for (const auto& child : mChildren) {
    if (child->name != path.substr(0, slash) || !(hiddenToo || child->mActive)) continue;
    if (slash == path.npos) return child.get();
    if (Object* found = child->FindChild(path.substr(slash + 1), hiddenToo)) return found;
  }
  return nullptr;
}

Object* Object::Find(std::string_view path) const {
  Object* found = FindChild(path);
  if (!found && path.find('/') == path.npos)
    for (size_t i = 0; i < mChildren.size() && !found; ++i) found = mChildren[i]->Find(path);
  return found;
}

std::string Object::Path() const { return mParent ? mParent->Path() + "/" + name : name; }

bool Object::Send(std::string_view method, const Argument& argument) {
  bool found = false;
  for (size_t i = 0; i < mComponents.size(); ++i) {
    Component& component = *mComponents[i];
    if (component.Expired()) break;  // with the whole object, by one before it
    RunHook(component, method, [&] { found |= Type::Call(component, method, argument); });
  }
  return found;
}

bool Object::SendUp(std::string_view method, const Argument& argument) {
  bool found = false;
  for (Object* object = this; object; object = object->mParent) found |= object->Send(method, argument);
  return found;
}

std::string ClassName(const std::type_info& type) {
  const std::string name = boost::core::demangle(type.name());
  return name.substr(name.rfind(':') + 1);
}

void Component::SetEnabled(bool enabled) {
  mEnabled = enabled;
  World::Refresh(*this);
}

void Component::After(float seconds, Callback<> call) { DelayedCalls::Add(this, seconds, 0, std::move(call)); }
void Component::Every(float first, float period, Callback<> call) {
  DelayedCalls::Add(this, first, period, std::move(call));
}
void Component::Cancel(const Callback<>& call) { DelayedCalls::Cancel(this, &call); }
void Component::CancelCalls() { DelayedCalls::Cancel(this, nullptr); }
RoutineRef Component::Run(AnyRoutine routine) { return Routines::Start(this, std::move(routine)); }
void Component::StopRoutines() { Routines::Stop(this); }

}  // namespace engine
