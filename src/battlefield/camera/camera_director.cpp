#include "battlefield/camera/camera_director.h"

#include "battle/map/map_helper.h"
#include "battle/rules/battle_config.h"
#include "battle/setup/map_data.h"
#include "battle/units/unit.h"
#include "battlefield/flow/battle_manager.h"
#include "engine/scene/templates.h"
#include "ui/camera/camera_clouds.h"

namespace battlefield {

using battle::BattleConfig;
using engine::Ease;
using engine::Vec3;

COMPONENT(battlefield::CameraDirector, engine::Component)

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
    OpenReplay();
  else
    RiseOverField();
}

void CameraDirector::RiseOverField() {
  const Vec3 target = mCamera->InitTargetPosition();
  const auto settle = [this, target] {
    const float pitch = battle::BattleRun::Data().BossBattle ? 40 : 55;
    mCamera->Glide({.target = target, .distance = 180, .pitch = pitch}, 1, Ease::OutQuart);
  };
  mCamera->SetDistance(BattleConfig::MaxBattleCameraDistance - 100);
  mCamera->Apply();
  const float distance = BattleConfig::MaxBattleCameraDistance - 50;
  mCamera->Glide({.target = target, .distance = distance, .pitch = 40}, 1.6f, Ease::OutSine).OnDone({this, settle});
}

void CameraDirector::OpenReplay() {
  mCamera->TargetPosition.x += 20;
  const float distance = mCamera->Distance() - 20;
  mCamera->Glide({.target = mCamera->InitTargetPosition(), .distance = distance, .pitch = 55}, 2, Ease::OutQuart);
}

void CameraDirector::OnPlayerCastSkill(battle::Unit& hero) {
  // This skill falls on the ground ahead of its caster, so the camera leans there and returns afterwards.
  constexpr int SkillSeenAhead = 1001;
  mZoomCentre = hero.MapPos();
  if (hero.SkillType == SkillSeenAhead) mZoomCentre -= core::FVector2(20, 20);
  if (hero.SkillType == SkillSeenAhead || mTargetToRestore) mTargetToRestore = mCamera->TargetPosition;
}

// In an automatic battle the next cast may come while the camera is still on its way back. It returns to the distance
// before the first of them, or each such cast would leave it nearer.
void CameraDirector::OnStartSkillTime() {
  mZoom.Kill();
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
  mCamera->IsDisable = false;
  mTargetToRestore.reset();
  mDistanceBefore.reset();
  RemoveClouds();
}

void CameraDirector::RemoveClouds() {
  if (mClouds) mClouds->Destroy();
}

}  // namespace battlefield
