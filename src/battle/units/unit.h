// A hero, a troop character or a boss. BattleObjectManager makes it and gives it three calls in each battle step:
// UpdateBuffer, GameUpdate and, after all others have had those, LaterGameUpdate.
//
// What GameUpdate runs depends on the status:
//
//   Normal     the solo action (a skill cast) if there is one, else the chain of CurAction
//   Abnormal   only the abnormal states, until the last has ended
//   Die        only the death action; when that has finished the unit is Destroyed and does nothing more
//
// Actions set the velocity, and groups, heroes and towers set forces. The late step turns both into movement.
#pragma once
#include <vector>

#include "battle/actions/action.h"
#include "battle/core/battle_object.h"
#include "battle/states/attribute_modifier.h"
#include "battle/states/unit_state_buff.h"
#include "battle/units/encircle.h"
#include "core/shapes.h"

namespace battle {

class BaseSkill;
class Command;
class SBUnitAbnormalState;
class UnitCastSkillAction;
class UnitDeadAction;
struct BattleUnitParam;

enum class EAnimationType { None, Run, Idle, Attack, Skill };
// Static keeps the late step from switching between the run and the idle animation.
enum class EUnitMovingState { None, Static, Moving };

// The forces that push a unit aside, in map units a second. They move only a unit that runs.
struct UnitForces {
  FVector2 Group;        // from crowded comrades (groups/inner_force.cpp); stays until the group renews it
  FVector2 Hero, Tower;  // the late step clears these
  // Used to renew `Group`: the sum of the last pass, the strength of one comrade's push, and the limit of them all.
  FVector2 LastGroupSum;
  FInt PushOfOne, MaxGroupPush;
};

// How a unit gets on that chases one enemy after the other. A blow begins it anew.
struct UnitHeadway {
  FVector2 Start;
  int Seconds = 0;     // of chasing, and of waiting for a gap, without getting far from there
  int StepsAside = 0;  // that are still to be done, to get around those in its way
  bool GoesLeft = false;
};

// The steps of a cast, from its start. The playground can change them.
struct UnitCastTicks {
  int Total = 0;  // of the clip
  int Fire = 0;   // when the skill takes effect
  int NexusEffect = 0;
  int BeginSlow = 0, EndSlow = 0;  // of the clip's slow motion
};

class Unit : public BattleObject {
 public:
  // `data` must live as long as the battle. A hero's is a BattleHeroParam.
  void Init(ETeamSide side, int id, const BattleUnitParam& data, FVector2 mapPos, FVector2 direction);
  // Applies the level's rules on speed and damage. The group calls it once all members are in.
  void InitJammingFactor();
  void Deinit() override;

  void UpdateBuffer();
  virtual void GameUpdate();
  virtual void LaterGameUpdate();
  void Walk(StateWalk& walk) const override;

  const BattleUnitParam& DataParam() const { return *mData; }
  battle::UnitGroup* UnitGroup() const;  // null without a group; a dead unit keeps its own

  // The attributes with their modifiers applied.
  FInt Magic() const final { return AttributeModifier.GetMagic(); }
  int Damage() const final { return AttributeModifier.GetDamage(); }
  FInt Armor() const final { return AttributeModifier.GetArmor(); }
  FInt MagicDef() const final { return AttributeModifier.GetMagicDef(); }
  FInt AttackSpeed() const final { return AttributeModifier.GetAttackSpeed(); }
  FInt MoveSpeed() const { return AttributeModifier.GetMoveSpeed() * MoveSpeedJammingFactor; }
  UnitModifier* AddAttributeModifier(EAttributeType type, FInt value, FInt duration, const IBuffSource* source,
                                     EAttriubteModifierType kind) {
    return AttributeModifier.AddModifier(type, value, duration, source, kind);
  }
  bool RemoveAttributeModifier(const UnitModifier* modifier) { return AttributeModifier.RemoveModifier(modifier); }
  bool RemoveAttributeModifier(EAttributeType type, const IBuffSource* source) {
    return RemoveAttributeModifier(AttributeModifier.FindModifier(type, source));
  }
  void OnAddAttributeModifier(UnitModifier& modifier) { OnAddAttributeModifierEvent.Raise(modifier); }
  void OnRemoveAttributeModifier(UnitModifier& modifier) { OnRemoveAttributeModifierEvent.Raise(modifier); }

