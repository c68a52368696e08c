// The instruments: a few ways to make a tone, each with settings from resources/Sound/instruments.txt.
//
//   lute   string  decay 1.6  bright .5  pan -.2
//   drum   struck  note A2  decay .5  modes 1 1.6/.4 2.1/.2  bend 5  hiss .3  colour 800
//
// - struck  sine modes (ratio/volume) that die away, the higher the sooner; `bend` semitones higher at the blow
// - string  plucked
// - blown   sustained; brighter the louder
// - wind    noise around the pitch, `width` wide
// - voice   sustained, sung on `vowels`, chosen anew for every note when there are several
#pragma once
#include <map>
#include <random>
#include <string>
#include <vector>

#include "score.h"

namespace sounds {

constexpr double Rate = 22050;  // samples a second

struct Instrument {
  std::string kind;
  double note = 36;  // what "x" plays
  double volume = 1;
  double pan = 0;         // -1 left, 1 right
  double attack = 0.005;  // seconds until it is full
  double decay = 0.3;     // seconds until it can't be heard: after the blow, or after the end of a sustained note
  double bright = 0.5;    // share of each overtone against the one below it; 0 to 1
  double hiss = 0;        // share of noise: of the blow, or of breath
  double colour = 3000;   // Hz up to which the noise reaches
  double bend = 0;
  double width = 0.5;
  double vibrato = 0;  // semitones
  double growl = 0;    // 0 to 1
  double size = 1;     // of who speaks: 2 is a giant
  std::vector<std::pair<double, double>> modes = {{1, 1}};
  std::string vowels = "a";

  // Samples from the start of the note until it can't be heard any more.
  std::vector<float> Play(const Note& note, std::mt19937& chance) const;
};

std::map<std::string, Instrument> ReadInstruments(const std::string& file);  // throws with file and line

}  // namespace sounds
