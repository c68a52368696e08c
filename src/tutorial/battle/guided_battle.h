// What the battle tutorials and their steps share. Their times are in ticks of the simulation, 25 a second.
//
//   class BattleTutorialSwapHero : public GuidedBattle { ... };
//   static const bool known = ProvideBattleTutorial<BattleTutorialSwapHero>({TUTORIAL_SWAP_HERO_BATTLE});
#pragma once
#include <optional>
#include <vector>

#include "battlefield/tutorial/battle_tutorial_helper.h"
#include "engine/widgets/input_lock.h"
#include "tutorial/overlay/battle_guide.h"
#include "tutorial/script/registry.h"
#include "ui/input/player_input_handler.h"

namespace battle {
class Hero;
}
namespace battlefield {
class BattlePreparationHud;
}

namespace tutorial {

class Countdown {
 public:
  Countdown(int ticks = 0) : mTicks(ticks) {}
  bool Tick() { return mTicks > 0 && --mTicks == 0; }  // true once, in the tick in which it runs out

 private:
  int mTicks;
};

// Keeps the player from tapping a line away before he has seen it.
class TimedInputLock {
 public:
  void Hold(int ticks) {
    mLock.emplace();
    mLeft = ticks;
  }
  void Tick() {
    if (mLeft.Tick()) mLock.reset();
  }

 private:
  std::optional<engine::InputLock> mLock;
  Countdown mLeft;
};

// A step that shows its dialogues, hands and arrows on the overlay of its script.
class GuidedAction : public battlefield::BattleAction {
 public:
  GuidedAction(TutorialBattleGuide& guide, Condition isToStart) : BattleAction(std::move(isToStart)), mGuide(&guide) {}
  bool IsFinish() const override { return mFinished; }

  // For robots: the touch on the field for which the step waits now, as screen points. One point is a tap, several are
  // a drag. What the overlay itself waits for is in Tutorial::Wanted().
  virtual std::vector<engine::Vec2> WantedOnField() const { return {}; }

 protected:
  void Finish() { mFinished = true; }
  void CatchAllTaps(bool catches) const { mGuide->fullscreenButton->Show(catches); }

  const engine::Ref<TutorialBattleGuide> mGuide;

 private:
  bool mFinished = false;
};

// A battle tutorial with an overlay. The overlay is destroyed with the script, so nothing of an interrupted lesson
// stays over the next battle.
class GuidedBattle : public battlefield::BattleTutorial {
 public:
  void Deinit() override;
  bool IsSpeaking() const override { return mGuide && mGuide->fullscreenButton->GetObject().ActiveSelf(); }

 protected:
  using Condition = battlefield::BattleAction::Condition;
  static bool AtOnce() { return true; }

  void CatchAllTaps(bool catches) const { mGuide->fullscreenButton->Show(catches); }

  const engine::Ref<TutorialBattleGuide> mGuide = &TutorialBattleGuide::Make();
};

template <class Script>
bool ProvideBattleTutorial(std::initializer_list<int> ids) {
  for (const int id : ids) Registry::AddBattle(id);
  return battlefield::BattleTutorialHelper::Provide<Script>(ids);
}

// WantedOnField() of the step that runs in the scene's battle. Empty if none runs, and while the field takes no
// touches.
std::vector<engine::Vec2> TouchWantedOnField();

battle::Hero* LivingPlayerHero(int rid);  // null when he is missing or dead
battlefield::BattlePreparationHud& PreparationHud();
void SetFieldInput(ui::EInputOperatorHandlerKind kind);

}  // namespace tutorial
