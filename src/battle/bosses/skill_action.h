// What the skills of bosses are made of. A skill is a script of steps, counted from 1:
//
//   class StompAction final : public BossSkillAction {
//    public:
//     StompAction(Boss& boss, UnitAction* parent) : BossSkillAction(boss, parent, {.blow = 10, .end = 30}) {}
//
//    private:
//     void OnStart() override { mBoss.CrossFadePlay("Stomp"); }
//     void DoDamage() override { BlastAround(12, 20, 500); }
//   };
#pragma once
#include <optional>
#include <vector>

#include "battle/bosses/boss.h"

namespace battle {

class Hero;

class BossSkillAction : public UnitAction {
 public:
  void Enter() final;
  void Exit() final;

 protected:
  // What becomes of a skill when its boss recovers from a stun or a push. One that ends drops the rest of its script.
  enum class AfterStun { EndsAtOnce, EndsInNextStep, GoesOn };
  struct Script {
    std::optional<int> blow;  // the step of DoDamage, if there is one
    int end;                  // the step that reports UEActionComplete
    AfterStun afterStun = AfterStun::EndsAtOnce;
  };

  BossSkillAction(Boss& boss, UnitAction* parent, Script script)
      : UnitAction(boss, parent), mBoss(boss), mScript(script) {}

  virtual void OnStart() {}
  virtual void DoDamage() {}
  virtual void OnStep(int /*step*/) {}  // called in each step, after DoDamage
  virtual void OnStop() {}              // called however the skill ends
  int BlowStep() const { return mScript.blow.value(); }

  // Strikes the enemy units within `searchRadius` of the boss whose attack range touches the circle of `radius`, and
  // throws them back.
  void BlastAround(FInt radius, FInt searchRadius, int damagePoint);
  // Strikes every enemy unit and tower whose body reaches into the circle, and throws the units back at `pushSpeed`.
  void BlastAt(FVector2 center, FInt radius, int damagePoint, FInt pushSpeed);
  void PushAway(BattleObject& victim, FInt speed);  // away from the boss; ignores towers and the dead
  void TouchGround() const;                         // sound and camera jolt of a landing
  std::vector<Hero*> RandomEnemyHeroes(int most);   // up to `most` living ones; shuffles them all

  Boss& mBoss;

 private:
  void ActionUpdate() final;
  void OnResume() final;
  void Walk(StateWalk& walk) const final;

  Script mScript;
  int mStep = 0;
  bool mIsBrokenOff = false;
};

// A leap along the ground at an even speed, from the step `takeOff` to the blow.
class BossLeapAction : public BossSkillAction {
 protected:
  BossLeapAction(Boss& boss, UnitAction* parent, FVector2 landing, int takeOff, Script script)
      : BossSkillAction(boss, parent, script), mTargetPos(landing), mTakeOff(takeOff) {}

  virtual void OnLand() = 0;
  void OnStep(int step) override;

 private:
  void OnStart() final;
  void DoDamage() final;

  FVector2 mTargetPos;
  int mTakeOff;
  FInt mJumpSpeed;
};

// A skill that the player sees coming and can break with a stun: a strip on the boss's bar fills until the blow.
class BossCastAction : public BossSkillAction {
 protected:
  struct WindUp {
    int caption;   // text id
    int effect;    // record of the effect that plays at the boss from the start
    int clipStep;  // the boss stands idle until then
    std::string_view clip;
  };

  BossCastAction(Boss& boss, UnitAction* parent, Script script, WindUp windUp)
      : BossSkillAction(boss, parent, script), mWindUp(windUp) {}

 private:
  void OnStart() final;
  void OnStep(int step) final;
  void OnStop() final { HideStrip(); }
  void OnPending() final { HideStrip(); }
  void HideStrip();

  WindUp mWindUp;
  bool mIsStripShown = false;
};

}  // namespace battle
