/*
 * Checks sound sources against game time and, in the last test, against the samples that reach the
 * sound card. The fixture puts one source with a clip into a fresh engine, and Quarters turns its
 * state over several steps into a string. Whether a source plays follows the time given to
 * Engine::Step, while the mixer runs in real time on its own thread. Tests that look at the mixer
 * therefore halt its channels or wait for its buffers.
 */
#include "engine/audio/audio.h"

#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/device/app.h"
#include "engine/scene/engine.h"
#include "engine/scene/tween.h"

namespace engine {
namespace {

struct AudioTest : testing::Test {
  void SetUp() override {
    Engine::Reset();
    source = &Object::Make("speaker").Add<AudioSource>();
    source->clip = clip;
    ASSERT_TRUE(clip);
    ASSERT_GT(clip->Length(), 0.2f);
  }
  void TearDown() override { Engine::Reset(); }
  // Steps so many frames, each a quarter of the clip long. Returns "#" for each in which it plays, and "." for the
  // others.
  std::string Quarters(int frames) {
    std::string playing;
    for (int i = 0; i < frames; ++i) {
      // Read before the step, so a clip just started shows as exactly four "#".
      playing += source->Playing() ? '#' : '.';
      Engine::Step(clip->Length() / 4);
    }
    return playing;
  }
  std::shared_ptr<Clip> clip = Clip::Load("SFX/Typing");
  AudioSource* source = nullptr;
};

TEST_F(AudioTest, PlayingTimesFollowGameTime) {
  EXPECT_EQ(Quarters(1), ".");
  source->Play();
  EXPECT_EQ(Quarters(6), "####..");

  source->Play();
  EXPECT_EQ(Quarters(2), "##");
  source->Pause();
  EXPECT_EQ(Quarters(5), ".....");
  source->Resume();
  EXPECT_EQ(Quarters(4), "##..");

  source->Play();
  source->Stop();
  EXPECT_EQ(Quarters(1), ".");
  source->clip = nullptr;
  source->Play();
  EXPECT_EQ(Quarters(1), ".");
}

TEST_F(AudioTest, ALoopThatIsSwitchedOffPlaysToItsEnd) {
  source->loop = true;
  source->Play();
  // Nine quarters are two rounds and one quarter, so three quarters remain once the loop is off.
  EXPECT_EQ(Quarters(9), "#########");
  source->loop = false;
  EXPECT_EQ(Quarters(5), "###..");

  source->Play();
  Quarters(2);
  source->loop = true;
  EXPECT_EQ(Quarters(6), "######");
}

TEST_F(AudioTest, HidingSilencesAndClipsAreShared) {
  source->loop = true;
  source->Play();
  source->Show(false);
  EXPECT_FALSE(source->Playing());
  EXPECT_EQ(Clip::Load("SFX/Typing"), clip);
  EXPECT_EQ(Clip::Load("SFX/typing"), nullptr);
  EXPECT_EQ(Clip::Load("CSV/Sfx"), nullptr);
}

TEST_F(AudioTest, AStoppedClipIsLetGoThoughNoOtherSoundFollows) {
  source->Play();
  source->Stop();
  source->clip = nullptr;
  // Gives up the test's own reference, so only the playing side can still hold the clip.
  const std::weak_ptr<Clip> stopped = std::exchange(clip, nullptr);
  Mix_HaltChannel(-1);  // the card's short fade runs in real time
  Engine::Step(0.02f);
  EXPECT_TRUE(stopped.expired());
}

TEST_F(AudioTest, MusicGoesOnWhenTheSoundServerHasStartedAnew) {
  setenv("SDL_AUDIODRIVER", "a server that has ended", 1);
  source->loop = true;
  source->Play();
  App::soundLost.Raise();
  Engine::Step(0.02f);
  EXPECT_EQ(Mix_Playing(-1), 1);
  unsetenv("SDL_AUDIODRIVER");
  source->Stop();
  Mix_HaltChannel(-1);
}

// Two tracks, one fading out under the other, and effects over both. The test measures what reaches the sound card.
TEST_F(AudioTest, TheCardHearsWhatPlaysAtItsVolume) {
  // Static because a mixer callback can't capture, and atomic because it runs on the audio thread.
  static std::atomic<int> peak;
  static std::atomic<int> buffers;
  Mix_SetPostMix(
      [](void*, uint8_t* bytes, int size) {
        const auto* samples = reinterpret_cast<const int16_t*>(bytes);
        for (int i = 0; i < size / 2; ++i) peak = std::max<int>(peak, std::abs(samples[i]));
        ++buffers;
      },
      nullptr);
  // The loudest sample of the next few buffers.
  const auto loudest = [] {
    Engine::Step(0);  // volumes reach the card
    // Lets two buffers pass that may still hold the old volumes, then measures over four new ones.
    for (int end = buffers + 2; buffers < end;) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    peak = 0;
    for (int end = buffers + 4; buffers < end;) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return int(peak);
  };
  Mix_HaltChannel(-1);
  EXPECT_EQ(loudest(), 0);
  AudioSource& over = Object::Make("screen").Add<AudioSource>();
  for (AudioSource* music : {source, &over}) {
    music->clip = Clip::Load("BGM/Battle");
    music->loop = true;
    music->Play();
  }
  const int both = loudest();
  EXPECT_GT(both, 3000);
  TweenTo(source, &AudioSource::volume, 0.f, 1);
  // Steps 1.2 seconds, past the end of the one-second fade. At volume 0 the source still counts as
  // playing.
  for (int i = 0; i < 40; ++i) Engine::Step(0.03f);
  EXPECT_TRUE(source->Playing());
  over.mute = true;
  EXPECT_EQ(loudest(), 0);
  over.mute = false;
  over.volume = 0.1f;
  const int quiet = loudest();
  EXPECT_GT(quiet, 0);
  EXPECT_LT(quiet, both / 4);
  over.PlayOnce(clip);
  over.PlayOnce(clip, 0.5f);
  // Stop also ends the effects started with PlayOnce.
  over.Stop();
  EXPECT_EQ(loudest(), 0);
  Mix_SetPostMix(nullptr, nullptr);
}

}  // namespace
}  // namespace engine
