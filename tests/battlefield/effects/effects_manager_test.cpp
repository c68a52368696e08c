/*
 * Plays effects through the effects manager on a test stage and follows them from their delay
 * through play and fading back to the pool. Effects are addressed by ids that are not used again
 * while their objects are, which is why many tests hold a reference to the object as well as its
 * id. Time is measured by stepping until a condition holds, and measurements in a row add up, each
 * beginning where the one before ended. Later tests cover projectiles with their effects, the end
 * of a battle, and the timing of looped layers.
 */
#include "battlefield/effects/effects_manager.h"

#include "battle/projectiles/projectile_emitter.h"
#include "battlefield/figures/vis_object.h"
#include "data/tables/Characters.h"
#include "tests/battlefield/effects/effects_test.h"

namespace battlefield {
namespace {

using namespace data::ERId;
using battle::EffectId;
using battle::PlayEffect;
using battle::Side;
using data::EffectsCsvData;
using engine::Vec3;
namespace cue = battle::cue;

class EffectLifeTest : public EffectsTest {
 protected:
  // Steps until the condition holds, for 20 seconds at most. Returns the seconds.
  static float SecondsUntil(const std::function<bool()>& holds) {
    // A condition that already holds gives 0. One that never does gives about 20, which lies
    // outside the expected times, so the test fails and does not hang.
    float seconds = 0;
    for (; seconds < 20 && !holds(); seconds += Frame) Step();
    return seconds;
  }
  static constexpr float Slack = 3.5f * Frame;  // the start and the stop take a frame each

