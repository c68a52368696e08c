// The notes of all sounds, read from resources/Sound/*.txt. Everything from "#" on is a comment.
//
//   SFX_REWARD .4 .7: horn C4 E4 G4; drum .5 x . x      name, seconds of a bar, volume; then one lane per instrument
//   SFX_GET_SOUL like SFX_REWARD +3 x1.2                higher by 3 semitones, and faster
//   SFX_DUBBING_* like murmur                           for every clip that has no line of its own
//   SFX_BATTLE_WIN 1.5 .85 alone: ...                   plays when the music has ended, so it may stay loud
//
//   BGM_HOME 2.4 1:                                     lanes may stand on lines of their own
//     lute .8  D4 F4 A4 . | G4 - - .                    its notes share each bar evenly; "." lets ring, "-" holds on
//              | C4+E4                                  goes on above
//     drum     x' . x, .                                x: the drum's own note; ' louder, , softer
//
// A lane that is shorter than the others starts again. Notes may slide ("C3>C5") or be chosen anew for each clip around
// a note ("A3?").
#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace sounds {

struct Note {
  double start = 0, length = 0;  // seconds
  double from = 0, to = 0;       // semitones above C0
  double volume = 1;
};

struct Lane {
  std::string instrument;
  double volume = 1;
  std::vector<std::vector<std::string>> bars;
};

struct Score {
  double bar = 1;  // seconds
  double volume = 1;
  double shift = 0;  // semitones added to every note
  bool isAlone = false;
  std::vector<Lane> lanes;
  size_t Bars() const;
  double Length() const { return bar * double(Bars()); }
};

// The notes of a lane for the whole score, in order. `own` is the pitch of "x" (semitones above C0), `seed` chooses the
// notes with "?".
std::vector<Note> Notes(const Score& score, const Lane& lane, double own, unsigned seed);

class ScoreBook {
 public:
  void Read(const std::string& file);  // throws with file and line
  // The score of a clip; throws when no line fits.
  Score Find(std::string_view clip) const;

 private:
  struct Entry {
    Score score;
    std::string like;  // empty, or another entry; then `score` holds only what changes
  };
  void ReadLine(std::string_view line);

  std::map<std::string, Entry, std::less<>> mEntries;
  Entry* mLast = nullptr;
};

double ParseNote(std::string_view name);  // "A4" or "Bb3", in semitones above C0

}  // namespace sounds