  // Commands. An action that is set with ChangeAction leaves CurrentCommand as it is.
  void RunCommand(Command* command);   // starts it now and drops the waiting ones
  void PushCommand(Command* command);  // starts it after the others
  Command* CurrentCommand() const { return mCurrentCommand; }
  // A solo action suspends the current action until its own IsEnd(). A second one is ignored while the first runs.
  void StartSoloAction(UnitAction* action);
  void EndSoloAction();
  UnitAction* SoloAction() const { return mSoloAction; }
  // A caster stands still and keeps his clip, whatever he is ordered meanwhile. Only a state such as a push moves him.
  bool IsRooted() const { return IsCasting && Status == EBattleObjStatus::Normal; }
  void ChangeDeadAction(UnitDeadAction* action);
  UnitDeadAction* DeadAction() const { return mDeadAction; }
  bool IsInStartAttackAction() const;

  // Movement. Positions that are not strictly inside the map are ignored. A dead body can still be moved, but its
  // circles, its ring and its cell stay where it died.
  void SetMapPos(FVector2 mapPos) final;
  void ChangeDirection(FVector2 direction) final;  // normalises it, and ignores one shorter than about 0.01
  void ChangeDirection(FVector2 lastPoint, FVector2 newPoint) { ChangeDirection(newPoint - lastPoint); }
  void ChangeDirectionN(FVector2 direction) { Direction = direction; }
  // A speed of 0 stops the unit and keeps its facing.
  void ChangeDirectionAndVelocity(FVector2 direction, FInt speed);

  // Ranges. A point on the edge is inside; circles that only touch do not meet.
  FInt AttackRangeRadius() const { return mCircle.AttackRadius; }
  void ChangeAttackRangeRadius(FInt radius) { mCircle.AttackRadius = radius; }
  FInt PerceptionRadius() const { return mCircle.PerceptionRadius; }
  const core::UnitCircle& UnitCircle() const { return mCircle; }
  bool IsInAttackRange(const BattleObject& target) const {
    return IsInAttackRange(target.MapPos(), target.ColliderRadius());
  }
  bool IsInAttackRange(FVector2 pos) const { return mCircle.IsInAttackCircle(pos); }
  bool IsInAttackRange(const core::Circle& circle) const { return mCircle.IsIntersectAttackCircle(circle); }
  bool IsInAttackRange(FVector2 pos, FInt radius) const { return IsInAttackRange(core::Circle{pos, radius}); }
  // Despite its name, this overload tests the attack range. The skills that use it are balanced for that.
  bool IsInColliderRange(const core::Circle& circle) const { return IsInAttackRange(circle); }
  bool IsInColliderRange(FVector2 pos) const { return mCircle.IsInColliderCircle(pos); }
  bool IsInColliderRange(FVector2 pos, FInt radius) const { return mCircle.IsIntersectColliderCircle({pos, radius}); }
  bool IsInPerceptionRange(FVector2 pos) const { return mCircle.IsInPerceptionCircle(pos); }
  bool IsInPerceptionRange(const core::Circle& circle) const { return mCircle.IsIntersectPerceptionCircle(circle); }
  bool IsInPerceptionRange(FVector2 pos, FInt radius) const { return IsInPerceptionRange(core::Circle{pos, radius}); }
  bool IsTouched(const Unit& other) const { return IsInPerceptionRange(other.MapPos(), other.PerceptionRadius()); }
  // Whether the two bodies overlap or touch.
  bool IsNeighborhood(const Unit& other) const {
    const FInt reach = other.ColliderRadius() + ColliderRadius();
    return &other != this && (other.MapPos() - MapPos()).SqrMagnitude() <= reach * reach;
  }
  bool CanAttackUnit(const Unit& other) const;

  // Fighting. The frames are battle steps from the start of the swing with that index.
  int GetAttackFrame(int attackIndex) const { return AttackAnimationDamageFrame.at(attackIndex); }
  int GetAttackTotalFrame(int attackIndex) const { return TotalAttackAnimationFrame.at(attackIndex); }
  int GetAttackEndFrame(int attackIndex) const {
    return GetAttackTotalFrame(attackIndex) - GetAttackFrame(attackIndex);
  }
  virtual void OnStartAttack(BattleObject& target, int attackIndex);  // a swing begins
  bool IsAttackImmune() const override { return StateBuff.Contains(EUnitStateModiferType::AttackImmune); }
  FInt GetDamageBuffer(const IDamageSource& source) const override;
  FInt GetAttackDamageBuffer(const BattleObject& target) const override;
  bool DoesActiveManaShield(const IDamageSource& source) const;
  int ShareDamage(int damage) override { return StateBuff.ShareDamage(damage); }

