#include <gmock/gmock.h>

#include "battle/core/battle_object_manager.h"
#include "battle/groups/battle_group_helper.h"
#include "battle/groups/unit_group.h"
#include "battle/rules/battle_config.h"
#include "battle/units/hero.h"
#include "data/tables/Heroes.h"
#include "data/tables/Projectiles.h"
#include "engine/base/settings.h"
#include "engine/device/input.h"
#include "engine/draw/panels.h"
#include "engine/run/script.h"
#include "tests/app/app_test.h"
#include "tools/playground/ai_test_manager.h"
#include "tools/playground/modes/creation_settings.h"
#include "tools/playground/modes/group_actions.h"
#include "tools/playground/picking.h"
#include "ui/camera/camera_handler.h"

namespace tools {

// Writes down which of its hooks are called.
class WitnessMode : public AiTestMode {
 public:
  std::string heard;
  int updates = 0;
  void OnInit() override { heard += "init "; }
  void OnRestart() override { heard += "restart "; }
  void OnDeinit() override { heard += "deinit "; }
  void OnUpdate() override { ++updates; }
  void OnClick(int touch) override { heard += fmt::format("click{} ", touch); }
};
COMPONENT(tools::WitnessMode, tools::AiTestMode)

namespace {

using battle::BattleObjectManager;
using battle::ETeamSide;

class PlaygroundTest : public app::AppTest {
 protected:
  PlaygroundTest() {
    engine::Input::ReleaseAll();
    engine::Engine::Run(engine::Scenes::Load("playground"));
    Beats(4);
  }
  ~PlaygroundTest() override {
    engine::Engine::Reset();
    engine::Panels::Stop();
  }

