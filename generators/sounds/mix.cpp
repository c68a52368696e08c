#include "mix.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

namespace sounds {

namespace {

constexpr double MusicLevel = 0.09;  // root mean square
// The sheets play music at two thirds of the volume of effects. Those are louder than it for less than a second.
constexpr double BesideMusic = 0.5 * MusicLevel;
constexpr double LoudSeconds = 0.45;
constexpr size_t Window = size_t(0.05 * Rate);

// The echoes of a small hall for one ear.
class Hall {
 public:
  explicit Hall(size_t apart) {
    for (size_t i = 0; i < 4; ++i) mWalls[i].resize(Delays[i] + apart);
    for (size_t i = 0; i < 2; ++i) mBlurs[i].resize(Delays[4 + i] + apart);
  }
  float operator()(float in) {
    float out = 0;
    for (size_t i = 0; i < 4; ++i) {
      float& place = mWalls[i][mAt % mWalls[i].size()];
      mSoft[i] += 0.55f * (place - mSoft[i]);
      out += place;
      place = in + mSoft[i] * 0.78f;
    }
    for (std::vector<float>& blur : mBlurs) {
      float& place = blur[mAt % blur.size()];
      const float through = place - 0.5f * out;
      place = out + 0.5f * place;
      out = through;
    }
    ++mAt;
    return out * 0.25f;
  }

