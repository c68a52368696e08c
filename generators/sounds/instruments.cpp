#include "instruments.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <numbers>
#include <sstream>
#include <stdexcept>

namespace sounds {

namespace {

constexpr double Turn = 2 * std::numbers::pi;

double Hertz(double semitones) { return 440 * std::exp2((semitones - 57) / 12); }

float Noise(std::mt19937& chance) { return float(int32_t(chance())) * 0x1p-31f; }

// Lets pass what is below `hertz`.
struct LowPass {
  explicit LowPass(double hertz) : share(float(1 - std::exp(-Turn * hertz / Rate))) {}
  float operator()(float in) { return last += share * (in - last); }
  float share, last = 0;
};

// Lets pass what is around `hertz`; the narrower, the longer it rings.
struct BandPass {
  float operator()(float in, double hertz, double width) {
    const float f = float(2 * std::sin(std::numbers::pi * std::min(hertz, Rate / 6.5) / Rate));
    low += f * band;
    const float high = in - low - float(width) * band;
    band += f * high;
    return band * float(width);
  }
  float low = 0, band = 0;
};

// From 0 up to 1 during the attack, 1 while the note is held, then down until it can't be heard.
struct Envelope {
  Envelope(const Instrument& instrument, double held)
      : attack(instrument.attack), held(held), decay(instrument.decay) {}
  size_t Samples() const { return size_t((held + decay) * Rate); }
  double At(double time) const {
    const double up = std::min(1.0, time / attack), down = std::clamp((time - held) / decay, 0.0, 1.0);
    return up * up * (3 - 2 * up) * (1 - down) * (1 - down);
  }
  double attack, held, decay;
};

// A tone with all its overtones, each `bright` times the one below: the sum of that series in one step.
float Rich(float phase, float bright) {
  return (1 - bright) * std::sin(phase) / (1 - 2 * bright * std::cos(phase) + bright * bright);
}

// The oscillator of voices and horns.
struct Throat {
  void SetPitch(double semitones) { step = float(Turn * Hertz(semitones) / Rate); }
  float operator()(float bright) {
    phase += step;
    if (phase > float(Turn)) phase -= float(Turn);
    return Rich(phase, bright);
  }
  float phase = 0, step = 0;
};

// Semitones of a sustained note at a moment: sliding from one end to the other, trembling after a while.
double PitchAt(const Instrument& instrument, const Note& note, double time) {
  const double slide = std::clamp(time / note.length, 0.0, 1.0);
  const double tremble = instrument.vibrato * std::sin(Turn * 5.2 * time) * std::clamp(time * 3 - 0.5, 0.0, 1.0);
  return note.from + (note.to - note.from) * slide + tremble;
}

std::vector<float> Struck(const Instrument& instrument, const Note& note, std::mt19937& chance) {
  std::vector<float> out(size_t((instrument.decay + 0.02) * Rate)), bend(out.size());
  for (size_t i = 0; i < out.size(); ++i)
    bend[i] = float(Turn / Rate * std::exp2(instrument.bend / 12 * std::exp(-double(i) / Rate / 0.035)));
  for (const auto& [ratio, volume] : instrument.modes) {
    const double hertz = Hertz(note.from) * ratio;
    const float fade = float(std::exp(-6.9 / Rate / (instrument.decay / std::pow(ratio, 0.6))));
    float loud = float(volume), phase = 0;
    for (size_t i = 0; i < out.size() && hertz < 0.42 * Rate; ++i) {
      out[i] += loud * std::sin(phase);
      phase += float(hertz) * bend[i];
      loud *= fade;
    }
  }
  LowPass dull(instrument.colour);
  const float fade = float(std::exp(-6.9 / Rate / std::min(instrument.decay, 0.03 + instrument.decay * 0.35)));
  float loud = float(instrument.hiss) * 2;
  for (float& sample : out) sample += std::exchange(loud, loud * fade) * dull(Noise(chance));
  return out;
}

std::vector<float> Plucked(const Instrument& instrument, const Note& note, std::mt19937& chance) {
  const double period = Rate / Hertz(note.from) - 0.5;  // the averaging below takes half a sample
  const size_t whole = size_t(period - 0.1);
  const double rest = period - double(whole), tune = (1 - rest) / (1 + rest);
  const double keep = std::pow(10, -3 / (Hertz(note.from) * instrument.decay));
  std::vector<float> string(whole);
  LowPass soft(800 + 7000 * instrument.bright), softer(2000 + 7000 * instrument.bright);
  for (size_t i = 0; i < 2 * whole; ++i) string[i % whole] = softer(soft(Noise(chance)));  // twice: the ends meet
  float mean = 0, power = 0;
  for (float s : string) mean += s / float(whole);
  for (float& s : string) {
    s -= mean;
    power += s * s / float(whole);
  }
  for (float& s : string) s *= 0.45f / std::sqrt(power);
  std::vector<float> out(size_t(instrument.decay * 0.9 * Rate));
  float last = 0, tuned = 0, tunedFrom = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    float& place = string[i % whole];
    const float averaged = float(keep) * 0.5f * (place + std::exchange(last, place));
    tuned = float(tune) * (averaged - tuned) + std::exchange(tunedFrom, averaged);
    out[i] = place;
    place = tuned;
  }
  return out;
}

std::vector<float> Blown(const Instrument& instrument, const Note& note, std::mt19937& chance) {
  const Envelope envelope(instrument, note.length);
  std::vector<float> out(envelope.Samples());
  LowPass breath(instrument.colour);
  Throat one, other{.phase = 1};  // two players, a little apart
  for (size_t i = 0; i < out.size(); ++i) {
    const double time = double(i) / Rate;
    const float loud = float(envelope.At(time)), bright = float(instrument.bright) * (0.4f + 0.6f * loud);
    if (i % 16 == 0) {
      one.SetPitch(PitchAt(instrument, note, time));
      other.SetPitch(PitchAt(instrument, note, time) + 0.05);
    }
    out[i] = loud * (one(bright) + other(bright) + float(instrument.hiss) * breath(Noise(chance)));
  }
  return out;
}

std::vector<float> Wind(const Instrument& instrument, const Note& note, std::mt19937& chance) {
  const Envelope envelope(instrument, note.length);
  std::vector<float> out(envelope.Samples());
  BandPass band;
  double crackle = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    const double time = double(i) / Rate;
    const float tone = band(Noise(chance), Hertz(PitchAt(instrument, note, time)), instrument.width);
    if (instrument.growl > 0 && chance() % 1024 == 0) crackle = 1 + double(chance() % 4);  // as fire does
    crackle *= 0.996;
    const double loud = envelope.At(time) * (1 - instrument.growl + instrument.growl * crackle);
    out[i] = float(loud / std::sqrt(instrument.width)) * tone;
  }
  return out;
}