  // Does nothing if the unit is dead or its mask lacks the state's kind. Otherwise interrupts the unit's cast. If the
  // unit has a state of this kind, a longer one only extends it, and a shorter one runs beside it.
  void AddAbnormalState(SBUnitAbnormalState* state);
  bool ContainsAbnormalState(EUnitAbnormalStateKind kind) const;
  const std::vector<SBUnitAbnormalState*>& AbnormalUnitStateList() const { return mAbnormalStates; }

  // Casting. StartCastSkill neither asks CanCastSkill nor takes the team's points.
  bool CanCastSkill() const;
  void StartCastSkill();
  UnitCastSkillAction* CastAction() const;  // the solo action if it is a cast, else null
  BaseSkill* FireSkill();                   // null when the skill could not be made

  // Cues for the view. `seconds` squeezes a swing into that time; 0 plays it at its own speed.
  virtual void PlayAttackAnimation(int attackIndex, float seconds = 0);
  virtual void PlayIdleAnimation();
  virtual void PlayRunAnimation();
  void PlaySkillAnimation();
  void PlayCheerAnimation() const { Show(cue::Clip{this, "Cheer"}); }
  void PauseAnimation() const { Show(cue::PauseClip{this, true}); }
  void UnpauseAnimation() const { Show(cue::PauseClip{this, false}); }

  EUnitTargetType UnitTargetType() const;

  // The values that every step reads come first, to share cache lines.
  FVector2 Velocity;  // map units a second
  UnitForces Forces;
  bool AiMovment = false;  // while set, the late step does not move the unit
  bool IsCasting = false;  // the cast sets it; ask IsRooted()
  EUnitMovingState MovingState = EUnitMovingState::None;
  EAnimationType AnimationType = EAnimationType::None;  // what the view was last told to play
  int SkillType = 0;                                    // row of Skill; below 1 the unit has none
  FInt BaseMoveSpeed;
  UnitAttributeModifier AttributeModifier{*this};
  UnitStateBuff StateBuff{*this};

  int FormationSlot = -1;  // the index of a character's slot; its formation sets it
  FInt AirHeight;          // above the ground; can end a little below 0
  int AttackCounter = 0;   // number of normal attacks begun
  UnitHeadway Headway;

  // Masks: the kinds of states and modifiers that the unit accepts. Bosses narrow them in their OnInit.
  EUnitStateModiferType ActiveModifierType = EUnitStateModiferType::All;
  EAttributeType ActiveAttributeBuffType = EAttributeType::All;
  EUnitAbnormalStateKind ActiveAbnormalStateType = EUnitAbnormalStateKind::All;

  int SkillPointCost = 0;
  FInt SkillCoolDownTime;   // seconds
  FInt SkillCoolDownTimer;  // seconds left
  UnitCastTicks CastTicks;

  Signal<Unit&, UnitDeadAction*> OnDestroyEvent;  // the action is null for a unit that just vanishes
  Signal<> StartCastSkillEvent;
  Signal<> CastSkillEvent;
  Signal<UnitModifier&> OnAddAttributeModifierEvent;
  Signal<UnitModifier&> OnRemoveAttributeModifierEvent;

 protected:
  Unit(int rid, EObjectClass objectClass) : BattleObject(rid, objectClass) {}

  // Overrides call these first.
  virtual void OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction);
  virtual void InitAttributes();
  virtual void OnStartCastSkill();
  void OnDoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition, int damagePoint,
                  int realDamage) override;
  void OnMadeDamage(IDamageSource& source, int damagePoint) override;
  void OnDead(IDamageSource& source) override;

 private:
  void UpdateActions();
  void UpdateAbnormalState();
  void UpdateDeath();
  void StartCommand(Command* command);
  void OnCommandActionComplete();
  Action* LeadingAction() const { return mSoloAction ? mSoloAction : CurAction; }
  void Move();
  void PlayAnimation(EAnimationType type, std::string_view clip);

  UnitAction* mSoloAction = nullptr;
  Command* mCurrentCommand = nullptr;
  core::UnitCircle mCircle;
  battle::Encircle mEncircle;
  const BattleUnitParam* mData = nullptr;
  UnitDeadAction* mDeadAction = nullptr;
  std::vector<Command*> mWaitingCommands;
  std::vector<SBUnitAbnormalState*> mAbnormalStates;  // as they were added
};

}  // namespace battle
