#include "features/rewards/view_player_levelup.h"

#include "data/localisation.h"
#include "data/tables/Feature.h"
#include "data/tables/Localization.h"
#include "data/tables/Sfx.h"
#include "features/worldmap/map/view_map.h"
#include "state/game_data.h"
#include "state/screen_port.h"
#include "ui/ports/home_port.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace features {

using state::GameData;
using state::PlayerData;
using namespace data::ERId;

VIEW(features::ViewPlayerLevelup, ui::View, "View/PAN_Knights_LevelUp")
VIEW(features::ViewNewFeatureUnlock, ui::View, "View/PAN_New_Feature_Unlock")

void ViewPlayerLevelup::SetInfo(const PlayerData& oldPlayer) {
  const PlayerData& player = GameData::Player;
  mOldPlayerLevel = oldPlayer.Level;
  labelLevel->text = std::to_string(player.Level);
  labelOldEnergy->text = std::to_string(oldPlayer.Energy());
  labelNewEnergy->text = std::to_string(player.Energy());
  labelOldEnergyFull->text = std::to_string(oldPlayer.FullEnergy());
  labelNewEnergyFull->text = std::to_string(player.FullEnergy());
  labelOldHeroMaxLevel->text = std::to_string(oldPlayer.GetMaxHeroLevel());
  labelNewHeroMaxLevel->text = std::to_string(player.GetMaxHeroLevel());
  state::Ports::analytics->SetAccountLevel(player.AccountId, player.Level);
}

// It can't be closed before it is fully seen.
void ViewPlayerLevelup::OnStart() {
  ui::SFXManager::Instance().Play(SFX_PLAYER_LV_UP);
  ui::HomePort::instance->UpdateInfoLevelUp();
  buttonClose->click.Clear();
  afterStartTween.Add(this, [this] { buttonClose->click.Set(this, &ui::View::Close); });
  afterClose.Add(this, &ViewPlayerLevelup::ShowNewFeature);
}

void ViewPlayerLevelup::ShowNewFeature() {
  constexpr std::pair<int, int> Features[] = {{FEATURE_UNLOCK_DAILYQUEST, LOC_FEATURE_DAILYQUEST},
                                              {FEATURE_UNLOCK_ELITELEVEL, LOC_FEATURE_ELITELEVEL},
                                              {FEATURE_UNLOCK_TROOPS, LOC_FEATURE_TROOPS_CHALLENGE},
                                              {FEATURE_UNLOCK_CORPS, LOC_FEATURE_CORPS_CHALLENGE},
                                              {FEATURE_UNLOCK_ARENA, LOC_FEATURE_ARENA},
                                              {FEATURE_UNLOCK_ARMYTYPESKILLTREE, LOC_FEATURE_SKILLTREE},
                                              {FEATURE_UNLOCK_CRUSADE, LOC_FEATURE_CRUSADE_CHALLENGE},
                                              {FEATURE_UNLOCK_GOLD, LOC_FEATURE_TROOPS_CHALLENGE_GOLD},
                                              {FEATURE_UNLOCK_BATTLESOUL, LOC_FEATURE_TROOPS_CHALLENGE_BATTLE_SOUL},
                                              {FEATURE_UNLOCK_GUILD, LOC_FEATURE_GUILD},
                                              {FEATURE_UNLOCK_SPAR_1, LOC_FEATURE_SPAR},
                                              {FEATURE_UNLOCK_BADGE, LOC_FEATURE_EMBLEM}};
  for (const auto& [feature, text] : Features)
    if (GameData::IsJustUnlocked(feature, mOldPlayerLevel))
      return ui::ViewManager::Show<ViewNewFeatureUnlock>().SetInfo(data::Loc::Str(text),
                                                                   feature == FEATURE_UNLOCK_ELITELEVEL);
}

void ViewNewFeatureUnlock::SetInfo(const std::string& feature, bool isEliteLevel) {
  labelName->text = feature;
  mIsEliteLevel = isEliteLevel;
}

void ViewNewFeatureUnlock::OnStart() {
  ui::SFXManager::Instance().Play(SFX_NEW_FEATURE);
  buttonGoto->click.Set(this, &ViewNewFeatureUnlock::Goto);
}

void ViewNewFeatureUnlock::Goto() {
  ui::HomePort& home = *ui::HomePort::instance;
  if (!home.IsHome()) return home.GoHome(mIsEliteLevel);
  // The world map, if it is open, stays for the elite levels, and its tutorial takes over.
  const auto tutorial = std::make_shared<bool>(false);
  const bool toElite = mIsEliteLevel;
  home.FadeInOut(
      [=] {
        for (ui::View* view : ui::ViewManager::GetAllViews()) {
          if (auto* map = dynamic_cast<ViewMap*>(view); map && toElite) {
            *tutorial = true;
            map->TryShowTutorial();
          } else {
            view->Close();
          }
        }
      },
      [=] {
        if (!*tutorial) ui::HomePort::instance->Show();
      });
}

}  // namespace features
