// A boss is one large unit that makes up a troop of its own. These levels drive it:
//
//   BossGroupBattleAction     the troop marches until it meets an enemy                 group_actions.h
//     BossGroupAttackAction   and then gives the boss the routine of its type
//   the routine               picks targets, and one of these two at a time             routine.h, kinds/
//     BossAttackEnemyAction   chases the target and swings at it                        normal_attack.h
//     BossSkillAction         plays one skill, step by step                             skill_action.h
#pragma once
#include "battle/units/character.h"

namespace battle {

// A boss is immune to states, buffs and stuns, unless its kind allows some again in OnInit.
class Boss : public Character {
 public:
  explicit Boss(int rid);  // row of the Boss table

  bool IsTargetShowHP() const final { return true; }
  int SkillDamage(int skillRid) const;  // damage points of that row of BossSkill, at this boss's level
  void CrossFadePlay(std::string_view clip) const;

  const int BossType;    // row of BossType
  const int SkillLevel;  // index into the lists of BossSkill, from 0

 protected:
  void OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction) override;
  // Returns the unit if the source is a unit's normal attack, in melee or by a projectile. Null for skills, states,
  // charges and towers.
  static const Unit* StrikerOf(const IDamageSource& source);

 private:
  UnitDeadAction* CreateDeadAction(IDamageSource& source) final;
};

// The source of a hit by a boss's skill. Its damage is computed like that of the boss's normal attacks; `Death` says
// how it throws the bodies of those it kills.
template <EDamageSourceSpecialization Death>
class BossDamageSource final : public BattleObjectDamageSource {
 public:
  explicit BossDamageSource(Boss& boss) : BattleObjectDamageSource(boss), mMapPos(boss.MapPos()) {}

  int CalculateDamagePoint(BattleObject& target, int attackPoint, bool& isCritical) override {
    return SourceObject->CalculateDamagePoint(target, attackPoint, isCritical);
  }
  EArmyType GetArmyType() const override { return SourceObject->ArmyType; }
  EDamageSourceSpecialization Spec() const override { return Death; }
  FVector2 SpecPos() const override { return mMapPos; }
  bool IsTargetShowHP() const override { return true; }

 private:
  FVector2 mMapPos;
};

using BossBlastDamageSource = BossDamageSource<EDamageSourceSpecialization::Blast>;
using BossPlainDamageSource = BossDamageSource<EDamageSourceSpecialization::None>;

}  // namespace battle