 private:
  static constexpr size_t Delays[] = {601, 691, 773, 839, 277, 113};
  std::vector<float> mWalls[4], mBlurs[2];
  float mSoft[4] = {};
  size_t mAt = 0;
};

void AddHall(std::vector<float>& samples, size_t apart, float share, Ending ending) {
  Hall hall(apart);
  // A loop is heard once before it counts, so that its beginning has the echoes of its end.
  if (ending == Ending::Loops)
    for (float sample : samples) hall(sample);
  for (float& sample : samples) sample += share * hall(sample);
}

// The loudness of each twentieth of a second. Deep tones count less, as they do to the ear.
std::vector<double> Levels(const Sound& sound) {
  std::vector<double> levels(sound.Size() / Window + 1);
  const double share = 1 - std::exp(-2 * std::numbers::pi * 180 / Rate);
  double deep = 0;
  for (size_t i = 0; i < sound.Size(); ++i) {
    const double sample = (sound.left[i] + sound.right[i]) / 2;
    deep += share * (sample - deep);
    levels[i / Window] += (sample - deep) * (sample - deep) / double(Window);
  }
  for (double& level : levels) level = std::sqrt(level);
  return levels;
}

// How much louder a sound must be made.
double GainOfMusic(const Sound& sound) {
  double sum = 0;
  const std::vector<double> levels = Levels(sound);
  for (double level : levels) sum += level * level / double(levels.size());
  return MusicLevel / std::sqrt(sum);
}

// The root mean square of the loudest 0.4 seconds: what lasts sounds louder than a blow of the same level.
double LastingLevel(const std::vector<double>& levels) {
  constexpr size_t Windows = 8;
  double loudest = 0, sum = 0;
  for (size_t i = 0; i < levels.size(); ++i) {
    sum += levels[i] * levels[i];
    if (i >= Windows) sum -= levels[i - Windows] * levels[i - Windows];
    loudest = std::max(loudest, sum);
  }
  return std::sqrt(loudest / Windows);
}

double GainOfEffect(const Sound& sound) {
  float peak = 0;
  for (size_t i = 0; i < sound.Size(); ++i) peak = std::max({peak, std::abs(sound.left[i]), std::abs(sound.right[i])});
  const std::vector<double> levels = Levels(sound);
  return std::min({0.9 / peak, 0.3 / std::ranges::max(levels), 0.13 / LastingLevel(levels)});
}

// Lets a sound that stays loud come down to the music, by at most 0.9 dB in 50 ms. It never swells again.
void Settle(Sound& sound) {
  const std::vector<double> levels = Levels(sound);
  std::vector<float> gains(levels.size() + 1, 1);
  double loud = 0;
  for (size_t i = 0; i < levels.size(); ++i) {
    const bool isTooLong = levels[i] > BesideMusic && (loud += Window / Rate) > LoudSeconds;
    const float wanted = isTooLong ? float(BesideMusic / levels[i]) : 1;
    gains[i + 1] = std::clamp(wanted, gains[i] * 0.9f, gains[i]);
  }
  for (size_t i = 0; i < sound.Size(); ++i) {
    const float from = gains[i / Window], to = gains[i / Window + 1];
    const float gain = from + (to - from) * float(i % Window) / float(Window);
    sound.left[i] *= gain;
    sound.right[i] *= gain;
  }
}

// Leaves quiet samples alone and never reaches 1.
float Limited(double sample) {
  constexpr double knee = 0.6;
  const double over = std::abs(sample) - knee;
  return float(over <= 0 ? sample : std::copysign(knee + (0.95 - knee) * std::tanh(over / (0.95 - knee)), sample));
}

void Add(Sound& sound, const std::vector<float>& samples, size_t start, double pan, Ending ending) {
  const float left = float(std::min(1.0, 1 - pan)), right = float(std::min(1.0, 1 + pan));
  const size_t end = start + samples.size();
  if (ending == Ending::FadesOut && end > sound.Size()) {
    sound.left.resize(end);
    sound.right.resize(end);
  }
  for (size_t i = 0; i < samples.size(); ++i) {
    sound.left[(start + i) % sound.Size()] += left * samples[i];
    sound.right[(start + i) % sound.Size()] += right * samples[i];
  }
}

// Cuts silence at the end and lets the last hundredth of a second fade.
void Trim(Sound& sound) {
  size_t end = sound.Size();
  while (end > 1 && std::abs(sound.left[end - 1]) < 0.004f && std::abs(sound.right[end - 1]) < 0.004f) --end;
  const size_t fade = std::min(end, size_t(0.01 * Rate));
  for (std::vector<float>* ear : {&sound.left, &sound.right}) {
    ear->resize(end);
    for (size_t i = 0; i < fade; ++i) (*ear)[end - 1 - i] *= float(i) / float(fade);
  }
}

}  // namespace

Sound Mix(const Score& score, const std::map<std::string, Instrument>& instruments, Ending ending, unsigned seed) {
  std::mt19937 chance(seed);
  const size_t length = ending == Ending::Loops ? size_t(score.Length() * Rate) : 1;
  Sound sound{std::vector<float>(length), std::vector<float>(length)};
  for (const Lane& lane : score.lanes) {
    const auto found = instruments.find(lane.instrument);
    if (found == instruments.end()) throw std::runtime_error(fmt::format("no instrument \"{}\"", lane.instrument));
    for (Note note : Notes(score, lane, found->second.note, seed)) {
      // Each note comes a little late and at a volume of its own, as when people play.
      if (ending == Ending::Loops) {
        note.start += double(chance() % 100) * 1e-4;
        note.volume *= 0.92 + double(chance() % 16) * 0.01;
      }
      if (note.volume > 0)
        Add(sound, found->second.Play(note, chance), size_t(note.start * Rate), found->second.pan, ending);
    }
  }
  if (ending == Ending::FadesOut) Add(sound, std::vector<float>(size_t(0.3 * Rate)), sound.Size(), 0, ending);
  const float hall = ending == Ending::Loops ? 0.35f : 0.12f;
  AddHall(sound.left, 0, hall, ending);
  AddHall(sound.right, 23, hall, ending);

  const double gain = score.volume * (ending == Ending::Loops ? GainOfMusic(sound) : GainOfEffect(sound));
  for (std::vector<float>* ear : {&sound.left, &sound.right})
    for (float& sample : *ear) sample = Limited(sample * gain);
  if (ending == Ending::FadesOut) {
    if (!score.isAlone) Settle(sound);
    Trim(sound);
  }
  return sound;
}

}  // namespace sounds
