/*
 * Shows who the player is and what he owns, and leads to the settings and the world map. Started()
 * wires the buttons and has the labels refreshed every second, so no change has to be announced to
 * them. Without loaded data it stops before the map button, the synchronisation and Enter().
 * Enter() and the map button both go through OpenMap(), the first without the opening animation.
 */
#include "features/home/home_yard.h"

#include "app/game_mgr.h"
#include "app/loading/scene_loading.h"
#include "data/localisation.h"
#include "data/tables/BGM.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "features/battle/enter_battle.h"
#include "features/profile/set_name.h"
#include "features/profile/system_settings.h"
#include "features/worldmap/map/view_chapter.h"
#include "features/worldmap/map/view_map.h"
#include "state/game_data.h"
#include "ui/sound/bgm_manager.h"
#include "ui/view_manager.h"

namespace features {

using state::GameData;
using ui::ViewManager;

COMPONENT(features::HomeYard, engine::Component)

void HomeYard::Started() {
  buttonSettings->click.Set([] { ViewManager::Show<ViewSystemSettings>(); });
  if (!ui::BGMManager::Instance().IsPlaying()) ui::BGMManager::Instance().Play(data::ERId::BGM_HOME);
  UpdateInfo();
  Every(1, 1, {this, &HomeYard::UpdateInfo});
  app::GameLoadingManager::homeUncovered.Add(this, &HomeYard::Greet);
  if (!GameData::IsLoaded()) return;
  buttonMap->click.Set(this, [this] { OpenMap(GameData::GetMaxMapId(), false, true); });
  app::GameMgr::Instance().Synchronize();
  Run(Enter());
}

// After a story battle the player is back on the map: in a new chapter behind its card, else where he has fought.
engine::Routine<> HomeYard::Enter() {
  // Taken and cleared in one step, so a later entry of the home scene does not open the map again
  // for the same battle.
  const battle::StartByHomeData fought = std::exchange(battle::startByHomeData, {});
  if (fought.LevelType() != battle::ELevelType::Story) co_return;
  if (const int chapter = GameData::GetShouldShowChapter()) {
    ViewChapter& card = ViewManager::Show<ViewChapter>();
    card.SetInfo(chapter);
    // The map must wait for the card to close, or it would open while the card is still up.
    co_await engine::Next(card.afterClose);
    co_return OpenMap(GameData::GetMaxMapId(), false, false);
  }
  if (std::exchange(endBattleData.ShowEliteLevels, false)) co_return OpenMap(1, true, false);
  OpenMap(GameData::GetMapId(fought.LevelId), data::MapLevelCsvData::EliteLevel(fought.LevelId), false);
}

void HomeYard::OpenMap(int chapter, bool elite, bool animated) {
  ViewMap& map = ViewManager::Show<ViewMap>();
  map.ShowAnim = animated;
  map.SetInfo(chapter, elite);
}

void HomeYard::UpdateInfo() {
  const state::PlayerData& player = GameData::Player;
  // Only the name is free text, so only it needs escaping before it goes into a label; the rest
  // are numbers.
  labelName->text = engine::Text::Escape(player.Name);
  labelLevel->text = std::to_string(player.Level);
  labelGold->text = std::to_string(player.Gold);
  labelGem->text = std::to_string(player.Gem);
  labelEnergy->text = fmt::format("{}/{}", player.Energy(), player.FullEnergy());
}

void HomeYard::Greet() {
  // The refresh on closing shows the new name at once instead of at the next tick, up to a second
  // later.
  if (!GameData::HaveSetName()) ViewManager::Show<ViewSetName>().afterClose.Add(this, &HomeYard::UpdateInfo);
}

}  // namespace features
