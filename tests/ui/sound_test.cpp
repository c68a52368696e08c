// Music and effects: what can be heard when.
#include "data/tables/BGM.h"
#include "data/tables/Sfx.h"
#include "engine/base/settings.h"
#include "fixture.h"
#include "tests/state/tables.h"
#include "ui/sound/bgm_manager.h"
#include "ui/sound/sfx_manager.h"
#include "ui/sound/sound_player.h"
#include "ui/sound/sound_settings.h"

namespace ui {
namespace {

using state::Rows;

// Puts known rows into the tables before each test. Tracks 1 and 3 differ in one thing: 3 has a
// second of silence before it. The effect has equal least and greatest values, so neither its
// pause nor its volume can vary.
class SoundTest : public UiTest {
 protected:
  SoundTest() {
    data::BGMRecord track{.ClipName = "Home", .DefaultVolume = 0.8f, .DefaultFadeInTime = 1, .DefaultFadeOutTime = 2};
    Rows<data::BGMCsvData>()[1] = track;
    track.DefaultDelayTimeToPlay = 1;
    Rows<data::BGMCsvData>()[3] = track;
    Rows<data::SfxCsvData>()[1] = {
        .Prefab = "Loading", .MaxInterval = 0.5f, .MinInterval = 0.5f, .MaxVolume = 1, .MinVolume = 1};
    Wait(1);
  }
  BGMManager& music = BGMManager::Instance();
};

TEST_F(SoundTest, SoundsAreOnUntilSwitchedOff) {
  std::vector<std::pair<bool, bool>> switches;
  // Declared after `switches`, so it is destroyed before the vector that its listener writes to.
  struct : engine::Referable {
  } player;
  SoundSettings::changed.Add(&player,
                             [&] { switches.emplace_back(SoundSettings::BGMEnable(), SoundSettings::SFXEnable()); });
  SoundSettings::Init();
  SoundSettings::SetBGMOpenState(false);
  // The stored number is turned round: 1 means switched off, 0 means on.
  EXPECT_EQ(engine::Settings::Number("BGM_ENABLE_KEY"), 1);
  // Writing the setting directly raises no event. The 2 counts as off, as the third pair shows:
  // ResetSound() switches the music on first and raises the event, then does the same for the
  // effects.
  engine::Settings::Set("SFX_ENABLE_KEY", 2);
  SoundSettings::ResetSound();
  // The fallback of 7 shows that 0 was really stored and the key not just removed.
  EXPECT_EQ(engine::Settings::Number("SFX_ENABLE_KEY", 7), 0);
  EXPECT_THAT(switches, testing::ElementsAre(std::pair(true, true), std::pair(false, true), std::pair(true, false),
                                             std::pair(true, true)));
}

TEST_F(SoundTest, ANewTrackFollowsTheOldOne) {
  music.Play(1);
  Wait(0.5f);
  // Half of the 1 s fade-in to 0.8 gives 0.4.
  EXPECT_NEAR(music.Volume(), 0.4f, 0.05f);
  Wait(1);
  EXPECT_NEAR(music.Volume(), 0.8f, 0.01f);

  music.Play(3);  // 2 s out, 1 s of silence, 1 s in
  Wait(1);
  EXPECT_NEAR(music.Volume(), 0.4f, 0.05f);
  // 2.5 s after the request the old track has been out for half a second and the new one is not
  // due until 3 s. At 3.5 s it is halfway in, at 0.4 again.
  Wait(1.5f);
  EXPECT_FALSE(music.IsPlaying());
  Wait(1);
  EXPECT_NEAR(music.Volume(), 0.4f, 0.05f);
}

TEST_F(SoundTest, TheNewestRequestWins) {
  music.Play(3);
  Wait(0.5f);
  music.Stop();  // during the silence before it
  // The track was due 1 s after Play(), so 2 s would show a start that Stop() had failed to
  // cancel.
  Wait(2);
  EXPECT_FALSE(music.IsPlaying());
  music.Play(3);
  // Replaces the waiting request for track 3, which would have been heard within these 3 s.
  music.Play(1, 0.2f, 0, 0);
  Wait(3);
  EXPECT_NEAR(music.Volume(), 0.2f, 0.01f);
}

TEST_F(SoundTest, AScreenLaysItsOwnTrackOverTheMusic) {
  music.Play(1, 0.5f, 0, 0);
  Wait(0.1f);
  music.FadeOut();
  music.PlayOtherChannel(3);
  Wait(1.1f);
  // FadeOut() leaves the track running at volume 0, so it can come back without a new Play(). The
  // other channel does not count in Volume().
  EXPECT_EQ(music.Volume(), 0);
  EXPECT_TRUE(music.IsPlaying());
  music.StopOtherChannel();
  music.FadeIn(0.5f);
  Wait(1.1f);
  EXPECT_NEAR(music.Volume(), 0.5f, 0.01f);
}

TEST_F(SoundTest, APauseHoldsBackTheTrackThatWasToFollow) {
  music.Play(1, -1, 0, 0);
  Wait(0.1f);
  music.Play(3);
  Wait(0.5f);
  music.Pause();
  // The change needs 2 s of fading and 1 s of silence. Had it gone on during the pause, track 3
  // would be playing by now.
  Wait(5);
  EXPECT_FALSE(music.IsPlaying());
  music.UnPause();
  Wait(1.5f);
  EXPECT_TRUE(music.IsPlaying());
  music.Pause();
  // A new Play() ends the pause; no UnPause() is needed.
  music.Play(1, -1, 0, 0);  // the next scene's
  Wait(0.1f);
  EXPECT_TRUE(music.IsPlaying());
}

TEST_F(SoundTest, AScreenThatOpensDuringAChangeDoesNotCutTheOldTrackOff) {
  music.Play(1, 0.8f, 0, 0);
  Wait(0.1f);
  // The 0 takes away the new track's fade-in, while the old one still fades out over 2 s: after
  // 0.5 s it has gone from 0.8 to about 0.6.
  music.Play(3, -1, 0);
  Wait(0.5f);
  float loudest = music.Volume();
  EXPECT_GT(loudest, 0.4f);
  music.FadeOut();
  for (int frame = 0; frame < 200; ++frame) {
    Step();
    // Compares each step with the one before it, so a jump in either direction fails. In the end
    // the new track runs on, silent.
    EXPECT_NEAR(music.Volume(), loudest, 0.03f);
    loudest = music.Volume();
  }
  EXPECT_TRUE(music.IsPlaying());
  EXPECT_EQ(music.Volume(), 0);
}

TEST_F(SoundTest, EffectsKeepTheirPause) {
  SFXManager& effects = SFXManager::Instance();
  int played = 0;
  effects.played.Add(engine::Unowned([&](int) { ++played; }));
  // Counts the sounds that start while `act` runs; earlier ones are wiped out first.
  const auto heard = [&](auto act) {
    played = 0;
    act();
    return played;
  };
  EXPECT_EQ(heard([&] {
              // The first 1 is heard. The second falls into the 0.5 s pause of its row, and 0 and
              // -7 play nothing.
              for (const int id : {1, 1, 0, -7}) effects.Play(id);
            }),
            1);
  Wait(0.6f);
  // A delayed effect is counted down by GameUpdate(), not by the engine's time: twelve calls pass
  // in silence and the next one plays it.
  effects.Play(1, 0.5f);
  EXPECT_EQ(heard([&] {
              for (int i = 0; i < 12; ++i) effects.GameUpdate();
            }),
            0);
  EXPECT_EQ(heard([&] { effects.GameUpdate(); }), 1) << "in the 13th battle step";
  Wait(0.6f);
  SoundSettings::SetSFXOpenState(false);
  EXPECT_EQ(heard([&] { effects.Play(1); }), 0);
  SoundSettings::SetSFXOpenState(true);
  // Heard at once, without a wait, so the call made while effects were off did not start the 0.5 s
  // pause.
  EXPECT_EQ(heard([&] { effects.Play(1); }), 1);
}

TEST_F(SoundTest, ATabIsHeardWhenATapSelectsIt) {
  Rows<data::SfxCsvData>()[data::ERId::SFX_TABS] = data::SfxCsvData::At(1);
  std::vector<int> heard;
  SFXManager::Instance().played.Add(engine::Unowned([&](int sound) { heard.push_back(sound); }));
  auto& tab = engine::Object::Make("tab").Add<engine::RadioButton>();
  tab.OnClick({});
  // Longer than the 0.5 s pause of the sound, so the silence of the second tap comes from the
  // selection and not from the pause.
  Wait(1);
  tab.OnClick({});  // it is selected already
  EXPECT_THAT(heard, testing::ElementsAre(data::ERId::SFX_TABS));
}

TEST_F(SoundTest, TheSoundPlayersRoutineEndsUnlessItLoops) {
  for (const bool loop : {false, true}) {
    auto& player = engine::Object::Make("wind").Add<SoundPlayer>();
    player.loop = loop;
    player.sounds = {{.clip = "SFX/Loading", .delay = 0.5f}, {.clip = "SFX/Loading", .volume = 0.5f}};
    // Keeps the component from playing on its own beside the routine that is run by hand below.
    player.SetEnabled(false);  // only the routine plays
    const float length = engine::Clip::Load("SFX/Loading")->Length();
    const engine::RoutineRef run = player.Run(player.IEStart());
    // The first sound takes 0.5 s of delay and its length, so 0.2 s into the second the source has
    // the second's volume. One more length later both are over, and a routine still running must
    // have begun another round.
    Wait(length + 0.7f);
    EXPECT_EQ(player.Get<engine::AudioSource>()->volume, 0.5f);
    Wait(length);
    EXPECT_EQ(run.Running(), loop);
  }
}

}  // namespace
}  // namespace ui
