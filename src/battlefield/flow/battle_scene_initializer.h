// Every battle scene has one, on its object "SceneInitializer" (the template Battle/SceneInitializer). It makes the
// scripts and the interface, decides which battle is fought, starts it, and destroys itself. Without a login it starts
// the offline battle of its own fields.
#pragma once
#include <optional>
#include <string>

#include "battle/run/battle_recording.h"
#include "battle/setup/battle_init_data.h"
#include "engine/scene/templates.h"
#include "engine/scene/type.h"

namespace battlefield {

class BattleManager;

// Returns the battle of a player who is logged in: the level of battle::startByHomeData, or a tutorial that is due.
battle::BattleInitData InputOfChosenBattle();

class BattleSceneInitializer : public engine::Component {
 public:
  engine::Template FIELD(battleScripts), FIELD(uiRoot);

  // Paths of resources; the rules may be left empty.
  std::string FIELD(OfflineBattleMapFile), FIELD(OfflinePlayerDataFile), FIELD(OfflineJammingRuleDataFile);
  int FIELD(OfflineBattleHint), FIELD(CutsceneId), FIELD(TutorialId);
  int FIELD(BeforeBattleDialogId), FIELD(BeforeWinDialogId), FIELD(AfterWinDialogId), FIELD(BeforeLoseDialogId),
      FIELD(AfterLoseDialogId);

  // The replay that the next battle scene plays instead of its battle (replay_file.h).
  static inline std::optional<battle::BattleRecording> Replay;

  // The scene loader calls it under its overlay. It throws when the battle's files are broken.
  void CallOnlyOnceWhenSceneLoaded();
  // Only makes scripts and interface: for a caller that fills the manager and calls its StartInit() itself.
  BattleManager& MakeManager();
  battle::BattleInitData OfflineInput() const;

  void Started() override;  // a scene that was not entered through the loader starts by itself
};

}  // namespace battlefield
