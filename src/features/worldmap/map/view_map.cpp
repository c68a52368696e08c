/*
 * Keeps one page at a time and changes it in a routine: the old page slides out, BuildPage
 * replaces it, the new one comes in, and LoadMapDone starts whatever had to wait for it. mMapId
 * and mElite say what should be shown and are set before the page follows, so for a while mPage
 * may still be another chapter. Levels to point at are held in mTargetLevels until EndGoto clears
 * them, which taps on levels, arrows and tabs do first.
 */
#include "features/worldmap/map/view_map.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "data/tables/StoryMap.h"
#include "data/tables/Tutorial.h"
#include "engine/widgets/input_lock.h"
#include "features/home/hud/home_hud.h"
#include "features/home/rules/due_tutorial.h"
#include "features/worldmap/level/view_level_detail.h"
#include "state/game_data.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

VIEW(features::ViewMap, ui::View, "View/WorldMap/ViewMap", (),
     (OnTapLevel, CheckMainMissionLevelId, HideMainMissionTip, TryShowLevel))

static int NewestChapter(bool elite) { return elite ? GameData::GetMaxEliteMapId() : GameData::GetMaxMapId(); }

void ViewMap::SetInfo(int mapId, bool elite) {
  // The limit is the last chapter of the game, not the newest one the player has reached.
  mMapId = std::clamp(mapId, GameData::GetMinMapId(), GameData::MAX_CHAPTER);
  mElite = elite;
  CheckMainMissionLevelId();
}

void ViewMap::SetInfo(std::vector<int> levelsId) {
  // Without a known level the newest normal chapter opens. UpdateInfo, in the same case, leaves
  // the chapter as it is.
  if (!AimAt(std::move(levelsId))) return SetInfo(GameData::GetMaxMapId(), false);
  SetInfo(GameData::GetMapId(mTargetLevels[0]), data::MapLevelCsvData::EliteLevel(mTargetLevels[0]));
}

void ViewMap::UpdateInfo(std::vector<int> levelsId) {
  if (!AimAt(std::move(levelsId))) return;
  UpdateInfo(GameData::GetMapId(mTargetLevels[0]), data::MapLevelCsvData::EliteLevel(mTargetLevels[0]));
}

void ViewMap::UpdateInfo(int mapId, bool isElite) {
  // The old chapter is needed for the direction of the turn: from 3 to 5 gives 2, and only the
  // sign picks the slide.
  const int from = mMapId;
  mMapId = std::clamp(mapId, GameData::GetMinMapId(), GameData::MAX_CHAPTER);
  if (isElite != mElite) SetMode(isElite);
  if (!mPage) return;  // the first page is still to come
  // A turn ends in LoadMapDone, which plays the markers itself; without a turn that has to happen
  // here.
  if (mMapId != from) return LoadMap(mMapId - from);
  UpdateInfo();
  TryShowLevels();
}

void ViewMap::UpdateInfo() {
  UpdateTabs();
  UpdateNodes();
  UpdateMapTreasures();
}

void ViewMap::OnStart() {
  // There is no page yet, so this sets only the tabs, the background and the chests. BuildPage
  // gives the page its mode later.
  SetMode(mElite);
  buttonNormal->click.Set(this, [this] { OnTapMode(false); });
  buttonElite->click.Set(this, [this] { OnTapMode(true); });
  buttonPrev->click.Set(this, [this] { OnTapArrow(-1); });
  buttonNext->click.Set(this, [this] { OnTapArrow(1); });
  LoadMap(0);
  if (ShowAnim) return;
  showAnim = 0;
  afterStartTween.Raise();
}

void ViewMap::OnClose() { mLoad.Stop(); }

void ViewMap::LoadMap(int direction) {
  // A turn that is still running is dropped, so two routines never build pages at once.
  mLoad.Stop();
  goArrow->SetActive(false);
  mLoad = Run(TurnPage(direction));
}