struct Vowel {
  char name;
  double formants[3];
};
constexpr Vowel Vowels[] = {{'a', {750, 1200, 2500}},
                            {'e', {480, 1750, 2450}},
                            {'i', {310, 2100, 2900}},
                            {'o', {500, 880, 2400}},
                            {'u', {330, 750, 2250}}};

const Vowel& Pick(const std::string& names, std::mt19937& chance) {
  return *std::ranges::find(Vowels, names[chance() % names.size()], &Vowel::name);
}

std::vector<float> Voice(const Instrument& instrument, const Note& note, std::mt19937& chance) {
  const Envelope envelope(instrument, note.length);
  std::vector<float> out(envelope.Samples());
  const Vowel &open = Pick(instrument.vowels, chance), &close = Pick(instrument.vowels, chance);
  BandPass mouth[3];
  LowPass breath(instrument.colour), uneven(30);
  Throat throat;
  for (size_t i = 0; i < out.size(); ++i) {
    const double time = double(i) / Rate, along = std::clamp(time / note.length, 0.0, 1.0);
    const float rough = float(instrument.growl) * uneven(Noise(chance)) * 10;
    if (i % 16 == 0) throat.SetPitch(PitchAt(instrument, note, time) + rough * 0.6);
    const float air = throat(float(instrument.bright)) * (1 + rough) + float(instrument.hiss) * breath(Noise(chance));
    float sound = 0;
    for (size_t f = 0; f < 3; ++f) {
      const double hertz = (open.formants[f] + (close.formants[f] - open.formants[f]) * along) / instrument.size;
      sound += mouth[f](air, hertz, 0.16) / (1 + 0.6f * float(f));
    }
    out[i] = float(envelope.At(time) * 5) * sound;
  }
  return out;
}

