/*
 * Turns each "go to" into one Route and carries it out. The GotoFor... methods only choose the
 * Route factory; Follow() alone runs the callback and opens the target, so a new kind of target
 * needs a case there. Most cases call the handler that a tap would call, and so keep its checks
 * and its way of hiding the HUD.
 */
#include "features/home/hud/home_hud.h"
#include "features/home/rules/routes.h"
#include "features/worldmap/map/view_map.h"
#include "state/data_helper.h"
#include "state/quests/quest_data.h"
#include "ui/view_manager.h"

namespace features {

using ui::ViewManager;

void HomeHUD::Follow(const Route& route, Callback onSuccess) {
  using To = Route::To;
  // Nowhere counts like a refusal: the caller hears nothing, and can keep its own screen open.
  if (route.to != To::Nowhere && route.to != To::Refusal) onSuccess();
  // Read after onSuccess(), which may have closed the map. A map that is closing still fills mMap
  // but no longer counts as opened, so a new one is shown. The cast relies on mMap holding nothing
  // but a ViewMap.
  ViewMap* map = mMapOpened ? static_cast<ViewMap*>(mMap.Get()) : nullptr;
  switch (route.to) {
    case To::Nowhere:
      return;
    case To::Refusal:
      return ViewManager::RedMessage(route.refusal);
    case To::Levels:
      return map ? map->UpdateInfo(route.levels) : ShowViewMap(false).SetInfo(route.levels);
    case To::Chapter:
      return map ? map->UpdateInfo(route.number, route.elite) : ShowViewMap(false).SetInfo(route.number, route.elite);
    case To::Hero:
      return OpenHeroInfo(route.hero.hero, route.hero.page);
    case To::Troops:
      return OnTapTroopsChallenge();
    case To::TroopsMode:
      // The same field as the chapter's number above; what it means depends on route.to.
      return GotoTroopsMode(route.number);
    case To::Arena:
      return OnTapArena();
    case To::Crusade:
      return OnTapCrusadeChallenge();
    case To::Corps:
      return OnTapCorpsChallenge();
    case To::Ability:
      return EnterHeroInfoAbility();
    case To::Equipment:
      return OnTapEquipment();
    case To::Spar:
      return EnterHeroInfoSpar();
    case To::SkillTree:
      return OnTapCharacterSkill();
    case To::Treasure:
      return OnTapExploreTreasure();
    case To::BuyGold:
      return OnTapGoldPlus();
    case To::DailyQuest:
      return OnTapDailyQuest();
    case To::QuestBoard:
      return OnTapMainQuest();
  }
}

void HomeHUD::GotoForQuest(const state::QuestData& quest, std::string_view type, const std::vector<int>& targetLevels,
                           Callback onSuccess) {
  Follow(Route::OfQuest(quest, type, targetLevels), onSuccess);
}

void HomeHUD::GotoForDailyQuest(std::string_view type, Callback onSuccess) {
  Follow(Route::OfDailyQuest(type), onSuccess);
}
void HomeHUD::GotoForMission(std::string_view type, Callback onSuccess) { Follow(Route::OfMission(type), onSuccess); }
// A single level travels as a list of one, 12 as {12}, so Follow() knows only one form.
void HomeHUD::GotoForLevel(int levelId, Callback onSuccess) { Follow(Route::ToLevels({levelId}), onSuccess); }
void HomeHUD::GotoForLevel(const std::vector<int>& levelsId, Callback onSuccess) {
  Follow(Route::ToLevels(levelsId), onSuccess);
}
void HomeHUD::GotoForChapter(int mapId, bool isElite, Callback onSuccess) {
  Follow(Route::ToChapter(mapId, isElite), onSuccess);
}
// Leads to the levels that drop the item, by way of the level search above.
void HomeHUD::GotoForItem(int itemId, Callback onSuccess) {
  GotoForLevel(state::DataHelper::FindDropItemLevel(itemId), onSuccess);
}

}  // namespace features
