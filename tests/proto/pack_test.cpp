/*
 * Checks Pack() and Unpack() against fixed bytes, against each other on random data, and on input
 * that is cut short. Packing works on groups of 8 bytes, so what comes back is filled up with
 * zeros to a multiple of 8.
 */
#include "proto/pack.h"

#include <gtest/gtest.h>

#include <random>

namespace proto {
namespace {

using namespace std::string_literals;

TEST(Pack, GivesThePublishedForm) {
  // 30 bytes make 4 groups, two zeros filling the last; the run's second byte is the number of
  // groups less one, 3.
  const std::string many(30, '\x8a');
  const std::pair<std::string, std::string> cases[] = {
      {"", ""},
      {"\x08\0\0\0\x03\0\x02\0\x19\0\0\0\xaa\x01\0\0"s, "\x51\x08\x03\x02\x31\x19\xaa\x01"},
      {many, "\xff\x03" + many + "\0\0"s},
      {"\1"s, "\1\1"},
      {"12345678"s, "\xff\0"s + "12345678"},
      // A run ends at the first group with more than two zeros.
      {"12345678"s + "123456\0\0"s + "12345\0\0\0"s, "\xff\1"s + "12345678" + "123456\0\0"s + "\x1f" + "12345"},
  };
  for (const auto& [bytes, packed] : cases) {
    EXPECT_EQ(Pack(bytes), packed);
    EXPECT_EQ(Unpack(packed).substr(0, bytes.size()), bytes);
  }
}

TEST(Pack, KeepsBytesOfEveryLengthAndDensity) {
  std::mt19937 random(1);
  for (std::size_t size = 0; size < 5000; size = size * 5 / 4 + 1) {
    for (const unsigned zeros : {0u, 1u, 4u, 15u}) {
      std::string bytes(size, '\0');
      // Setting the lowest bit rules out a zero here, so `zeros` of 16 bytes are zero on average.
      for (char& byte : bytes) byte = random() % 16 < zeros ? '\0' : static_cast<char>(random() | 1);
      std::string unpacked = Unpack(Pack(bytes));
      EXPECT_EQ(unpacked.size(), (size + 7) / 8 * 8);
      unpacked.resize(size);
      EXPECT_EQ(unpacked, bytes);
    }
  }
}

TEST(Pack, RefusesDamagedBytes) {
  // Each piece ends before what its first bytes promise: 51 has three bits set but two bytes
  // follow, and ff 01 needs 16 bytes but has 8.
  for (const std::string& packed :
       {"\1"s, "\x51\x08\x03"s, "\xff"s, "\xff\0"s, "\xff\0"s + "1234567", "\xff\1"s + "12345678"})
    EXPECT_THROW(Unpack(packed), std::runtime_error);
}

}  // namespace
}  // namespace proto