struct Kind {
  std::string_view name;
  std::vector<float> (*play)(const Instrument&, const Note&, std::mt19937&);
};
constexpr Kind Kinds[] = {{"struck", Struck}, {"string", Plucked}, {"blown", Blown}, {"wind", Wind}, {"voice", Voice}};

}  // namespace

std::vector<float> Instrument::Play(const Note& played, std::mt19937& chance) const {
  std::vector<float> out = std::ranges::find(Kinds, kind, &Kind::name)->play(*this, played, chance);
  constexpr size_t start = size_t(0.002 * Rate);  // none begins with a click
  for (size_t i = 0; i < out.size(); ++i)
    out[i] *= float(volume * played.volume) * (i < start ? float(i) / float(start) : 1);
  return out;
}

static void Set(Instrument& instrument, const std::string& name, std::istringstream& words) {
  static const std::map<std::string, double Instrument::*> numbers = {
      {"volume", &Instrument::volume},   {"pan", &Instrument::pan},       {"attack", &Instrument::attack},
      {"decay", &Instrument::decay},     {"bright", &Instrument::bright}, {"hiss", &Instrument::hiss},
      {"colour", &Instrument::colour},   {"bend", &Instrument::bend},     {"width", &Instrument::width},
      {"vibrato", &Instrument::vibrato}, {"growl", &Instrument::growl},   {"size", &Instrument::size}};
  std::string text;
  if (name == "modes") {
    instrument.modes.clear();
    for (double ratio; words >> ratio;) {
      double volume = 1;
      if (words.peek() == '/') words.ignore() >> volume;
      instrument.modes.emplace_back(ratio, volume);
    }
    words.clear();
  } else if (const auto number = numbers.find(name); number != numbers.end()) {
    if (!(words >> instrument.*number->second)) throw std::runtime_error(name + " needs a number");
  } else if (name == "note" && words >> text) {
    instrument.note = ParseNote(text);
  } else if (name == "vowels" && words >> text && text.find_first_not_of("aeiou") == text.npos) {
    instrument.vowels = text;
  } else {
    throw std::runtime_error("unknown: " + name);
  }
}

std::map<std::string, Instrument> ReadInstruments(const std::string& file) {
  std::ifstream stream(file);
  if (!stream) throw std::runtime_error(file + " cannot be read");
  std::map<std::string, Instrument> instruments;
  int number = 0;
  for (std::string line; std::getline(stream, line);) try {
      ++number;
      std::istringstream words(line.substr(0, line.find('#')));
      std::string name, setting;
      if (!(words >> name)) continue;
      Instrument& instrument = instruments[name];
      words >> instrument.kind;
      if (std::ranges::find(Kinds, instrument.kind, &Kind::name) == std::end(Kinds))
        throw std::runtime_error("unknown kind: " + instrument.kind);
      while (words >> setting) Set(instrument, setting, words);
    } catch (const std::exception& error) {
      throw std::runtime_error(fmt::format("{}:{}: {}", file, number, error.what()));
    }
  return instruments;
}

}  // namespace sounds
