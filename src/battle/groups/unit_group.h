#pragma once
#include <vector>

#include "battle/groups/battle_group.h"
#include "battle/groups/formation.h"
#include "battle/units/unit.h"

namespace battle {

class Hero;

// A set of groups that steer as one flock. These are called when a unit or a group leaves the battle.
class ISteeringGroup {
 public:
  virtual void RemoveUnit(Unit& unit) = 0;
  virtual void RemoveGroup(UnitGroup& group) = 0;

 protected:
  ~ISteeringGroup() = default;
};

// A troop: a hero, his characters, or both, under one group action. Position, heading and velocity are only the
// reference from which that action gives each member its place; the members move by themselves.
class UnitGroup final : public BattleGroup {
 public:
  using BattleGroup::BattleGroup;

  void Init(FVector2 startPosition, FVector2 startDirection, const BattleTroopParam& troopParam) override;
  void LaterInit() override;
  void GameUpdate() override;
  void LaterGameUpdate() override;
  void Deinit() override;
  void Walk(StateWalk& walk) const override;
  UnitGroup* AsUnitGroup() override { return this; }

  // Members, as they were added. They leave these lists as they die: to deal damage, walk a copy.
  void AddMember(BattleObject& member) override;  // a Unit
  void RemoveMember(BattleObject& member) override;
  const std::vector<Unit*>& UnitList() const { return mUnits; }  // with the hero
  const std::vector<Unit*>& CharacterList() const { return mCharacters; }
  int CharacterNum() const { return static_cast<int>(mCharacters.size()); }
  Unit* GetUnitByIndex(int index) const { return mUnits.at(index); }
  int CharacterType() const { return mCharacterType; }  // the record of the characters; 0 for a lone hero
  // Visits, as Unit&, the other living members between the radii, both included.
  void FindAllNeighbors(const Unit& unit, FInt maxRadius, FInt minRadius, auto&& visit) const;
  FInt CalcCurHPPercentage(bool includeHero) const;  // 0 to 1 over the living; 0 when there are none

  void RunCommandToAllUnits(Command* command);  // the characters, then the hero
  void SendActionEventToAllUnits(const ActionEvent& event);

  // The setters also move the group's ranges. The direction is normalised; a velocity other than zero turns the group.
  void SetMapPos(FVector2 position) override;
  void SetDirection(FVector2 direction) override;
  FVector2 Velocity() const { return mVelocity; }
  void SetVelocity(FVector2 velocity);
  FInt MoveSpeed() const { return AttributeModifier.GetMoveSpeed() * MoveSpeedJammingFactor; }

  // These turn offsets in the formation into map positions.
  const UnitGroupFormation& Formation() const { return mFormation; }
  FVector2 FormationPosToGroupPos(FVector2 offset) const {
    return {offset.X * mDirection.X - offset.Y * mDirection.Y, offset.X * mDirection.Y + offset.Y * mDirection.X};
  }
  FVector2 FormationPosToMapPos(FVector2 offset) const { return mMapPos + FormationPosToGroupPos(offset); }
  FVector2 CalcFormationMapPos(int slot) const { return FormationPosToMapPos(mFormation.GetOffsetPosition(slot)); }
  FVector2 CalcFormationMapPos(const Unit& unit) const {
    return FormationPosToMapPos(mFormation.FindOffsetPosition(unit));
  }
  // Returns the group position at which the formation's `offset` lies on `desiredMapPos`.
  FVector2 CalculateDesiredGroupPosByFormationPos(FVector2 offset, FVector2 desiredMapPos) const {
    return desiredMapPos - FormationPosToGroupPos(offset);
  }
  FVector2 GetGroupFormationCenter() const { return FormationPosToMapPos(mFormation.Center()); }
  FVector2 GroupCenter() const override { return FormationCenter; }

  // Return the mean position of the living members, or FormationCenter if there are none.
  FVector2 CalculateCharacterCenter() const { return MeanPosition(mCharacters); }
  FVector2 CalculateCharactersAndHeroCenter() const { return MeanPosition(mUnits); }
  void UpdateCharacterAndHeroCenter() { Center = CalculateCharactersAndHeroCenter(); }

  // With `includeHero`, a ranged hero also sees what he can shoot at.
  bool CheckIsInSight(const BattleGroup& group, bool includeHero) const override;
  bool CheckIsInDetection(const BattleGroup& group) const { return DetectionRange.IsIntersect(group.BoxColliderRange); }

  // Pushes crowded members apart (inner_force.cpp). Chases and attacks call it in every step; every fourth call works.
  void UpdateGroupInnerForce();
  void ClearGroupInnerForce();

  GroupModifier* AddAttributeModifier(EAttributeType type, FInt value, FInt duration, const IBuffSource* source,
                                      EAttriubteModifierType kind) {
    return AttributeModifier.AddModifier(type, value, duration, source, kind);
  }
  bool RemoveAttributeModifier(const GroupModifier* modifier) { return AttributeModifier.RemoveModifier(modifier); }
  void OnAddAttributeModifier(GroupModifier& modifier) { OnAddAttributeModifierEvent.Raise(modifier); }
  void OnRemoveAttributeModifier(GroupModifier& modifier) { OnRemoveAttributeModifierEvent.Raise(modifier); }

  battle::Hero* Hero = nullptr;  // null if the troop has no living hero
  EFormationType FormationType = EFormationType::None;
  FVector2 FormationCenter;    // computed at the last change of the group's position
  core::Sector FOV;            // a right angle ahead
  core::Box2D DetectionRange;  // a band across the whole map that follows the group along X

  FInt BaseSpeed, SpeedAccele;
  FInt ChargeMaxSpeed, ChargeAccele;
  FInt MaxSteeringForce = 10;
  FInt MoveSpeedJammingFactor = 1;
  GroupAttributeModifier AttributeModifier{*this};
  Signal<GroupModifier&> OnAddAttributeModifierEvent;
  Signal<GroupModifier&> OnRemoveAttributeModifierEvent;

  bool IsMarchingState = false;
  BattleGroup* ChaseTarget = nullptr;
  ISteeringGroup* SteeringGroup = nullptr;

 private:
  void InitRanges(FVector2 startPosition);
  void InitJammingFactor();
  FVector2 MeanPosition(const std::vector<Unit*>& units) const;

  std::vector<Unit*> mUnits;
  std::vector<Unit*> mCharacters;
  UnitGroupFormation mFormation;
  int mCharacterType = 0;
  FVector2 mVelocity;
  int mUpdateCenterTicker = 0;  // late steps until Center is refreshed
  int mInnerForceTicker = 0;    // calls until the next pass
};

void UnitGroup::FindAllNeighbors(const Unit& unit, FInt maxRadius, FInt minRadius, auto&& visit) const {
  const FInt outer = maxRadius * maxRadius;
  const FInt inner = minRadius * minRadius;
  for (Unit* other : mUnits) {
    if (other->IsDead() || other == &unit) continue;
    const FInt sqrDistance = (other->MapPos() - unit.MapPos()).SqrMagnitude();
    if (inner <= sqrDistance && sqrDistance <= outer) visit(*other);
  }
}

}  // namespace battle
