// A routine is the root action of a fighting boss: it decides whom he attacks, and when he uses which skill.
#pragma once
#include "battle/bosses/skill_action.h"
#include "core/random.h"

namespace battle {

class BossRoutine : public UnitAction {
 public:
  explicit BossRoutine(Boss& boss) : UnitAction(boss), mBoss(boss) {}
  void Exit() override;

 protected:
  // Gives a boss who is stuck another target. Overrides call it for every event that they don't handle.
  void HandleActionEvent(ActionEvent& event) override;
  virtual void ChooseAndAttackTarget() = 0;
  void Fight(BattleObject& target);  // makes it the boss's target, and attacks it without skills
  bool TurnToNearestGroup();         // makes it the troop's target; false when no enemy is left
  // These return the living enemy units within 50 map units, or only the heroes among them.
  std::vector<Unit*> EnemiesNearby() const;
  std::vector<Unit*> EnemyHeroesNearby() const;

  // Makes a skill whose parent is this routine.
  template <class Skill>
  BossSkillAction* New(auto&&... aim) {
    return Make<Skill>(mBoss, aim..., this);
  }

  Boss& mBoss;

 private:
  void OnStuck();
  void OnWedged();
};

// A routine in which skills and swings take turns. It opens with a skill at the first target. Then come two or three
// swings and the next skill, again and again. A target that dies is replaced only at the end of a swing, so the boss
// runs on to one that dies before he is there.
class BossRotaRoutine : public BossRoutine {
 public:
  using BossRoutine::BossRoutine;
  void Enter() override;

 protected:
  virtual void OnStart() { ChooseAndAttackTarget(); }
  virtual BossSkillAction* OpeningSkill(BattleObject& target) = 0;
  virtual BossSkillAction* NextSkill() = 0;  // null: none yet; called again after the next swing

  void ChooseAndAttackTarget() final;
  bool HasUsedSkill() const { return mLastSkillAction != nullptr; }
  template <class Skill>
  bool LastSkillWas() const {
    return dynamic_cast<const Skill*>(mLastSkillAction) != nullptr;
  }

 private:
  void HandleActionEvent(ActionEvent& event) final;
  void Walk(StateWalk& walk) const final;
  void OnSwingEnd();
  void DrawSwings();

  const Action* mLastSkillAction = nullptr;  // the last skill that was completed
  int mSwingsToSkill = 0;
};

// The routine of a boss who has two skills against heroes nearby. First comes after the opening, and Second after
// First. After Second the next one is random, or First if that Second was itself a random choice.
template <class First, class Second>
class HeroHunterRoutine : public BossRotaRoutine {
 public:
  using BossRotaRoutine::BossRotaRoutine;

 private:
  BossSkillAction* NextSkill() final {
    if (!HasUsedSkill() || EnemyHeroesNearby().empty()) return nullptr;
    mHasTossed = LastSkillWas<Second>() && !mHasTossed;
    const bool isFirst = mHasTossed ? core::SyncRandom::Sync.Range(0, 10) > 4 : !LastSkillWas<First>();
    return isFirst ? New<First>() : New<Second>();
  }

  bool mHasTossed = false;  // the last skill was a random choice
};

}  // namespace battle