  // Belongs to the field, which Restart replaces, so it must not be used after that call.
  battle::Unit& soldier = *field->AddTroop(Side::Ai, CHARA_SWORDMAN, 2, {80, 48}).UnitList().front();
};

TEST_F(EffectLifeTest, ItWaitsPlaysFadesAndGoesBackToItsPool) {
  BaseEffect& effect = *effects.Play({.rid = EFFECT_EARTHQUAKE, .mapPos = {10, 20}, .height = 3, .delay = 0.5f});
  EXPECT_EQ(effect.id, 1);
  EXPECT_EQ(effect.GetObject().WorldPosition(), Vec3(10, 3, 20));
  EXPECT_NEAR(SecondsUntil([&] { return effect.Painter().IsPlaying(); }), 0.5f, Slack);
  // Each wait begins where the last one ended, so this is the time from the start of play to the
  // stop, without the delay.
  EXPECT_NEAR(SecondsUntil([&] { return effect.IsStopping(); }), EffectsCsvData::LiveTime(effect.tid), Slack);
  EXPECT_NEAR(SecondsUntil([&] { return effect.IsDead(); }), EffectsCsvData::DestoryDelay(effect.tid), Slack);
  EXPECT_EQ(effects.ActiveCount(), 0);
  EXPECT_EQ(effect.GetObject().name, "~Earthquake");
}

TEST_F(EffectLifeTest, ALiveTimeEndsAFiniteEffectAndNotAnEndlessOne) {
  const EffectId finite = PlayEffect({.rid = EFFECT_BOSS_WEAK, .liveTime = 1});
  const EffectId endless = PlayEffect({.rid = EFFECT_STUN, .liveTime = 1});
  Wait(2);
  // Once an effect has ended, its id leads to nothing.
  EXPECT_FALSE(effects.Effect(finite));
  // An endless effect disregards its live time and goes on until it is told to stop.
  EXPECT_FALSE(effects.Effect(endless)->IsStopping());
  battle::Show(cue::StopEffect{endless});
  Wait(1);
  EXPECT_EQ(effects.ActiveCount(), 0);
}

TEST_F(EffectLifeTest, OneThatIsStoppedDuringItsDelayNeverStarts) {
  const EffectId waiting = PlayEffect({.rid = EFFECT_EARTHQUAKE, .delay = 0.2f});  // it fades for longer than the delay
  // Held by reference, because the id will find nothing after the stop.
  const engine::Ref<BaseEffect> effect = effects.Effect(waiting);
  Step();
  battle::Show(cue::StopEffect{waiting});
  EXPECT_TRUE(effect->IsDead());
  EXPECT_EQ(effects.ActiveCount(), 0);
}

TEST_F(EffectLifeTest, AtDoubleSpeedABuffsEffectEndsWithTheBuffAndABlastTakesItsTime) {
  battle::BattleData::BattleState = battle::EBattleState::Battle;
  battle::BattleRun::speedX = 2;
  BaseEffect& buff = *effects.Play({.rid = EFFECT_BLOODTHIRSTY_HALL, .follow = &soldier, .liveTime = 2});
  BaseEffect& blast = *effects.Play({.rid = EFFECT_EARTHQUAKE, .liveTime = 2});
  // The buff's 2 seconds are battle time, which at double speed pass in one.
  EXPECT_NEAR(SecondsUntil([&] { return buff.IsStopping(); }), 1, Slack);
  // Counted from the end of the buff: one second more makes two in all, so the blast is not
  // shortened by the speed.
  EXPECT_NEAR(SecondsUntil([&] { return blast.IsStopping(); }), 1, Slack);
}

TEST_F(EffectLifeTest, AStaleIdLeavesTheNextUserOfTheObjectAlone) {
  const EffectId first = PlayEffect({.rid = EFFECT_DRAGON_FIRE, .direction = {0, 1}});
  BaseEffect* const object = effects.Effect(first);
  battle::Show(cue::StopEffect{first, true});
  // A second stop for the same object, which must not put it into the pool again.
  object->StopImmediate();
  const EffectId second = PlayEffect({.rid = EFFECT_DRAGON_FIRE});
  ASSERT_EQ(effects.Effect(second), object);
  // The first effect was turned by its direction. The next user gives none and must find the
  // rotation reset.
  EXPECT_EQ(object->GetObject().Rotation(), engine::Quat(1, 0, 0, 0));
  battle::Show(cue::StopEffect{first, true});
  EXPECT_FALSE(object->IsDead());
  // The object is in use, so the pool has to give another. Had it been put back twice, it would be
  // handed out again here.
  EXPECT_NE(effects.Play({.rid = EFFECT_DRAGON_FIRE}), object) << "it was put into the pool twice";
}

TEST_F(EffectLifeTest, AFullPoolGivesNothingAndUsesNoId) {
  EXPECT_FALSE(effects.Play({.rid = 0}));
  // The bound of 100 ends the loop if the pool never runs full.
  int played = 0;
  while (played < 100 && effects.Play({.rid = EFFECT_EARTHQUAKE})) ++played;
  EXPECT_EQ(played, 9);  // the pool grows from 1 by two at a time, until it has 8 or more
  effects.ClearAll();
  // Nine effects were played, so the failed attempts took no id. ClearAll lets the numbers run on,
  // and only Reset starts them again at 1.
  EXPECT_EQ(effects.Play({.rid = EFFECT_EARTHQUAKE})->id, 10);
  effects.Reset();
  EXPECT_EQ(effects.Play({.rid = EFFECT_EARTHQUAKE})->id, 1);
}

TEST_F(EffectLifeTest, APauseDuringSkillTimeWakesOnlyWhatTheSkillTimeLetsPlay) {
  BaseEffect& held = *effects.Play({.rid = EFFECT_EARTHQUAKE});
  BaseEffect& flash = *effects.Play({.rid = EFFECT_CAST_SKILL_RING});
  Wait(0.2f);
  const float age = held.Painter().Age();
  effects.OnStartSkillTime();
  BaseEffect& later = *effects.Play({.rid = EFFECT_METERO_NEXUS});
  effects.OnPause(true);
  Wait(3);
  // The flash runs on through the pause and ends, while the effect begun during skill time has to
  // wait for the pause to be lifted.
  EXPECT_TRUE(flash.IsDead());
  EXPECT_FALSE(later.IsShown());
  effects.OnPause(false);
  Wait(0.2f);
  EXPECT_TRUE(later.IsShown());
  // The end of the pause must not end the hold of the skill time: this effect has not aged and is
  // still dark.
  EXPECT_EQ(held.Painter().Age(), age);
  EXPECT_EQ(held.Painter().tint, stage->darkColor);
  effects.OnEndSkillTime();
  EXPECT_EQ(held.Painter().tint, engine::Colour());
  // Only the time it really played counts, so what is left is its live time less its age when it
  // was held.
  EXPECT_NEAR(SecondsUntil([&] { return held.IsStopping(); }), EffectsCsvData::LiveTime(held.tid) - age, Slack);
}

TEST_F(EffectLifeTest, WhatIsAttachedToAViewSurvivesItInThePool) {
  const EffectId dust = PlayEffect({.rid = EFFECT_WALK_DUST, .attachTo = &soldier});
  const EffectId flames = PlayEffect({.rid = EFFECT_FLAME_SHILED, .follow = &soldier});
  const engine::Ref<BaseEffect> object = effects.Effect(dust);
  Step();
  const Vec3 feet = VisObject::Of(&soldier)->WorldPosition();
  EXPECT_EQ(object->GetObject().WorldPosition(), feet);
  EXPECT_EQ(effects.Effect(flames)->GetObject().WorldPosition(), feet + Vec3(0, 2.5f, 0));
  stage->Vanish(&soldier);
  Wait(1);
  ASSERT_TRUE(object);
  // If it had stayed below the view, it would have gone with it and the reference would be empty.
  // It has to be moved back under the stage's effects first.
  EXPECT_EQ(object->GetObject().Parent(), stage->Effects.Get());
  EXPECT_EQ(effects.ActiveCount(), 0);
  // A stop may still arrive for an effect that has already gone, and must change nothing.
  battle::Show(cue::StopEffect{dust});
}

TEST_F(EffectLifeTest, TheDeathOfItsUnitEndsEachKindInItsOwnTime) {
  BaseEffect& endless = *effects.Play({.rid = EFFECT_IGNITE, .follow = &soldier});
  BaseEffect& shield = *effects.Play({.rid = EFFECT_COMMAND_TO_SHIELD, .follow = &soldier});
  BaseEffect& spent = *effects.Play({.rid = EFFECT_COMMAND_TO_SHIELD, .follow = &soldier, .liveTime = 0.2f});
  Step();
  soldier.MadeDamage(soldier, 1'000'000, true, false);
  ASSERT_TRUE(soldier.IsDead());
  // The three waits add up: the effect with its own live time stops after 0.2 seconds, the endless
  // one 0.5 seconds after the death, and the shield after about 1 second.
  EXPECT_NEAR(SecondsUntil([&] { return spent.IsStopping(); }), 0.2f, Slack);
  EXPECT_NEAR(SecondsUntil([&] { return endless.IsStopping(); }), 0.3f, Slack);
  EXPECT_NEAR(SecondsUntil([&] { return shield.IsStopping(); }), 0.5f, Slack);
}

TEST_F(EffectLifeTest, AProjectileCarriesItsTailAndLeavesItsBlast) {
  battle::Unit& mage = field->AddHero(Side::Player, battle::Field::AnyHero, {100, 48});
  // Clears what is playing so far, so that the effects seen below come from the projectile.
  effects.ClearAll();
  const auto& ball = battle::ProjectileEmitter::Emit(PROJ_FIRE_BALL, mage, soldier, nullptr);
  const engine::Ref<VisProjectile> view = projectiles.ViewOf(&ball);
  BaseEffect& tail = *view->GetObject().GetBelow<BaseEffect>();
  Play(0.2f);
  EXPECT_NEAR(tail.GetObject().WorldPosition().x, ball.MapPos.X.ToFloat(), 2);
  ASSERT_TRUE(field->StepUntil([&] { return ball.IsBlast; }));
  EXPECT_TRUE(tail.IsStopping());
  EXPECT_TRUE(stage->Effects->FindChild("FireBallDamage"));
  EXPECT_FALSE(view->Running());
  EXPECT_EQ(projectiles.ViewCount(), 0);
}

TEST_F(EffectLifeTest, AnArrowPointsAlongItsArc) {
  battle::Unit& archer = field->AddUnit(Side::Player, CHARA_ARCHER, {115, 48});
  const auto& arrow = battle::ProjectileEmitter::Emit(PROJ_BOW_ARROW, archer, soldier, nullptr);
  const engine::Object& view = projectiles.ViewOf(&arrow)->GetObject();
  const auto tip = [&] { return view.Rotation() * Vec3(1, 0, 0); };
  // The archer stands at x 115 and the soldier at 80, so the arrow's tip, its local x axis, must
  // point towards smaller x. It rises at first and points down once the arrow falls.
  EXPECT_LT(tip().x, -0.3f);
  EXPECT_GT(tip().y, 0);
  ASSERT_TRUE(field->StepUntil([&] { return arrow.ZSpeed < -1; }));
  Step();
  EXPECT_LT(tip().y, 0);
}

// Leaves something in each state at the restart: a projectile in flight, effects that wait or are
// attached to a unit, and texts shown or still delayed.
TEST_F(EffectLifeTest, NothingOutlivesItsBattle) {
  battle::ProjectileEmitter::Emit(PROJ_FIRE_BALL, field->AddHero(Side::Player, 100, {140, 48}), soldier, nullptr);
  PlayEffect({.rid = EFFECT_STUN, .delay = 5});
  PlayEffect({.rid = EFFECT_WALK_DUST, .attachTo = &soldier});
  battle::ShowText({.rid = 6, .first = {5}});
  battle::ShowText({.rid = 13, .first = {5}, .delay = 0.5f});
  Play(0.1f);
  Restart();
  Wait(1);
  EXPECT_TRUE(stage->GetObject().AllBelow<EffectPainter>().empty());
  EXPECT_TRUE(stage->BattleText->Children().empty());
  projectiles.OnDeinitMap();
  effects.OnDeinitMap();
  Step();
  // The restart need only leave no effects at play. After OnDeinitMap the stricter search must
  // find none either, so the pools have to be empty too.
  EXPECT_TRUE(stage->GetObject().AllBelow<EffectPainter>(true).empty());
}

TEST(EffectLayerTest, ALoopBringsNothingNewAfterTheStop) {
  const EffectLayer layer{.count = 4, .life = {1, 1}, .loop = true};
  const auto seen = [&](EffectTime time) {
    int count = 0;
    for (int index = 0; index < layer.count; ++index) count += ThingOf(layer, index, time).has_value();
    return count;
  };
  // The four things start a quarter of a second apart and live for one second. At 0.3 those of 0
  // and 0.25 are there, and at 7.1 all four.
  EXPECT_EQ(seen({.age = 0.3f}), 2);
  EXPECT_EQ(seen({.age = 7.1f}), 4);
  // After the stop at 7.1 no new ones start. At 7.6 those born at 6.75 and 7.0 are left, and the
  // last of them ends at 8.0.
  EXPECT_EQ(seen({.age = 7.6f, .stoppedAt = 7.1f}), 2);
  EXPECT_EQ(seen({.age = 8.1f, .stoppedAt = 7.1f}), 0);
}

}  // namespace
}  // namespace battlefield
