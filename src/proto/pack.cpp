#include "proto/pack.h"

#include <bit>
#include <cstring>

namespace proto {
namespace {

// Groups of eight bytes are worked on as one number; byte 0 is the lowest.
constexpr std::size_t Group = 8;
constexpr unsigned Whole = 0xff;  // mask of a run of groups that stand as they are; the run's length - 1 follows
constexpr std::size_t MaxRun = 256;

// How the bytes of a mask close up: first those with an odd number of gaps below them move down by one byte, then
// others by two, then by four. Backwards the same steps spread them again.
using Moves = std::array<std::uint64_t, 3>;  // for each step the bytes that move, where they are before it

constexpr std::array<std::uint8_t, 256> Counts = [] {
  std::array<std::uint8_t, 256> counts{};
  for (unsigned mask = 0; mask < counts.size(); ++mask) counts[mask] = std::popcount(mask);
  return counts;
}();

constexpr std::array<Moves, 256> Steps = [] {
  std::array<Moves, 256> steps{};
  for (unsigned mask = 0; mask < steps.size(); ++mask) {
    unsigned gaps = 0;
    for (unsigned byte = 0; byte < Group; ++byte) {
      if ((mask >> byte & 1) == 0) {
        ++gaps;
        continue;
      }
      for (unsigned step = 0, at = byte; step < 3; at -= gaps & 1u << step++)
        if (gaps & 1u << step) steps[mask][step] |= 0xffull << 8 * at;
    }
  }
  return steps;
}();

std::uint64_t Close(std::uint64_t bytes, unsigned mask) {
  const Moves& moves = Steps[mask];
  for (unsigned step = 0; step < 3; ++step) {
    const std::uint64_t moved = bytes & moves[step];
    bytes = (bytes ^ moved) | moved >> (8u << step);
  }
  return bytes;
}

std::uint64_t Spread(std::uint64_t bytes, unsigned mask) {
  const Moves& moves = Steps[mask];
  bytes &= (1ull << 8 * Counts[mask]) - 1;
  for (unsigned step = 3; step-- > 0;) {
    const std::uint64_t moved = bytes & moves[step] >> (8u << step);
    bytes = (bytes ^ moved) | moved << (8u << step);
  }
  return bytes;
}

// Bit i is set when byte i is not 0.
unsigned MaskOf(std::uint64_t bytes) {
  bytes |= bytes >> 4;
  bytes |= bytes >> 2;
  bytes |= bytes >> 1;
  return static_cast<unsigned>((bytes & 0x0101010101010101) * 0x0102040810204080 >> 56);
}

// The next eight bytes, or the remaining ones followed by zeros.
std::uint64_t Next(std::string_view bytes) {
  std::uint64_t group = 0;
  if (bytes.size() >= Group) {
    std::memcpy(&group, bytes.data(), Group);
  } else {
    std::memcpy(&group, bytes.data(), bytes.size());
  }
  return group;
}

}  // namespace

std::string Pack(std::string_view bytes) {
  // A whole group on its own takes the most: mask, length and its eight bytes.
  std::string packed((bytes.size() + Group - 1) / Group * (Group + 2), '\0');
  char* to = packed.data();
  char* length = nullptr;
  std::size_t run = 0;
  while (!bytes.empty()) {
    const std::uint64_t group = Next(bytes);
    bytes.remove_prefix(std::min(Group, bytes.size()));
    const unsigned mask = MaskOf(group);
    // Within a run, up to two zeros are cheaper than a new mask.
    if (run > 0 && run < MaxRun && Counts[mask] >= 6) {
      *length = static_cast<char>(run++);
    } else {
      *to++ = static_cast<char>(mask);
      run = mask == Whole;
      if (run == 0) {
        const std::uint64_t closed = Close(group, mask);
        std::memcpy(to, &closed, Group);
        to += Counts[mask];
        continue;
      }
      length = to++;
    }
    std::memcpy(to, &group, Group);
    to += Group;
  }
  packed.resize(to - packed.data());
  return packed;
}

std::string Unpack(std::string_view packed) {
  std::string bytes(2 * packed.size() + Group, '\0');
  std::size_t end = 0;
  // Room for `size` more bytes, which `used` of the packed ones become.
  const auto take = [&](std::size_t size, std::size_t used) {
    if (used > packed.size()) throw std::runtime_error("a packed payload ends within a group");
    if (end + size > bytes.size()) bytes.resize(2 * (end + size));
    return &bytes[std::exchange(end, end + size)];
  };
  while (!packed.empty()) {
    const unsigned mask = static_cast<unsigned char>(packed[0]);
    packed.remove_prefix(1);
    if (mask == Whole) {
      const std::size_t size = packed.empty() ? Group : Group * (static_cast<unsigned char>(packed[0]) + 1);
      std::memcpy(take(size, 1 + size), packed.data() + 1, size);
      packed.remove_prefix(1 + size);
      continue;
    }
    const std::uint64_t group = Spread(Next(packed), mask);
    std::memcpy(take(Group, Counts[mask]), &group, Group);
    packed.remove_prefix(Counts[mask]);
  }
  bytes.resize(end);
  return bytes;
}

}  // namespace proto