engine::Routine<> ViewMap::TurnPage(int direction) {
  engine::InputLock lock;
  // mMapId is already the new chapter, so the chests and arrows change before the old page has
  // left.
  UpdateMapTreasures();
  if (mPage) {
    mPage->All->Play(direction < 0 ? MapPage::OutBack : MapPage::OutOn);
    co_await Next(mPage->All->finished);
  }
  BuildPage();
  const MapPage::Move slide = direction < 0 ? MapPage::InBack : MapPage::InOn;
  mPage->All->Play(direction != 0 ? slide : ShowAnim ? MapPage::Appear : MapPage::AtOnce);
  co_await Next(mPage->All->finished);
  // Released before LoadMapDone, so that a tutorial started there does not begin under the lock.
  lock.Release();
  LoadMapDone();
}

void ViewMap::BuildPage() {
  pages->DestroyChildrenNow();
  mPage = &engine::Templates::Make<MapPage>("Map/" + data::StoryMapCsvData::MapPrefab(mMapId), pages.Get());
  mPage->SetInfo(mMapId);
  // Sets the look without a fade, since the page is only about to come in.
  mPage->ShowMode(mElite, false);
  for (const auto& node : mPage->Nodes()) node->button->click.Set(this, [this, node] { OnTapLevel(node.Get()); });
  labelChapter->text = Loc::Str(LOC_PAN_CHAPTER_CHAPTER_0 + mMapId);
  labelName->text = Loc::Str(data::StoryMapCsvData::Name(mMapId));
  UpdateNodes();
}

void ViewMap::LoadMapDone() {
  TryShowLevels();
  // Only the first page to come to rest looks for a due tutorial; later turns skip it.
  if (!std::exchange(mLoadedOnce, true)) TryShowTutorial();
  OnMapLoaded.Raise();
  // Its lesson leads into 2-1 and nowhere else, so it waits until the player looks at that chapter.
  if (HomeHUD* hud = HomeHUD::Find(); hud && FindLevelNode(LEVEL_201)) hud->ShowMapTutorial();
}

void ViewMap::TryShowTutorial() {
  HomeHUD* hud = HomeHUD::Find();
  if (!hud || hud->HasTutorial()) return;
  // One thing at most is started: the elite tutorial goes before the rush tutorial, and the travel
  // shop is checked only when neither is due.
  if (GameData::IsEliteLevelUnlocked() && !Introduced(TUTORIAL_UNLOCK_ELITE_LEVEL))
    hud->ShowTutorial("TutorialUnlockEliteLevel");
  else if (GameData::IsRushLevelUnlocked() && !Introduced(TUTORIAL_UNLOCK_RUSH_LEVEL))
    hud->ShowTutorial("TutorialUnlockRush");
  else
    hud->TryCheckTravelShop();
}

void ViewMap::OnTapArrow(int direction) {
  EndGoto();
  const int next = mMapId + direction;
  // Only the way onward stops at the newest chapter. If a go-to has opened chapter 5 while the
  // newest is 3, the player can still go back to 4.
  if (next < GameData::GetMinMapId() || (direction > 0 && next > NewestChapter(mElite))) return;
  mMapId = next;
  CheckMainMissionLevelId();
  LoadMap(direction);
}

// Elite levels open on the same chapter if the player has come so far in them. The others open where the story goes on.
void ViewMap::OnTapMode(bool elite) {
  EndGoto();
  const int newest = NewestChapter(elite);
  // With elite levels reached up to chapter 4, chapter 7 turns back to 4 and chapter 2 stays. To
  // normal levels, chapter 2 turns on to 7 if that is the newest.
  const bool turns = elite ? mMapId > newest : mMapId < newest;
  // Set before SetMode, which then finds that the page is of another chapter and lets it leave in
  // its old look.
  if (turns) mMapId = newest;
  SetMode(elite);
  if (turns) LoadMap(elite ? -1 : 1);
}

