// What shows a battle or lets the player act in it: the figures, the effects, the interface, the camera. A part is a
// component that also derives from this, and stands in the battle scene or in one of the two templates that the scene
// makes (Battle/BattleScripts, Battle/UIRoot):
//
//   class BattleGUIManager : public engine::SceneSingleton<BattleGUIManager>, public BattlePart { ... };
//
// The BattleManager finds the parts when it sets a battle up, after their Created() and before their Started(), and
// tells them of each stage in the order of the scene; of the two tear-downs, in the opposite order. An error in a hook
// is logged and ends that hook alone. The hooks stand in the order in which they come:
//
//   OnInitMap ( OnInitBattle ... OnDeinitBattle ) OnDeinitMap      a restart repeats what is in the brackets
#pragma once
#include "battle/run/battle_run.h"
#include "engine/base/event.h"

namespace battlefield {

class BattlePart {
 public:
  virtual ~BattlePart() = default;

  virtual void OnInitMap() {}     // rules and map are read, the field is empty
  virtual void OnInitBattle() {}  // before the start dialogue

  // The troops of both sides are on their slots. Bosses stay hidden until the fight.
  virtual void OnAfterLoadWave() {}
  // These four are left out when the battle has no preparation.
  virtual void OnBattlePreparationStart() {}           // the camera begins its flight
  virtual void OnBattlePreparationStartEndCamera() {}  // the camera has arrived, and the player may arrange his troops
  virtual void OnBattlePreparationEnd() {}     // the player has pressed Start: input is locked, the screen fades
  virtual void OnBattlePreparationHidden() {}  // the screen is black: grid and selection boxes go

  // The part that holds the level's cut-scene returns true from HasCutscene(). PlayCutscene() plays it and calls
  // `ended` once. Meanwhile the field is hidden.
  virtual bool HasCutscene() const { return false; }
  virtual void PlayCutscene(engine::Callback<> /*ended*/) {}
  virtual void OnStartPlayCutScene() {}
  virtual void OnEndPlayCutScene() {}

  // The fight begins with fresh units and groups; those of the preparation are destroyed after OnClearField().
  virtual void AddStartPaths(battle::StartPaths& /*paths*/) {}
  virtual void OnClearField() {}
  virtual void OnStartBattle() {}  // the countdown begins, also of a replay
  virtual void OnStartFight() {}   // the countdown is over

  // Called after each fixed update in which the simulation has taken steps, from the preparation on.
  virtual void OnStepped(int /*steps*/) {}

  // A hero of the player casts. The first one opens the skill time, which darkens and stops all but the casters
  // (battle::SkillTime::Casters()). A tear-down ends it without OnEndSkillTime().
  virtual void OnPlayerCastSkill(battle::Unit& /*hero*/) {}
  virtual void OnStartSkillTime() {}
  virtual void OnJoinSkillTime(battle::Unit& /*hero*/) {}
  virtual void OnEndSkillTime() {}

  // Stop clips and effects, or let them go on; what a skill time has stopped stays stopped.
  virtual void OnPause(bool /*paused*/) {}

  virtual void OnEndBattle(battle::EBattleOutcome /*outcome*/) {}  // decided; the units go on for a moment
  virtual void OnFinishBattle() {}  // the units stand still, and the result screen follows

  // Let go of all units, groups and projectiles here: their memory is released afterwards. Neither hook comes when the
  // scene is destroyed under a running battle; the memory is then released after the scene has gone.
  virtual void OnDeinitBattle() {}
  virtual void OnDeinitMap() {}
};

}  // namespace battlefield
