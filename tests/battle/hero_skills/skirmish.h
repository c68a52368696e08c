// One small scene in which every skill finds something to do. The caster looks along -X:
//
//   y=80                                                             scout
//     70     bow
//     58                                    keep
//     55                       knight
//     48  duke      pike+lord      spear    caster+guard  rider
//     42                         tower             rear
//     20                                                       captain+shield
//        x=50  60    78   80   88 90 92     100   104 106 110    130   132   150
//
// Everybody has 10,000 hit points at most, no defences and a body of radius 1. Nobody fights.
#pragma once
#include <map>
#include <optional>
#include <string>

#include "battle/skills/skill_factory.h"
#include "tests/battle/skills/probe_skill.h"

namespace battle {

// For as long as it lives, a skill has these settings and round numbers in its record: it deals or heals 600 points,
// and its two parameters are 20 and 50. So no change of the balance changes a test.
class RoundSkill {
 public:
  RoundSkill(int rid, std::string_view settings);  // "Key:1, Other:2"
  ~RoundSkill();

  data::SkillRecord& record;

 private:
  const data::SkillRecord mReal;
};

class Skirmish : public Field {
 public:
  Skirmish();

  // With the real record and settings, and with round ones. Both give null for a skill that cannot be made.
  BaseSkill* Cast(int rid) { return SkillManager::CreateSkill(rid, *caster); }
  BaseSkill* Cast(int rid, std::string_view settings);
  data::SkillRecord& MakeRound(int rid, std::string_view settings);  // for a test that changes more before Cast(rid)

  // Steps until no skill and no projectile is left; the second also until all states have ended.
  void FinishSkills();
  void Settle();

  BattleObject& operator[](std::string_view name);
  Unit& UnitNamed(std::string_view name) { return static_cast<Unit&>((*this)[name]); }
  void Kill(std::initializer_list<std::string_view> names);
  void KillSide(ETeamSide side);

  // What has happened to whom, as "spear -600 stun, tower -600": hit points, then each state and modifier that was
  // seen.
  std::string Outcome();

  Hero* caster = nullptr;

 private:
  struct Actor {
    std::string name;
    BattleObject* object;
    int startHitPoints;
    std::vector<std::string> seen;
  };
  struct Role {
    std::string name;
    int rid;
    FVector2 position;
    int hitPoints = DummyHitPoints;
  };
  void AddGroup(ETeamSide side, std::optional<Role> soldier, std::optional<Role> hero = {});
  void AddBuilding(ETeamSide side, const Role& role);
  void Enrol(BattleObject& object, const Role& role);
  bool Observe();  // tells whether anybody has a state

  std::vector<Actor> mActors;
  std::optional<RoundSkill> mRound;
};

}  // namespace battle
