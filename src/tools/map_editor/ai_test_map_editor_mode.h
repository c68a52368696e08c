// The battle-map editor, a mode of the playground. The map's enemies stand on the field as live groups, and the editor
// keeps the file's entry beside each, so that what it saves is what it has loaded until somebody changes it.
//
// An edit that would give a map that the game cannot load is refused: it changes nothing, and the reason appears as an
// error in the log and in the panel.
#pragma once
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "tools/map_editor/create_form.h"
#include "tools/map_editor/modify_form.h"
#include "tools/playground/ai_test_mode.h"
#include "tools/playground/picking.h"

namespace tools {

class AiTestMapEditorMode : public AiTestMode {
 public:
  struct Troop {
    TroopRecord record;
    battle::BattleGroup* group;  // a restart forgets all troops before it releases their groups
  };

  // The panel's fields. OnInit() reads those up to `isBossBattle` from the map.
  std::string InputMapX, InputMapY, InputFightPower = "0", heroNumStr = "5";
  std::string infantrySkillTreeStr = "0", knightSkillTreeStr = "0", archerSkillTreeStr = "0";
  bool isBossBattle = false;
  std::string mapName;            // of the file, without folder and extension
  bool savesToResources = false;  // where the game finds it; else into the data folder
  battle::EFormationType FormationType = battle::EFormationType::Square;  // for troops from the create windows
  bool modifyGrid = false;  // a click on empty ground opens or closes the player's cell there
  CreateWnd CreateWndMode = CreateWnd::None;
  CreateForm create;
  ModifyForm modify;

  core::OrderedMap<int, int> SkillCastWeight;  // by the id of the hero's unit

  const std::vector<Troop>& Troops() const { return mTroops; }  // in the order of the groups' registry
  battle::BattleGroup* SelectedGroup() const { return mSelected; }
  void Select(battle::BattleGroup* group);  // loads the group into `modify`, unless it was selected already

  void Create();  // what the open window describes, in the middle of the map; closes the window
  void ModifyGroup();
  void RemoveSelectedGroup();
  void Copy();
  void Paste();

  // map_output.cpp. A troop's id in the file is that of its group.
  std::vector<TroopRecord> CreateEnemyObj() const;
  std::vector<battle::BattleMapJsonWaveData> CreateTroopObj() const;
  int CalculateFightPower();
  bool Save();  // as `mapName`; from then on a restart goes back to what was saved
  std::filesystem::path SaveFolder() const;
  std::vector<std::string> MapNames() const;  // the saved ones, then the game's
  // These restart the playground in the next frame.
  void Open(const std::string& name);
  void NewMap();  // empty, of the size InputMapX by InputMapY
  void Resize();  // to that size, with everything on the map

  void OnInit() override;
  void OnRestart() override;
  void DrawGUI() override;
  void OnClick(int touch) override;
  void OnPressDown(int touch) override;
  void OnDrag(engine::Vec2 delta) override;
  void OnPressUp(int touch) override;
  const char* Help() const override;
  void Update() override;

 private:
  struct Drag {
    core::FVector2 startDragPosition, startDragGroupPosition;
  };

  bool Attempt(const std::function<void()>& work);  // false if `work` has thrown; the error is then shown
  void Say(std::string news);
  const Troop* Selected() const;
  battle::BattleGroup* GroupAt(core::FVector2 position) const;
  battle::BattleGroup& CreateGroup(const TroopRecord& record, int castWeight = 1);
  void Forget(battle::BattleGroup& group);

  // map_output.cpp
  void ReadSkillTrees(battle::BattleMapJsonData& map) const;
  // A map with only the typed skill trees. Null if one of them is invalid; the error is then shown.
  std::optional<battle::BattleMapJsonData> GetCurrentSkillTree();
  battle::BattleMapJsonData EditedMap() const;
  void RestartAtTypedSize(battle::BattleMapJsonData map);

  // editor_panel.cpp
  void DrawFileRows();
  void DrawMapRows();
  void DrawTroopRows();
  void DrawCreateWindow();
  void DrawModifyWindow(const Troop& troop);
  void DrawMessage() const;
  // editor_overlay.cpp
  void DrawOverlay() const;

  battle::BattleMapJsonData mLoaded;
  std::string mLoadedFrom;  // the playground's map resource, when `mapName` was last taken from it
  std::vector<Troop> mTroops;
  Held<battle::BattleGroup> mSelected;
  std::optional<Drag> mDrag;
  std::optional<TroopRecord> mCopied;
  std::vector<std::string> mMapNames;  // while their list is open
  std::string mMessage;
  bool mIsComplaint = false;
};

}  // namespace tools
