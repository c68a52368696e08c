// Every skill, effect, projectile and text, played on a field. The disabled tests write them as pictures into the
// folder for temporary files; run them with --gtest_also_run_disabled_tests after changing generators/effects.
#include <map>
#include <set>

#include "battle/skills/skill_manager.h"
#include "battlefield/effects/effect_kinds.h"
#include "battlefield/ground/battle_ground.h"
#include "data/tables/BattleText.h"
#include "data/tables/Boss.h"
#include "data/tables/Characters.h"
#include "data/tables/Skill.h"
#include "engine/device/window.h"
#include "engine/draw/renderer.h"
#include "tests/battle/hit_points.h"
#include "tests/battlefield/effects/effects_test.h"

namespace battlefield {
namespace {

using namespace data::ERId;
using battle::Side;
using engine::Renderer;

// Adds a headless window and a staged skirmish to the effects fixture. The picture tests open the
// window first, then cast or play something, let time pass and take a Picture. The enabled test
// opens no window and looks at the objects on the stage instead.
class EffectGalleryTest : public EffectsTest {
 protected:
  // A test that never opened a window has no renderer to stop. everyFrame is static and outlives
  // the test, so it is set back to true here after OpenWindow cleared it.
  ~EffectGalleryTest() override {
    if (!mHasWindow) return;
    Renderer::Stop();
    engine::Window::Close();
    Renderer::everyFrame = true;
  }

  // The camera looks at x 88, midway between the caster of Cast at x 104 and the archers at x 72.
  // The Y of the map is the Z of the world.
  void OpenWindow(float distance) {
    mHasWindow = engine::Window::Open({.headless = true});
    ASSERT_TRUE(mHasWindow);
    Renderer::Start();
    Renderer::everyFrame = false;
    engine::Templates::Make(BattleGround::TemplateOf(1));
    camera->fieldOfView = 26;
    camera->Orbit({88, 4, 48}, distance, 41, -128);
  }
  static void Picture(const std::string& name) { Renderer::Screenshot(testing::TempDir() + "effect_" + name + ".png"); }

  // Sets up two troops on each side, a few steps apart. The hero of the player's first troop casts.
  void Cast(int skill) {
    Restart();
    battle::Unit& hero = *field->AddTroop(Side::Player, battle::chara::HeavyWarrior, 6, {104, 48}, 100).Hero;
    field->AddTroop(Side::Player, CHARA_MACE_KNIGHT, 4, {106, 64}, 101);
    field->AddTroop(Side::Ai, CHARA_SWORDMAN, 8, {86, 48}, 105);
    field->AddTroop(Side::Ai, CHARA_ARCHER, 6, {72, 40}, 106);
    // The skill replaces the hero's own, so one kind of hero can cast every record.
    hero.SkillType = skill;
    battle::SkillManager::CreateSkill(skill, hero);
  }
  // Plays the battle in beats of 0.04 s and rounds to whole beats: 1.25 s gives 31.25, so 31
  // beats. The clock runs only in here, so the battle stands still while a picture is taken.
  void Beats(float seconds) {
    clock->isRunning = true;
    for (int beat = 0; beat < std::lround(seconds * 25); ++beat) Step(0.04f);
    clock->isRunning = false;
  }

