// The base of all that can be attacked: units and towers. Every point of damage goes through MadeDamage(), every heal
// through Cure(). The registry makes the objects (battle_object_manager.h); they stay valid, dead or removed, until the
// battle's memory is released.
//
// Events inside a battle are Signals (signal.h).
#pragma once
#include <string>
#include <vector>

#include "battle/core/damage_source.h"
#include "battle/core/kinds.h"
#include "battle/core/signal.h"
#include "battle/map/cells.h"
#include "battle/presentation.h"

namespace battle {

class Action;
class ActionEvent;
class BattleGroup;
class Encircle;
class StateWalk;

// What an object may be cast to. Hero stands for the class Hero and those derived from it.
enum class EObjectClass : std::uint8_t { Unit, Hero, Tower };

class BattleObject : public IDamageSource, public ICureSource {
  // What the searches read of every candidate comes first, so that it shares a cache line.
 protected:
  FVector2 mMapPos;
  FInt mColliderRadius;
  EObjectClass mClass;
  EBattleObjStatus mStatus = EBattleObjStatus::None;

 private:
  int mCurHitPoint = 0;

 public:
  EUnitFlag UnitFlag = EUnitFlag::None;  // of units only
  // Read-only access to the private values.
  const int& CurHitPoint = mCurHitPoint;
  const EBattleObjStatus& Status = mStatus;

  BattleObject(int rid, EObjectClass objectClass) : mClass(objectClass), RID(rid) {}
  BattleObject(const BattleObject&) = delete;
  BattleObject& operator=(const BattleObject&) = delete;
  virtual ~BattleObject() = default;
  virtual void Deinit() = 0;

  bool IsUnit() const { return mClass != EObjectClass::Tower; }  // heroes too
  bool IsHero() const { return mClass == EObjectClass::Hero; }
  bool IsTower() const { return mClass == EObjectClass::Tower; }

  FVector2 MapPos() const { return mMapPos; }
  virtual void SetMapPos(FVector2 mapPos) = 0;
  FInt ColliderRadius() const { return mColliderRadius; }
  virtual void ChangeDirection(FVector2 direction) { Direction = direction; }

  bool IsDead() const { return mCurHitPoint < 1; }
  bool IsFullHp() const { return mCurHitPoint == MaxHitPoint; }
  FInt PercentargetHP() const { return MaxHitPoint > 0 ? FInt(mCurHitPoint) / MaxHitPoint : FInt(); }  // 0 to 1
  // Sets the hit points at the start: the maximum minus those lost in an earlier battle, but at least 1.
  void StartWithLoss(int lostHitPoints);

  // The attributes as they are now, with all modifiers.
  virtual FInt Magic() const = 0;
  virtual int Damage() const = 0;
  virtual FInt Armor() const = 0;
  virtual FInt MagicDef() const = 0;
  virtual FInt AttackSpeed() const = 0;  // seconds between attacks

  // Makes one normal attack: fires the object's projectile if it has one, else strikes at once.
  void DoAttack(BattleObject& target) { DoAttack(0, target); }
  void DoAttack(int attackIndex, BattleObject& target) { DoAttack(attackIndex, target, target.MapPos()); }
  virtual void DoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition);
  // Takes a hit and returns its damage, which can be more than the hit points that were left. With `useDamagePoint`,
  // `damagePoint` is the damage; without it the source computes the damage from it. `applyImmune` lets the physical and
  // magical immunities count. Handlers may deal further damage from inside this call.
  int MadeDamage(IDamageSource& source, int damagePoint, bool useDamagePoint, bool applyImmune);
  int MadeDamage(IDamageSource&& source, int damagePoint, bool useDamagePoint, bool applyImmune) {
    return MadeDamage(source, damagePoint, useDamagePoint, applyImmune);
  }
  // Adds hit points up to the maximum. Ignores the dead.
  virtual void Cure(ICureSource& source, int curePoint);

  // These two update the target's list of attackers; assigning AttackTarget does not.
  void ChooseAttackTarget(BattleObject& target);
  void ReleaseAttackTarget();
  void AddAttacker(BattleObject& attacker) { Attackers.push_back(&attacker); }
  void RemoveAttacker(BattleObject& attacker);
  int GetAttackersCount() const { return static_cast<int>(Attackers.size()); }

  // Exits the current action, if there is one, and enters the new one.
  void ChangeAction(Action* newAction);
  // Sends the event to the current action. Without one the event is dropped.
  void SendActionEvent(const ActionEvent& event);

  void ChangeColor(Tint tint) const { Show(cue::Colour{this, tint}); }
  void InitHealthBar() const { Show(cue::HealthBar{this}); }

