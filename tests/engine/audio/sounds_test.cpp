// Measures every generated sound: its length, loudness, ends and shrillness.
#include <SDL.h>
#include <gtest/gtest.h>

#include <numbers>

#include "engine/base/resources.h"

namespace engine {
namespace {

struct Measured {
  float seconds = 0, peak = 0, first = 0, last = 0;
  float step = 0;             // the largest change from one sample to the next
  float shrill = 0;           // share of the sound's power above about 5 kHz
  std::vector<float> levels;  // loudness of each twentieth of a second, deep tones counted less
  float Level() const {
    float sum = 0;
    for (float level : levels) sum += level * level;
    return std::sqrt(sum / float(levels.size()));
  }
};

Measured Listen(const std::string& path) {
  SDL_AudioSpec spec;
  uint8_t* bytes = nullptr;
  uint32_t size = 0;
  EXPECT_TRUE(SDL_LoadWAV(Resources::Find(path, Resources::Kind::Sound)->c_str(), &spec, &bytes, &size)) << path;
  const std::span samples(reinterpret_cast<const int16_t*>(bytes), size / 2);
  const size_t ears = spec.channels, window = size_t(spec.freq) / 20, count = samples.size() / ears;
  const float turn = 2 * std::numbers::pi_v<float> / float(spec.freq);
  const float deepShare = 1 - std::exp(-turn * 180), clearShare = 1 - std::exp(-turn * 5000);
  Measured heard{.seconds = float(count) / float(spec.freq), .levels = std::vector<float>(count / window + 1)};
  float deep = 0, clear = 0, before = 0, power = 0, high = 0;
  for (size_t i = 0; i < count; ++i) {
    const float sample = samples[i * ears] / 32768.f;
    if (i == 0) heard.first = before = sample;
    heard.peak = std::max(heard.peak, std::abs(sample));
    heard.step = std::max(heard.step, std::abs(sample - before));
    deep += deepShare * (sample - deep);
    clear += clearShare * (sample - clear);
    power += sample * sample;
    high += (sample - clear) * (sample - clear);
    heard.levels[i / window] += (sample - deep) * (sample - deep) / float(window);
    before = sample;
  }
  for (float& level : heard.levels) level = std::sqrt(level);
  heard.last = before;
  heard.shrill = high / power;
  SDL_FreeWAV(bytes);
  return heard;
}

TEST(Sounds, MusicLoopsWithoutASeamAndNothingDrownsIt) {
  float music = 0;
  const std::vector<std::string> tracks = Resources::List("BGM", Resources::Kind::Sound);
  EXPECT_GE(tracks.size(), 21u);
  for (const std::string& path : tracks) {
    SCOPED_TRACE(path);
    const Measured heard = Listen(path);
    EXPECT_GT(heard.seconds, 20);
    EXPECT_LT(heard.peak, 0.97f);
    EXPECT_LT(std::abs(heard.first - heard.last), heard.step / 2);
    EXPECT_LT(heard.shrill, 0.1f);
    EXPECT_GT(heard.Level(), 0.05f);
    music += heard.Level() / float(tracks.size());
  }

  std::vector<std::string> others = Resources::List("SFX", Resources::Kind::Sound);
  for (std::string& path : Resources::List("Speech", Resources::Kind::Sound)) others.push_back(std::move(path));
  EXPECT_GE(others.size(), 138u + 55u);
  for (const std::string& path : others) {
    SCOPED_TRACE(path);
    const Measured heard = Listen(path);
    EXPECT_LT(heard.seconds, 3);
    EXPECT_GT(heard.peak, 0.1f);
    EXPECT_LT(heard.peak, 0.97f);
    EXPECT_LT(std::abs(heard.first), 0.02f);
    EXPECT_LT(std::abs(heard.last), 0.02f);
    EXPECT_LT(heard.shrill, 0.35f);
    if (path == "SFX/BattleWin" || path == "SFX/BattleLose") continue;  // they play when the music has ended
    if (path.starts_with("Speech/")) continue;                          // a voice stands out of the music
    // The sheets play music at two thirds of the volume of effects.
    EXPECT_LT(std::ranges::count_if(heard.levels, [&](float level) { return level > music * 0.66f; }), 20);
  }
}

}  // namespace
}  // namespace engine