  static AiTestManager& Manager() { return AiTestManager::Instance(); }
  static void Beats(int count) {
    for (int i = 0; i < count; ++i) engine::Engine::Step(engine::Time::FixedStep);
  }
  static void Open(EAiTestMode kind) {
    Manager().ChangeTestMode(kind);
    Manager().Restart();
    Beats(2);
  }
  static void Play(const std::string& steps) {
    const engine::Script& script = engine::Script::PlayText(steps, "steps");
    for (int i = 0; i < 1000 && !script.Succeeded(); ++i) Beats(1);
    ASSERT_TRUE(script.Succeeded()) << steps;
  }
  static WitnessMode& Witness() {
    WitnessMode& witness = Manager().GetObject().Add<WitnessMode>();
    Manager().mode = &witness;
    return witness;
  }
  static void PlaceAndSelectHero(int rid) {
    Play(
        fmt::format("fill \"Hero Id\" {}\nkey down \"Left Ctrl\"\ntap 0.55,0.6\nkey up \"Left Ctrl\"\nwait 0.4\n"
                    "tap 0.55,0.6\nexpect \"Total Skill Tick\"",
                    rid));
  }
};

TEST_F(PlaygroundTest, SlowMotionAndSpeedDecideHowManyPassesRun) {
  Manager().Restart();
  Manager().speedX = 4;
  Manager().SkipFrame = 7;
  Beats(16);
  EXPECT_EQ(Manager().PassCount, 8);
  Manager().Restart();
  EXPECT_EQ(Manager().speedX, 1);
}

TEST_F(PlaygroundTest, PausedOnlyTheModeAndTheSingleStepGoOn) {
  const WitnessMode& witness = Witness();
  Play("press 4X\nkey Space");
  const int passes = Manager().PassCount;
  const int updates = witness.updates;
  Play("press \"Step One\"");
  EXPECT_EQ(Manager().PassCount, passes + 1);
  EXPECT_GT(witness.updates, updates + 3);
  Play("press Restart\nexpect Paused\nkey Space");
  EXPECT_FALSE(Manager().IsPaused());
}

TEST_F(PlaygroundTest, AModeHearsOfChangesAndClicksButNotOfPressesOnThePanel) {
  const WitnessMode& witness = Witness();
  Manager().modeKind = EAiTestMode::None;
  Play("press ChangeMode\ntap 0.6,0.5\nclick right 0.7,0.5");
  EXPECT_EQ(witness.heard, "deinit restart init click-1 click-2 ");
}

TEST_F(PlaygroundTest, AMapThatCannotBeReadIsShownAndCanBeMended) {
  ExpectError("no map file");
  Manager().TestMapFile.clear();
  Manager().PlayerDataFile.clear();
  Play("press Restart\nexpect \"no map file\"\ntap 0.6,0.5");
  EXPECT_FALSE(Manager().IsInit);
  Play("press Scene\nfill \"Map file\" Map/BattleMap/101\npress Restart");
  EXPECT_TRUE(Manager().IsInit);
}

TEST_F(PlaygroundTest, OnlyTheRightButtonPansAndTheCameraKeepsToItsBounds) {
  ui::CameraHandler& camera = *ui::CameraHandler::Current;
  const engine::Vec3 start = camera.TargetPosition;
  Play("drag 0.5,0.5 0.8,0.5");
  EXPECT_EQ(camera.TargetPosition, start);
  Play("drag right 0.5,0.5 0.8,0.5");
  EXPECT_LT(camera.TargetPosition.z, start.z - 10);
  camera.MoveToOffset(1000, -1000);
  EXPECT_EQ(camera.TargetPosition, engine::Vec3(0, 0, 96));
  for (const auto& [asked, got] : {std::pair(3.0f, 5.0f), std::pair(150.0f, 100.0f)}) {
    camera.ZoomInAndOut(asked, engine::Vec2(500, 300));
    EXPECT_EQ(camera.Distance(), got);
  }
}

TEST_F(PlaygroundTest, SingleUnitsAreMadeKilledAndForgottenAtARestart) {
  const Held<battle::Unit> hero = Manager().CmdCreateHero({100, 40});
  battle::Unit* soldier = Manager().CmdCreateUnit({100, 50});
  ASSERT_TRUE(hero && hero->IsHero() && soldier);
  EXPECT_EQ(Manager().CmdCreateUnit({-5, 50}), nullptr);
  Manager().CmdKillUnit(*soldier);
  EXPECT_TRUE(soldier->IsDead());
  Beats(50);
  Manager().Restart();
  EXPECT_EQ(hero.Get(), nullptr);
}

TEST_F(PlaygroundTest, EveryGroupActionRunsAloneAndBeforeAnEnemy) {
  const auto create = [](core::FVector2 place, ETeamSide side) {
    return battle::BattleGroupHelper::CreateGroup(place, {1, 0}, AiTestUISettings::GetHeroGroupData(), side);
  };
  for (const char* name : GroupActionNames()) {
    SCOPED_TRACE(name);
    for (const bool hasEnemy : {false, true}) {
      Manager().Restart();
      if (hasEnemy) create({85, 48}, ETeamSide::Team2);
      battle::UnitGroup& group = *create({100, 48}, ETeamSide::Team1)->AsUnitGroup();
      group.ChangeAction(CreateGroupAction(name, group));
      for (int i = 0; i < 60; ++i) Manager().StepOne();
      EXPECT_EQ(Manager().PassCount, 60);
    }
  }
}

TEST_F(PlaygroundTest, EveryProjectileCanBeFired) {
  Open(EAiTestMode::ProjectileTestMode);
  for (const auto& [rid, record] : data::ProjectilesCsvData::Data) {
    SCOPED_TRACE(record.Name);
    Play(fmt::format("fill Projectile {}\npress Fire", rid));
    for (int i = 0; i < 75; ++i) Manager().StepOne();
    ASSERT_FALSE(Manager().IsPaused());
  }
}

TEST_F(PlaygroundTest, HeroesCastOnTheBench) {
  Open(EAiTestMode::CastSkillMode);
  for (const auto& [rid, record] : data::HeroesCsvData::Data) {
    if (rid % 4 != 0) continue;  // the skills have their own tests; a sample keeps this one short
    SCOPED_TRACE(record.Name);
    Manager().Restart();
    PlaceAndSelectHero(rid);
    Play("key C");
    for (int i = 0; i < 100; ++i) Manager().StepOne();
    ASSERT_FALSE(Manager().IsPaused());
  }
}

TEST_F(PlaygroundTest, SlowMotionEndsWithItsWindowAndWithARestart) {
  Open(EAiTestMode::CastSkillMode);
  PlaceAndSelectHero(105);
  EXPECT_EQ(engine::Settings::Text("test_cast_skill_mode_hero_id"), "105");
  const battle::Hero& hero = *BattleObjectManager::FindHero(ETeamSide::Team1).at(0);
  Play("fill \"End Slow Tick\" 0\nfill \"Start Slow Tick\" 5");
  EXPECT_GE(hero.CastTicks.EndSlow, 5);
  Play("fill \"End Slow Tick\" 8\nkey C\nexpect \"Slow Animation\"");
  Beats(4 * 8);
  EXPECT_EQ(Manager().SkipFrame, 0);
  Beats(hero.CastTicks.Total);
  Play("key C\nexpect \"Slow Animation\"");
  Manager().Restart();
  EXPECT_EQ(Manager().SkipFrame + Manager().SkipFrameCount, 0);
}

TEST_F(PlaygroundTest, EditedSteeringOutlivesARestart) {
  Play("press Scene\npress Steering\nfill MaxForce 42");
  EXPECT_EQ(battle::BoidConfig::MaxForce, 42);
  Play("press Restart");
  EXPECT_EQ(battle::BoidConfig::MaxForce, 42);
}

TEST_F(PlaygroundTest, UnitsThatAreSentTogetherKeepTheirLayout) {
  Open(EAiTestMode::FlockTestMode);
  Play(
      "fill \"Unit Num\" 2\nfill Radius 12\npress Group1\ntap 0.6,0.4\npress \"Select Unit\"\n"
      "drag 0.01,0.01 0.99,0.99\nexpect \"Selected: 2 units\"");
  const std::vector<battle::Unit*>& units = BattleObjectManager::FindUnit(ETeamSide::All);
  ASSERT_EQ(units.size(), 2u);
  const core::FVector2 apart = units[0]->MapPos() - units[1]->MapPos();
  Play("click right 0.8,0.7\nwait 10");
  EXPECT_LT((units[0]->MapPos() - units[1]->MapPos() - apart).Magnitude().ToFloat(), 2);
  EXPECT_LT(((units[0]->MapPos() + units[1]->MapPos()) / 2 - PointerOnMap()).Magnitude().ToFloat(), 2);
}

}  // namespace
}  // namespace tools
