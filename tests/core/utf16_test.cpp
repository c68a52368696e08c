#include "core/utf16.h"

#include <gtest/gtest.h>

namespace core {
namespace {

TEST(Utf16, CountsUnits) {
  EXPECT_EQ(Utf16Length("a城😀é"), 5u);
  EXPECT_EQ(ToUtf16("a城😀"), u"a城😀");
}

TEST(Utf16, SurvivesBytesThatAreNoText) {
  for (std::string_view bytes :
       {"\x80", "\xFF", "\xC3", "\xC0\x80", "\xE5\x9F", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xF0\x80\x80\x80"}) {
    EXPECT_EQ(ToUtf16(bytes), std::u16string(bytes.size(), 0xFFFD));
  }
  EXPECT_EQ(ToUtf16("\xE5z"), u"\uFFFDz");
}

TEST(Utf16, HashesBothWays) {
  EXPECT_EQ(Utf16Hash(""), 0u);
  EXPECT_EQ(Utf16Hash("ab"), 97u * 31 + 98);
  EXPECT_EQ(Utf16HashBackwards("ab"), 98u * 31 + 97);
  EXPECT_EQ(Utf16Hash("😀"), 0xD83Du * 31 + 0xDE00);
}

}  // namespace
}  // namespace core
