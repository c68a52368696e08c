/*
 * Drives a battle on the stage and reads what the bars over soldiers, towers, bosses and heroes
 * show, and likewise the troop bar, the boss bar and the weakness marker. A test puts objects on
 * the field, makes their bars with BarOf or a widget with MakeWidget, then changes hit points,
 * timers or static battle data. Where a widget takes up a change in its own update, Step or Wait
 * has to come before the check.
 */
#include "battle/rules/jamming_rule.h"
#include "battlefield/bars/boss_widgets.h"
#include "battlefield/bars/health_bar.h"
#include "battlefield/bars/troop_health_bar.h"
#include "battlefield/figures/vis_hero.h"
#include "battlefield/preparation/markers/restriction_hint.h"
#include "data/tables/Boss.h"
#include "data/tables/BossType.h"
#include "data/tables/Characters.h"
#include "data/tables/texts_battle.h"
#include "tests/battle/hit_points.h"
#include "tests/battlefield/figures/stage_test.h"

namespace battlefield {
namespace {

using battle::Side;

class Bars : public StageTest {
 protected:
  // The maximum is set before the bar is made, so that damage reads as thousandths of it. The cast
  // throws std::bad_cast when the object has another kind of bar.
  template <class Bar = HealthBar>
  static Bar& BarOf(battle::BattleObject& object) {
    SetMaxHitPoints(object, 1000);
    object.InitHealthBar();
    return dynamic_cast<Bar&>(*VisObject::Of(&object)->GetHealthBar());
  }
  static void Hurt(battle::BattleObject& object, int points) {
    object.MadeDamage(battle::DebugDamageSource(), points, true, false);
  }
  static bool IsShown(const engine::Component& part) { return part.GetObject().Active(); }
  template <class Widget>
  static Widget& MakeWidget(std::string_view path) {
    engine::Object& root = engine::Object::Make("interface");
    root.Add<engine::InterfaceRoot>();
    return engine::Templates::Make<Widget>(path, &root);
  }
};

// The first slider is the front layer, the second the back. On a loss the front drops at once
// while the back waits and then slides; on a gain the back rises at once and the front follows.
TEST_F(Bars, TheBackLayerTrailsALossAndLeadsAGain) {
  auto& bar = engine::Object::Make("bar").Add<DoubleColorHealthBar>();
  const auto shows = [&](float front, float back) {
    return std::abs(bar.FirstSliderValue() - front) < 1e-3f && std::abs(bar.SecondSliderValue() - back) < 1e-3f;
  };
  bar.SetValue(0.995f);
  EXPECT_TRUE(shows(0.995f, 0.995f)) << "too small to slide";
  bar.SetValue(0.7f);
  Wait(0.2f);
  EXPECT_TRUE(shows(0.7f, 0.995f));
  Wait(0.4f);
  // By now, 0.6 s after the loss, the back is past its delay and on its way from 0.995 to 0.7. The
  // next loss has to carry on from this value.
  const float underWay = bar.SecondSliderValue();
  bar.SetValue(0.5f);
  EXPECT_TRUE(shows(0.5f, underWay));
  Step();
  EXPECT_LT(bar.SecondSliderValue(), underWay) << "without a new delay";
  Wait(0.8f);
  EXPECT_TRUE(shows(0.5f, 0.5f));

  bar.SetValue(0.9f);
  Wait(0.2f);
  EXPECT_TRUE(shows(0.5f, 0.9f));
  Wait(0.8f);
  EXPECT_TRUE(shows(0.9f, 0.9f));
}

TEST_F(Bars, ASoldiersBarShowsForThreeSecondsAfterWhatIsNotable) {
  battle::Unit& unit = field->AddUnit(Side::Player, battle::chara::Swordman, {80, 48});
  battle::Unit& foe = field->AddUnit(Side::Ai, battle::chara::Swordman, {60, 48});
  HealthBar& bar = BarOf(unit);
  unit.MadeDamage(foe, 100, true, false);
  EXPECT_FALSE(IsShown(bar)) << "a soldier's blow";
  // The hidden bar must still take the new value, and both layers at once: a back layer that
  // trailed would show the old share here.
  EXPECT_FLOAT_EQ(bar.healthBar->SecondSliderValue(), unit.CurHitPoint / 1000.f);

  Hurt(unit, 100);
  Wait(2);
  // The second hit starts the three seconds anew. 2.9 s after it, and 4.9 s after the first, the
  // bar is still there; at 3.1 s it is gone.
  Hurt(unit, 100);
  Wait(2.9f);
  EXPECT_TRUE(IsShown(bar));
  Wait(0.2f);
  EXPECT_FALSE(IsShown(bar));

  unit.Cure(unit, 50);
  EXPECT_TRUE(IsShown(bar));
  Hurt(unit, 5000);
  EXPECT_FALSE(IsShown(bar));

  battle::Tower& tower = field->AddTower(Side::Player, battle::Tower::ArrowRid, {100, 48});
  const HealthBar& towerBar = BarOf(tower);
  tower.MadeDamage(foe, 100, true, false);
  EXPECT_TRUE(IsShown(towerBar)) << "any blow";
}

TEST_F(Bars, ABossBarStaysAndNamesTheSkillThatIsWoundUp) {
  battle::Unit& boss = field->AddUnit(Side::Ai, data::ERId::BOSS_ICE_BEAR, {60, 48});
  BossHealBar& bar = BarOf<BossHealBar>(boss);
  stage->DisplayAllHeroAndBossHealthBar();
  Hurt(boss, 1);
  Wait(10);
  EXPECT_TRUE(IsShown(bar));
  EXPECT_FALSE(IsShown(*bar.skillName));
  // The cue names the boss, and his bar has changed by the time Show returns. No frame has to pass
  // before the checks.
  battle::Show(battle::cue::CastStrip{&boss, data::ERId::LOC_BOSS_CAST_ROAR, 0.5f});
  EXPECT_TRUE(IsShown(*bar.skillName));
  EXPECT_EQ(bar.skillName->text, data::Loc::Str(data::ERId::LOC_BOSS_CAST_ROAR));
  EXPECT_EQ(bar.skillProgress->FirstSliderValue(), 0.5f);
  battle::Show(battle::cue::EndCastStrip{&boss});
  EXPECT_FALSE(IsShown(*bar.skillProgress));
}

TEST_F(Bars, TwoBossesWhoStandTogetherLetTheNamesOfTheirSkillsBeRead) {
  std::vector<engine::Rect> names;
  std::vector<BossHealBar*> bars;
  for (const auto& [rid, y, caption] : {std::tuple(data::ERId::BOSS_ICE_BEAR, 46, data::ERId::LOC_BOSS_CAST_ROAR),
                                        {data::ERId::BOSS_ICE_BEAR_SON, 50, data::ERId::LOC_BOSS_CAST_HEALING}}) {
    battle::Unit& boss = field->AddUnit(Side::Ai, rid, {60, y});
    bars.push_back(&BarOf<BossHealBar>(boss));
    bars.back()->Show(true);
    battle::Show(battle::cue::CastStrip{&boss, caption, 0.5f});
  }
  Wait(1.5f);
  for (BossHealBar* bar : bars) {
    const engine::Vec2 middle = camera->WorldToScreen(bar->skillName->GetObject().WorldPosition());
    // Half the caption's width, scaled by its bar, is laid off along the camera's right axis and
    // projected. Its distance from the projected middle is the half width on the screen, whatever
    // way the camera looks.
    const engine::Vec3 right = camera->GetObject().WorldRotation() * engine::Vec3(1, 0, 0);
    const float half = bar->skillName->Size().x / 2 * bar->GetObject().Scale().x;
    const float edge = camera->WorldToScreen(bar->skillName->GetObject().WorldPosition() + right * half).x - middle.x;
    names.push_back({middle.x - edge, middle.y - 1, middle.x + edge, middle.y + 1});
  }
  EXPECT_LE(engine::Overlap(names[0], names[1]).Width(), 0);
}

TEST_F(Bars, OnlyThePlayersHeroesShowTheirCoolDown) {
  for (const battle::ETeamSide side : battle::BothTeams) {
    battle::Hero& hero = field->AddHero(side, battle::Field::AnyHero, {80, 48});
    HeroHealthBar& bar = BarOf<HeroHealthBar>(hero);
    bar.Show(true);
    hero.SkillCoolDownTime = 8;
    hero.SkillCoolDownTimer = 2;
    // The bar reads the hero's timers in its update, so a frame must follow each change. 2 s left
    // of 8 give 0.25, while the enemy's indicator stays at 0 with the same timers.
    Step();
    EXPECT_EQ(bar.skillIndicator->Value(), side == Side::Player ? 0.25f : 0);
    hero.SkillCoolDownTimer = 0;
    Step();
    EXPECT_FALSE(IsShown(*bar.skillIndicator));
  }
}

TEST_F(Bars, AHerosBadgeTurnsGoldWhileHisOutlineTellsThatHeIsReady) {
  battle::Hero& hero = field->AddHero(Side::Player, battle::Field::AnyHero, {80, 48});
  HeroHealthBar& bar = BarOf<HeroHealthBar>(hero);
  bar.Show(true);
  for (const bool isReady : {true, false}) {
    isReady ? VisHero3d::Of(&hero)->ShowOutline(false) : VisHero3d::Of(&hero)->HideOutline();
    Step();
    EXPECT_EQ(bar.ready->ActiveSelf(), isReady);
    EXPECT_EQ(bar.badge->name, isReady ? "HeroBadgeReady" : "HeroBadgeFriend");
  }
}

TEST_F(Bars, HeroesWhoStandTogetherHaveTheirBadgesSideBySideAndEachCallsItsOwn) {
  std::vector<battle::Hero*> heroes;
  std::vector<HeroHealthBar*> bars;
  for (int i = 0; i < 4; ++i) {
    heroes.push_back(&field->AddHero(i < 3 ? Side::Player : Side::Ai, battle::Field::AnyHero, {80 + i % 2, 48 + i}));
    bars.push_back(&BarOf<HeroHealthBar>(*heroes.back()));
    bars.back()->Show(true);
  }
  const auto onScreen = [&](const HeroHealthBar& bar) {
    return engine::Vec2(camera->WorldToScreen(bar.medal->WorldPosition()));
  };
  std::vector<float> last;
  // The first frame only records the places. From then on a badge may move less than 20 points
  // sideways in a frame, so the badges have to slide apart and not jump.
  for (int frame = 0; frame < 60; ++frame) {
    Step();
    for (size_t i = 0; i < bars.size(); ++i) {
      const float x = onScreen(*bars[i]).x;
      if (frame > 0) EXPECT_LT(std::abs(x - last[i]), 20) << "it hops in frame " << frame;
      frame > 0 ? void(last[i] = x) : last.push_back(x);
    }
  }
  // With j below i each of the six pairs is compared once, at the places of the last frame.
  for (size_t i = 0; i < bars.size(); ++i)
    for (size_t j = 0; j < i; ++j) EXPECT_GT(std::abs(last[i] - last[j]), 40) << i << " and " << j;

  battle::BattleData::BattleState = battle::EBattleState::Battle;
  battle::BattleData::GetTeamData(Side::Player).SkillPoint = 15;
  for (int i = 0; i < 3; ++i) EXPECT_EQ(Stage::GetClickHero(onScreen(*bars[i])), heroes[i]) << i;
}

TEST_F(Bars, AHerosBadgeShowsTheIconThatHisTroopHadInThePreparation) {
  for (const battle::ETeamSide side : battle::BothTeams) {
    battle::UnitGroup& troop = field->AddTroop(side, data::ERId::CHARA_ARCHER, 2, {80, 48}, 100);
    auto& icon = engine::Object::Make("icon").Add<engine::Sprite2D>();
    ShowArmyType(troop, icon, engine::Object::Make("plate").Add<engine::Sprite2D>());
    EXPECT_EQ(BarOf<HeroHealthBar>(*troop.Hero).armyType->name, icon.name);
  }
}

TEST_F(Bars, TheTroopBarFollowsBothSidesAndTheClock) {
  battle::Unit& own = field->AddUnit(Side::Player, battle::chara::Swordman, {80, 48});
  battle::Unit& foe = field->AddUnit(Side::Ai, battle::chara::Swordman, {60, 48});
  for (battle::Unit* unit : {&own, &foe}) {
    SetMaxHitPoints(*unit, 1000);
    // With a total of 1000 for each side, 990 hit points are a share of 0.99 and 400 are 0.4.
    battle::BattleData::GetTeamData(unit->Side).TotalBattleObjectHP = 1000;
  }
  battle::WinBattleTimeJammingRule rule{.FactorSeconds = 90};
  rule.TargetSide = battle::ETeamSide::All;
  battle::JammingRuleManager::Add(rule);
  auto& bar = MakeWidget<WidgetBattleTroopHealthBar>("InGameHud/TroopHealthBar");
  bar.InitStartBattle();
  Wait(2.5f);
  EXPECT_EQ(bar.blue.bar->Value(), 1);
  EXPECT_EQ(bar.labelTime->text, "01:30");
  const engine::Colour calm = bar.labelTime->colour;

  SetHitPoints(own, 990);
  SetHitPoints(foe, 400);
  // The clock counts battle frames, 25 to the second. This is 65 s, and 90 - 65 leaves the 25 on
  // the label.
  battle::BattleData::BattleFrameCount = 25 * 65;
  Wait(1);
  EXPECT_EQ(bar.blue.bar->Value(), 1) << "too small a change";
  EXPECT_FLOAT_EQ(bar.red.bar->Value(), 0.4f);
  EXPECT_EQ(bar.labelTime->text, "00:25");
  EXPECT_NE(bar.labelTime->colour, calm);

  Hurt(foe, 5000);
  // 100 s are more than the rule's 90, so the clock has to stop at zero and not run below it.
  battle::BattleData::BattleFrameCount = 25 * 100;
  Wait(1);
  EXPECT_EQ(bar.red.bar->Value(), 0);
  EXPECT_FALSE(bar.red.thumb->Active());
  EXPECT_EQ(bar.labelTime->text, "00:00");

  battle::BattleData::BattleFrameCount = 0;
  // A new start has to undo what the last battle left. The foe still has no hit points, so it is
  // the start that brings the thumb back.
  bar.InitStartBattle();
  Step();
  EXPECT_TRUE(bar.red.thumb->Active());
  EXPECT_EQ(bar.labelTime->colour, calm);
}

// The expected values fit five segments of max / 5 whole points, at least one, counted from
// hitPoints - 1. For 800 of 1000 that is 799 / 200 = 3 with 199 over, a fill of 0.995. For 1004 of
// 1004 it is 1003 / 200 = 5, beyond the last segment, so the number is held at 4 and the fill at
// 1. For 3 of 3 a fifth would be zero, and the minimum of one prevents a division by zero.
TEST(BossSegments, StayWithinTheirColours) {
  const struct {
    int hitPoints, max, number;
    float fill;
  } cases[] = {{1000, 1000, 4, 0.995f}, {800, 1000, 3, 0.995f}, {1, 1000, 0, 0}, {0, 1000, 0, 0},
               {1004, 1004, 4, 1},      {3, 3, 2, 0},           {9, 9, 4, 1}};
  for (const auto& [hitPoints, max, number, fill] : cases) {
    EXPECT_EQ(BossSegment::Of(hitPoints, max).number, number) << hitPoints;
    EXPECT_FLOAT_EQ(BossSegment::Of(hitPoints, max).fill, fill) << hitPoints;
  }
}

TEST_F(Bars, TheBossWidgetHidesWithoutABoss) {
  auto& troops = MakeWidget<WidgetBattleTroopHealthBar>("InGameHud/TroopHealthBar");
  const WidgetBossHealthBar& bar = *troops.bossBar;
  troops.InitStartBattle();
  EXPECT_FALSE(IsShown(bar));
  field->AddUnit(Side::Ai, data::ERId::BOSS_ICE_BEAR, {60, 48});
  troops.InitStartBattle();
  Step();
  EXPECT_TRUE(IsShown(bar));
  EXPECT_EQ(bar.numberLabel->text, "4");
  // At full health the number is 4, and the front layer takes the colour one index above it.
  EXPECT_EQ(bar.front->colour, bar.colors[5]);
}

TEST_F(Bars, WeaknessesShrinkWithTheMapAndAreCutToTheLabels) {
  auto& marker = MakeWidget<WidgetBossWeakness>("InGameHud/BossWeakness");
  engine::Object& corner = engine::Object::Make("corner", marker.GetObject().Parent());
  corner.Add<engine::Widget>();
  corner.SetPosition({500, 300, 0});
  const int text = data::BossTypeCsvData::At(data::ERId::BOSS_TYPE_DRAGON).Weakness.at(0);
  // The test relies on nine being at least the number of labels: only then must the last label be
  // in use.
  marker.Init({80, 48}, std::vector(9, text), corner);
  Step();
  EXPECT_TRUE(IsShown(*marker.LabelWeakness.back()));
  EXPECT_NEAR(marker.GetObject().Position().x, 0, 1);
  EXPECT_NEAR(marker.GetObject().Scale().x, 1.95f, 0.01);
  camera->Orbit({80, 0, 48}, 200, 41, -90);
  Step();
  EXPECT_NEAR(marker.GetObject().Scale().x, 0.975f, 0.01);
}

}  // namespace
}  // namespace battlefield
