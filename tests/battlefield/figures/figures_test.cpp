/*
 * Checks how the views of units, heroes, bosses and towers follow a battle on a bare stage. A test
 * changes a battle object or shows a cue, lets time pass, and then reads the clip, speed, colour
 * and direction of the figure that VisUnit::Of or VisObject::Of finds for it. Wait and Step move
 * only the views, while Play also runs the battle. Some checks read the cues that the field has
 * recorded instead, since this stage has no effects to look at.
 */
#include <set>

#include "battle/map/map_helper.h"
#include "battlefield/figures/vis_hero.h"
#include "battlefield/figures/vis_templates.h"
#include "battlefield/figures/vis_tower.h"
#include "battlefield/figures/vis_unit_2d.h"
#include "data/tables/Boss.h"
#include "data/tables/Characters.h"
#include "data/tables/Heroes.h"
#include "data/tables/Towers.h"
#include "tests/battle/hit_points.h"
#include "tests/battlefield/figures/stage_test.h"

namespace battlefield {
namespace {

using battle::Side;
using engine::Vec3;
namespace chara = battle::chara;

class Figures : public StageTest {
 protected:
  battle::Unit& AddSoldier(int rid = chara::Swordman) { return field->AddUnit(Side::Player, rid, {80, 48}); }
  // Ten times the full hit points, so that one blow is enough.
  static void Kill(battle::BattleObject& object) {
    object.MadeDamage(battle::DebugDamageSource(), object.MaxHitPoint * 10, true, false);
  }
  static float Opacity(const VisObject& view) { return view.figure->material.GetColour().a; }
  // The direction in which a figure looks, in degrees on the map, from X towards Y.
  static float Facing(const VisObject& view) {
    // A figure looks along its own Z axis. The world's Z is the map's Y, so a figure that looks
    // along +Z gives 90 degrees. The result lies between -180 and 180.
    const Vec3 ahead = view.figure->GetObject().WorldRotation() * Vec3(0, 0, 1);
    return glm::degrees(std::atan2(ahead.z, ahead.x));
  }
  // The reverse of Facing: 90 degrees give about {0, 1}.
  static battle::FVector2 Towards(float degrees) {
    return {battle::FInt(std::cos(glm::radians(degrees))), battle::FInt(std::sin(glm::radians(degrees)))};
  }
  // Counts what the battle has asked for, not what is on the stage.
  long Effects(int rid) const {
    return std::ranges::count(field->Cues<battle::cue::Effect>(), rid, &battle::cue::Effect::rid);
  }
};

TEST_F(Figures, EveryRecordHasAViewOfItsKindWithTheClipsThatItIsCued) {
  // Makes the view, checks the clips given together with the four that all kinds share, and hands
  // the view back so that the caller can check its class.
  const auto check = [](const std::string& path, std::vector<std::string_view> clips) {
    VisObject& view = engine::Templates::Make<VisObject>(path);
    clips.insert(clips.end(), {"Idle", "Attack1", "Attack2", "Dead"});
    for (const std::string_view clip : clips) EXPECT_TRUE(view.figure->HasClip(clip)) << path << " lacks " << clip;
    return &view;
  };
  for (const auto& [rid, record] : data::CharactersCsvData::Data) {
    const bool isLarge = rid >= chara::FirstMonster || rid == chara::SteamTank || rid == chara::Ballista;
    VisObject* view = check(TemplateOfUnit(rid), {"Run", "Blow", "Float", "Boom"});
    // Compared in both directions: the large ones must be 3D characters, and the others must not
    // be.
    EXPECT_EQ(dynamic_cast<VisCharacter3d*>(view) != nullptr, isLarge) << rid;
  }
  for (const auto& [rid, record] : data::HeroesCsvData::Data)
    EXPECT_TRUE(dynamic_cast<VisHero3d*>(check(TemplateOfUnit(rid), {"Run", "Skill", "Cheer", "Float"}))) << rid;
  for (const auto& [rid, record] : data::BossCsvData::Data)
    EXPECT_TRUE(dynamic_cast<VisUnit3d*>(check(TemplateOfUnit(rid), {"Run"}))) << rid;
  for (const auto& [rid, record] : data::TowersCsvData::Data)
    EXPECT_TRUE(dynamic_cast<VisTower*>(check(TemplateOfTower(rid), {}))) << rid;
}

TEST_F(Figures, BossesHaveEveryClipThatTheirRoutinesAskFor) {
  for (const auto& [rid, record] : data::BossCsvData::Data) {
    if (rid == data::ERId::BOSS_ASTAROTH) continue;  // the tutorial drives him
    // Replaces the field of the boss before, so that his units and cues do not count for this one.
    field.emplace();
    battle::Unit& boss = field->AddUnit(Side::Ai, rid, {60, 48});
    // Both sides can take so much that the fight should last through all 1500 steps and the boss
    // gets to his routines.
    SetMaxHitPoints(boss, 50'000'000);
    for (battle::Unit* unit : field->AddTroop(Side::Player, chara::Swordman, 3, {80, 48}).UnitList())
      SetMaxHitPoints(*unit, 50'000'000);
    field->Fight();
    field->Step(1500);
    std::set<std::string_view> cued;
    for (const auto& clip : field->Cues<battle::cue::Clip>())
      if (clip.object == &boss) cued.insert(clip.name);
    // Fewer clips would mean that the boss hardly fought and that the check below proves little.
    EXPECT_GT(cued.size(), 2u) << rid;
    for (const std::string_view clip : cued) EXPECT_TRUE(VisUnit::Of(&boss)->figure->HasClip(clip)) << rid << clip;
  }
}

TEST_F(Figures, AMarchIsEvenAtAnyFrameRateAndSpeed) {
  for (const auto& [frame, speed] : {std::pair{1 / 60.f, 1}, {1 / 30.f, 1}, {1 / 30.f, 2}, {1 / 17.f, 2}}) {
    field.emplace();
    battle::BattleRun::speedX = speed;
    battle::Unit& unit = AddSoldier();
    unit.ChangeDirectionAndVelocity({-1, 0}, 5);
    // The march is already under way when the measuring begins.
    Play(0.2f);
    clock->isRunning = true;
    for (int i = 0; i < 20; ++i) {
      const float before = VisUnit::Of(&unit)->WorldPosition().x;
      Step(frame);
      // The view must move evenly although the battle moves in fixed steps. At 1/17 s a frame and
      // double speed, each frame has to cover 5 * 2 / 17 = 0.588.
      EXPECT_NEAR(before - VisUnit::Of(&unit)->WorldPosition().x, 5 * speed * frame, 0.004) << frame << " x" << speed;
    }
  }
}

TEST_F(Figures, AHeroTurnsInAFifthOfASecondFromWhereHeIs) {
  battle::Hero& hero = field->AddHero(Side::Ai, battle::Field::AnyHero, {80, 48});
  const VisUnit& view = *VisUnit::Of(&hero);
  hero.ChangeDirection(Towards(90));
  // Half of the turn's 0.2 s, so half of the way from 0 to 90.
  Wait(0.1f);
  EXPECT_NEAR(Facing(view), 45, 1);
  // A new order in the middle of a turn starts from the present 45 degrees and again takes 0.2 s.
  // Halfway to -45 he looks at 0.
  hero.ChangeDirection(Towards(-45));
  Wait(0.1f);
  EXPECT_NEAR(Facing(view), 0, 1);
  Wait(0.1f);
  EXPECT_NEAR(Facing(view), -45, 1);

  // The camera orbits at a yaw of -90 and looks along -X, so facing it means looking along +X,
  // which is 0 degrees.
  battle::Show(battle::cue::FaceCamera{&hero});
  Wait(0.2f);
  EXPECT_NEAR(Facing(view), 0, 1) << "the camera stands on the side of +X";
}

TEST_F(Figures, ASoldierFacesOneOfEightWaysAndHoldsBackASecondChange) {
  battle::Unit& unit = AddSoldier();
  const auto& view = static_cast<VisUnit2d&>(*VisUnit::Of(&unit));
  EXPECT_EQ(view.DirectionIndex(), 0) << "he looks the way the camera does";
  // The eight ways are 45 degrees apart and are counted down from 180: 100 is rounded to 90, which
  // is index 2, and -140 to -135, which is index 7.
  unit.ChangeDirection(Towards(100));
  Step();
  EXPECT_EQ(view.DirectionIndex(), 2);
  unit.ChangeDirection(Towards(-140));
  // The second change comes right after the first, so it is held back: after 0.24 s he still looks
  // the old way, and 0.3 s later he has turned.
  Wait(0.24f);
  EXPECT_NEAR(Facing(view), 90, 0.1);
  Wait(0.3f);
  EXPECT_EQ(view.DirectionIndex(), 7);
  EXPECT_NEAR(Facing(view), -135, 0.1);
}

TEST_F(Figures, ClipsKeepTheBattlesPace) {
  battle::Hero& hero = field->AddHero(Side::Player, battle::Field::AnyHero, {80, 48});
  const engine::Model& figure = *VisUnit::Of(&hero)->figure;
  const auto shareAfter = [&](float seconds) {
    Wait(seconds);
    return figure.Share();
  };
  // The second argument is the length of the swing in seconds. The clip is fitted into it, so half
  // of it is over after 0.2 s.
  hero.PlayAttackAnimation(0, 0.4f);
  EXPECT_NEAR(shareAfter(0.2f), 0.5, 0.06) << "squeezed into the time of the swing";
  battle::BattleRun::speedX = 2;
  hero.PlayAttackAnimation(0, 0.4f);
  EXPECT_NEAR(shareAfter(0.1f), 0.5, 0.06) << "restarted, at double speed";
  // At double speed the swing of 0.4 s lasts 0.2 s. With the 0.1 s before, 0.3 s have passed and
  // the figure is idle again.
  Wait(0.2f);
  EXPECT_EQ(figure.Clip(), "Idle");

  hero.PlaySkillAnimation();
  // The speed of the cue is multiplied by that of the battle: 0.125 * 2 = 0.25.
  battle::Show(battle::cue::ClipSpeed{&hero, "Skill", 0.125f});
  Step();
  EXPECT_FLOAT_EQ(figure.speed, 0.25f);
}

TEST_F(Figures, APauseDoesNotWakeThoseWhomTheSkillTimeHolds) {
  battle::Unit& unit = AddSoldier();
  const engine::Model& figure = *VisUnit::Of(&unit)->figure;
  unit.ChangeColor({0, 1, 0, 1});
  // Two reasons to stand still overlap. The end of the pause must not lift the hold of the skill
  // time, so the speed stays 0 and the colour stays dark until OnEndSkillTime.
  stage->OnStartSkillTime();
  stage->OnPause(true);
  stage->OnPause(false);
  Step();
  EXPECT_EQ(figure.speed, 0);
  // The darkening to 0.3 works on top of the unit's own green, so that the tint comes back whole
  // afterwards.
  EXPECT_FLOAT_EQ(figure.material.GetColour().g, 0.3f * engine::Model::Neutral);
  stage->OnEndSkillTime();
  Step();
  EXPECT_EQ(figure.speed, 1);
  EXPECT_EQ(figure.material.GetColour(), (engine::Colour{0, engine::Model::Neutral, 0, 1})) << "still poisoned";
}

TEST_F(Figures, TheTutorialBossNeedsAsManyResumesAsPauses) {
  battle::Unit& boss = field->AddUnit(Side::Ai, data::ERId::BOSS_ASTAROTH, {60, 48});
  boss.PauseAnimation();
  boss.PauseAnimation();
  // The loop value is the expected speed: 0 after the first resume, because one pause is still
  // open, and 1 after the second.
  for (const float speed : {0, 1}) {
    boss.UnpauseAnimation();
    Step();
    EXPECT_EQ(VisUnit::Of(&boss)->figure->speed, speed);
  }
}

TEST_F(Figures, ABodySlidesBackFadesAndGoesAtEitherSpeed) {
  for (const int speed : {1, 2}) {
    battle::BattleRun::speedX = speed;
    battle::Unit& unit = AddSoldier();
    const engine::Ref<VisUnit> view = VisUnit::Of(&unit);
    int leavings = 0;
    // Counts how often the view is reported as leaving; it must be once, although the body stays
    // on for a while after the death.
    stage->viewLeaving.Add(view.Get(), [&](VisObject&) { ++leavings; });
    Kill(unit);
    // The fade follows the time of the battle, so at double speed half the real time is enough:
    // 1.22 s instead of 2.44 s.
    Play(2.44f / speed);
    ASSERT_TRUE(view);
    EXPECT_EQ(view->figure->Clip(), "Dead");
    // The body has slid 4 from its place at x 80. It is invisible by now, but the view still
    // exists and goes within the next 0.2 s.
    EXPECT_NEAR(view->WorldPosition().x, 84, 0.01);
    EXPECT_EQ(Opacity(*view), 0);
    Play(0.2f);
    EXPECT_FALSE(view);
    EXPECT_EQ(VisUnit::Of(&unit), nullptr);
    EXPECT_EQ(leavings, 1);
  }
}

TEST_F(Figures, AHeroDissolvesAndADragonStaysAndBursts) {
  battle::Hero& hero = field->AddHero(Side::Player, battle::Field::AnyHero, {80, 48});
  battle::Unit& dragon = field->AddUnit(Side::Ai, data::ERId::BOSS_DRAGON, {40, 48});
  // Gives the hero the outline of full skill points, so that his death has something to take away.
  VisHero3d::Of(&hero)->HandleSkillPointFull();
  Kill(hero);
  Kill(dragon);
  EXPECT_FALSE(VisHero3d::Of(&hero)->ShowsOutline());
  // The dragon is killed last, so the latest effect cue is his. It is already given at his death,
  // with a delay of 2 s.
  const battle::cue::Effect burst = field->Cues<battle::cue::Effect>().back();
  EXPECT_EQ(std::tuple(burst.rid, burst.mapPos, burst.delay), std::tuple(10010, battle::FVector2(50, 48), 2.f));
  Play(2.1f);
  EXPECT_EQ(Effects(10021), 1);
  EXPECT_LT(Opacity(*VisUnit::Of(&hero)), 0.5f);
  // After 4.1 s in all the hero's view is gone, while the dragon's stays in its death pose.
  Play(2);
  EXPECT_EQ(VisUnit::Of(&hero), nullptr);
  EXPECT_EQ(VisUnit::Of(&dragon)->figure->Clip(), "Dead");
}

TEST_F(Figures, ACannonAimsAndTopples) {
  battle::Tower& tower = field->AddTower(Side::Ai, battle::Tower::CannonRid, {60, 48});
  const engine::Ref<VisObject> view = VisObject::Of(&tower);
  for (const float degrees : {0, 90, -150}) {
    tower.UpdateGunAngle(Towards(degrees));
    Wait(0.3f);
    // Column 2 of the matrix is the Z axis of the part, the way the barrel points; column 3 would
    // be its position.
    const Vec3 ahead = view->figure->PlaceOf("gun")[2];
    EXPECT_NEAR(glm::degrees(std::atan2(ahead.z, ahead.x)), degrees, 1);
  }
  Kill(tower);
  // The tower loses its view at once, but the view itself lives on to play its fall and is gone
  // 1.5 s later.
  EXPECT_EQ(VisObject::Of(&tower), nullptr);
  EXPECT_EQ(Effects(tower.DeadEffect), 1);
  Wait(0.5f);
  EXPECT_EQ(view->figure->Clip(), "Dead");
  Wait(1);
  EXPECT_FALSE(view);
}

TEST_F(Figures, WhatIsAttachedToTheDragonsMouthGoesWithItsHead) {
  VisUnit& view = *VisUnit::Of(&field->AddUnit(Side::Ai, data::ERId::BOSS_DRAGON, {40, 48}));
  engine::Object& fire = engine::Object::Make("fire");
  // The caller asks for "mouse" and the figure's place is called "mouth"; the distance below shows
  // that both lead to the same spot.
  view.Attach(fire, "mouse");
  view.PlayAnimation("Roar");
  Wait(1);
  EXPECT_LT(glm::distance(fire.WorldPosition(), Vec3(view.figure->PlaceOf("mouth")[3])), 0.01);
  EXPECT_GT(fire.WorldPosition().y, 3);
}

TEST_F(Figures, ATapPicksTheOwnHeroWhoCanCastAndWhoseBodyIsTouched) {
  battle::Hero& behind = field->AddHero(Side::Player, 100, {80, 48});
  battle::Hero& ahead = field->AddHero(Side::Player, 101, {83, 52});
  battle::Hero& enemy = field->AddHero(Side::Ai, 100, {80, 30});
  // Taps 3 above the hero's feet. The camera looks along X, so a shift along Z goes sideways on
  // the screen.
  const auto tap = [&](const battle::Hero& hero, float aside = 0) {
    return Stage::GetClickHero(camera->WorldToScreen(VisUnit::Of(&hero)->WorldPosition() + Vec3(0, 3, aside)));
  };
  // With the cool-downs out of the way, only points, side and the place of the tap decide.
  for (battle::Hero* hero : {&behind, &ahead, &enemy}) hero->SkillCoolDownTimer = 0;
  battle::BattleData::Team1Data.SkillPoint = 0;
  EXPECT_EQ(tap(behind), nullptr) << "no points";

  // The other side gets points too, so the enemy is refused for his side and not for lack of
  // points.
  battle::BattleData::Team1Data.SkillPoint = battle::BattleData::Team2Data.SkillPoint = 15;
  EXPECT_EQ(tap(behind, 1.5f), &behind) << "through the box of the one ahead";
  EXPECT_EQ(tap(ahead), &ahead);
  EXPECT_EQ(tap(behind, -2.7f), &behind) << "beside his body";
  EXPECT_EQ(tap(behind, -6), nullptr);
  EXPECT_EQ(tap(enemy), nullptr);

  // Called twice to show that a hero is announced only when he becomes ready: two effects for the
  // two own heroes, not four.
  stage->OnStepped(1);
  stage->OnStepped(1);
  EXPECT_TRUE(VisHero3d::Of(&behind)->ShowsOutline());
  EXPECT_FALSE(VisHero3d::Of(&enemy)->ShowsOutline());
  EXPECT_EQ(Effects(10005), 2) << "once for each";
}

TEST_F(Figures, NoViewOutlivesTheBattlesMemory) {
  field->AddTroop(Side::Player, chara::Archer, 6, {100, 48}, battle::Field::AnyHero);
  Kill(field->AddTower(Side::Ai, battle::Tower::ArrowRid, {60, 48}));
  Kill(AddSoldier());
  battle::ShowModel({.path = "Prefab/Characters/Model/fishman", .clip = "SkillShadow", .mapPos = {50, 50}});
  Play(0.2f);
  EXPECT_EQ(stage->Units->Children().size(), 9u);

  battle::BattleObjectManager::Clear();  // Clear() forgets the units without a cue to their views
  // Ends the battle while bodies and a shown model are still on the stage; all of their views must
  // go with it.
  field.reset();
  EXPECT_EQ(stage->ViewCount(), 0);
  EXPECT_THAT(stage->GetObject().AllBelow<engine::Model>(true), testing::IsEmpty());
  // Time goes on after the clean-up, so a view that still pointed to a forgotten unit would reach
  // for it now.
  Wait(2);
}

// Without a stage nobody shows the cues, yet the unit must still run through its death to
// Destroyed.
TEST_F(Figures, ABattleGoesOnWhenItsStageIsGone) {
  battle::Unit& unit = AddSoldier();
  unit.InitHealthBar();
  stage->GetObject().DestroyNow();
  Kill(unit);
  Play(3);
  EXPECT_EQ(unit.Status, battle::EBattleObjStatus::Destroyed);
}

}  // namespace
}  // namespace battlefield
