/*
 * Runs battles from the preparation into the fight and checks what the camera does on the way: the
 * opening dive, the rise before the fight, the lean towards a caster and the pause during a
 * cutscene. Time advances in steps of 0.04 s, and Until bridges the stretches whose length depends
 * on the battle. Values taken before an event are compared with those after it.
 */
#include "battle/map/map_helper.h"
#include "battle/rules/battle_config.h"
#include "battle/run/skill_time.h"
#include "battle/setup/map_data.h"
#include "battlefield/camera/battle_camera_handler.h"
#include "battlefield/stage.h"
#include "data/tables/Cutscene.h"
#include "engine/draw/camera.h"
#include "engine/run/sequencer.h"
#include "tests/battlefield/battle_test.h"

namespace battlefield {

class CameraDirectorTest : public BattleTest {
 protected:
  static BattleCameraHandler& Camera() { return *BattleCameraHandler::Find(); }
  static engine::Sequencer* Cutscene() { return engine::Scenes::FindFirst<engine::Sequencer>(); }
  // Waits for the field first, because it is also called right after a restart. A failed ASSERT
  // here leaves only this method, and the calling test goes on.
  void StartIntoCutscene() {
    AwaitField();
    Manager().StartBattle();
    ASSERT_TRUE(Until([] { return Manager().IsPlayingCutscene(); }));
  }
};

TEST_F(CameraDirectorTest, ThePreparationShowsEveryCellWhole) {
  OpenOffline();
  Steps(2);
  const engine::Camera& camera = *engine::Camera::Main();
  for (const auto& cell : battle::BattleRun::Data().battlePrepareGrid.Cells) {
    const engine::Vec3 centre = battle::MapHelper::MapToWorld(cell.range.CenterPosition());
    for (const engine::Vec3 corner : {engine::Vec3(7, 0, 7), {7, 0, -7}, {-7, 0, 7}, {-7, 0, -7}}) {
      const engine::Vec2 seen(camera.WorldToScreen(centre + corner));
      // Clamping to the picture moves a point that lies outside and leaves one inside alone.
      // Equality therefore means that this corner, 7 units from the centre along both axes, is
      // visible.
      EXPECT_EQ(glm::clamp(seen, engine::Vec2(0), engine::Vec2(camera.PictureSize())), seen) << "cell " << cell.id;
    }
  }
}

TEST_F(CameraDirectorTest, DivesThroughTheCloudsAndRisesOverTheFight) {
  // The scene is started by hand because Open returns only once the field is ready, too late to be
  // sure of the first 0.08 s of the dive.
  OpenScene().initData = Offline();
  Manager().StartInit();
  Steps(2);
  EXPECT_EQ(Camera().Distance(), battle::BattleConfig::BattlePreparationStartCameraDistance);
  EXPECT_TRUE(engine::Scenes::FindTag("Cloud"));
  Steps(40);
  EXPECT_EQ(Camera().Distance(), battle::BattleConfig::DefaultCameraDistance);
  EXPECT_EQ(Camera().TargetPosition, Camera().InitTargetPosition() + engine::Vec3(11, 0, 0));
  EXPECT_FALSE(engine::Scenes::FindTag("Cloud"));

  Manager().StartBattle();
  ASSERT_TRUE(Until([] { return State() == EBattleState::PreBattle; }));
  Steps(2);
  const float opening = Camera().Distance();
  ASSERT_TRUE(Until([] { return State() == EBattleState::Battle; }));
  EXPECT_GT(Camera().Distance(), opening + 20);

  Manager().PauseGameAi();
  const engine::Vec3 rest = Camera().GetObject().WorldPosition();
  battle::Show(battle::cue::Camera{battle::cue::CameraJolt::Punch});
  Steps(3);
  EXPECT_GT(glm::distance(Camera().GetObject().WorldPosition(), rest), 1);
}

TEST_F(CameraDirectorTest, LeansTowardsACasterAndComesBack) {
  OpenOffline();
  StartFight();
  Steps(180);
  Manager().SetAutomaticBattle(true);
  engine::Vec3 target;
  float distance = 0;
  ASSERT_TRUE(Until([&] {
    // The skill is checked before the assignments, so target and distance keep their values from
    // just before the camera leaned.
    if (battle::SkillTime::IsRunning()) return true;
    target = Camera().TargetPosition;
    distance = Camera().Distance();
    return false;
  }));
  Steps(9);
  EXPECT_NEAR(Camera().Distance() / distance, 0.95, 0.01);
  ASSERT_TRUE(Until([] { return Camera().useRestrictionDistance; }));
  EXPECT_NEAR(Camera().Distance(), distance, 1);
  EXPECT_LT(glm::distance(Camera().TargetPosition, target), 1.5f);
}

TEST_F(CameraDirectorTest, ACutsceneHoldsTheBattleAndARestartBreaksItOff) {
  battle::BattleInitData input = Offline("Map/BattleMap/110");
  input.StartBattleCutsceneId = data::ERId::CUTSCENE_DRAGON_APPEARANCE;
  Open(input, "battle_Boss");
  const float fieldOfView = Camera().targetCamera->fieldOfView;
  StartIntoCutscene();
  Steps(25);
  EXPECT_TRUE(Camera().IsDisable);
  EXPECT_FALSE(Stage::Instance().Units->Active());

  Manager().Restart();
  EXPECT_FALSE(Camera().IsDisable);
  EXPECT_TRUE(Stage::Instance().Units->Active());

  StartIntoCutscene();
  // The first run had already lasted a second, so a time below 0.5 s shows that the cutscene began
  // anew.
  EXPECT_LT(Cutscene()->RunningTime(), 0.5);
  Steps(80);
  EXPECT_EQ(State(), EBattleState::Preparation);
  Tap("buttonSkip");
  ASSERT_TRUE(Until([] { return State() == EBattleState::Battle; }));
  EXPECT_FALSE(Camera().IsDisable);
  EXPECT_EQ(Camera().targetCamera->fieldOfView, fieldOfView);
  EXPECT_TRUE(Stage::Instance().Units->Active());
}

}  // namespace battlefield
