/*
 * Loads cutscenes by their id, plays them on the interface's test fixture and checks what they
 * show and how they end. LoadCutscene gives a sequencer with its stage, and PlayCutscene starts it
 * from the beginning with a callback for the end, so one loaded scene can be played repeatedly.
 * The callback leaves a word in the fixture's record, which shows whether the end was told exactly
 * once.
 */
#include "battlefield/cutscenes/cutscene.h"

#include "data/tables/Cutscene.h"
#include "engine/draw/model.h"
#include "engine/scene/templates.h"
#include "tests/ui/fixture.h"

namespace battlefield {

using CutsceneTest = ui::UiTest;
using data::ERId::CUTSCENE_DRAGON_APPEARANCE;

TEST_F(CutsceneTest, EachNamesOnlyWhatExistsAndEndsOnce) {
  for (const auto& [id, name] : data::CutsceneCsvData::RecordIdValue) {
    SCOPED_TRACE(name);
    engine::Sequencer* scene = LoadCutscene(id);
    ASSERT_TRUE(scene);
    // The skip button must be hidden 2.9 seconds from either end, so a scene needs room for both
    // margins.
    EXPECT_GE(scene->duration, 6);
    for (const engine::Act& act : scene->acts)
      for (const auto& object : act.who)
        for (const std::string& clip : {act.clip, act.then})
          EXPECT_TRUE(clip.empty() || object->Get<engine::Model>()->HasClip(clip)) << object->name << ": " << clip;

    PlayCutscene(*scene, Tell("finished"));
    for (float time = 0; time < scene->duration + 1; time += 0.25f) Step(0.25f);
    // The scene has already run past its end, so this stop must not call the callback a second
    // time.
    scene->Stop();
    EXPECT_THAT(Told(), testing::ElementsAre("finished"));
    scene->GetObject().DestroyNow();
  }
}

TEST_F(CutsceneTest, CanBeSkippedOnlyInItsMiddleAndPlaysAgainFromItsStart) {
  engine::Sequencer& scene = *LoadCutscene(CUTSCENE_DRAGON_APPEARANCE);
  const engine::Object& boss = *scene.stage->Find("boss");
  const engine::Object& skip = *scene.GetObject().Find("buttonSkip");
  const engine::Vec3 start = boss.Position();
  for (int round = 0; round < 2; ++round) {
    PlayCutscene(scene, Tell("finished"));
    // The first round leaves the boss elsewhere, so in the second this shows that playing again
    // puts the figures back.
    EXPECT_EQ(boss.Position(), start);
    // The moment at which skipping is offered comes last, because the tap below needs the button
    // to be active.
    for (const auto& [time, offered] : {std::pair{2.9f, false}, {scene.duration - 2.9f, false}, {4, true}}) {
      scene.SetRunningTime(time);
      Step();
      EXPECT_EQ(skip.Active(), offered) << time;
    }
    EXPECT_NE(boss.Position(), start);
    Tap("buttonSkip");
    Wait(1);
    EXPECT_THAT(Told(), testing::ElementsAre("finished"));
  }
}

TEST_F(CutsceneTest, FiguresEndInTheSamePlacesAtAnyFrameRate) {
  engine::Sequencer& scene = *LoadCutscene(CUTSCENE_DRAGON_APPEARANCE);
  const engine::Object& soldier = *scene.stage->Find("guard/left1");
  std::vector<engine::Vec3> ends;
  // The coarse frames reach the end in larger leaps than the fine ones, and the figures must still
  // stop at the same place.
  for (const float frame : {0.05f, 0.33f}) {
    PlayCutscene(scene, {});
    while (scene.IsPlaying()) Step(frame);
    ends.push_back(soldier.Position());
  }
  EXPECT_LT(glm::distance(ends[0], ends[1]), 0.001);
}

TEST_F(CutsceneTest, AnUnknownOneIsLeftOut) { EXPECT_FALSE(LoadCutscene(99)); }

}  // namespace battlefield
