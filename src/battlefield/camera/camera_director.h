// Moves the battle's camera from stage to stage: the dive through the clouds into the preparation, the rise over the
// field when the fight begins, and the lean towards a hero who casts. It sits beside the BattleCameraHandler.
#pragma once
#include "battlefield/camera/battle_camera_handler.h"
#include "battlefield/flow/battle_part.h"

namespace battlefield {

class CameraDirector : public engine::Component, public BattlePart {
 public:
  void Created() override;

  void OnInitMap() override;
  void OnInitBattle() override;
  void OnBattlePreparationStart() override;
  void OnStartPlayCutScene() override;
  void OnEndPlayCutScene() override;
  void OnStartBattle() override;
  void OnPlayerCastSkill(battle::Unit& hero) override;
  void OnStartSkillTime() override;
  void OnEndSkillTime() override;
  void OnDeinitBattle() override { StopMoves(); }

  void EndDive();  // stops where the camera is, for another move that needs it alone

 private:
  // The opening of a fight. The camera follows the army once when it has marched, unless the player has moved it.
  engine::Routine<> FlyOverArmy(float fromDistance, float toDistance, float seconds);
  void FollowArmy();
  void SettleOverArmy(float seconds, float distance, engine::Ease ease);
  // Where the camera shows the player's groups and a boss clear of the interface: at this distance, or farther off.
  BattleCameraHandler::Rest RestOverArmy(float distance) const;
  void SetRestricted(bool restricted);
  void StopMoves();
  void RemoveClouds();

  engine::Ref<BattleCameraHandler> mCamera;
  engine::Ref<engine::Object> mClouds;
  engine::Tween mDive, mSettling;
  BattleCameraHandler::Rest mSettled{};  // where the camera is, unless somebody has moved it since
  // These belong to the skill time.
  core::FVector2 mZoomCentre;
  std::optional<engine::Vec3> mTargetToRestore;
  std::optional<float> mDistanceBefore;  // set until the camera is back there
  engine::Tween mZoom;
};

}  // namespace battlefield
