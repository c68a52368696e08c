/*
 * Cuts pieces from the front of large blocks for the things of a battle, and gives all blocks back
 * at once in Release(), after the registered destructors have run.
 */
#include "battle/battle_memory.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace battle {
namespace {

#ifdef SANITIZE
constexpr std::size_t BlockSize = 0;  // a block for each thing, so that the sanitizer sees its bounds
#else
constexpr std::size_t BlockSize = 256 * 1024;
#endif

struct Arena {
  struct Destructor {
    void* thing;
    void (*destroy)(void*);
  };
  std::vector<std::unique_ptr<std::byte[]>> blocks;
  std::vector<Destructor> destructors;
  std::byte* next = nullptr;
  std::size_t left = 0;  // bytes from `next` to the end of its block
  std::size_t used = 0;
};
Arena arena;

}  // namespace

void* BattleMemory::Allocate(std::size_t size) {
  constexpr std::size_t Alignment = alignof(std::max_align_t);
  // Rounds up so that `next` stays aligned for the following thing: with an alignment of 16, 20
  // bytes take 32.
  size = (size + Alignment - 1) / Alignment * Alignment;
  if (size > arena.left) {
    // The rest of the old block is given up. A size above BlockSize gets a block of exactly that
    // size.
    arena.left = std::max(size, BlockSize);
    arena.next = arena.blocks.emplace_back(new std::byte[arena.left]).get();
  }
  arena.left -= size;
  arena.used += size;
  return std::exchange(arena.next, arena.next + size);
}

void BattleMemory::DestroyAtRelease(void* thing, void (*destroy)(void*)) {
  arena.destructors.push_back({thing, destroy});
}

void BattleMemory::Release() {
  // `old` keeps the blocks until the function ends, so the destructors still run on valid memory.
  const Arena old = std::exchange(arena, {});
  for (auto entry = old.destructors.rbegin(); entry != old.destructors.rend(); ++entry) entry->destroy(entry->thing);
}

std::size_t BattleMemory::BytesInUse() { return arena.used; }

}  // namespace battle
