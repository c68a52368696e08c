#include "engine/draw/text.h"

#include "engine/base/strings.h"
#include "engine/draw/fonts.h"
#include "engine/draw/reading_order.h"
#include "engine/draw/shape.h"

namespace engine {

static constexpr float LineHeight = 1.25f;  // of the letters' size
static constexpr float MiddleUp = 0.38f;    // from the baseline to the middle of a Chinese character and of a capital

static bool Chinese(uint32_t code) { return code >= 0x2E80 && code < 0xE0000; }
static bool OneOf(uint32_t code, std::u32string_view list) { return list.find(char32_t(code)) != list.npos; }
static bool EndsLine(uint32_t code) { return OneOf(code, U" \t\u3000"); }
static bool IsChinesePause(uint32_t code) { return OneOf(code, U"，。、！？；：）」』》】…”"); }

// Whether a line may end between these two characters.
static bool CanBreak(uint32_t before, uint32_t after) {
  if (OneOf(after, U"，。、！？：；）」』》】〉〕’”…—～·％,.!?:;)]}%") || OneOf(before, U"（「『《【〈〔‘“([{"))
    return false;
  if (EndsLine(after)) return false;
  return EndsLine(before) || OneOf(before, U"-·") || Chinese(before) || Chinese(after);
}

void Text::Set(std::string_view text, const TextStyle& style) {
  if (text == mSource && style == mStyle) return;
  const bool newWords = text != mSource || style.markup != mStyle.markup || mLetters.empty();
  mSource = text;
  mStyle = style;
  if (newWords) Parse();
  mLaidOutFor = 0;
  mRedraw = true;
}

void Text::ShowFirst(int count) {
  if (std::exchange(mShown, count) != count) mRedraw = true;
}

void Text::Parse() {
  mLetters.clear();
  mLinks.clear();
  std::vector<Colour> colours;
  int untinted = 0, link = -1;
  // Returns true if the words in the brackets are markup.
  const auto apply = [&](std::string_view tag) {
    if (tag == "-") {
      if (!colours.empty()) colours.pop_back();
    } else if (tag == "c" || tag == "/c") {
      untinted = std::max(0, untinted + (tag == "c" ? 1 : -1));
    } else if (tag == "/url") {
      link = -1;
    } else if (tag.starts_with("url=")) {
      link = int(mLinks.size());
      mLinks.emplace_back(tag.substr(4));
    } else if (const auto colour = tag.size() == 6 ? Colour::Parse(tag) : std::nullopt) {
      colours.push_back(*colour);
    } else {
      return false;
    }
    return true;
  };
  for (size_t at = 0; at < mSource.size();) {
    if (mStyle.markup && mSource[at] == '[') {
      const size_t end = mSource.find(']', at);
      if (end != mSource.npos && apply(std::string_view(mSource).substr(at + 1, end - at - 1))) {
        at = end + 1;
        continue;
      }
    }
    std::string_view rest = std::string_view(mSource).substr(at);
    const uint32_t code = TakeCharacter(rest);
    at = mSource.size() - rest.size();
    if (code == '\r' || code == 0x200B) continue;
    mLetters.push_back({.code = code,
                        .colour = colours.empty() ? std::nullopt : std::optional(colours.back()),
                        .untinted = untinted > 0,
                        .link = link});
    // The fonts' own "…" floats at half height, which only suits Chinese. Where people type, letters stay as they are.
    const uint32_t before = mLetters.size() > 1 ? mLetters[mLetters.size() - 2].code : 0;
    if (code == 0x2026 && mStyle.markup && before != 0 && before != 0x2026 && !Chinese(before)) {
      mLetters.back().code = '.';
      mLetters.insert(mLetters.end(), 2, mLetters.back());
    }
  }
  mLength = int(mLetters.size());
  // Quotes and dashes next to Latin letters are as narrow as these.
  for (int i = 0; i < mLength; ++i) {
    if (!OneOf(mLetters[i].code, U"‘’“”—·")) continue;
    const uint32_t before = i ? mLetters[i - 1].code : 0, after = i + 1 < mLength ? mLetters[i + 1].code : 0;
    if (!Chinese(before & ~Fonts::Narrow) && !Chinese(after)) mLetters[i].code |= Fonts::Narrow;
  }
  for (int i = 1; i < mLength; ++i)
    mLetters[i].mayBegin = CanBreak(mLetters[i - 1].code & ~Fonts::Narrow, mLetters[i].code & ~Fonts::Narrow);

  std::vector<uint32_t> forms;  // in which the letters are drawn
  for (Letter& letter : mLetters) {
    letter.drawn = letter.code;
    forms.push_back(letter.code & ~Fonts::Narrow);
  }
  mRunsLeft = std::ranges::any_of(forms, &ReadingOrder::RunsLeft);
  if (!mRunsLeft) return;
  ReadingOrder::Join(forms);
  for (size_t i = 0; i < forms.size(); ++i)
    if (forms[i] != (mLetters[i].code & ~Fonts::Narrow)) mLetters[i].drawn = forms[i];
}

float Text::Scale() const { return mStyle.pixelsPerUnit > 0 ? mStyle.pixelsPerUnit : Atlas::PixelsPerUnit(); }

int Text::Gap() const { return int(std::round(mStyle.letterGap * Scale())); }

void Text::LayOut() {
  if (mLaidOutFor == Scale()) return;
  mLaidOutFor = Scale();
  mRedraw = true;
  mPixels = std::clamp(int(std::round(mStyle.size * Scale())), 1, 1024);
  Break(false);
  if (mStyle.shrink) Shrink();
  if (mStyle.maxLines > 0 && int(mLines.size()) > mStyle.maxLines)
    Cut();
  else if (mLines.size() > 1 && (mStyle.align == Align::Centre || mStyle.markup))
    Break(true);
  if (mRunsLeft) TurnRound();
  mSize = mLetters.empty() ? Vec2(0) : Vec2(Width(), Height(int(mLines.size()))) / Scale();
  Place();
}

// Takes the largest letters with which all of the text fits and no word is cut. Where even a third of the size is too
// large for that, words and lines are cut, and the largest letters count with which the rest fits.
void Text::Shrink() {
  const int full = mPixels, least = std::min(full, std::max(6, full / 3));
  const auto fits = [&](int pixels, bool mayCut) {
    if (std::exchange(mPixels, pixels) != pixels) Break(false);
    return Fits(mayCut);
  };
  for (const bool mayCut : {false, true}) {
    if (fits(full, mayCut)) return;
    int fitting = least, tooLarge = full;
    while (tooLarge - fitting > 1) {
      const int middle = (fitting + tooLarge) / 2;
      (fits(middle, mayCut) ? fitting : tooLarge) = middle;
    }
    if (fits(fitting, mayCut)) return;
  }
}

bool Text::Fits(bool mayCut) const {
  const int most = mStyle.maxLines > 0 ? mStyle.maxLines : INT_MAX, lines = int(mLines.size());
  const Vec2 room = Vec2(mStyle.box.Width(), mStyle.box.Height()) * Scale();
  if (room.x > 0 && float(Width()) > std::ceil(room.x)) return false;
  if (room.y > 0 && Height(std::min(lines, most)) > room.y) return false;
  return mayCut || (lines <= most && !CutsWords());
}

// Whether a line ends where none may.
bool Text::CutsWords() const {
  for (size_t i = 1; i < size_t(mLength); ++i)
    if (mLetters[i].line != mLetters[i - 1].line && !mLetters[i].mayBegin && mLetters[i - 1].code != '\n') return true;
  return false;
}

// Gives each letter its line and its place in it.
void Text::Break(bool evenly) {
  const int gap = Gap();
  mLetters.resize(size_t(mLength));
  for (Letter& letter : mLetters)
    letter.advance = letter.code == '\n' || !letter.drawn
                         ? 0
                         : Fonts::Advance(mStyle.font, mPixels, letter.code == '\t' ? ' ' : letter.drawn) + gap;
  const int room = mStyle.wrap && mStyle.box.Width() > 0 ? int(std::ceil(mStyle.box.Width() * Scale())) : INT_MAX;
  int from = 0, line = 0;
  for (int to = 1; to <= mLength + 1; ++to) {
    if (to <= mLength && mLetters[size_t(to) - 1].code != '\n') continue;
    const int end = std::min(to, mLength), last = Fill(from, end, line, room, true);
    if (evenly) EvenOut(from, end, line, last, room);
    from = end;
    line = last + 1;
  }
  mLines.assign(size_t(line), {});
  for (const Letter& letter : mLetters)
    if (letter.advance && !EndsLine(letter.code))
      mLines[size_t(letter.line)].width =
          std::max(mLines[size_t(letter.line)].width, letter.left + letter.advance - gap);
}

// Makes the lines of a paragraph, or of its rest, similarly long.
void Text::EvenOut(int from, int to, int line, int last, int room) {
  if (line == last) return;
  // The least room, to a quarter of a letter, in which there are no more lines. Half of it is too little.
  int tooLittle = room / 2, enough = room;
  while (enough - tooLittle > std::max(1, mPixels / 4)) {
    const int middle = (tooLittle + enough) / 2;
    (Fill(from, to, line, middle, false) > last ? tooLittle : enough) = middle;
  }
  Fill(from, to, line, enough, true);
  for (; line < last; ++line) {
    int end = from;
    while (end < to && mLetters[size_t(end)].line == line) ++end;
    const int pause = PauseNear(end, from, to, room);
    if (pause != end) {
      if (Fill(pause, to, line + 1, room, true) <= last) {
        Fill(from, pause, line, room, true);
        return EvenOut(pause, to, line + 1, last, room);
      }
      Fill(from, to, line, enough, true);
    }
    from = end;
  }
}

// Where a line that ends at `end` had better end: after a Chinese comma, if one is near and the line has room for it.
int Text::PauseNear(int end, int from, int to, int room) const {
  constexpr int Near = 4;  // characters
  const auto suits = [&](int at) {
    if (at <= from + 1 || at >= to || !mLetters[size_t(at)].mayBegin) return false;
    if (!IsChinesePause(mLetters[size_t(at) - 1].code)) return false;
    int width = -Gap();
    for (int i = from; i < at; ++i) width += mLetters[size_t(i)].advance;
    return width <= room;
  };
  for (int away = 0; away <= Near; ++away)
    for (const int at : {end + away, end - away})
      if (suits(at)) return at;
  return end;
}

// Puts a paragraph into lines of that room, beginning with `line`. Returns its last line; INT_MAX when a word is longer
// than a line and must not be cut.
int Text::Fill(int from, int to, int line, int room, bool cutsWords) {
  const int gap = Gap();
  int x = 0, lineStart = from, lastBreak = from;
  for (int i = from; i < to; ++i) {
    Letter& letter = mLetters[size_t(i)];
    letter.line = line;
    letter.left = x;
    if (i > lineStart && letter.mayBegin) lastBreak = i;
    x += letter.advance;
    if (EndsLine(letter.code) || letter.code == '\n' || x - gap <= room || i == lineStart) continue;
    // Back to the last place where the line may end.
    if (lastBreak == lineStart && !cutsWords) return INT_MAX;
    lineStart = lastBreak = lastBreak > lineStart ? lastBreak : i;
    ++line;
    x = 0;
    i = lineStart - 1;
  }
  return line;
}

// Ends the last line that may be shown with dots.
void Text::Cut() {
  const int last = mStyle.maxLines - 1;
  int end = 0;
  while (end < mLength && mLetters[size_t(end)].line <= last) ++end;
  // One "…" after Chinese, three dots after Latin.
  const auto code = [&](int i) { return i > 0 ? mLetters[size_t(i) - 1].code & ~Fonts::Narrow : 0; };
  const bool chinese = Chinese(code(end));
  const int dots = chinese ? 1 : 3;
  const uint32_t dot = chinese ? 0x2026 : '.';
  const int width = Fonts::Advance(mStyle.font, mPixels, dot);
  const int room = mStyle.box.Width() > 0 ? int(std::ceil(mStyle.box.Width() * Scale())) : INT_MAX;
  const auto lastRight = [&] { return mLetters[size_t(end) - 1].left + mLetters[size_t(end) - 1].advance; };
  // A long word that had moved on to the next line is shown as far as it goes.
  while (end > 0 && end < mLength && code(end) != '\n' && lastRight() <= room) {
    mLetters[size_t(end)].left = lastRight();
    mLetters[size_t(end)].line = last;
    ++end;
  }
  while (end > 0 && mLetters[size_t(end) - 1].line == last &&
         (EndsLine(code(end)) || code(end) == '\n' || lastRight() + dots * width > room))
    --end;
  int x = end > 0 && mLetters[size_t(end) - 1].line == last ? lastRight() : 0;
  for (int i = end; i < mLength; ++i) mLetters[size_t(i)].line = -1;
  const Letter like = end > 0 ? mLetters[size_t(end) - 1] : Letter();
  for (int i = 0; i < dots; ++i, x += width)
    mLetters.push_back({.code = dot,
                        .drawn = dot,
                        .colour = like.colour,
                        .untinted = like.untinted,
                        .link = like.link,
                        .line = last,
                        .left = x,
                        .advance = width});
  mLines.resize(size_t(mStyle.maxLines));
  mLines.back().width = x;
}

int Text::Width() const {
  int width = 0;
  for (const Line& line : mLines) width = std::max(width, line.width);
  return width;
}

float Text::Height(int lines) const {
  return float(lines * mPixels) * LineHeight + float(lines - 1) * mStyle.lineGap * Scale();
}

// Puts the letters that run to the left into their places.
void Text::TurnRound() {
  std::vector<Letter*> letters;
  std::vector<uint32_t> codes;
  for (Letter& letter : mLetters) {
    if (letter.line < 0) continue;
    letters.push_back(&letter);
    codes.push_back(letter.code & ~Fonts::Narrow);
  }
  const ReadingOrder::Levels levels = ReadingOrder::LevelsOf(codes);
  for (size_t from = 0, to = 0; from < codes.size(); from = to) {
    while (to < codes.size() && letters[to]->line == letters[from]->line) ++to;
    int x = 0;
    for (const int i : ReadingOrder::FromTheLeft(std::span(codes).subspan(from, to - from),
                                                 std::span(levels).subspan(from, to - from))) {
      Letter& letter = *letters[from + size_t(i)];
      letter.runsLeft = levels[from + size_t(i)] % 2 != 0;
      letter.left = x;
      x += letter.advance;
    }
  }
}

void Text::Place() {
  const Rect& box = mStyle.box;
  const float scale = Scale(), step = float(mPixels) * LineHeight + mStyle.lineGap * scale;
  // An empty text measures nothing, but its caret stands where the first line will be.
  const float height = mLetters.empty() ? float(mPixels) * LineHeight : mSize.y * scale;
  const float top = mStyle.alignUp == AlignUp::Top      ? box.top * scale
                    : mStyle.alignUp == AlignUp::Middle ? box.Centre().y * scale + height / 2
                                                        : box.bottom * scale + height;
  for (size_t i = 0; i < mLines.size(); ++i) {
    Line& line = mLines[i];
    const float width = float(line.width);
    line.left = std::round(mStyle.align == Align::Left     ? box.left * scale
                           : mStyle.align == Align::Centre ? box.Centre().x * scale - width / 2
                                                           : box.right * scale - width);
    line.baseline = std::round(top - float(i) * step - float(mPixels) * (LineHeight / 2 + MiddleUp));
  }
}

int Text::Length() { return mLength; }

Vec2 Text::Size() {
  LayOut();
  return mSize;
}

int Text::Lines() {
  LayOut();
  return mLetters.empty() ? 0 : int(mLines.size());
}

std::string Text::Plain() {
  std::string plain;
  for (int i = 0; i < mLength; ++i) AppendCharacter(plain, mLetters[size_t(i)].code & ~Fonts::Narrow);
  return plain;
}

Rect Text::PlaceOf(const Letter& letter) const {
  const Line& line = mLines[size_t(letter.line)];
  const float left = line.left + float(letter.left), middle = line.baseline + float(mPixels) * MiddleUp;
  const float half = float(mPixels) * LineHeight / 2, scale = Scale();
  return {left / scale, (middle - half) / scale, (left + float(letter.advance)) / scale, (middle + half) / scale};
}

std::string_view Text::LinkAt(Vec2 point) {
  LayOut();
  for (const Letter& letter : mLetters)
    if (letter.link >= 0 && letter.line >= 0 && PlaceOf(letter).Contains(point)) return mLinks[size_t(letter.link)];
  return {};
}

Rect Text::CaretAt(int character) {
  LayOut();
  const int at = std::clamp(character, 0, mLength);
  Letter place = at < mLength ? mLetters[size_t(at)] : Letter{.line = int(mLines.size()) - 1};
  bool isBehind = false;
  if (at == mLength && at > 0 && mLetters[size_t(at) - 1].code != '\n') {
    place = mLetters[size_t(at) - 1];
    isBehind = true;
  }
  if (isBehind != place.runsLeft) place.left += place.advance;
  place.advance = 0;
  place.line = std::max(place.line, 0);
  return PlaceOf(place);
}

int Text::CharacterAt(Vec2 point) {
  LayOut();
  int best = 0;
  float bestDistance = INFINITY;
  for (int i = 0; i <= mLength; ++i) {
    const Rect caret = CaretAt(i);
    // The nearest line counts first, and then the nearest place in it.
    const float up = std::max({caret.bottom - point.y, point.y - caret.top, 0.0f});
    const float distance = std::abs(caret.left - point.x) + up * 10000;
    if (distance < bestDistance) {
      best = i;
      bestDistance = distance;
    }
  }
  return best;
}

const Drawing& Text::Letters() {
  LayOut();
  if (!mRedraw && !mDrawing.Stale()) return mDrawing;
  mRedraw = false;
  mDrawing.Clear();
  mDrawing.letterPixelsPerUnit = Scale();
  const int upTo = mShown < 0 || mShown >= mLength ? int(mLetters.size()) : mShown;
  const int outline = mStyle.outlineWidth > 0 ? std::clamp(int(std::round(mStyle.outlineWidth * Scale())), 1, 60) : 0;
  if (mStyle.shadowOffset != Vec2(0)) Draw(outline, mStyle.shadowOffset * Scale(), &mStyle.shadow, upTo);
  if (outline) Draw(outline, {0, 0}, &mStyle.outline, upTo);
  Draw(0, {0, 0}, nullptr, upTo);
  return mDrawing;
}

// Stretches the middle of an underscore to a letter's width, so that the pieces under a link join without gaps.
static Glyph Underline(Glyph underscore, int width) {
  underscore.place.part.left = underscore.place.part.right = underscore.place.part.Centre().x;
  underscore.ink.left = 0;
  underscore.ink.right = float(width);
  return underscore;
}

// Draws one layer of all letters, in `colour`, or in their own colours if that is null.
void Text::Draw(int outline, Vec2 offset, const Colour* colour, int upTo) {
  const float scale = Scale();
  const Vec2 moved = glm::round(offset);
  for (int i = 0; i < upTo; ++i) {
    const Letter& letter = mLetters[size_t(i)];
    if (letter.line < 0 || !letter.drawn || letter.code == '\n' || EndsLine(letter.code))
      continue;  // an accent has ink, but no width
    const Line& line = mLines[size_t(letter.line)];
    const Vec2 pen = Vec2(line.left + float(letter.left), line.baseline) + moved;
    const Colour top = colour ? *colour : letter.colour.value_or(mStyle.colour).WithAlpha(mStyle.colour.a);
    const Colour bottom = colour || letter.colour ? top : mStyle.bottomColour.value_or(top);
    // A gradient runs over the height of a Chinese character.
    const auto colourAt = [&](float y) {
      return Pack(Lerp(bottom, top, std::clamp(y / float(mPixels) + 0.12f, 0.0f, 1.0f)));
    };
    const auto put = [&](const Glyph& glyph) {
      if (glyph.ink.Width() <= 0) return;
      const std::span<Corner> corners = mDrawing.Add(1);
      SetCorners(corners, glyph.place, glyph.ink);
      for (Corner& corner : corners) {
        corner.colour = colourAt(corner.at.y);
        corner.at = (corner.at + Vec3(pen, 0)) / scale;
        corner.untinted = letter.untinted;
      }
    };
    put(Fonts::Draw(mStyle.font, mPixels, outline, letter.drawn));
    if (letter.link >= 0) put(Underline(Fonts::Draw(mStyle.font, mPixels, outline, '_'), letter.advance));
  }
}

std::string Text::Escape(std::string_view words) {
  // An invisible character behind each opening bracket keeps the words after it from being markup.
  std::string safe;
  for (const char letter : words) {
    safe += letter;
    if (letter == '[') safe += "\u200B";
  }
  return safe;
}

void Text::SetTraditional(bool traditional) { Fonts::SetTraditional(traditional); }

}  // namespace engine
