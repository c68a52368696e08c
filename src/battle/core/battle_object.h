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
  // These two are for everybody to read, and for nobody outside to write.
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
  // Starts with the losses of an earlier fight, or with none at 0, but never without hit points.
  void StartWithLoss(int lostHitPoints);

  // The attributes as they are now, with all modifiers.
  virtual FInt Magic() const = 0;
  virtual int Damage() const = 0;
  virtual FInt Armor() const = 0;
  virtual FInt MagicDef() const = 0;
  virtual FInt AttackSpeed() const = 0;  // seconds between attacks

  // One normal attack: fires the projectile if the object has one, else strikes at once.
  void DoAttack(BattleObject& target) { DoAttack(0, target); }
  void DoAttack(int attackIndex, BattleObject& target) { DoAttack(attackIndex, target, target.MapPos()); }
  virtual void DoAttack(int attackIndex, BattleObject& target, FVector2 attackPosition);
  // Takes a hit and returns its damage, which can be more than the hit points that were left. With `useDamagePoint`
  // the points are the damage; without it the source computes the damage from them. `applyImmune` lets the physical
  // and magical immunities count. Handlers may deal further damage from inside this call.
  int MadeDamage(IDamageSource& source, int damagePoint, bool useDamagePoint, bool applyImmune);
  int MadeDamage(IDamageSource&& source, int damagePoint, bool useDamagePoint, bool applyImmune) {
    return MadeDamage(source, damagePoint, useDamagePoint, applyImmune);
  }
  // Never revives.
  virtual void Cure(ICureSource& source, int curePoint);

  // These two keep the target's list of attackers; assigning AttackTarget does not.
  void ChooseAttackTarget(BattleObject& target);
  void ReleaseAttackTarget();
  void AddAttacker(BattleObject& attacker) { Attackers.push_back(&attacker); }
  void RemoveAttacker(BattleObject& attacker);
  int GetAttackersCount() const { return static_cast<int>(Attackers.size()); }

  // Exits the current action, if there is one, and enters the new one.
  void ChangeAction(Action* newAction);
  // Without a current action the event is dropped.
  void SendActionEvent(const ActionEvent& event);

  void ChangeColor(Tint tint) const { Show(cue::Colour{this, tint}); }
  void InitHealthBar() const { Show(cue::HealthBar{this}); }

  // As the source of its own normal attacks.
  int CalculateDamagePoint(BattleObject& target, int attackPoint, bool& isCritical) override;
  EArmyType GetArmyType() const override { return ArmyType; }
  FVector2 SpecPos() const override { return mMapPos; }
  bool IsTargetShowHP() const override { return false; }
  EDamageType GetDamageType() const override { return DamageType; }
  const BattleGroup* GetGroup() const override { return Group; }
  bool IsFromSkillSource() const final { return false; }
  int DamageTextRid() const override { return IsHero() ? HeroDamageText : 0; }

  // What the damage rules ask. The defaults are those of an object without states and modifiers.
  virtual bool IsCriticalAttack() { return false; }  // may draw
  virtual FInt GetCriticalAttackBuff() const { return 1; }
  virtual bool IsImmunePhysicalDamage() const { return false; }
  virtual bool IsImmuneMagicalDamage() const { return false; }
  virtual bool IsAttackImmune() const { return false; }
  virtual bool IsImmuneToCharge() const { return false; }  // even to that of an army type that beats its own
  // Damage taken, and damage dealt, is multiplied by 1 plus these.
  virtual FInt GetDamageBuffer(const IDamageSource&) const { return 0; }
  virtual FInt GetAttackDamageBuffer(const BattleObject&) const { return 0; }
  // Lets others take their part of a hit, and gives what is left for the object.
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
  // Those that have chosen this object, in that order. The dead stay listed: the count enters the weights of targets.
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
  int ProjectileRId = 0;  // 0 strikes at once
  // For each kind of swing, its length and the frame that hits.
  std::vector<int> TotalAttackAnimationFrame, AttackAnimationDamageFrame;

  std::string Name;
  FInt Height;
  Tint AbnormalColor;  // what the view returns to after a passing colour
  int SFXAttackStart = 0, SFXAttackEnd = 0;
  int DeadEffect = 0;

  Signal<IDamageSource&, int> OnHitEvent;                                  // the points as passed, before any immunity
  Signal<BattleObject&, IDamageSource&, int, int, int> OnMadeDamageEvent;  // damage, hit points left, maximum
  Signal<BattleObject&, int, int> OnAttackEvent;                           // after a melee hit: points drawn, damage
  Signal<ICureSource&, int, int> OnCureEvent;                              // hit points, maximum
  Signal<BattleObject&, IDamageSource&> OnDeadEvent;

 protected:
  // Sets Side and EnemySide. Throws for anything but the two teams.
  void SetSide(ETeamSide side);
  void ClearEvent();
  int DrawDamagePoint() const;  // of one melee blow: Damage(), give or take 3 %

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