  // The object as the source of its own normal attacks (IDamageSource).
  int CalculateDamagePoint(BattleObject& target, int attackPoint, bool& isCritical) override;
  EArmyType GetArmyType() const override { return ArmyType; }
  FVector2 SpecPos() const override { return mMapPos; }
  bool IsTargetShowHP() const override { return false; }
  EDamageType GetDamageType() const override { return DamageType; }
  const BattleGroup* GetGroup() const override { return Group; }
  bool IsFromSkillSource() const final { return false; }
  int DamageTextRid() const override { return IsHero() ? HeroDamageText : 0; }

  // The damage rules call these. The defaults are those of an object without states and modifiers.
  virtual bool IsCriticalAttack() { return false; }  // may draw a random number
  virtual FInt GetCriticalAttackBuff() const { return 1; }
  virtual bool IsImmunePhysicalDamage() const { return false; }
  virtual bool IsImmuneMagicalDamage() const { return false; }
  virtual bool IsAttackImmune() const { return false; }
  virtual bool IsImmuneToCharge() const { return false; }  // even to that of an army type that beats its own
  // Damage taken, and damage dealt, is multiplied by 1 plus these.
  virtual FInt GetDamageBuffer(const IDamageSource&) const { return 0; }
  virtual FInt GetAttackDamageBuffer(const BattleObject&) const { return 0; }
  // Passes a part of the damage on if a state says so, and returns the part that is left for this object.
  virtual int ShareDamage(int damage) { return damage; }

  // Begins the object's entry with position, hit points and status. Derived classes call it and add their own.
  virtual void Walk(StateWalk& walk) const;

  int Id = 0;  // in this battle, from 0
  const int RID;
  ETeamSide Side = ETeamSide::None;
  ETeamSide EnemySide = ETeamSide::None;
  int MaxHitPoint = 0;
  CellCoord Coord;  // the cell under which the lookup grids have filed a unit
  FVector2 Direction;
  BattleGroup* Group = nullptr;
  Action* CurAction = nullptr;
  BattleObject* AttackTarget = nullptr;
  // The objects that have this one as their target, in the order in which they chose it. The dead stay listed: the
  // count enters the weights of targets.
  std::vector<BattleObject*> Attackers;
  battle::Encircle* Encircle = nullptr;  // the ring of places for attackers

  int Level = 0;
  int DifferentLevel = 0;  // the level that damage rules compare
  int BaseDamage = 0;
  int BaseArmor = 0;
  FInt BaseMagic, BaseAttackSpeed, BaseMagicDef;
  FInt ArmorPenetration, MagicPenetration;
  FInt AttackRadius, DamageRadius;
  FInt AttackJammingFactor = 1;  // these two come from the level's battle rules
  FInt MoveSpeedJammingFactor = 1;
  EArmyType ArmyType = EArmyType::None;
  EDamageType DamageType = EDamageType::None;
  bool IsRanged = false;
  int ProjectileRId = 0;  // 0: none, an attack strikes at once
  // For each kind of swing, its length and the frame that hits.
  std::vector<int> TotalAttackAnimationFrame, AttackAnimationDamageFrame;

  std::string Name;
  FInt Height;
  Tint AbnormalColor;  // the tint to which the view returns after a temporary one
  int SFXAttackStart = 0, SFXAttackEnd = 0;
  int DeadEffect = 0;

  Signal<IDamageSource&, int> OnHitEvent;                                  // points of the hit, before any immunity
  Signal<BattleObject&, IDamageSource&, int, int, int> OnMadeDamageEvent;  // damage, hit points left, maximum
  Signal<BattleObject&, int, int> OnAttackEvent;                           // after a melee hit: points drawn, damage
  Signal<ICureSource&, int, int> OnCureEvent;                              // hit points, maximum
  Signal<BattleObject&, IDamageSource&> OnDeadEvent;

 protected:
  // Sets Side and EnemySide. Throws for anything but the two teams.
  void SetSide(ETeamSide side);
  void ClearEvent();
  int DrawDamagePoint() const;  // the points of one melee blow: Damage() plus or minus up to 3 %

  virtual void OnMadeDamage(IDamageSource&, int /*damagePoint*/) {}
  virtual void OnCure(ICureSource&) {}
  virtual void OnFireProjectile(int /*attackIndex*/, BattleObject& /*target*/, FVector2 /*attackPosition*/) {}
  // Raises OnAttackEvent.
  virtual void OnDoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition, int damagePoint,
                          int realDamage);
  // A death is OnDead(), then OnDeadEvent, then OnDeadEnd(), which tells the group.
  virtual void OnDead(IDamageSource& source) = 0;
  virtual void OnDeadEnd(IDamageSource& source);

 private:
  bool IsImmuneTo(const IDamageSource& source, bool applyImmune) const;
};

}  // namespace battle
