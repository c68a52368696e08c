#include "app/loading/scene_loading.h"

#include <charconv>

#include "app/game_mgr.h"
#include "app/services/analytics.h"
#include "core/save_store.h"
#include "core/time_clock.h"
#include "data/localisation.h"
#include "data/tables/Loading.h"
#include "data/tables/Localization.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/device/input.h"
#include "engine/scene/scenes.h"
#include "engine/scene/templates.h"
#include "engine/widgets/input_lock.h"
#include "engine/widgets/widget.h"
#include "state/game_data.h"
#include "state/levels/level_data.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/roots.h"
#include "ui/sound/bgm_manager.h"

namespace app {

using core::VellSave;
using data::LoadingCsvData;
using engine::Log;
using engine::Object;
using engine::Routine;
using state::GameData;

namespace {

constexpr float FadeSeconds = 0.2f, ShownAtLeast = 2;  // real seconds from the moment the new scene is asked for
constexpr std::string_view Folder = "UI/Loading/", AnyOverlay = "PAN_Loading", HeroOverlay = "PAN_Loading_4";
constexpr const char* Home = "Home";

void QuietMusic() { ui::BGMManager::Instance().Stop(0, 0.1f); }
void LeaveBattle() { GameLoadingManager::leavingBattle.Raise(); }

constexpr LoadingWorker Home2HomeGameLoadingWorker{};
constexpr LoadingWorker Home2BattleGameLoadingWorker{.BeforeStartLoadingAction = QuietMusic};
constexpr LoadingWorker Battle2HomeGameLoadingWorker{QuietMusic, LeaveBattle};
constexpr LoadingWorker Battle2BattleGameLoadingWorker{.OnStartRunBeforeLoadingAction = LeaveBattle};

// Runs the scene change. It sits on the overlay, so destroying the overlay stops the change.
class GameLoadingContext : public engine::Component {
 public:
  Routine<> StartLoading(std::string sceneName, LoadingWorker worker);

