/*
 * Lays out strings with Text::Set and checks where lines break, where carets stand, how large the
 * result is and which characters remain after markup is read. Text holds the layout between calls,
 * so a test sets it first and then asks for carets, sizes or letters. Two tests ask the fonts
 * directly whether they have the signs that the game needs. Many expected breaks rest on the real
 * widths of these fonts, so another font can change them.
 */
#include "engine/draw/text.h"

#include <gtest/gtest.h>

#include "engine/base/files.h"
#include "engine/base/strings.h"
#include "engine/draw/fonts.h"

namespace engine {
namespace {

// The text, with "|" where its lines are broken.
std::string Broken(Text& text) {
  // Carets are counted in characters but `plain` in bytes. Bytes of the form 10xxxxxx continue a
  // UTF-8 character, so `character` moves on only at the others.
  std::string seen;
  float line = text.CaretAt(0).bottom;
  const std::string plain = text.Plain();
  int character = 0;
  for (size_t i = 0; i < plain.size(); ++i) {
    if ((plain[i] & 0xC0) != 0x80) {
      const float bottom = text.CaretAt(character++).bottom;
      // A caret at another height means that a new line has begun. In "one\n\ntwo" the second
      // newline stands on a line of its own and the "t" on the next, which gives "one||two".
      if (bottom != line) seen += '|';
      line = bottom;
    }
    if (plain[i] != '\n') seen += plain[i];
  }
  return seen;
}

// Left alignment matters here: centred text is broken into lines of similar length, which would
// hide where a full line ends.
TextStyle Wide(float width, bool markup = false) {
  return {.size = 20, .box = {0, 0, width, 0}, .align = Align::Left, .markup = markup};
}

TEST(Text, BreaksLinesAsReadersExpect) {
  // A Chinese character is 20 wide at this size, so five fit into 100. Where the sixth is a comma,
  // the fifth moves down with it; where the fifth is an opening bracket, the line ends after four.
  const struct {
    const char* text;
    float width;
    const char* lines;
  } cases[] = {
      {"one two three", 1000, "one two three"},
      {"one two three", 80, "one two |three"},
      {"one\ntwo", 1000, "one|two"},
      {"one\n\ntwo", 1000, "one||two"},
      {"well-known", 70, "well-|known"},
      {"Hazel·Dunstan", 100, "Hazel·|Dunstan"},
      {"队长矿山到手了", 100, "队长矿山到|手了"},
      {"队长矿山到，手了", 100, "队长矿山|到，手了"},  // no line begins with a comma
      {"队长矿山（到手）", 100, "队长矿山|（到手）"},  // no line ends with an opening bracket
      {"攻击Harrow城", 80, "攻击|Harrow|城"},
      {"Wwwwwwwwwwwwwww", 100, "Wwwww|wwwww|wwwww"},  // a word longer than the line is cut
  };
  for (const auto& c : cases) {
    Text text;
    text.Set(c.text, Wide(c.width));
    EXPECT_EQ(Broken(text), c.lines);
    EXPECT_LE(text.Size().x, c.width);
  }
}

TEST(Text, ChineseLinesEndAfterAPause) {
  // At 240 there is room for twelve characters, yet the first text breaks after eleven, behind its
  // comma. Six characters at 100 become three and three instead of five and one. In the fourth
  // text the comma comes after two of seventeen characters, so the break goes near the middle,
  // nine and eight.
  const struct {
    const char* text;
    float width;
    const char* lines;
  } cases[] = {
      {"装备等级不能高过英雄，先给英雄升级吧。", 240, "装备等级不能高过英雄，|先给英雄升级吧。"},
      {"钱庄老板也有高兴的日子，那时给得更多。", 240, "钱庄老板也有高兴的日子，|那时给得更多。"},
      {"莉瑞丝的客栈", 100, "莉瑞丝|的客栈"},                                              // no character stands alone
      {"好，我们今天就从这里一直走到江边去", 200, "好，我们今天就从这|里一直走到江边去"},  // too far from the middle
      {"一二三四五六七八九，十一二三四五六七八九二十一", 180, "一二三四五六七八|九，十一二三四五|六七八九二十一"},
  };
  for (const auto& c : cases) {
    Text text;
    text.Set(c.text, Wide(c.width, true));
    EXPECT_EQ(Broken(text), c.lines);
    EXPECT_LE(text.Size().x, c.width);
  }
}

TEST(Text, HebrewAndArabicRunFromRightToLeft) {
  // The characters in the order in which one writes before them, from the left.
  const auto seen = [](const char* words) {
    Text text;
    text.Set(words, {.size = 20});
    std::vector<std::pair<float, int>> places;
    for (int i = 0; i < text.Length(); ++i) places.emplace_back(text.CaretAt(i).left, i);
    // Sorts by the left side of the caret, and by index where two carets coincide. Index 0 is
    // written as "a", so five letters running from right to left give "edcba".
    std::ranges::sort(places);
    std::string order;
    for (const auto& [left, i] : places) order += char('a' + i);
    return order;
  };
  EXPECT_EQ(seen("עברית"), "edcba");
  EXPECT_EQ(seen("Al: אבג 12"), "abcdgfehij") << "what stands around a name keeps its place";
  EXPECT_EQ(seen("אב (גד)"), "gfedcba") << "both brackets belong to the letters";
  EXPECT_EQ(seen("אב?"), "cba");
  EXPECT_EQ(seen("Al, אב?"), "abcdfeg") << "the question is Al's";
  EXPECT_EQ(seen("Al"), "ab");
  Text joined, apart;
  // The two texts differ by a space. If joining did not change the letters, their widths would
  // differ by just the width of that space.
  joined.Set("بب", {.size = 20});
  apart.Set("ب ب", {.size = 20});
  Text cut;
  cut.Set("אבגדהוזחטיכלמנ", {.size = 20, .box = {0, 0, 100, 0}, .maxLines = 1});
  EXPECT_NEAR(cut.CaretAt(0).left, cut.Size().x, 1) << "the dots stand at the other end";
  EXPECT_LT(joined.Size().x, apart.Size().x - Fonts::Advance(Font::Text, 20, ' ')) << "joined letters are narrower";
}

TEST(Text, CentredLinesAreSimilarlyLong) {
  // Ten characters fit into 200, and the first text has eleven. Filling the first line would leave
  // a short rest, so it is split into six and five. A newline starts a paragraph that is balanced
  // by itself, which leaves the seven characters before it on one line.
  const struct {
    const char* text;
    float width;
    const char* lines;
  } cases[] = {
      {"队长矿山到手了吗今天。", 200, "队长矿山到手|了吗今天。"},
      {"队长矿山到手了", 200, "队长矿山到手了"},
      {"队长矿山到手了\n队长矿山到手了吗今天呢", 200, "队长矿山到手了|队长矿山到手|了吗今天呢"},
      {"The mine is ours at last, captain", 300, "The mine is ours |at last, captain"},
      {"Unforgettable day", 160, "Unforgettable |day"},  // a narrower line would cut the word
  };
  for (const auto& c : cases) {
    Text text;
    text.Set(c.text, {.size = 20, .box = {0, 0, c.width, 0}});
    EXPECT_EQ(Broken(text), c.lines);
  }
}

// The sign for missing letters is as wide as no letter, so its width tells it apart.
TEST(Text, HasEveryEuropeanLetterAndASignForTheRest) {
  constexpr int Pixels = 100;
  for (const Font font : {Font::Text, Font::Title}) {
    const int substitute = Fonts::Advance(font, Pixels, 0xFFFD);
    EXPECT_EQ(Fonts::Advance(font, Pixels, 0x1FAE0), substitute) << "an emoji";
    EXPECT_NE(Fonts::Advance(font, Pixels, 0x1F600), substitute) << "an emoji that only one of the fonts has";
    EXPECT_LT(Fonts::Draw(font, Pixels, 0, 0x301).ink.Centre().x, 0) << "an accent over the letter before it";
    // The ranges hold accented Latin, Greek and Cyrillic letters.
    for (const auto& [first, last] : {std::pair(0xC0, 0x17F), std::pair(0x388, 0x3CE), std::pair(0x401, 0x45F)})
      for (int letter = first; letter <= last; ++letter)
        if (letter != 0x3A2 && letter != 0x38B && letter != 0x38D)  // these codes stand for no letter
          EXPECT_NE(Fonts::Advance(font, Pixels, uint32_t(letter)), substitute) << std::hex << letter;
  }
}

// Whoever writes a text sees it in the fonts of his own editor, which may have more signs.
TEST(Text, HasEverySignOfTheGamesSheets) {
  constexpr int Pixels = 1000;  // in small letters № is as wide as the sign for missing ones
  const int substitute = Fonts::Advance(Font::Text, Pixels, 0xFFFD);
  for (const std::string folder : {"resources/Localization/", "resources/Dialog/", "resources/CSV/"}) {
    for (const std::string& name : Files::List(folder)) {
      const std::string sheet = Files::Read(folder + name).value();
      int row = 1;
      for (std::string_view rest = sheet; !rest.empty();) {
        const char32_t code = TakeCharacter(rest);
        // Rows are counted before control characters are skipped, because the newline is one of
        // them. The failure does not end the test, so one run lists all missing signs.
        row += code == '\n';
        if (code < ' ' || Fonts::Advance(Font::Text, Pixels, code) != substitute) continue;
        std::string sign;
        AppendCharacter(sign, code);
        ADD_FAILURE() << folder << name << ":" << row << ": no font of the game has " << sign
                      << "; write something else";
      }
    }
  }
}

TEST(Text, ReadsMarkupAndLeavesOtherBrackets) {
  // Six hexadecimal digits in brackets set a colour, while four are ordinary text, as is a bracket
  // that is not closed. Bytes that form no character are replaced one by one, so the two bytes of
  // a cut character give two signs.
  const struct {
    const char* text;
    const char* plain;
  } cases[] = {
      {"[74f334]green[-] plain", "green plain"},
      {"[c]kept[/c]", "kept"},
      {"[url=guild]join[/url]!", "join!"},
      {"[sic] [12] [ff00]", "[sic] [12] [ff00]"},
      {"open [74f334", "open [74f334"},
      {"[-][-]x", "x"},
      {"\xE9\x9C broken \xFF", "\uFFFD\uFFFD broken \uFFFD"},
  };
  for (const auto& c : cases) {
    Text text;
    text.Set(c.text, {});
    EXPECT_EQ(text.Plain(), c.plain);
  }
  Text text;
  // Escaped text must show its brackets as typed, even inside a coloured stretch.
  text.Set("[74f334]" + Text::Escape("[ff0000]Rook[-][url=x]") + "[-]", {});
  EXPECT_EQ(text.Plain(), "[ff0000]Rook[-][url=x]");
  text.Set("[74f334]x", {.markup = false});
  EXPECT_EQ(text.Plain(), "[74f334]x");
}

TEST(Text, FindsLinksAndCarets) {
  Text text;
  // Markup has no index: the characters are those of "go there now", so the link covers 3 to 7.
  // Index 4 lies within it, 0 and 9 outside.
  text.Set("go [url=map]there[/url] now", {.size = 20});
  const auto middleOf = [&](int character) {
    return Vec2((text.CaretAt(character).left + text.CaretAt(character + 1).left) / 2,
                text.CaretAt(character).Centre().y);
  };
  EXPECT_EQ(text.LinkAt(middleOf(0)), "");
  EXPECT_EQ(text.LinkAt(middleOf(4)), "map");
  EXPECT_EQ(text.LinkAt(middleOf(9)), "");
  for (int i = 0; i <= text.Length(); ++i) EXPECT_EQ(text.CharacterAt(text.CaretAt(i).Centre()), i);
}

TEST(Text, AlignsToItsBox) {
  Text text;
  const Rect box{100, 50, 300, 150};
  for (const Align align : {Align::Left, Align::Centre, Align::Right}) {
    text.Set("Captain", {.size = 20, .box = box, .align = align});
    const float left = text.CaretAt(0).left, right = text.CaretAt(7).left;
    const float share = align == Align::Left ? 0 : align == Align::Centre ? 0.5f : 1;
    // The left edge can move between the box's left side and its right side less the text's width.
    // A text 80 wide would start at 100, 160 or 220.
    EXPECT_NEAR(left, Lerp(box.left, box.right - (right - left), share), 1);
  }
  text.Set("Captain", {.size = 20, .box = box, .alignUp = AlignUp::Top});
  EXPECT_NEAR(text.CaretAt(0).top, 150, 1);
  text.Set("Captain", {.size = 20, .box = box, .alignUp = AlignUp::Bottom});
  EXPECT_NEAR(text.CaretAt(0).bottom, 50, 1);
}

TEST(Text, ShrinksAndCutsToFit) {
  Text text;
  TextStyle style{.size = 30, .box = {0, 0, 120, 40}, .wrap = false, .shrink = true};
  text.Set("A title that is too long", style);
  EXPECT_LE(text.Size().x, 120);
  EXPECT_GT(text.Size().x, 100);
  style = {.size = 20, .box = {0, 0, 120, 0}, .maxLines = 2};
  text.Set("Words enough to fill five lines of this narrow box, and then some more", style);
  EXPECT_EQ(text.Lines(), 2);
  EXPECT_LE(text.Size().x, 120);
  style = {.size = 20, .box = {0, 0, 200, 0}, .align = Align::Left, .maxLines = 1, .markup = false};
  text.Set("Marla: Goooooooooooooooooooooooooooal!", style);
  EXPECT_GT(text.Size().x, 180) << "a long word is shown as far as it goes";
  EXPECT_LE(text.Size().x, 200);
}

TEST(Text, ShrinksNoMoreThanItNeedsAndCutsNoWord) {
  const struct {
    const char* text;
    Vec2 room;
    const char* lines;
    int maxLines = 0;
  } cases[] = {
      {"Thunderwort", {90, 60}, "Thunderwort"},  // there is room for a second line
      {"Grandmother's Scarf", {100, 60}, "Grandmother's |Scarf"},
      {"The pedlar is here!", {150, 30}, "The pedlar is here!"},  // one line, a little smaller
      {"Give Liresse a hand, once a day.", {200, 50}, "Give Liresse a |hand, once a day."},
      {"Christopherson", {80, 60}, "Christopherson", 2},
      {"队长矿山到手了吗今天", {120, 40}, "队长矿山到|手了吗今天"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.text);
    TextStyle style{.size = 30, .box = {0, 0, c.room.x, c.room.y}, .shrink = true, .maxLines = c.maxLines};
    Text text;
    text.Set(c.text, style);
    EXPECT_EQ(Broken(text), c.lines);
    EXPECT_LE(text.Size().x, c.room.x);
    EXPECT_LE(text.Size().y, c.room.y);
    // Letters a pixel larger fill more than the box, or would break a word.
    style.size = std::round(text.CaretAt(0).Height() / 1.25f) + 1;
    // The caret is 1.25 times as high as the letters' size, which gives back the size that
    // shrinking chose: a caret of 30 means 24, so 25 is tried. Without shrinking, that size must
    // no longer fit or must break differently.
    style.shrink = false;
    text.Set(c.text, style);
    EXPECT_TRUE(text.Size().y > c.room.y || text.Size().x > c.room.x || Broken(text) != c.lines) << style.size;
  }
}

TEST(Text, ShowsTheFirstCharactersWithoutMovingThem) {
  Text text;
  text.Set("[74f334]山a[-]河", {.size = 20});
  const size_t all = text.Letters().Corners().size();
  const Vec2 size = text.Size();
  text.ShowFirst(2);
  // Three characters are visible, as the markup has no corners, and two of them leave two thirds
  // of the corners.
  EXPECT_EQ(text.Letters().Corners().size(), all / 3 * 2);
  EXPECT_EQ(text.Size(), size);
  text.ShowFirst(-1);
  EXPECT_EQ(text.Letters().Corners().size(), all);
}

TEST(Text, HasNoSizeWhenEmpty) {
  Text text;
  EXPECT_EQ(text.Size(), Vec2(0));
  EXPECT_EQ(text.Lines(), 0);
  EXPECT_TRUE(text.Letters().Empty());
  EXPECT_GT(text.CaretAt(0).Height(), 0);  // an empty input still shows its caret
}

}  // namespace
}  // namespace engine
