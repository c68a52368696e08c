// Hebrew and Arabic are written from right to left, also as a name within a line that runs to the right.
#pragma once
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

struct ReadingOrder {
  static bool RunsLeft(uint32_t code);

  // For each character of a text: odd where it runs to the left, as a comma between two Hebrew words does too. A number
  // among such words has a higher, even level.
  using Levels = std::vector<signed char>;
  static Levels LevelsOf(std::span<const uint32_t> text);

  // Gives Arabic letters the forms in which they join their neighbours, and turns brackets round between letters that
  // run to the left. A letter that has become part of the one beside it is 0 afterwards.
  static void Join(std::span<uint32_t> text);

  // Which character of a line stands at each place, counted from the left.
  static std::vector<int> FromTheLeft(std::span<const uint32_t> line, std::span<const signed char> levels);
};

}  // namespace engine
