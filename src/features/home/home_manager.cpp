/*
 * Runs the home scene: sets up camera, input and buildings, plays what is due on entry, and passes
 * taps on to the HUD. Started() makes the name tags and then starts EnterHome(), a coroutine that
 * waits for each dialogue or chapter card to end before the HUD enters. On the first entry
 * LoadingFadeOutEnd() flies the camera beside it. The buildings are kept by kind in mBuildings,
 * which is filled once in Started().
 */
#include "features/home/home_manager.h"

#include "app/landing/servers.h"
#include "app/loading/scene_loading.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/Tutorial.h"
#include "engine/base/log.h"
#include "engine/scene/templates.h"
#include "engine/scene/type.h"
#include "engine/widgets/input_lock.h"
#include "features/heroes/roster/view_hero_list.h"
#include "features/home/camera/home_camera_handler.h"
#include "features/home/hud/home_hud.h"
#include "features/worldmap/map/view_chapter.h"
#include "net/chat_manager.h"
#include "state/game_data.h"
#include "ui/camera/camera_clouds.h"
#include "ui/input/player_input_handler.h"
#include "ui/ports/guide_port.h"
#include "ui/ports/hero_port.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

COMPONENT(features::HomeManager, engine::Component)

Building* HomeManager::GetBuilding(Building::Type type) const {
  const auto found = mBuildings.find(type);
  return found != mBuildings.end() ? found->second.Get() : nullptr;
}

// Leaves out buildings that no longer exist, so callers need not test for null.
std::vector<Building*> HomeManager::GetAllBuildings() const {
  std::vector<Building*> all;
  for (const auto& [type, building] : mBuildings)
    if (building) all.push_back(building.Get());
  return all;
}

void HomeManager::Started() {
  // Without loaded game data nothing is set up, neither buildings nor input.
  if (!GameData::IsLoaded()) return;
  HomeCameraHandler::Instance().InitFromConfig();
  ui::PlayerInputHandler::Instance().ChangeHandler(ui::EInputOperatorHandlerKind::Home);
  // The handler is chosen but does not act yet. Destroyed() drops it and sets isActive to true
  // again.
  ui::PlayerInputHandler::Instance().isActive = false;
  for (Building* building : buildings->AllBelow<Building>()) {
    // Must come before EnterHome() calls Init(), which may write the treasure's bonus to the tag.
    building->CreateNameTag();
    building->onClick.Add(this, [this, building] { OnTapBuilding(*building); });
    // Holds one building for each kind. Of two with the same kind the later one stays here and
    // gets Init(), though both answer taps.
    mBuildings[building->kind] = building;
  }
  Run(EnterHome());
}

void HomeManager::Destroyed() {
  // The input handler may be gone before this object when the scene is torn down, hence Find().
  if (auto* input = ui::PlayerInputHandler::Find()) {
    input->handler.reset();
    input->isActive = true;
  }
}

engine::Routine<> HomeManager::EnterHome() {
  for (Building* building : GetAllBuildings()) building->Init();
  Run(DrawCardsAhead());
  // Reads the flag and clears it in one step, so later entries skip the flight and go straight to
  // the end view.
  const bool first = std::exchange(GameData::firstEnterHome, false);
  if (first) {
    auto& clouds = engine::Templates::Make<ui::CameraCloudManager>("BattleMap/HomeCloud");
    clouds.UpdatePositionByCamera();
    mCloud = &clouds.GetObject();
    // Not awaited: the flight goes on beside the steps below.
    Run(LoadingFadeOutEnd());
  } else {
    HomeCameraHandler::Instance().HomeCutSceneToEnd();
  }
  if (const auto& server = app::GameServerData::CurrentServer)
    net::ChatManager::Instance().EnterHome(*HomeHUD::Instance().viewChat->Get<net::ChatView>(),
                                           std::to_string(GameData::Player.Id), server->ChatIp, server->ChatPort);

  const int dialog = GameData::GetHomeDialog();
  // Decided before the dialogue plays, because the wait and the choice of the HUD's entrance both
  // depend on it.
  const bool story = dialog != 0 || GameData::GetShouldShowChapter() != 0;
  // None of these should play unseen behind the loading picture.
  if (first || story) co_await engine::Until([] { return !app::GameLoadingManager::IsLoading(); });
  if (dialog != 0) co_await ShowDialog(dialog);
  // Asked again after the dialogue, so that the chapter shown is the one due now.
  if (const int chapter = GameData::GetShouldShowChapter()) {
    ViewChapter& card = ViewManager::Show<ViewChapter>();
    card.SetInfo(chapter);
    // Holds the HUD back until the card is closed.
    co_await Next(card.afterClose);
  }
  if (first && !story)
    HomeHUD::Instance().Enter(0.5f);
  else
    HomeHUD::Instance().Enter();
  // The guided start asks for the name itself.
  const bool guided = ui::GuidePort::instance->HasTutorial(TUTORIAL_BATTLE_LEVEL_1) &&
                      GameData::GetCurrentTutorial() <= TUTORIAL_BATTLE_LEVEL_1;
  if (!GameData::HaveSetName() && !guided) HomeHUD::Instance().OpenChangeName();
}

