// Root actions that only hold a child and note what it reports, and small questions about a field.
#pragma once
#include <algorithm>
#include <vector>

#include "battle/actions/action_events.h"
#include "tests/battle/field.h"
#include "tests/battle/hit_points.h"

namespace battle {

template <class Base, class ChildClass = Base>
class Probe final : public Base {
 public:
  using Base::Base;

  ChildClass& Child() const { return dynamic_cast<ChildClass&>(*this->CurrentAction()); }
  template <class Kind>
  int Heard() const {
    return static_cast<int>(std::ranges::count_if(mEvents, [](const ActionEvent& event) { return event.Is<Kind>(); }));
  }
  template <class Kind>
  Kind First() const {
    for (const ActionEvent& event : mEvents)
      if (event.Is<Kind>()) return *event.As<Kind>();
    throw std::runtime_error("No such event was heard");
  }

 private:
  void HandleActionEvent(ActionEvent& event) override { mEvents.push_back(event); }

  std::vector<ActionEvent> mEvents;
};

// Gives the owner a probe as its root, and the probe a `Child(owner, arguments..., probe)`.
template <class Child, class Owner, class... Arguments>
auto& RunUnderProbe(Owner& owner, Arguments&&... arguments) {
  using Base = std::conditional_t<std::is_base_of_v<Unit, Owner>, UnitAction, UnitGroupAction>;
  auto* probe = Make<Probe<Base, Child>>(owner);
  owner.ChangeAction(probe);
  probe->ChangeAction(Make<Child>(owner, std::forward<Arguments>(arguments)..., probe));
  return *probe;
}

// Whether the child of the root action is of that class.
template <class ActionClass>
bool Does(const BattleGroup& group) {
  return group.CurAction()->CurrentActionIs<ActionClass>();
}
template <class ActionClass>
bool Does(const BattleObject& object) {
  return object.CurAction->CurrentActionIs<ActionClass>();
}

// Sends a click as the developers' scenes do, to a unit, a group or an action.
void ClickAt(auto& receiver, FVector2 point) {
  pointerMapPos = point;
  receiver.SendActionEvent(ActionEventMouseClick{});
}

inline void MakeTough(BattleObject& object) { SetMaxHitPoints(object, 1'000'000); }
inline void MakeTough(const BattleGroup& group) {
  for (BattleObject* member : group.MemberList()) MakeTough(*member);
}
inline void Slay(BattleObject& object) { object.MadeDamage(DebugDamageSource(), object.CurHitPoint, true, false); }
inline void Slay(const BattleGroup& group) {
  while (!group.IsDead()) Slay(*group.MemberList()[0]);
}

inline double DistanceBetween(FVector2 a, FVector2 b) { return (a - b).Magnitude().ToDouble(); }

// The steps, of the next `count`, after which `value()` differs from before.
inline std::vector<int> StepsThatChange(Field& field, int count, auto value) {
  std::vector<int> steps;
  for (int step = 1; step <= count; ++step) {
    const auto before = value();
    field.Step();
    if (value() != before) steps.push_back(step);
  }
  return steps;
}

inline int EffectsPlayed(const Field& field, int rid) {
  return static_cast<int>(std::ranges::count(field.Cues<cue::Effect>(), rid, &cue::Effect::rid));
}

}  // namespace battle
