// Where the things of a battle live: units, groups, actions, commands, skills, states, projectiles.
//
//   ChangeAction(Make<UnitIdleAction>(unit, this));
//
// They refer to each other long after they have left the fight: a bolt in flight reports to a skill that has ended, a
// parent reads the action that it has just replaced. So none is freed alone. All live until Release(), and plain
// pointers between them are always good.
#pragma once
#include <cstddef>
#include <new>
#include <type_traits>
#include <utility>

namespace battle {

struct BattleMemory {
  // Destroys everything that Make() has made, the newest first. Destructors must not reach for other things of the
  // battle.
  static void Release();
  static std::size_t BytesInUse();

  // Make() uses these. A thing may add a clean-up of its own with DestroyAtRelease().
  static void* Allocate(std::size_t size);
  static void DestroyAtRelease(void* thing, void (*destroy)(void*));
};

template <class T, class... Arguments>
T* Make(Arguments&&... arguments) {
  static_assert(alignof(T) <= alignof(std::max_align_t));
  T* const thing = new (BattleMemory::Allocate(sizeof(T))) T(std::forward<Arguments>(arguments)...);
  if constexpr (!std::is_trivially_destructible_v<T>)
    BattleMemory::DestroyAtRelease(thing, [](void* made) { static_cast<T*>(made)->T::~T(); });
  return thing;
}

}  // namespace battle
