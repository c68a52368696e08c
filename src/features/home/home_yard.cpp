#include "features/home/home_yard.h"

#include "app/game_mgr.h"
#include "app/loading/scene_loading.h"
#include "data/localisation.h"
#include "data/tables/BGM.h"
#include "data/tables/Localization.h"
#include "features/profile/set_name.h"
#include "features/profile/system_settings.h"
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
  if (GameData::IsLoaded()) app::GameMgr::Instance().Synchronize();
}

void HomeYard::UpdateInfo() {
  const state::PlayerData& player = GameData::Player;
  labelName->text = engine::Text::Escape(player.Name);
  labelLevel->text = std::to_string(player.Level);
  labelGold->text = std::to_string(player.Gold);
  labelGem->text = std::to_string(player.Gem);
  labelEnergy->text = fmt::format("{}/{}", player.Energy(), player.FullEnergy());
}

void HomeYard::Greet() {
  if (!GameData::HaveSetName()) ViewManager::Show<ViewSetName>().afterClose.Add(this, &HomeYard::UpdateInfo);
}

}  // namespace features
