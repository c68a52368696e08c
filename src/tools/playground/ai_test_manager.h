// The playground: the battle simulation on one map, without states, orders or an outcome, under one mode at a time.
// `./play --scene playground` opens it. The map's troops are in battle::BattleRun::Data(); the field starts empty.
#pragma once
#include <boost/describe/enum.hpp>
#include <string>

#include "battle/core/kinds.h"
#include "engine/scene/singleton.h"
#include "tools/playground/ai_test_mode.h"

namespace battle {
class Unit;
}

namespace tools {

class AiTestMap;

// Which component each value selects stands in ai_test_manager.cpp.
BOOST_DEFINE_ENUM_CLASS(EAiTestMode, None, BattleTestMode, BlastTestMode, ProjectileTestMode, CameraShakingMode,
                        BattleTextMode, FlockTestMode, MapEditorMode, BuildingTestMode, GroupPrepareMode,
                        SelectHeroMode, DragPathMode, CastSkillMode)

class AiTestManager : public engine::SceneSingleton<AiTestManager> {
 public:
  using FVector2 = core::FVector2;

  // Text resources, read at every restart. Without a player file the player has no troops.
  std::string FIELD(TestMapFile), FIELD(PlayerDataFile);
  EAiTestMode FIELD(modeKind, EAiTestMode::None);  // the first mode, and the one that "ChangeMode" selects
  // While it is not empty, a restart reads this text in place of TestMapFile.
  std::string MapText;

  engine::Ref<AiTestMode> mode;  // may be empty
  engine::Ref<AiTestMap> visMap;
  bool IsInit = false;  // a map is loaded
  int speedX = 1;       // passes of the simulation in a fixed step
  int PassCount = 0;    // since the last restart
  // Slow motion: SkipFrame fixed steps are skipped after each that counts. SkipFrameCount is how many are still to be
  // skipped.
  int SkipFrame = 0, SkipFrameCount = 0;

  void ChangeTestMode(EAiTestMode kind);  // Restart() must follow
  void Restart();
  void RestartSoon();  // in the next frame: for a panel, which goes on drawing what a restart would take away
  void StepOne();      // one pass, also while paused
  bool IsPaused() const { return mIsPaused; }
  void SetPaused(bool paused);

  // Creates a single unit as AiTestUISettings says, which walks to where it is sent. Null outside the map.
  battle::Unit* CmdCreateHero();  // under the pointer
  battle::Unit* CmdCreateHero(FVector2 mapPos);
  battle::Unit* CmdCreateHero(FVector2 mapPos, FVector2 dir);
  battle::Unit* CmdCreateUnit();
  battle::Unit* CmdCreateUnit(FVector2 mapPos);
  battle::Unit* CmdCreateUnit(FVector2 mapPos, FVector2 dir);
  void CmdKillUnit(battle::Unit& unit);

  // Calls a hook of the current mode, if there is one and a map. An exception from the hook is caught and logged.
  template <class... A>
  void Tell(void (AiTestMode::*hook)(A...), std::type_identity_t<A>... values) {
    if (mode && IsInit) Guarded([&] { (mode.Get()->*hook)(values...); });
  }

  ~AiTestManager() override;
  void Started() override;
  void Update() override;
  void FixedUpdate() override;
  void Destroyed() override;

 private:
  void Guarded(const std::function<void()>& work);
  void InitPlayground();
  void DeinitPlayground();
  // ai_test_panel.cpp
  void DrawPanel();
  void DrawControls();
  void DrawSettings();
  void DrawPauseBox();

  bool mIsPaused = false;
  std::string mLastError;  // the window shows it until the next restart
};

}  // namespace tools