// An unknown id is only logged, so the rest of the entry still runs.
engine::Routine<> HomeManager::ShowDialog(int id) {
  if (!ui::GuidePort::instance->HasDialog(id)) {
    engine::Log::Warning("There is no home dialogue {}", id);
    co_return;
  }
  // Shared with the callback, which keeps its own hold on the pair. It starts as {0, 0}, so a hero
  // of 0 afterwards means that nobody joined.
  const auto joined = std::make_shared<std::pair<int, int>>();
  const engine::Callback<int, int> note =
      engine::Unowned([joined](int hero, int pennants) { *joined = {hero, pennants}; });
  co_await engine::Await<>([&](engine::Callback<> finished) {
    ui::GuidePort::instance->PlayDialog({.id = id, .startBlack = true, .heroJoined = note}, finished);
  });
  ui::GuidePort::instance->StopDialog();
  if (joined->first == 0) co_return;
  co_await engine::Await<>(
      [&](engine::Callback<> closed) { ui::HeroPort::instance->ShowNewHero(joined->first, joined->second, closed); });
}

engine::Routine<> HomeManager::LoadingFadeOutEnd() {
  co_await engine::Until([] { return !app::GameLoadingManager::IsLoading(); });
  // Taken only after loading has ended, and held until the coroutine returns, so touches cannot
  // disturb the flight.
  const engine::InputLock lock;
  co_await HomeCameraHandler::Instance().StartHomeCutScene(1.5f);
  // The clouds may have gone with the scene meanwhile.
  if (mCloud) mCloud->Destroy();
}

void HomeManager::OnTapBuilding(const Building& building) {
  using enum Building::Type;
  HomeHUD& hud = HomeHUD::Instance();
  switch (building.kind) {
    case None:
      return;
    case Battle:
      return hud.OnTapMap();
    case MailBox:
      return hud.OnTapMail();
    case TroopsChallenge:
      return hud.OnTapTroopsChallenge();
    case CorpsChallenge:
      return hud.OnTapCorpsChallenge();
    case CrusadeChallenge:
      return hud.OnTapCrusadeChallenge();
    case Arena:
      return hud.OnTapArena();
    case ExploreTreasure:
      return hud.OnTapExploreTreasure();
    case Shop:
      return hud.OnTapShop();
    case Guild:
      return hud.OnTapGuild();
    case Rank:
      // This one is a coroutine, so the HUD has to run it; the others are plain calls.
      return void(hud.Run(hud.OnTapRank()));
    case ArenaTopRank:
      return hud.OnTapArenaTopRank();
    case Mine:
      return hud.OnTapMine();
    case Future:
      // Has no view to open, and names the level set on the building instead.
      return ViewManager::RedMessage(Loc::Str(LOC_BUILDING_UNLOCK, building.unlockLevel));
  }
}

void HomeManager::ShowTooMuchRewards(const ViewRewardHelper::Rewards& rewards) {
  // Copies the player's data at the time of the call, so that each group gets the same state from
  // before, however late it shows.
  Run(ShowInGroups(rewards, GameData::Player.Copy()));
}

// Takes both arguments by value: the coroutine outlives the call, and references would dangle
// after the first pause.
engine::Routine<> HomeManager::ShowInGroups(ViewRewardHelper::Rewards rewards, state::PlayerData before) {
  constexpr size_t GroupSize = 5;
  // 12 rewards show as 5, 5 and 2, with 1.5 seconds between the groups; an empty list shows
  // nothing.
  for (size_t start = 0; start < rewards.size(); start += GroupSize) {
    if (start > 0) co_await engine::Seconds(1.5f);
    ViewRewardHelper::Rewards group;
    group.Set().assign(rewards.begin() + start, rewards.begin() + std::min(start + GroupSize, rewards.size()));
    ViewRewardHelper::ShowRewardPopup(before, group);
  }
}

}  // namespace features
