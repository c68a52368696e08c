// When one of the player's heroes casts, the field stands still and only the casters move, partly in slow motion.
// Battle time goes on. The screen listens, to darken the field, hold the clips and move the camera.
#pragma once
#include <vector>

#include "battle/core/kinds.h"
#include "battle/core/signal.h"

namespace battle {

class StateWalk;
class Unit;

class SkillTime {
 public:
  static inline Signal<> OnStart;      // the first caster is in Casters()
  static inline Signal<Unit&> OnJoin;  // a further one
  static inline Signal<> OnEnd;

  static bool IsRunning() { return !mCasters.empty(); }
  static const std::vector<Unit*>& Casters() { return mCasters; }

  // Adds a caster. The skill time lasts at least until his skill takes effect.
  static void Add(Unit& caster);
  static void Step();
  static void Clear();  // without OnEnd
  static void Walk(StateWalk& walk);

  // BattleRun::FixedUpdate() asks this once each time during the fight. True if the slow motion leaves this update out.
  static bool SkipsBeat();

 private:
  static void End();

  static inline std::vector<Unit*> mCasters;
  static inline FInt mSecondsLeft;
  static inline int mSkipFrame = 0;       // updates to leave out after each step
  static inline int mSkipFrameCount = 0;  // of those, how many are still to come
};

}  // namespace battle
