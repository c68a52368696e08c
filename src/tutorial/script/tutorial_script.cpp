#include "tutorial/script/tutorial_script.h"

#include "app/game_mgr.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/draw/collider.h"
#include "features/guild/main/guild_errors.h"
#include "features/home/camera/home_camera_handler.h"
#include "features/home/camera/home_config.h"
#include "features/home/home_manager.h"
#include "features/quests/board/main_quest_tip.h"
#include "features/worldmap/map/view_map.h"
#include "net/errors.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/camera/camera_handler.h"
#include "ui/input/player_input_handler.h"
#include "ui/ui_helper.h"

namespace tutorial {

using engine::InputLock;
using engine::Routine;
using features::Building;
using features::HomeHUD;
using ui::CameraHandler;

COMPONENT(tutorial::TutorialScript, engine::Component, (), (Show))

static engine::Vec3 MiddleOf(const Building& building) { return building.Get<engine::BoxCollider>()->Centre(); }

static void SetBaseFree(bool free) {
  using Kind = ui::EInputOperatorHandlerKind;
  ui::PlayerInputHandler::Instance().ChangeHandler(free ? Kind::Home : Kind::None);
  CameraHandler::Current->useRestrictionDistance = free;
  CameraHandler::Current->SetUseRestrictionArea(free);
}

void TutorialScript::Created() {
  overlay = Get<Tutorial>();
  app::GameMgr::restarting.Add(this, &TutorialScript::End);  // a call that a restart drops is no failure of the script
  features::guild::forcedOut.Add(this, [this] {
    mHasLocalChanges = false;  // the forced exit clears what the client holds of the guild
    Abort("the player has left his guild");
  });
}

// A lesson that ends at a building opens its screen, and another lesson may follow. The player then finds the whole
// base before him, and all ways on.
static Routine<> WidenView() {
  co_await engine::Frames(2);
  co_await engine::Until([] {
    return ui::PlayerInputHandler::Instance().isActive && !InputLock::Locked() && !Tutorial::IsExist() &&
           ui::ViewManager::GetAllViews().empty();
  });
  co_await features::HomeCameraHandler::Instance().StartHomeCutScene(1);
}

// This also runs while the scene unloads or the program ends, when there is nothing left to give back.
void TutorialScript::Destroyed() {
  const bool isHome = features::HomeManager::IsExist() && ui::PlayerInputHandler::IsExist();
  if (!mHoldsBase || !CameraHandler::Current || !isHome) return;
  SetBaseFree(true);
  if (mHasFlown) mWidening = CameraHandler::Current->Run(WidenView());
}

// NOLINTNEXTLINE(bugprone-virtual-near-miss): not the hook Shown()
void TutorialScript::Show() { Run(WalkOrAbort()); }

Routine<> TutorialScript::WalkOrAbort() {
  try {
    co_await Walk();
    End();
  } catch (const CannotGoOn& reason) {
    Abort(reason.what());
  } catch (const std::exception& fault) {
    engine::Log::Error("{}: {}", engine::ClassName(typeid(*this)), fault.what());
    Abort(fault.what());
  }
}

void TutorialScript::End() {
  if (Stands()) GetObject().DestroyNow();
}

void TutorialScript::Abort(std::string_view why) {
  using namespace data::ERId;
  if (!Stands()) return;
  const std::string name = engine::ClassName(typeid(*this));
  engine::Log::Warning("{} is passed over: {}", name, why);
  Registry::PassOver(name, mLacksAnswer ? Registry::Until::NextLogin : Registry::Until::ProgramEnds);
  OnAbort();
  End();
  if (mHasLocalChanges)
    ui::SystemMsgBox::Force(data::Loc::Str(LOC_OUT_OF_SYNC), data::Loc::Str(LOC_RESTART_GAME),
                            [] { app::GameMgr::RestartGame(); });
  if (HomeHUD* hud = HomeHUD::Find()) {
    hud->CheckAvailableButtons();  // one that the script was to reveal
    hud->Run(hud->DelayShowTutorial());
  }
}

HomeHUD& TutorialScript::Hud() { return HomeHUD::Instance(); }

features::WidgetMapMainQuestTips& TutorialScript::QuestTip() {
  return Found(dynamic_cast<features::WidgetMapMainQuestTips*>(Hud().widgetMapMainQuestTips.Get()), "the quest's tip");
}

void TutorialScript::Need(bool holds, std::string_view what) {
  if (!holds) throw CannotGoOn(fmt::format("it needs {}", what));
}

Routine<> TutorialScript::WaitFor(std::function<bool()> test, std::string what, float patience) {
  while (!test()) {
    Need(patience > 0 && !ui::SystemMsgBox::IsExist(), what);
    co_await engine::Frames(1);
    if (!InputLock::Locked()) patience -= engine::Time::delta;
  }
}

// A view that has just been made starts its tween, and takes its lock, in the next frame.
Routine<> TutorialScript::Rest() {
  co_await engine::Frames(2);
  co_await engine::Until([] { return !InputLock::Locked(); });
}

Routine<> TutorialScript::Tap(engine::Component& widget, Vec2 box, ArrowDir dir) {
  return TapShown(&widget.GetObject(), box, dir);
}

Routine<> TutorialScript::TapShown(engine::Ref<engine::Object> target, Vec2 box, ArrowDir dir) {
  co_await WaitFor([target] { return target && target->Active(); }, target->Path());
  co_await overlay->Tap(*target, box, dir);
}

Routine<> TutorialScript::TapAnywhere() { return overlay->Click(GetObject(), {2000, 2000}); }

Routine<> TutorialScript::SayOfQuestTip(int dialogId) {
  const engine::Object& tip = QuestTip().buttonTips->GetObject();
  const engine::Vec4 end(tip.Size().x / 2, 0, 0, 1);
  overlay->ShowDialog(dialogId);
  overlay->KeepClearOf({tip.WorldPosition(), engine::Vec3(tip.World() * end)});
  co_await overlay->DialogCloses();
}

Routine<> TutorialScript::TapQuestTip() { return Tap(*QuestTip().buttonTips, {210, 88}, ArrowDir::Left); }

Routine<> TutorialScript::RevealButton(engine::Ref<engine::Button> button) {
  co_await engine::Await<>([&](engine::Callback<> grown) { Hud().ShowButton(*button, std::move(grown)); });
}

Routine<> TutorialScript::Dismiss(engine::Ref<ui::View> view) {
  co_await TapAnywhere();
  if (view) view->Close();
  co_await WaitFor([view] { return !view; }, "the view to go");
}

Routine<> TutorialScript::CloseView(engine::Ref<ui::View> view, Vec2 box) {
  co_await Tap(*Found(view, "the view to close").buttonClose, box);
  view->Close();
  co_await WaitFor([view] { return !view; }, "the view to go");
}

Routine<> TutorialScript::LeaveMap() {
  if (auto* map = OpenView<features::ViewMap>()) co_await CloseView(map, {120, 120});
}

Routine<engine::Ref<features::WidgetLevelNode>> TutorialScript::FindLevel(engine::Ref<features::ViewMap> map,
                                                                          int levelId) {
  const int chapter = state::GameData::GetMapId(levelId);
  if (chapter != map->MapId()) map->UpdateInfo(chapter, data::MapLevelCsvData::EliteLevel(levelId));
  co_await WaitFor([=] { return !InputLock::Locked() && map->FindLevelNode(levelId); }, "its level on the map");
  co_return map->FindLevelNode(levelId);
}

void TutorialScript::HoldBase() {
  mHoldsBase = true;
  SetBaseFree(false);
}

Building& TutorialScript::BuildingOf(Building::Type type) {
  return Found(features::HomeManager::Instance().GetBuilding(type), "its building");
}

Routine<Spot> TutorialScript::FlyTo(Building::Type type, float distance) {
  co_await Rest();  // the flight through the clouds turns the camera's limits on at its end
  mWidening.Stop();
  CameraHandler::Current->StopMoves();
  HoldBase();
  mHasFlown = true;
  // The camera looks through the building's middle. Aimed at its foot, it would push a tall one's name off the screen.
  const Vec3 middle = MiddleOf(BuildingOf(type));
  const Vec3 view = CameraHandler::Current->GetObject().WorldRotation() * Vec3(0, 0, 1);
  const float toGround = middle.y / -view.y;
  if (distance <= 0) distance = features::HomeConfig::MinCameraDistance;
  co_await CameraHandler::Current->Glide({.target = middle + view * toGround, .distance = distance + toGround}, 1,
                                         engine::Ease::OutCubic);
  co_await engine::Seconds(0.2f);
  co_return SpotOf(BuildingOf(type));
}

Spot TutorialScript::SpotOf(const Building& building) {
  const auto place = [seen = engine::Ref(&building)]() -> std::optional<Vec3> {
    if (!seen || !CameraHandler::Current) return {};
    const engine::Camera& camera = *CameraHandler::Current->targetCamera;
    return Vec3(Vec2(ui::UIHelper::ConvertWorldPositionToUICameraWorldPosition(camera, MiddleOf(*seen))), 0);
  };
  return {building.GetObject().Path(), place, &building.GetObject()};
}

Routine<> TutorialScript::TapBuilding(Spot centre, Vec2 box) {
  overlay->HideArrow();
  Run(LockInputFor(0.2f));
  co_await overlay->Tap(std::move(centre), box);
}

Routine<> TutorialScript::LockInputFor(float seconds) {
  const InputLock lock;
  co_await engine::Seconds(seconds);
}

Routine<state::Answer<Completion>> TutorialScript::Report(Completion::request request) {
  request.tutorialId = Registry::IdOf(engine::ClassName(typeid(*this)));
  auto answer = co_await ReportTutorial(std::move(request));
  // These two errors have their own way out, which brings the true state too.
  const int64_t code = answer.ErrorCode();
  if (answer || code == net::GUILD_TEAM_NOT_OPEN || code == net::PLAYER_KICKOFF) mHasLocalChanges = false;
  mLacksAnswer = !answer && !answer.error;
  Need(bool(answer), "the server to accept its report");
  co_return answer;
}

}  // namespace tutorial
