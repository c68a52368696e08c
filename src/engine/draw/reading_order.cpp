#include "engine/draw/reading_order.h"

#include <fribidi/fribidi.h>

#include <numeric>

namespace engine {

namespace {

constexpr FriBidiFlags Flags = FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC;

// These functions of the library return 0 when there is no memory left.
void CheckMemory(FriBidiLevel answer) {
  if (answer == 0) throw std::bad_alloc();
}

bool IsLetter(uint32_t code) { return FRIBIDI_IS_STRONG(fribidi_get_bidi_type(code)); }
bool IsSign(uint32_t code) { return !IsLetter(code) && !FRIBIDI_IS_NUMBER(fribidi_get_bidi_type(code)); }

// 1 for an opening bracket, -1 for a closing one.
int Bracket(uint32_t code) {
  const FriBidiBracketType type = fribidi_get_bracket(code);
  return type == FRIBIDI_NO_BRACKET ? 0 : FRIBIDI_IS_BRACKET_OPEN(type) ? 1 : -1;
}

// The characters from the first to the last letter that runs to the left, with no letter between them that runs to the
// right. What stands around such a run keeps its place: in "{name} 12" the number stays on the right.
struct Run {
  size_t from = 0, to = 0;
};

// A bracket belongs to a run that holds its partner.
void TakeBrackets(Run& run, std::span<const uint32_t> text) {
  const auto isBeside = [&](size_t i) { return i < text.size() && !IsLetter(text[i]) && text[i] != '\n'; };
  int open = 0, unopened = 0;
  for (size_t i = run.from; i < run.to; ++i) {
    open += Bracket(text[i]);
    if (open >= 0) continue;
    open = 0;
    ++unopened;
  }
  for (size_t i = run.to; open > 0 && isBeside(i); ++i) {
    if (Bracket(text[i]) >= 0) continue;
    run.to = i + 1;
    --open;
  }
  for (size_t i = run.from; unopened > 0 && isBeside(i - 1); --i) {  // before the first stands none
    if (Bracket(text[i - 1]) <= 0) continue;
    run.from = i - 1;
    --unopened;
  }
}

std::vector<Run> RunsIn(std::span<const uint32_t> text) {
  std::vector<Run> runs;
  const auto endParagraph = [&](size_t end) {
    // The signs that end a paragraph without other letters: "?".
    size_t& to = runs.back().to;
    if (std::ranges::all_of(text.subspan(to, end - to), &IsSign)) to = end;
  };
  bool isOpen = false, isAlone = true;
  for (size_t i = 0; i < text.size(); ++i) {
    if (ReadingOrder::RunsLeft(text[i])) {
      if (!std::exchange(isOpen, true)) runs.push_back({.from = i});
      runs.back().to = i + 1;
    } else if (text[i] == '\n') {
      if (isOpen && isAlone) endParagraph(i);
      isOpen = false;
      isAlone = true;
    } else if (IsLetter(text[i])) {
      isOpen = isAlone = false;
    }
  }
  if (isOpen && isAlone) endParagraph(text.size());
  for (Run& run : runs) TakeBrackets(run, text);
  return runs;
}

std::vector<FriBidiCharType> TypesOf(std::span<const uint32_t> text) {
  std::vector<FriBidiCharType> types(text.size());
  fribidi_get_bidi_types(text.data(), FriBidiStrIndex(text.size()), types.data());
  return types;
}

}  // namespace

bool ReadingOrder::RunsLeft(uint32_t code) {
  const FriBidiCharType type = code < 0x590 ? FRIBIDI_TYPE_LTR : fribidi_get_bidi_type(code);
  return FRIBIDI_IS_STRONG(type) && FRIBIDI_IS_RTL(type);
}

ReadingOrder::Levels ReadingOrder::LevelsOf(std::span<const uint32_t> text) {
  Levels levels(text.size());
  for (const Run& run : RunsIn(text)) {
    const auto part = text.subspan(run.from, run.to - run.from);
    const auto length = FriBidiStrIndex(part.size());
    const std::vector<FriBidiCharType> types = TypesOf(part);
    std::vector<FriBidiBracketType> brackets(part.size());
    fribidi_get_bracket_types(part.data(), length, types.data(), brackets.data());
    FriBidiParType direction = FRIBIDI_PAR_RTL;
    CheckMemory(
        fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction, &levels[run.from]));
  }
  return levels;
}

void ReadingOrder::Join(std::span<uint32_t> text) {
  const auto length = FriBidiStrIndex(text.size());
  const Levels levels = LevelsOf(text);
  std::vector<FriBidiJoiningType> joins(text.size());
  fribidi_get_joining_types(text.data(), length, joins.data());
  fribidi_join_arabic(TypesOf(text).data(), length, levels.data(), joins.data());
  fribidi_shape(Flags, levels.data(), length, joins.data(), text.data());
  std::ranges::replace(text, uint32_t(FRIBIDI_CHAR_FILL), 0u);
}

std::vector<int> ReadingOrder::FromTheLeft(std::span<const uint32_t> line, std::span<const signed char> levels) {
  std::vector<int> places(line.size());
  std::iota(places.begin(), places.end(), 0);
  Levels own(levels.begin(), levels.end());  // the library changes those of spaces at the end
  CheckMemory(fribidi_reorder_line(Flags, TypesOf(line).data(), FriBidiStrIndex(line.size()), 0, FRIBIDI_PAR_LTR,
                                   own.data(), nullptr, places.data()));
  return places;
}

}  // namespace engine
