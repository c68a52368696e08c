// Puts the notes of a score together: placed left and right, in a small hall, at an even loudness.
#pragma once
#include "instruments.h"

namespace sounds {

struct Sound {
  std::vector<float> left, right;  // of equal length, -1 to 1
  size_t Size() const { return left.size(); }
};

enum class Ending {
  FadesOut,  // lasts until the last note can't be heard
  Loops      // lasts its bars; what rings on at the end sounds in the beginning, so there is no seam
};

Sound Mix(const Score& score, const std::map<std::string, Instrument>& instruments, Ending ending, unsigned seed);

}  // namespace sounds