 private:
  bool mHasWindow = false;
};

TEST_F(EffectGalleryTest, WhatASkillShowsEndsByItself) {
  for (const auto& [skill, name] : data::SkillCsvData::RecordIdValue) {
    SCOPED_TRACE(name);
    Cast(skill);
    // The battle runs ahead first; then the views get 50 * 0.3 = 15 s to finish what it started.
    field->Step(400);
    for (int frame = 0; frame < 50; ++frame) Step(0.3f);
    for (const BaseEffect* effect : stage->GetObject().AllBelow<BaseEffect>()) {
      // Walking dust and the aura of a hero come from the troops, not from the skill, and may
      // still be there.
      const bool isOfTheFight = effect->tid == EFFECT_WALK_DUST || effect->Get<HeroAuraEffect>();
      EXPECT_TRUE(isOfTheFight) << effect->GetObject().name;
    }
    EXPECT_EQ(texts.Count(), 0);
    EXPECT_EQ(projectiles.ViewCount(), 0);
  }
}

TEST_F(EffectGalleryTest, DISABLED_Skills) {
  OpenWindow(115);
  // Seconds after the cast at which these skills are pictured. The others are taken 0.48 s after
  // their delay and chant: if both together last 0.52 s, the picture comes at 1 s, after 25 beats.
  const std::map<int, float> Heights = {{SKILL_FIRE_METEOR, 4.1f},         {SKILL_RAIN_OF_ARROWS, 2.9f},
                                        {SKILL_SUPER_POWER, 2.3f},         {SKILL_SUPER_BOMB, 2.2f},
                                        {SKILL_BURST_LIGHT, 1.25f},        {SKILL_OCEAN_RUSH, 1.1f},
                                        {SKILL_RAGE_OF_EARTH, 1},          {SKILL_RAIN_OF_ARROWS_TUTORIAL, 2.1f},
                                        {SKILL_FIRE_METEOR_TUTORIAL, 2.4f}};
  for (const auto& [skill, name] : data::SkillCsvData::RecordIdValue) {
    Cast(skill);
    const float delay = (data::SkillCsvData::ActionDelay(skill) + data::SkillCsvData::ChantTime(skill)).ToFloat();
    Beats(Heights.contains(skill) ? Heights.at(skill) : delay + 0.48f);
    Picture(std::string(name));
  }
}

// Each effect that a boss shows in its first half minute.
TEST_F(EffectGalleryTest, DISABLED_Bosses) {
  OpenWindow(130);
  std::set<int> seen;
  for (const auto& [boss, name] : data::BossCsvData::RecordIdValue) {
    if (boss == BOSS_ASTAROTH) continue;  // he fights only by the script of the first battle
    // Bosses of one type are staged once, by the first record that has the type.
    if (!seen.insert(data::BossCsvData::BossType(boss)).second) continue;
    Restart();
    field->AddUnit(Side::Ai, boss, {80, 48});
    // Ten million hit points keep the troop alive as a target for the whole half minute.
    for (battle::Unit* unit : field->AddTroop(Side::Player, CHARA_SWORDMAN, 6, {100, 48}, 100).UnitList())
      SetMaxHitPoints(*unit, 10'000'000);
    field->Fight();
    // 750 beats of 0.04 s are 30 s. The effects are looked through after each beat, so short ones
    // are caught too.
    for (int beat = 0; beat < 750; ++beat) {
      Beats(0.04f);
      for (const BaseEffect* effect : stage->GetObject().AllBelow<BaseEffect>()) {
        const bool isAtItsHeight = effect->Painter().Age() > (effect->tid == EFFECT_DRAGON_FIRE ? 0.8f : 0.2f);
        // The insertion comes last in the condition: an effect that is hidden or still too young
        // is not marked as seen and can be pictured at a later beat.
        if (effect->IsShown() && isAtItsHeight && seen.insert(effect->tid).second)
          Picture("boss_" + effect->GetObject().name);
      }
    }
  }
}

TEST_F(EffectGalleryTest, DISABLED_Records) {
  OpenWindow(100);
  field->AddUnit(Side::Ai, CHARA_SWORDMAN, {88, 48});
  for (const auto& [rid, name] : data::EffectsCsvData::RecordIdValue) {
    effects.Play({.rid = rid, .mapPos = {88, 48}, .direction = {-1, 0}});
    Wait(data::EffectsCsvData::LiveTime(rid) == 0 ? 0.8f : 0.24f);
    // The number keeps the files apart where two records share a name.
    Picture(fmt::format("{}_{}", rid, name));
    // Without this, what is left of one record would show in the picture of the next.
    effects.ClearAll();
  }
}

TEST_F(EffectGalleryTest, DISABLED_Projectiles) {
  OpenWindow(130);
  int count = 0;
  std::vector<EffectPainter*> painters;
  for (const auto& [rid, name] : data::ProjectilesCsvData::RecordIdValue) {
    EffectPainter& painter = ProjectileSource::Of(rid).prefab.Make<EffectPainter>();
    // The projectile's own component is switched off; the loop below moves the painter and
    // advances its time.
    painter.Get<VisProjectile>()->SetEnabled(false);
    const engine::Vec3 right = camera->GetObject().WorldRotation() * engine::Vec3(1, 0, 0);
    // The cross product with the upward axis lies flat on the ground, however far the camera is
    // tilted.
    const engine::Vec3 ahead = glm::cross(right, engine::Vec3(0, 1, 0));
    // Seven to a row, 12 apart, with 17 between the rows. Number 9 is in column 2 of row 1, so it
    // starts at 24 - 48 = -24 to the right and 17 - 26 = -9 ahead.
    painter.GetObject().SetPosition(engine::Vec3(88, 4, 48) + right * (count % 7 * 12.f - 48) +
                                    ahead * (count / 7 * 17.f - 26));
    painter.GetObject().SetRotation(engine::FromEuler({0, -128, 0}));
    painter.Play();
    painters.push_back(&painter);
    ++count;
  }
  for (int frame = 0; frame < 15; ++frame) {
    for (EffectPainter* painter : painters) {
      engine::Object& object = painter->GetObject();
      // Over 15 frames this adds up to 12 along the projectile's own X axis, the width of one
      // column. The yaw is the camera's, so columns that start at -48 to 24 end at -36 to 36, even
      // about the middle.
      object.SetPosition(object.Position() + object.Rotation() * engine::Vec3(0.8f, 0, 0));
      painter->Advance(Frame);
    }
  }
  Picture("projectiles");
}

TEST_F(EffectGalleryTest, DISABLED_Texts) {
  OpenWindow(100);
  for (const auto language : {data::Language::EN, data::Language::CN}) {
    ui::ChangeLanguage(language);
    int count = 0;
    for (const auto& [rid, name] : data::BattleTextCsvData::RecordIdValue) {
      // The two texts for a lowered value get a negative number, the others a positive one.
      const int sign = rid == BATTLE_TXT_BUFF_DOWN || rid == BATTLE_TXT_BUFF_DOWN2 ? -1 : 1;
      texts.Create({.rid = rid,
                    .first = {sign * (rid < 6 ? 1280 : 1234567), 4},
                    .second = {-30, 8},
                    .mapPos = {70 + count / 4 * 11, 32 + count % 4 * 12},
                    .height = 4});
      ++count;
    }
    Wait(0.4f);
    Picture(language == data::Language::EN ? "texts_en" : "texts_cn");
    texts.Clear();
  }
}

}  // namespace
}  // namespace battlefield
