// Text: laid out once, kept until it changes. Noto Sans CJK for text, Noto Serif CJK Black for titles and numbers;
// what they lack comes from DejaVu, and what no font has shows as "\uFFFD". Hebrew and Arabic run from right to left.
//
// Markup: [rrggbb]...[-] colours, [c]...[/c] keeps its colour when the widget is tinted, [url=name]...[/url] is
// underlined and can be tapped. Anything else in brackets is shown as it stands.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/drawing.h"

namespace engine {

enum class Font : uint8_t { Text, Title };
enum class Align : uint8_t { Left, Centre, Right };
enum class AlignUp : uint8_t { Top, Middle, Bottom };
BOOST_DESCRIBE_ENUM(Font, Text, Title)
BOOST_DESCRIBE_ENUM(Align, Left, Centre, Right)
BOOST_DESCRIBE_ENUM(AlignUp, Top, Middle, Bottom)

struct TextStyle {
  bool operator==(const TextStyle&) const = default;

  Font font = Font::Text;
  float size = 24;  // height of a Chinese character in interface units
  Colour colour;
  std::optional<Colour> bottomColour;  // a gradient from `colour` at the top of each line down to this
  Colour outline{0, 0, 0, 1};
  float outlineWidth = 0;  // interface units; 0: none
  Colour shadow{0, 0, 0, 0.5f};
  Vec2 shadowOffset{0, 0};  // {0, 0}: none; {0, -2} falls downwards
  float lineGap = 0;        // added between lines
  float letterGap = 0;      // added between characters

  // Where it stands. Text keeps inside the box's width when it wraps or shrinks; without `wrap` only line breaks of
  // the text itself count. A box without width or height is a point to align to.
  Rect box;
  Align align = Align::Centre;
  AlignUp alignUp = AlignUp::Middle;
  // Latin by words, Chinese by characters with the usual rules for punctuation. Lines become similarly long, and
  // Chinese ones end after a comma where one is near; without markup, as where people type, only centred ones do.
  bool wrap = true;
  bool shrink = false;  // smaller letters until all fits the box and no word is cut
  int maxLines = 0;     // 0: any; what is cut ends in "…"
  bool markup = true;

  float pixelsPerUnit = 0;  // 0: the interface's scale; world texts set their own sharpness
};

class Text {
 public:
  // Cheap when nothing changed.
  void Set(std::string_view text, const TextStyle& style);
  const std::string& Source() const { return mSource; }

  // Shows only the first n characters (as people count them, without markup); the layout stays. -1: all.
  void ShowFirst(int count);
  int Length();  // characters without markup
  Vec2 Size();   // measured, in interface units; works without a window
  int Lines();
  std::string Plain();  // without markup

  // The name in the link at this point of the owner's space; empty when there is none.
  std::string_view LinkAt(Vec2 point);
  // For text input: the place left of character n (its line's bottom and top), and the character boundary next to a
  // point.
  Rect CaretAt(int character);
  int CharacterAt(Vec2 point);

  // The letters, to be put on a canvas. Built anew by itself when the text or the atlas changed.
  const Drawing& Letters();

  // Makes brackets in a player's own words harmless inside markup.
  static std::string Escape(std::string_view words);
  // Draws letters the way Traditional Chinese is written; at first as Simplified Chinese is.
  static void SetTraditional(bool traditional);

 private:
  struct Letter {
    uint32_t code = 0;
    uint32_t drawn = code;         // the form that joins its neighbours; 0: it is part of one of them
    std::optional<Colour> colour;  // given by markup
    bool untinted = false;
    bool mayBegin = false;      // a line, where the text wraps
    int link = -1;              // index into mLinks
    int line = -1;              // -1: cut off
    int left = 0, advance = 0;  // pixels from the left end of its line
    bool runsLeft = false;
  };
  struct Line {
    int width = 0;                 // pixels, without the spaces at its end
    float left = 0, baseline = 0;  // pixels from the origin of the owner's space
  };
  void Parse();
  void LayOut();
  void Shrink();
  bool Fits(bool mayCut) const;  // mayCut: a part that is shown is enough
  bool CutsWords() const;
  void Break(bool evenly);
  int Fill(int from, int to, int line, int room, bool cutsWords);
  void EvenOut(int from, int to, int line, int last, int room);
  int PauseNear(int end, int from, int to, int room) const;
  void Cut();
  void TurnRound();
  void Place();
  int Width() const;              // of the longest line, in pixels
  float Height(int lines) const;  // in pixels
  float Scale() const;            // pixels in a unit
  int Gap() const;                // pixels between letters
  Rect PlaceOf(const Letter& letter) const;
  void Draw(int outline, Vec2 offset, const Colour* colour, int upTo);

  std::string mSource;
  TextStyle mStyle;
  std::vector<Letter> mLetters;  // mLength of the text, then those of "…" when it was cut
  std::vector<Line> mLines;
  std::vector<std::string> mLinks;
  int mLength = 0;
  bool mRunsLeft = false;  // some of it
  int mPixels = 0;         // height of the letters, after shrinking
  Vec2 mSize{0};
  int mShown = -1;
  float mLaidOutFor = 0;  // the scale; 0: the layout is stale
  bool mRedraw = true;
  Drawing mDrawing;
};

}  // namespace engine
