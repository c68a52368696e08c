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

// The characters from the first to the last letter that runs to the left, with no letter between them that runs to the
// right. What stands around such a run keeps its place: in "{name} 12" the number stays on the right.
struct Run {
  size_t from = 0, to = 0;
  std::vector<FriBidiCharType> types;
  std::vector<FriBidiLevel> levels;
};

std::vector<Run> RunsIn(std::span<const uint32_t> codes) {
  std::vector<Run> runs;
  bool isOpen = false;
  for (size_t i = 0; i < codes.size(); ++i) {
    const FriBidiCharType type = fribidi_get_bidi_type(codes[i]);
    if (FRIBIDI_IS_STRONG(type) && FRIBIDI_IS_RTL(type)) {
      if (!std::exchange(isOpen, true)) runs.push_back({.from = i});
      runs.back().to = i + 1;
    } else if (FRIBIDI_IS_STRONG(type) || codes[i] == '\n') {
      isOpen = false;
    }
  }
  for (Run& run : runs) {
    const auto length = FriBidiStrIndex(run.to - run.from);
    run.types.resize(size_t(length));
    run.levels.resize(size_t(length));
    std::vector<FriBidiBracketType> brackets(static_cast<size_t>(length));
    fribidi_get_bidi_types(&codes[run.from], length, run.types.data());
    fribidi_get_bracket_types(&codes[run.from], length, run.types.data(), brackets.data());
    FriBidiParType direction = FRIBIDI_PAR_RTL;
    CheckMemory(
        fribidi_get_par_embedding_levels_ex(run.types.data(), brackets.data(), length, &direction, run.levels.data()));
  }
  return runs;
}

}  // namespace

bool ReadingOrder::RunsLeft(uint32_t code) { return code >= 0x590 && FRIBIDI_IS_RTL(fribidi_get_bidi_type(code)); }

void ReadingOrder::Join(std::span<uint32_t> codes) {
  for (const Run& run : RunsIn(codes)) {
    const auto length = FriBidiStrIndex(run.types.size());
    std::vector<FriBidiJoiningType> joins(run.types.size());
    fribidi_get_joining_types(&codes[run.from], length, joins.data());
    fribidi_join_arabic(run.types.data(), length, run.levels.data(), joins.data());
    fribidi_shape(Flags, run.levels.data(), length, joins.data(), &codes[run.from]);
  }
  std::ranges::replace(codes, uint32_t(FRIBIDI_CHAR_FILL), 0u);
}

std::vector<int> ReadingOrder::FromTheLeft(std::span<const uint32_t> line) {
  std::vector<int> places(line.size());
  std::iota(places.begin(), places.end(), 0);
  for (Run& run : RunsIn(line))
    CheckMemory(fribidi_reorder_line(Flags, run.types.data(), FriBidiStrIndex(run.types.size()), 0, FRIBIDI_PAR_RTL,
                                     run.levels.data(), nullptr, &places[run.from]));
  return places;
}

}  // namespace engine
