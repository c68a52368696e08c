// Steps that teach how a hero casts. Each gives one hero his skill back, stops the battle after a while, and ends with
// a tap on him. It ends without one when he is missing or dead, or the battle is decided.
#pragma once
#include "tutorial/battle/guided_battle.h"

namespace tutorial {

inline constexpr int UnpayableSkillCost = 99;

class BattleActionWaitPlayerCastSkill : public GuidedAction {
 public:
  BattleActionWaitPlayerCastSkill(int heroRId, int waitTickToStopGame, TutorialBattleGuide& guide, Condition isToStart)
      : GuidedAction(guide, std::move(isToStart)), mHeroRId(heroRId), mToStopGame(waitTickToStopGame) {}

  void Enter() final;
  void Update() final;
  void Exit() final;
  std::vector<engine::Vec2> WantedOnField() const final;

 protected:
  virtual void OnStopGame(const battle::Hero& hero) = 0;
  virtual void OnStep(const battle::Hero& /*hero*/) {}  // before the pause of the same step
  virtual void OnCastSkill() {}

  const int mHeroRId;
  bool mCanCastSkill = false;  // a tap on the hero counts

 private:
  void StopGame(const battle::Hero& hero);
  void OnClickHandler(engine::Vec2 screenPos);

  int mToStopGame;
};

// The first time: the guide shows the hero and the skill points, and then asks for the tap on him.
class BattleActionWaitPlayerCastSkillPhase1 : public BattleActionWaitPlayerCastSkill {
 public:
  using BattleActionWaitPlayerCastSkill::BattleActionWaitPlayerCastSkill;

 private:
  void OnStopGame(const battle::Hero& hero) override;
  void OnCastSkill() override { mGuide->GoOn(); }
  void OnLineStart(int index);
  void PointAtSkillPoints();
  void AskForTap();
};

// The repeats: a hand follows the hero through the running battle, and the guide speaks only to a player who hesitates.
class BattleActionWaitPlayerCastSkillAgain : public BattleActionWaitPlayerCastSkill {
 public:
  struct Plan {
    int heroRId, dialogId;
    int waitTickToStopGame, canCastSkillTick, showHandTick;
  };
  BattleActionWaitPlayerCastSkillAgain(Plan plan, TutorialBattleGuide& guide, Condition isToStart);

 private:
  void OnStopGame(const battle::Hero& hero) override;
  void OnStep(const battle::Hero& hero) override;
  void OnCastSkill() override { mGuide->NextDialog(); }

  int mDialogId;
  Countdown mToCanCast, mToShowHand;
};

// Reminds a player who has not cast for six seconds, until the battle is over.
class BattleActionPreparationCastSkillHint : public GuidedAction {
 public:
  using GuidedAction::GuidedAction;
  ~BattleActionPreparationCastSkillHint() override;

  void Enter() override;
  void Update() override;
  void Exit() override;
  bool IsFinish() const override;

 private:
  void OnPlayerCastSkillHandler();

  int mTicksSinceLastCastSkill = 0;
  bool mIsShowDialog = false;
  Countdown mToHideDialog;
};

}  // namespace tutorial
