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
  void OnFinishBattle() override { mFollows = false; }
  void OnDeinitBattle() override { StopMoves(); }
  void Update() override;

  void EndDive();  // stops where the camera is, for another move that needs it alone

 private:
  // During a fight the camera keeps both armies in view as far as it can, and the player's heroes and a boss clear of
  // the interface in any case, until somebody else moves it: the player, or a lesson.
  engine::Routine<> FollowFight(float fromDistance);
  std::vector<BattleCameraHandler::Wish> WishesForFight() const;  // the most important ones last
  void ShowRest();
  BattleCameraHandler::Rest WithBadges(const BattleCameraHandler::Rest& rest) const;  // the nearest that shows them
  void ZoomTo(const BattleCameraHandler::Rest& rest, float seconds);
  void SetRestricted(bool restricted);
  void StopMoves();
  void RemoveClouds();

  engine::Ref<BattleCameraHandler> mCamera;
  engine::Ref<engine::Object> mClouds;
  engine::Tween mDive;
  // These belong to the fight. `mShown` is where the camera is, on its way to the goal.
  bool mFollows = false;
  BattleCameraHandler::Rest mGoal, mShown, mSpeed;  // the speed in units a second
  float mToNextLook = 0;                            // seconds
  // These belong to the skill time.
  engine::Vec3 mZoomCentre;
  std::optional<BattleCameraHandler::Rest> mBefore;  // set until the camera is back there
  engine::Tween mZoom;
};

}  // namespace battlefield
