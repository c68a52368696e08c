#pragma once
#include "battle/units/unit.h"

namespace battle {

struct BattleHeroParam;

// The leader of a troop. Only heroes land critical hits. They ignore their group's inner force, and in a fight they
// shoulder other heroes and soldiers aside.
class Hero : public Unit {
 public:
  explicit Hero(int rid) : Unit(rid, EObjectClass::Hero) {}

  const BattleHeroParam& HeroParam() const;

  void LaterGameUpdate() override;
  bool IsTargetShowHP() const override { return true; }
  bool IsCriticalAttack() override;  // draws one random number
  FInt GetCriticalAttackBuff() const override;

 protected:
  void OnInit(ETeamSide side, int id, FVector2 mapPos, FVector2 direction) override;
  void InitAttributes() override;
  void OnDeadEnd(IDamageSource& source) override;

 private:
  FVector2 PushOfOtherHeroes() const;
  void PushTroops();
};

}  // namespace battle
