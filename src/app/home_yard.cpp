/*
 * Shows the player's name, level and possessions from GameData::Player, once at the start and then
 * again by a timer, so code that changes the player need not tell this screen.
 */
#include "app/home_yard.h"

#include "app/game_mgr.h"
#include "app/scene_loading.h"
#include "app/set_name.h"
#include "app/system_settings.h"
#include "data/localisation.h"
#include "data/tables/BGM.h"
#include "data/tables/Localization.h"
#include "state/game_data.h"
#include "ui/sound/bgm_manager.h"
#include "ui/view_manager.h"

namespace app {

using state::GameData;
using ui::ViewManager;

COMPONENT(app::HomeYard, engine::Component, (labelName, labelLevel, labelGold, labelGem, labelEnergy, buttonSettings))

void HomeYard::Started() {
  buttonSettings->click.Set([] { ViewManager::Show<ViewSystemSettings>(); });
  // Music that is already playing, such as the BGM_HOME that the landing began, goes on
  // undisturbed.
  if (!ui::BGMManager::Instance().IsPlaying()) ui::BGMManager::Instance().Play(data::ERId::BGM_HOME);
  UpdateInfo();
  Every(1, 1, {this, &HomeYard::UpdateInfo});
  GameLoadingManager::homeUncovered.Add({this, &HomeYard::Greet});
  if (GameData::IsLoaded()) GameMgr::Instance().Synchronize();
}

void HomeYard::UpdateInfo() {
  const state::PlayerData& player = GameData::Player;
  // The name is free text, and labels read markup such as [url=...], so it must go through Escape.
  labelName->text = engine::Text::Escape(player.Name);
  labelLevel->text = std::to_string(player.Level);
  labelGold->text = std::to_string(player.Gold);
  labelGem->text = std::to_string(player.Gem);
  labelEnergy->text = fmt::format("{}/{}", player.Energy(), player.FullEnergy());
}

void HomeYard::Greet() {
  // Shows the new name as soon as the box closes, without waiting for the timer.
  if (!GameData::HaveSetName()) ViewManager::Show<ViewSetName>().afterClose.Add({this, &HomeYard::UpdateInfo});
}

}  // namespace app
