/*
 * Chooses the action that plays out a unit's death. The record is asked first and the kind of blow
 * second, and the first rule that fits wins.
 */
#include "battle/units/character.h"

#include "battle/units/dead_actions.h"
#include "battle/units/unit_helper.h"
#include "core/random.h"

namespace battle {
namespace {

bool IsWarMachine(int rid) { return rid == chara::SteamTank || rid == chara::Ballista; }

}  // namespace

bool Character::IsTargetShowHP() const { return IsWarMachine(RID); }

void Character::OnDeadEnd(IDamageSource& source) {
  Unit::OnDeadEnd(source);
  if (UnitDeadAction* action = CreateDeadAction(source)) ChangeDeadAction(action);
}

UnitDeadAction* Character::CreateDeadAction(IDamageSource& source) {
  using enum EDamageSourceSpecialization;
  using Helix = UnitDeadBlowHelixAction;
  if (RID == chara::GhostRider) return nullptr;
  // The blow matters only for records below FirstMonster, so a new soldier needs a number below
  // it.
  if (IsWarMachine(RID) || RID >= chara::FirstMonster) return Make<UnitDead3dAction>(*this);

  const bool isLight = RID == chara::Swordman || RID == chara::Archer;
  if (isLight && source.Spec() == Blast) {
    // About one light unit in five flies to the camera; no number is drawn for other deaths here.
    if (core::SyncRandom::Sync.Range(0, 10) < 2) return Make<UnitDeadFlyToCameraAction>(*this);
    return Make<UnitDeadBlowAwayAction>(*this, source.SpecPos());
  }
  // A mace knight is thrown by BlowOff alone; killed by a Blast, it falls through to the ordinary
  // animation.
  if (source.Spec() == BlowOff && (isLight || RID == chara::MaceKnight))
    return Make<Helix>(*this, source.SpecPos(), isLight ? Helix::Light : Helix::Heavy);
  return Make<UnitDeadAnimationAction>(*this, source);
}

}  // namespace battle
