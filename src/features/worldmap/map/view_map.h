// The world map: one chapter at a time, by day (normal levels) or by night (elite levels). The home HUD opens it and
// says where, in the same frame:
//
//   ViewMap& map = ViewManager::Show<ViewMap>();
//   map.ShowAnim = true;
//   map.SetInfo(GameData::GetMaxMapId(), false);
//
// It covers the whole screen. Input is locked while a page comes or goes.
#pragma once
#include <vector>

#include "engine/widgets/images.h"
#include "features/worldmap/map/chapter_chest.h"
#include "features/worldmap/map/map_page.h"
#include "ui/view.h"

namespace features {

class ViewMap : public ui::View {
 public:
  PART(engine::Label, labelChapter, labelName);
  PART(engine::Object, pages);                   // the parent of the chapter's page
  PART(engine::Object, goArrow);                 // a hand that points at a level
  PART(engine::Sprite, spritePrev, spriteNext);  // a chest waits in that direction
  PART(engine::Button, buttonPrev, buttonNext);
  PART(engine::RadioButton, buttonNormal, buttonElite);
  PART(engine::PlayTween, tweenEliteBG);  // darkens what is seen between two pages
  PART(WidgetLevelTreasureGroup, widgetLevelTreasureGroup);

  bool ShowAnim = false;        // true: fades in; false: appears at once, and raises afterStartTween before afterStart
  engine::Event<> OnMapLoaded;  // a chapter has come to rest on the screen

  // Call one of these before the view starts, with the chapter to open, or with levels to point at: then the chapter of
  // the first one opens.
  void SetInfo(int mapId, bool elite);
  void SetInfo(int levelId) { SetInfo(std::vector{levelId}); }
  void SetInfo(std::vector<int> levelsId);
  // The same for a map that is open.
  void UpdateInfo(int mapId, bool isElite);
  void UpdateInfo(int levelId) { UpdateInfo(std::vector{levelId}); }
  void UpdateInfo(std::vector<int> levelsId);
  void UpdateInfo() override;

  int MapId() const { return mMapId; }
  bool IsElite() const { return mElite; }
  WidgetLevelNode* FindLevelNode(int levelId) const;  // null: not in the chapter that is shown
  void OnTapLevel(WidgetLevelNode* node);

  void CheckMainMissionLevelId();  // flags the levels that the story's quest asks for
  void HideMainMissionTip();
  void UpdateMapTreasures();
  // For templates: `goArrow` points at the level that a go-to has led to, until the next tap or page. Called again, it
  // takes the hand away.
  void TryShowLevel();
  void TryShowTutorial();  // starts the tutorial of elite levels or of rushes, if it is due

  void OnStart() override;
  void OnClose() override;

 private:
  void LoadMap(int direction);  // below 0: back, above 0: onward, 0: the first page
  engine::Routine<> TurnPage(int direction);
  void BuildPage();
  void LoadMapDone();

  void OnTapArrow(int direction);
  void OnTapMode(bool elite);
  void SetMode(bool elite);
  void UpdateTabs();
  void UpdateArrows();
  void UpdateNodes();
  bool AimAt(std::vector<int> levelsId);
  void TryShowLevels();
  void EndGoto();

  int mMapId = 1;
  bool mElite = false;
  bool mLoadedOnce = false;
  std::vector<int> mTargetLevels;  // where a go-to points; meanwhile the open level has no marker
  int mLevelId = 0;                // the first of them, until TryShowLevel() has shown it
  std::vector<int> mMainMissionLevelIds;
  engine::Ref<MapPage> mPage;
  engine::RoutineRef mLoad;
};

}  // namespace features