void ViewMap::UpdateTabs() {
  buttonNormal->SetUsable(true);
  buttonElite->SetUsable(GameData::IsEliteLevelUnlocked());
  (mElite ? buttonElite : buttonNormal)->Check();
}

void ViewMap::SetMode(bool elite) {
  constexpr int Dusk = 401, Dawn = 402;
  mElite = elite;
  UpdateTabs();
  tweenEliteBG->Play(elite ? Dusk : Dawn);
  if (mPage && mPage->Chapter() == mMapId) mPage->ShowMode(elite, true);
  UpdateMapTreasures();
}

void ViewMap::UpdateMapTreasures() {
  widgetLevelTreasureGroup->UpdateInfo(mMapId, mElite);
  UpdateArrows();
}

void ViewMap::UpdateArrows() {
  // At the first chapter the range behind is empty, and at the last the range ahead, so neither
  // shows a chest.
  const int first = GameData::GetMinMapId(), last = NewestChapter(mElite);
  buttonPrev->Show(mMapId > first);
  buttonNext->Show(mMapId < last);
  spritePrev->Show(HasChestToClaim(first, mMapId - 1, mElite));
  spriteNext->Show(HasChestToClaim(mMapId + 1, last, mElite));
}

void ViewMap::UpdateNodes() {
  if (!mPage) return;
  for (const auto& node : mPage->Nodes()) {
    node->UpdateInfo(mTargetLevels.empty());
    node->mainMissionFlag->SetActive(std::ranges::count(mMainMissionLevelIds, node->LevelId) > 0);
  }
}

WidgetLevelNode* ViewMap::FindLevelNode(int levelId) const {
  if (mPage)
    for (const auto& node : mPage->Nodes())
      if (node->LevelId == levelId) return node.Get();
  return nullptr;
}

void ViewMap::OnTapLevel(WidgetLevelNode* node) {
  if (!node) return;
  EndGoto();
  // A level without an entry in the player's state counts as locked.
  if (!GameData::Level(node->LevelId)) return ViewManager::RedMessage(Loc::Str(LOC_LEVEL_HAS_LOCKED));
  ViewManager::Show<ViewLevelDetail>().SetInfo(node->LevelId);
}

void ViewMap::CheckMainMissionLevelId() {
  mMainMissionLevelIds = GetMainMissionLevels();
  UpdateNodes();
}

void ViewMap::HideMainMissionTip() {
  // The flags stay away until CheckMainMissionLevelId fills the list again.
  mMainMissionLevelIds.clear();
  UpdateNodes();
}

// Returns false when the tables know none of the levels.
bool ViewMap::AimAt(std::vector<int> levelsId) {
  // Ends the old go-to first, while mTargetLevels still names the markers that have to close.
  EndGoto();
  std::erase_if(levelsId, [](int level) { return !data::MapLevelCsvData::Data.contains(level); });
  mTargetLevels = std::move(levelsId);
  if (mTargetLevels.empty()) return false;
  mLevelId = mTargetLevels[0];
  return true;
}

void ViewMap::TryShowLevel() {
  // If the page lacks the level, mLevelId is kept and a later call can still find it. Once shown
  // it becomes 0, so the next call hides the hand.
  const WidgetLevelNode* node = FindLevelNode(mLevelId);
  goArrow->SetActive(node != nullptr);
  if (!node) return;
  goArrow->SetWorldPosition(node->GetObject().WorldPosition());
  mLevelId = 0;
}

void ViewMap::TryShowLevels() {
  for (const int level : mTargetLevels)
    if (WidgetLevelNode* node = FindLevelNode(level)) node->point2->Play();
}

void ViewMap::EndGoto() {
  mLevelId = 0;
  goArrow->SetActive(false);
  // The list is emptied before UpdateNodes, which tells the nodes whether a go-to is under way.
  for (const int level : std::exchange(mTargetLevels, {}))
    if (WidgetLevelNode* node = FindLevelNode(level)) node->point2->Close();
  UpdateNodes();
}

}  // namespace features