 private:
  bool mTapped = false;  // while the overlay covered everything
};
engine::Ref<GameLoadingContext> sContext;

// Whoever has tapped while he waited may still be at it, and would press a button that he has hardly seen.
Routine<> RestFingers() {
  const engine::InputLock lock;
  co_await engine::RealSeconds(0.7f);
}

void Do(void (*action)()) {
  if (action) engine::Guard("scene change", action);
}

// Battles set themselves up here, and may find their data broken.
void InitialiseScene() {
  if (const Object* initializer = engine::Scenes::Find("SceneInitializer"))
    for (const auto& component : initializer->Components())
      engine::Type::Call(*component, "CallOnlyOnceWhenSceneLoaded");
}

// Tells the player why a scene has failed: one that could not be built lacks a file, and one that was built has data
// with which it cannot be set up.
void TellBroken(const std::string& sceneName, bool isBuilt) {
  using namespace data::ERId;
  const auto goBack = sceneName == Home ? GameMgr::RestartGame : GameLoadingManager::LoadHomeAtBattle;
  ui::SystemMsgBox::Force(data::Loc::Str(isBuilt ? LOC_DATA_ABNORMAL : LOC_GAME_FILES_DAMAGED), data::Loc::Str(LOC_OK),
                          goBack);
}

Routine<> GameLoadingContext::StartLoading(std::string sceneName, LoadingWorker worker) {
  engine::Widget& cover = *Get<engine::Widget>();
  Do(worker.BeforeStartLoadingAction);
  engine::InputLock lock;  // the cover takes no touches while it is clear
  co_await FadeTo(cover, cover.alpha, FadeSeconds).From(0);
  lock.Release();
  engine::Input::pressed.Add(this, [this](const engine::Touch&) { mTapped = true; });
  Do(worker.OnStartRunBeforeLoadingAction);
  if (worker.RunBeforeLoadingAction) co_await worker.RunBeforeLoadingAction();

  const engine::RoutineRef left = Run(engine::Scenes::Load("Loading"));
  co_await left;
  const double begun = engine::Time::realNow;
  const engine::RoutineRef entered = Run(engine::Scenes::Load(sceneName));
  co_await entered;
  co_await engine::RealSeconds(std::max(0.0f, ShownAtLeast - float(engine::Time::realNow - begun)));
  const bool ready = entered.Completed() && engine::Guard("scene " + sceneName, InitialiseScene);
  if (ready && worker.RunAfterLoadingAction) co_await worker.RunAfterLoadingAction();

  co_await FadeTo(cover, 0, FadeSeconds);
  if (mTapped) GameMgr::Instance().Run(RestFingers());
  GetObject().DestroyNow();
  if (!ready) {
    TellBroken(sceneName, entered.Completed());
    co_return;
  }
  Do(worker.OnStartRunAfterLoadingAction);
  AnalyticsMgr::MissionDone(AnalyticsMissionType::GameLoading);
}

// The facts that the rows of the Loading table test.
struct Moment {
  explicit Moment(std::string_view from) : from(from), days(GameData::DayOfTargets() - 1) {
    if (const auto level = GameData::GetNewestLevel(false)) newestLevel = level->Id;
  }
  std::string_view from;
  int days;             // since the player's first seven days began
  int newestLevel = 0;  // on the map; 0: none yet
};

// A trigger of that kind lets its row be shown so many times a day. The count is saved under the trigger's name.
bool IsDailyLimit(std::string_view kind) { return kind.find("DailyTiggerTimesLimit") != kind.npos; }
core::VellSaveObject& Counts() { return VellSave::GetSaveObj(VellSave::GAME_SAVE); }

// Each count is stored with the day from which on it is out of date.
void BeginDay(int days) {
  bool changed = false;
  for (const auto& [id, row] : LoadingCsvData::Data) {
    for (const std::string& kind : row.TiggerType) {
      const std::string day = "Loading" + kind + "Day";
      if (!IsDailyLimit(kind) || (Counts().HasKey(kind) && days < Counts().GetInt(day))) continue;
      Counts().SetInt(kind, 0);
      Counts().SetInt(day, days + 1);
      changed = true;
    }
  }
  if (changed) VellSave::Save(VellSave::GAME_SAVE);
}

// A trigger's range may be a single number.
bool Holds(const std::string& kind, const std::vector<int>& p, const Moment& now) {
  if (kind == "Login") return now.from == "landing";
  if (kind == "Level") return !GameData::IsLoaded() || GameData::Player.Level == p.at(0);
  if (kind == "Day") return now.days + 1 >= p.at(0) && now.days < p.back();
  if (kind == "MapLevelNext") return now.from == "battle" && now.newestLevel == p.at(0);
  if (kind == "MapLevelEnter") return now.from == "home" && now.newestLevel == p.at(0);
  if (kind == "VipLevel") return GameData::Player.VIP >= p.at(0) && GameData::Player.VIP <= p.back();
  if (IsDailyLimit(kind)) return Counts().GetInt(kind) < p.at(0);
  return true;
}

bool CheckType(const data::LoadingRecord& row, const Moment& now) {
  for (size_t i = 0; i < row.TiggerType.size(); ++i)
    if (!Holds(row.TiggerType[i], row.TiggerParam.at(i), now)) return false;
  return true;
}

// Picks a picture of a row by its chances in percent; none when they add up to less than the random draw.
std::optional<size_t> Draw(const std::vector<int>& chances) {
  int draw = engine::Random::Int(0, 100);
  for (size_t i = 0; i < chances.size(); ++i) {
    if (chances[i] >= draw) return i;
    draw -= chances[i];
  }
  return {};
}

// Of a row's daily limits the last one counts, and only for the picture that stands beside it.
void CountDailyLimit(const data::LoadingRecord& row, size_t picture) {
  const auto last = std::find_if(row.TiggerType.rbegin(), row.TiggerType.rend(), IsDailyLimit);
  if (last == row.TiggerType.rend() || size_t(row.TiggerType.rend() - last) != picture + 1) return;
  Counts().SetInt(*last, Counts().GetInt(*last) + 1);
  VellSave::Save(VellSave::GAME_SAVE);
}

// An overlay's own name, or the id of the hero whom the hero overlay shows.
std::string GetRealLoadingPrefeb(const std::string& picture) {
  GameLoadingManager::HeroId = 0;
  if (picture.find(AnyOverlay) != picture.npos) return fmt::format("{}{}", Folder, picture);
  std::from_chars(picture.data(), picture.data() + picture.size(), GameLoadingManager::HeroId);
  return fmt::format("{}{}", Folder, HeroOverlay);
}

}  // namespace

const LoadingWorker LoadingGameLoadingWorker{};
const LoadingWorker Landing2HomeGameLoadingWorker{};

std::string GameLoadingManager::LoadLoading(std::string_view fromScene) {
  const Moment now(fromScene);
  BeginDay(now.days);
  for (const auto& [id, row] : LoadingCsvData::Data) {
    if (!CheckType(row, now)) continue;
    const std::optional<size_t> picture = Draw(row.Weight);
    if (!picture) continue;
    CountDailyLimit(row, *picture);
    return GetRealLoadingPrefeb(row.LoadingPic.at(*picture));
  }
  return {};
}

void GameLoadingManager::StartLoading(std::string_view fromScene, const std::string& sceneName,
                                      const LoadingWorker& worker) {
  if (IsLoading()) {
    Log::Error("Can not start loading, there has a worker is loading another scene currently.");
    return;
  }
  std::string path;
  engine::Guard("loading overlay", [&] { path = LoadLoading(fromScene); });
  Object* overlay = nullptr;
  if (!path.empty())
    engine::Guard("loading overlay", [&] { overlay = &engine::Templates::Make(path, &ui::Roots::Overlay()); });
  if (!overlay) {
    Log::Error("can not find loading overlay prefab");
    overlay = &Object::Make("", &ui::Roots::Overlay());
  }
  overlay->name = "LoadingWorker";
  if (!overlay->Get<engine::Widget>()) overlay->Add<engine::Widget>();
  sContext = &overlay->Add<GameLoadingContext>();
  sContext->Run(sContext->StartLoading(sceneName, worker));
}

void GameLoadingManager::LoadHomeAtHome() { StartLoading("home", Home, Home2HomeGameLoadingWorker); }
void GameLoadingManager::LoadHomeAtBattle() { StartLoading("battle", Home, Battle2HomeGameLoadingWorker); }
void GameLoadingManager::LoadBattleAtHome(const std::string& battleScene) {
  StartLoading("home", battleScene, Home2BattleGameLoadingWorker);
}
void GameLoadingManager::LoadBattleAtBattle(const std::string& battleScene) {
  StartLoading("battle", battleScene, Battle2BattleGameLoadingWorker);
}

bool GameLoadingManager::IsLoading() { return bool(sContext); }

void GameLoadingManager::Stop() {
  if (sContext) sContext->GetObject().DestroyNow();
}

}  // namespace app
