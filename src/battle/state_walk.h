// One walk over the state of a battle gives both the hash of a step and a dump to read. Each class lists its values
// once, so neither can forget one:
//
//   void Unit::Walk(StateWalk& walk) const {
//     walk.Begin("unit", Id);
//     walk("position", mMapPos);
//     walk("hitPoint", mHitPoint);
//   }
//
// List what decides the course of a battle. Never list addresses, nor the names of effects and texts.
#pragma once
#include <bit>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

#include "core/fvector.h"

namespace battle {

class StateWalk {
 public:
  // With `dump`, the walk also writes a line for each thing there.
  explicit StateWalk(std::string* dump = nullptr) : mDump(dump) {}

  // OfStep() makes the walk for the hash of a step. Looking into every action of every unit would make a step a third
  // slower, so things that come in hundreds take turns: each is looked into every `Turns` steps, and a hidden
  // difference shows by then.
  static constexpr int Turns = 32;
  static StateWalk OfStep(int step) {
    StateWalk walk;
    walk.mTurn = step % Turns;
    return walk;
  }
  bool LooksInto(int id) const {
    return mTurn < 0 || static_cast<unsigned>(id) % Turns == static_cast<unsigned>(mTurn);
  }

  // The first of the ids that LooksInto() accepts, and the distance to the next, for a loop.
  int FirstId() const { return mTurn < 0 ? 0 : mTurn; }
  int IdStride() const { return mTurn < 0 ? 1 : Turns; }
  // Adds the part of an object that the hash takes in every step. The dump gets it from the object's own walk.
  void Glance(core::FVector2 position, int hitPoints) {
    Mix(position.X.RawValue + (std::uint64_t(position.Y.RawValue) << 24) + (std::uint64_t(hitPoints) << 40));
  }

  void Begin(std::string_view kind, int id) {
    Mix(id);
    if (mDump) [[unlikely]]
      WriteBegin(kind, id);
  }
  template <class T>
    requires std::integral<T> || std::is_enum_v<T>
  void operator()(std::string_view name, T value) {
    Mix(static_cast<std::int64_t>(value));
    if (mDump) [[unlikely]]
      Write(name, static_cast<std::int64_t>(value));
  }
  void operator()(std::string_view name, core::FInt value) { (*this)(name, value.RawValue); }
  void operator()(std::string_view name, core::FVector2 value) {
    Mix(value.X.RawValue ^ std::rotl(static_cast<std::uint64_t>(value.Y.RawValue), 32));
    if (mDump) [[unlikely]]
      Write(name, value);
  }

  std::uint64_t Hash() const { return mHash; }

 private:
  // Costs one multiplication for each value. Each step can be undone, so a single changed value always changes the
  // hash.
  void Mix(std::uint64_t value) { mHash = std::rotl(mHash, 23) + value * 0x9E3779B97F4A7C15; }
  void WriteBegin(std::string_view kind, int id);
  void Write(std::string_view name, std::int64_t value);
  void Write(std::string_view name, core::FVector2 value);

  std::uint64_t mHash = 1;
  std::string* mDump;
  int mTurn = -1;  // below 0: looks into everything
};

}  // namespace battle
