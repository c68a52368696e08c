#include "battlefield/camera/camera_director.h"

#include "battle/bosses/boss.h"
#include "battle/core/battle_object_manager.h"
#include "battle/map/map_helper.h"
#include "battle/rules/battle_config.h"
#include "battle/units/unit.h"
#include "battlefield/figures/vis_object.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "battlefield/hud/fight/battle_start_hud.h"
#include "data/tables/Skill.h"
#include "engine/scene/templates.h"
#include "ui/camera/camera_clouds.h"

namespace battlefield {

using battle::BattleConfig;
using engine::Ease;
using engine::Vec3;

COMPONENT(battlefield::CameraDirector, engine::Component)

void CameraDirector::Created() {
  mCamera = Get<BattleCameraHandler>();
  mCamera->OnCameraMoveEvent.Add(this, [this] { mSettling.Kill(); });
}

void CameraDirector::OnInitMap() {
  const Vec3 centre(battle::MapHelper::MapWidth() / 2, 0, battle::MapHelper::MapHeight() / 2);
  mCamera->IsDisable = false;
  mCamera->Init(centre, BattleConfig::DefaultCameraDistance, 41, -128);
}

void CameraDirector::OnInitBattle() {
  mCamera->useDynamicY = false;
  SetRestricted(true);
}

void CameraDirector::OnBattlePreparationStart() {
  mCamera->Init();
  mCamera->SetDistance(BattleConfig::BattlePreparationStartCameraDistance);
  mCamera->Apply();

  auto& clouds = engine::Templates::Make<ui::CameraCloudManager>("BattleMap/CameraCloud");
  clouds.UpdatePositionByCamera();
  mClouds = &clouds.GetObject();

  mDive = mCamera
              ->Glide({.target = mCamera->PreparationTarget(),
                       .distance = BattleConfig::DefaultCameraDistance,
                       .pitch = mCamera->InitPitch},
                      BattleManager::PreparationFlightSeconds, Ease::OutQuart)
              .Delay(BattleManager::PreparationFlightDelay)
              .OnDone({this, &CameraDirector::RemoveClouds});
}

void CameraDirector::EndDive() {
  mDive.Kill();
  RemoveClouds();
}

void CameraDirector::OnStartPlayCutScene() {
  StopMoves();
  mCamera->OnStartPlayCutSceneCallback();
}

void CameraDirector::OnEndPlayCutScene() { mCamera->OnEndPlayCutSceneCallback(); }

void CameraDirector::OnStartBattle() {
  StopMoves();
  mCamera->Init();
  mCamera->useDynamicY = true;
  if (battle::BattleRun::IsReplay())
    Run(FlyOverArmy(BattleConfig::DefaultCameraDistance, BattleConfig::DefaultCameraDistance - 20, 2));
  else
    Run(FlyOverArmy(BattleConfig::MaxBattleCameraDistance - 100, 180, 2.6f));
}

engine::Routine<> CameraDirector::FlyOverArmy(float fromDistance, float toDistance, float seconds) {
  constexpr float MarchSeconds = 2;
  co_await engine::Frames(1);  // the interface has its places then, and the screen is still dark
  const auto start = RestOverArmy(fromDistance);
  mCamera->TargetPosition = start.target;
  mCamera->SetDistance(start.distance);
  mCamera->UpdateRestrictionArea();  // or the player's first drag would pull the camera back
  SettleOverArmy(seconds, toDistance, Ease::OutQuart);
  After(seconds + MarchSeconds, {this, &CameraDirector::FollowArmy});
}

// The player, or a lesson, may have moved the camera since.
void CameraDirector::FollowArmy() {
  if (mDistanceBefore) return After(1, {this, &CameraDirector::FollowArmy});
  const bool isMoved = glm::distance(mCamera->TargetPosition, mSettled.target) >= 1 ||
                       std::abs(mCamera->Distance() - mSettled.distance) >= 1;
  if (!isMoved) SettleOverArmy(2.5f, 180, Ease::InOutSine);
}

BattleCameraHandler::Rest CameraDirector::RestOverArmy(float distance) const {
  constexpr float HeroBar = 4, BossBar = 8;  // world units above the figure, with the warning of a boss
  std::vector<Vec3> places;
  for (const battle::Unit* unit : battle::BattleObjectManager::FindUnit(battle::ETeamSide::All)) {
    const bool isBoss = dynamic_cast<const battle::Boss*>(unit) != nullptr;
    const VisObject* view = VisObject::Of(unit);
    if (!view || (unit->Side != battle::Side::Player && !isBoss)) continue;
    places.push_back(view->WorldPosition());
    places.push_back(view->WorldPosition() + Vec3(0, view->Height() + (isBoss ? BossBar : HeroBar), 0));
  }
  return mCamera->RestThatShows(places, BattleGUIManager::Instance().battleHud->FreeField(), distance);
}

void CameraDirector::SettleOverArmy(float seconds, float distance, Ease ease) {
  mSettled = RestOverArmy(distance);
  mSettling = mCamera->Glide({.target = mSettled.target, .distance = mSettled.distance, .pitch = mSettled.pitch},
                             seconds, ease);
}

void CameraDirector::OnPlayerCastSkill(battle::Unit& hero) {
  // This skill falls on the ground ahead of its caster, so the camera leans there and returns afterwards.
  mZoomCentre = hero.MapPos();
  const bool fallsAhead = hero.SkillType == data::ERId::SKILL_THUNDER_STRIKE_TUTORIAL;
  if (fallsAhead) mZoomCentre -= core::FVector2(20, 20);
  if (fallsAhead || mTargetToRestore) mTargetToRestore = mCamera->TargetPosition;
}

// In an automatic battle the next cast may come while the camera is still on its way back. It returns to the distance
// before the first of them, or each such cast would leave it nearer.
void CameraDirector::OnStartSkillTime() {
  mZoom.Kill();
  if (mSettling.Playing()) {
    mSettling.Kill();
    mSettled = {.target = mCamera->TargetPosition, .distance = mCamera->Distance()};
    CancelCalls();
    After(1, {this, &CameraDirector::FollowArmy});
  }
  mDistanceBefore = mDistanceBefore.value_or(mCamera->Distance());
  SetRestricted(false);
  const float nearer = *mDistanceBefore * (1 - BattleConfig::SkillTimeZoomInPercentage);
  mZoom = mCamera->StartZoomIn(BattleManager::SkillZoomSeconds, nearer, mZoomCentre);
}

void CameraDirector::OnEndSkillTime() {
  if (!mDistanceBefore) return;
  const auto back = [this] {
    if (mTargetToRestore) mCamera->TargetPosition = *mTargetToRestore;
    mTargetToRestore.reset();
    mDistanceBefore.reset();
    SetRestricted(true);
  };
  mZoom.Kill();
  mZoom = mCamera->StartZoomIn(BattleManager::SkillZoomSeconds, *mDistanceBefore, mZoomCentre, {this, back});
}

void CameraDirector::SetRestricted(bool restricted) {
  mCamera->useRestrictionDistance = restricted;
  mCamera->SetUseRestrictionArea(restricted);
}

void CameraDirector::StopMoves() {
  mCamera->StopMoves();
  StopRoutines();
  CancelCalls();
  mCamera->IsDisable = false;
  mTargetToRestore.reset();
  mDistanceBefore.reset();
  RemoveClouds();
}

void CameraDirector::RemoveClouds() {
  if (mClouds) mClouds->Destroy();
}

}  // namespace battlefield
