// Hebrew and Arabic are written from right to left, also as a name within a line that runs to the right.
#pragma once
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

struct ReadingOrder {
  static bool RunsLeft(uint32_t code);

  // Gives Arabic letters the forms in which they join their neighbours, and turns brackets round between letters that
  // run to the left. A letter that has become part of the one beside it is 0 afterwards.
  static void Join(std::span<uint32_t> codes);

  // Which character of a line stands at each place, counted from the left.
  static std::vector<int> FromTheLeft(std::span<const uint32_t> line);
};

}  // namespace engine
