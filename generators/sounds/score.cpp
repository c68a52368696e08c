/*
 * Turns text into timed notes in two stages. ScoreBook::Read hands each line to ReadLine, which
 * opens an entry or adds lanes to the one opened last, and keeps the notes as plain words. Find
 * then picks the entry for a clip and applies what a "like" line changes. Only Notes parses the
 * words and lays them out in seconds, so a misspelt note shows up there and not while reading.
 */
#include "score.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <fstream>
#include <optional>
#include <random>
#include <sstream>
#include <stdexcept>

namespace sounds {

static std::vector<std::string> Words(std::string_view text) {
  std::istringstream stream{std::string(text)};
  std::vector<std::string> words;
  for (std::string word; stream >> word;) words.push_back(word);
  return words;
}

// Keeps empty parts: "a||b" gives three, and empty text gives one. The parts point into `text`,
// which must outlive them.
static std::vector<std::string_view> Split(std::string_view text, char at) {
  std::vector<std::string_view> parts;
  for (size_t end; (end = text.find(at)) != text.npos; text.remove_prefix(end + 1))
    parts.push_back(text.substr(0, end));
  parts.push_back(text);
  return parts;
}

// The whole word must be a number: "4x" gives nothing. from_chars refuses a leading "+", so
// callers have to strip it.
static std::optional<double> Number(std::string_view word) {
  double number;
  const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
  return error == std::errc() && end == word.data() + word.size() ? std::optional(number) : std::nullopt;
}

// Octaves begin at C, which is why A and B stand highest in the table: "A4" is 12 * 4 + 9 = 57,
// "Bb3" is 36 + 11 - 1 = 46.
double ParseNote(std::string_view name) {
  static constexpr int semitones[] = {9, 11, 0, 2, 4, 5, 7};  // A to G
  if (name.size() < 2 || name[0] < 'A' || name[0] > 'G') throw std::runtime_error(fmt::format("no note: \"{}\"", name));
  const int sign = name[1] == '#' ? 1 : name[1] == 'b' ? -1 : 0;
  const std::optional<double> octave = Number(name.substr(sign ? 2 : 1));
  if (!octave) throw std::runtime_error(fmt::format("a note without its octave: \"{}\"", name));
  return 12 * *octave + semitones[name[0] - 'A'] + sign;
}

// At least 1 even without lanes, so that a score's length is not zero for want of notes.
size_t Score::Bars() const {
  size_t bars = 1;
  for (const Lane& lane : lanes) bars = std::max(bars, lane.bars.size());
  return bars;
}

// One note of a chord: "A3", "A3?", "C3>C5", "x'" and so on.
static Note ParseOne(std::string_view text, double own, std::mt19937& chance) {
  Note note;
  // Marks add up: "x''" is 1.5 * 1.5 = 2.25 times as loud. They must go first, as "?" is looked
  // for at the very end.
  for (; text.ends_with('\'') || text.ends_with(','); text.remove_suffix(1))
    note.volume *= text.back() == ',' ? 0.55 : 1.5;
  const bool chosen = text.ends_with('?');
  if (chosen) text.remove_suffix(1);
  const std::vector<std::string_view> ends = Split(text, '>');
  note.from = ends[0] == "x" ? own : ParseNote(ends[0]);
  note.to = ends.size() > 1 ? ParseNote(ends[1]) : note.from;
  if (!chosen) return note;
  // 0 stands twice, so the written pitch is the likeliest. Each "?" note draws three times from
  // `chance`; another draw here would change all chosen notes after it.
  static constexpr int steps[] = {-5, -3, -2, 0, 0, 2, 4, 5};
  note.from += steps[chance() % std::size(steps)];
  note.to = note.from + double(chance() % 5) - 3;  // speech tends to fall
  if (chance() % 7 == 0) note.volume = 0;          // and to pause
  return note;
}

// The lane's bars must divide the score's: among 4 bars, 1, 2 or 4 will do and 3 throws. Every
// call starts its own generator from `seed`, so the choices in one lane don't depend on the other
// lanes.
std::vector<Note> Notes(const Score& score, const Lane& lane, double own, unsigned seed) {
  if (score.Bars() % lane.bars.size() != 0)
    throw std::runtime_error(fmt::format("{} has {} bars among {}", lane.instrument, lane.bars.size(), score.Bars()));
  std::mt19937 chance(seed);
  std::vector<Note> notes;
  size_t held = 0;  // how many notes the last chord has
  for (size_t bar = 0; bar < score.Bars(); ++bar) {
    const std::vector<std::string>& words = lane.bars[bar % lane.bars.size()];
    // A bar of 2.4 seconds with four words gives beats of 0.6. ReadLane refuses empty bars, so
    // this never divides by zero.
    const double beat = score.bar / double(words.size());
    for (size_t i = 0; i < words.size(); ++i) {
      // After a rest there is nothing to hold, so a "-" that follows it lengthens no note.
      if (words[i] == ".") held = 0;
      // The last chord's notes are the last `held` in the list. `held` outlives the bar, so a "-"
      // at the start of a bar still lengthens the chord before it.
      if (words[i] == "-")
        for (size_t n = notes.size() - held; n < notes.size(); ++n) notes[n].length += beat;
      if (words[i] == "." || words[i] == "-") continue;
      const std::vector<std::string_view> chord = Split(words[i], '+');
      held = chord.size();
      for (std::string_view name : chord) {
        Note note = ParseOne(name, own, chance);
        note.start = score.bar * double(bar) + beat * double(i);
        note.length = name.ends_with('?') ? beat * 0.7 : beat;  // syllables stand apart
        note.volume *= lane.volume;
        note.from += score.shift;
        note.to += score.shift;
        notes.push_back(note);
      }
    }
  }
  return notes;
}

// Text before the first "|" opens a lane; with none there, the bars are added to the lane above.
static void ReadLane(std::string_view text, std::vector<Lane>& lanes) {
  const std::vector<std::string_view> bars = Split(text, '|');
  std::vector<std::string> first = Words(bars[0]);
  if (first.empty() && bars.size() == 1) return;
  if (first.empty() && lanes.empty()) throw std::runtime_error("\"|\" goes on with no lane");
  if (!first.empty()) {
    lanes.push_back({.instrument = first[0]});
    first.erase(first.begin());
    // The word after the instrument is a volume only if it reads as a number; otherwise it is
    // already the first note.
    if (const auto volume = first.empty() ? std::nullopt : Number(first[0])) {
      lanes.back().volume = *volume;
      first.erase(first.begin());
    }
    lanes.back().bars.push_back(first);
  }
  for (size_t i = 1; i < bars.size(); ++i) lanes.back().bars.push_back(Words(bars[i]));
  // Also catches a lane with an instrument but no notes before its first "|".
  for (const auto& bar : lanes.back().bars)
    if (bar.empty()) throw std::runtime_error("an empty bar");
}

// "like death +2 x1.1": what changes against the other score.
static Score ReadChanges(std::span<const std::string> words) {
  // The defaults, bar 1 and shift 0, change nothing when Find applies them. "x1.2" makes the bar 1
  // / 1.2 = 0.83 times as long.
  Score changes;
  for (const std::string& word : words)
    if (word[0] == 'x')
      changes.bar = 1 / Number(word.substr(1)).value();
    else
      changes.shift = Number(word.substr(word[0] == '+')).value();
  return changes;
}

void ScoreBook::ReadLine(std::string_view line) {
  const std::vector<std::string> words = Words(line);
  if (words.empty()) return;
  if (line[0] != ' ') {
    // A std::map doesn't move its entries when it grows, so the pointer holds while others are
    // added. A name that comes again replaces its earlier entry.
    mLast = &mEntries[words[0]];
    if (words.size() > 2 && words[1] == "like") {
      *mLast = {ReadChanges(std::span(words).subspan(3)), words[2]};
      return;
    }
    const size_t colon = line.find(':');
    const std::vector<std::string> head = Words(line.substr(0, colon));
    const bool isAlone = head.size() == 4 && head[3] == "alone";
    if (colon == line.npos || (head.size() != 3 && !isAlone))
      throw std::runtime_error("expected: name seconds volume: notes");
    *mLast = {{.bar = Number(head[1]).value(), .volume = Number(head[2]).value(), .isAlone = isAlone}, {}};
    // What follows the colon is read just like an indented line, so lanes may begin on either.
    line.remove_prefix(colon + 1);
  }
  if (!mLast) throw std::runtime_error("a lane without a name above it");
  for (std::string_view lane : Split(line, ';')) ReadLane(lane, mLast->score.lanes);
}

void ScoreBook::Read(const std::string& file) {
  std::ifstream stream(file);
  if (!stream) throw std::runtime_error(file + " cannot be read");
  int number = 0;
  // The try is inside the loop so that `number` is that of the failing line.
  for (std::string line; std::getline(stream, line);) try {
      ++number;
      // Within a note, "#" is a sharp.
      ReadLine(line.starts_with('#') ? "" : std::string_view(line).substr(0, line.find(" #")));
    } catch (const std::exception& error) {
      throw std::runtime_error(fmt::format("{}:{}: {}", file, number, error.what()));
    }
}

// An exact name goes before any pattern ending in "*"; among patterns that fit, the longest wins.
Score ScoreBook::Find(std::string_view clip) const {
  auto found = mEntries.find(clip);
  size_t fits = 0;  // the longest beginning wins
  if (found == mEntries.end())
    for (auto entry = mEntries.begin(); entry != mEntries.end(); ++entry) {
      const std::string_view name = entry->first;
      if (!name.ends_with('*') || name.size() <= fits || !clip.starts_with(name.substr(0, name.size() - 1))) continue;
      fits = name.size();
      found = entry;
    }
  if (found == mEntries.end()) throw std::runtime_error(fmt::format("resources/Sound has no notes for {}", clip));
  const Entry& entry = found->second;
  if (entry.like.empty()) return entry.score;
  // The other name is looked up the same way, so it may be a "like" itself and the changes add up.
  // A bar of 0.4 seconds with "+3 x1.2" becomes 0.33, three semitones higher; lanes, volume and
  // `isAlone` stay those of the other score.
  Score score = Find(entry.like);
  score.bar *= entry.score.bar;
  score.shift += entry.score.shift;
  return score;
}

}  // namespace sounds
