/*
 * Keeps one unit's list of states and the bit mask of their types in step, so that asking for a
 * type needs no search. AddModifier is the way in, and RemoveModifier the way out, be it by time,
 * by request or through Deinit. The hooks pass through ForEach, which copes with states that come
 * or go during the pass.
 */
#include "battle/states/unit_state_buff.h"

#include <algorithm>
#include <array>
#include <bit>
#include <span>

#include "battle/state_walk.h"
#include "battle/states/unit_state.h"
#include "battle/units/unit.h"
#include "core/time_clock.h"

namespace battle {

UnitStateModifier* UnitStateBuff::AddModifier(EUnitStateModiferType type, FInt duration, FInt param,
                                              BaseSkill* sourceSkill) {
  if (!MaskAllows(mUnit.ActiveModifierType, type)) return nullptr;
  if (UnitStateModifier* const known = FindModifier(type)) {
    // The state that is there keeps its own skill and param, and the new ones are dropped.
    known->Duration = std::max(known->Duration, duration);
    return known;
  }
  UnitStateModifier* const added = UnitStateModifier::Create(mUnit, type, duration, sourceSkill, param);
  mStates.push_back(added);
  mTypes |= static_cast<int>(type);
  return added;
}

UnitStateModifier* UnitStateBuff::FindModifier(EUnitStateModiferType type) const {
  const auto found = std::ranges::find(mStates, type, &UnitStateModifier::Type);
  return found == mStates.end() ? nullptr : *found;
}

bool UnitStateBuff::RemoveModifier(EUnitStateModiferType type) {
  UnitStateModifier* const state = FindModifier(type);
  if (!state) return false;
  // The state leaves the list and the mask before its end step, so a removal called from within
  // OnDestroy finds nothing and cannot end it twice.
  std::erase(mStates, state);
  mTypes &= ~static_cast<int>(type);
  state->OnDestroy();
  return true;
}

bool UnitStateBuff::RemoveModifier(const UnitStateModifier& state) { return RemoveModifier(state.Type); }

void UnitStateBuff::Deinit() {
  while (!mStates.empty()) RemoveModifier(*mStates.front());
}

// A tick may remove states: a poison tick uses up a mana shield, and a deadly one ends them all. So the pass goes over
// a copy, which needs a place for each type at most.
void UnitStateBuff::ForEach(auto&& act) {
  if (!mTypes) return;
  constexpr std::size_t TypeCount = std::popcount(static_cast<unsigned>(EUnitStateModiferType::All));
  std::array<UnitStateModifier*, TypeCount> copy;
  // The pointers are compared because a state may be gone by now and another of its type in its
  // place.
  for (UnitStateModifier* const state : std::span(copy.begin(), std::ranges::copy(mStates, copy.begin()).out))
    if (FindModifier(state->Type) == state) act(*state);
}

void UnitStateBuff::UpdateStates() {
  ForEach([](UnitStateModifier& state) {
    state.Duration -= core::TimeClock::DeltaTime;
    // A state with exactly 0 left still acts. One that sets its Duration to 0 in here is not below
    // 0 yet, so it goes in the next step.
    if (state.Duration >= 0) state.GameUpdate();
  });
  ForEach([this](const UnitStateModifier& state) {
    if (state.Duration < 0) RemoveModifier(state);
  });
}

void UnitStateBuff::OnDoAttack(const BattleObject& target, int damagePoint, int realDamage) {
  ForEach([&](UnitStateModifier& state) { state.OnDoAttack(target, damagePoint, realDamage); });
}

void UnitStateBuff::OnStartCastSkill() {
  ForEach([](UnitStateModifier& state) { state.OnStartCastSkill(); });
}

int UnitStateBuff::ShareDamage(int damage) {
  // Each state takes its part from what the one before it has left, in the order they were added.
  ForEach([&](UnitStateModifier& state) { damage = state.ShareDamage(damage); });
  return damage;
}

void UnitStateBuff::WalkStates(StateWalk& walk) const {
  for (const UnitStateModifier* const state : mStates) {
    walk("state", state->Type);
    walk("duration", state->Duration);
  }
}

}  // namespace battle
