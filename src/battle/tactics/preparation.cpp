/*
 * Brings a group to its place before the battle by passing through a wait, a walk and a stand. The
 * group's action and the actions of its units are changed together at each passage, since the
 * units' slot keeping does not end by itself. The completion event of the walking child triggers
 * the last passage.
 */
#include "battle/tactics/preparation.h"

#include "battle/actions/action_events.h"
#include "battle/groups/unit_group.h"
#include "battle/run/prepare_group.h"
#include "battle/steering/move/slot_keeping.h"
#include "battle/tactics/standing.h"
#include "data/tables/Effects.h"
#include "engine/base/random.h"

namespace battle {

UnitGroupPreparationAction::UnitGroupPreparationAction(UnitGroup& group, FVector2 marchingPos, UnitGroupAction* parent)
    : UnitGroupAction(group, parent), mGoalPos(marchingPos) {
  // The rest of the constructor is for bosses, so for other groups mBossMarker stays None and Exit
  // has nothing to stop.
  if (!group.Data().IsBoss) return;
  PrepareGroup(group).SetMapPos(marchingPos);
  mBossMarker = PlayEffect({.rid = data::ERId::EFFECT_BOSS_WAVE, .mapPos = marchingPos});
}

void UnitGroupPreparationAction::Exit() {
  UnitGroupAction::Exit();
  if (mBossMarker != EffectId::None) Show(cue::StopEffect{.id = mBossMarker, .immediately = true});
}

bool UnitGroupPreparationAction::IsWalking(const UnitGroup& group) {
  // The cast gives null for no action as well as for another kind, so both count as not walking.
  // So do the wait before the walk and the stand after it.
  const auto* preparation = dynamic_cast<const UnitGroupPreparationAction*>(group.CurAction());
  return preparation && preparation->CurrentActionIs<UnitGroupPreparationStartMoveAction>();
}

void UnitGroupPreparationAction::ActionUpdate() {
  UnitGroupAction::ActionUpdate();
  // Counts from 10 to 0, so the walk begins in the tenth update. At 0 the first test holds it
  // there, which keeps the walk from being started again.
  if (mWaitTick == 0 || --mWaitTick > 0) return;
  ChangeAction(Make<UnitGroupPreparationStartMoveAction>(mGroup, mGoalPos, this));
  // The group's walk is set first, because a slot-keeping member takes over the group's velocity
  // when its own action begins.
  for (Unit* unit : mGroup.UnitList()) unit->ChangeAction(Make<SBUnitGroupMoveAction>(*unit));
}

void UnitGroupPreparationAction::HandleActionEvent(ActionEvent& event) {
  // The walk reports its arrival in every step; replacing it at the first report makes sure that
  // the units are halted once.
  if (!event.Is<GEActionComplete>() || !event.IsFrom<UnitGroupPreparationStartMoveAction>()) return;
  ChangeAction(Make<UnitGroupDebugAction>(mGroup, this));
  for (Unit* unit : mGroup.UnitList()) unit->ChangeAction(Make<UnitIdleStaticAction>(*unit));
}

UnitGroupPreparationStartMoveAction::UnitGroupPreparationStartMoveAction(UnitGroup& group, FVector2 goal,
                                                                         UnitGroupAction* parent)
    : StraightMoveAction(group, goal, 7, parent), mWaitDustTick(engine::Random::IntBetween(2, 9)) {}

void UnitGroupPreparationStartMoveAction::ActionUpdate() {
  // The counter goes on below zero, so the dust is raised once, between the second and the ninth
  // step.
  if (--mWaitDustTick == 0) mDust.Raise(mGroup);
  StraightMoveAction::ActionUpdate();
}

void UnitGroupPreparationStartMoveAction::OnComplete() { SendActionEventUpwards(GEActionComplete{}); }

}  // namespace battle
