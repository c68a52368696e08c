// What the player's state asks of the screens in this room (state/screen_port.h).
#include "app/landing/landing.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/scene/scenes.h"
#include "features/home/buildings/arena_podium.h"
#include "features/home/hud/home_hud.h"
#include "features/mail/mail_mgr.h"
#include "features/rewards/view_reward_helper.h"
#include "ui/ports/ports.h"
#include "ui/view_manager.h"

namespace features {
namespace {

// Passes requests from the state code on to screens. Those that look for a building, the HUD or a
// view do nothing to it when it isn't there.
class StateScreen : public ui::StateScreen {
  void ShowRewards(const state::PlayerData& before, const ViewRewardHelper::Rewards& rewards,
                   std::function<void()> ended) override {
    // The callback is copied into the lambda to outlive this call, and tested because calling an
    // empty std::function throws.
    ViewRewardHelper::ShowReward(before, rewards, {}, engine::Unowned([ended] {
                                   if (ended) ended();
                                 }));
  }
  void DeleteMail(int64_t id) override { MailMgr::Instance().DeleteMail(id); }
  void ShowTopRanks() override {
    if (auto* podium = engine::Scenes::FindFirst<BuildingArenaTopRank>()) podium->UpdateHero();
  }
  void ShowExploreHint(bool visible) override {
    if (HomeHUD* hud = HomeHUD::Find()) hud->ShowExploreHint(visible);
  }
  void CloseGuildTeam() override {
    // Either view may be closed already, hence the null check; the message appears regardless.
    for (ui::View* view : {Screens::Find<screen::GuildTower>(), Screens::Find<screen::GuildTeam>()})
      if (view) view->Close();
    ui::ViewManager::RedMessage(data::Loc::Str(data::ERId::LOC_PAN_GUILD_TEAM_DRESSING_TIME));
  }
};

// Replaces ui::StateScreen, which GameMgr has installed before the landing.
const bool stateScreenInstalled = [] {
  // Waits for the landing, since an object installed during static initialisation would be
  // replaced by the one from GameMgr. The returned bool only gives the lambda a reason to run at
  // startup.
  app::Landing::started.Add([] { state::Ports::screen = std::make_unique<StateScreen>(); });
  return true;
}();

}  // namespace
}  // namespace features
