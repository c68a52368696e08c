// Text in the interface, with the markup of draw/text.h.
#pragma once
#include "engine/draw/text.h"
#include "engine/widgets/touchable.h"
#include "engine/widgets/widget.h"

namespace engine {

// The size of the label's object is the room for the text, which wraps at its width and shrinks until all fits. Without
// a size the text takes what it needs, and `align` and `alignUp` say on which side of the object's place it stands.
class Label : public Widget {
 public:
  Label() { colour = {0.957f, 0.918f, 0.839f, 1}; }  // cream

  std::string text;
  Font font = Font::Text;
  float size = 24;  // of its letters: height of a Chinese character
  Align align = Align::Centre;
  AlignUp alignUp = AlignUp::Middle;
  bool wrap = true, shrink = true;
  int maxLines = 0;  // 0: any; what is cut ends in "…"
  bool markup = true;
  int shown = -1;  // only the first characters, as people count them; -1: all
  float lineGap = 0, letterGap = 0;
  std::optional<Colour> bottomColour;  // a gradient down to this in each line
  Colour outline{0, 0, 0, 1};
  float outlineWidth = 0;
  Colour shadow{0, 0, 0, 0.5f};
  Vec2 shadowOffset{0, 0};  // {0, 0}: none

  // Shows a text of the tables. The key is looked up now, so a `text` that is written later stays.
  void SetKey(std::string key);
  const std::string& Key() const { return mKey; }
  static inline std::function<std::string(std::string_view key)> translate;
  // For a change of language: looks up the keys again of all labels that still show their key's text.
  static void TranslateAll();

  // Measured, in interface units, whatever size the object has.
  Vec2 TextSize() { return Current().Size(); }
  int Length() { return Current().Length(); }  // characters without markup
  int Lines() { return Current().Lines(); }
  // The name in the link under a point of the object's space; empty when there is none.
  std::string LinkAt(Vec2 point) { return std::string(Current().LinkAt(point)); }

  const Drawing* Shape() override;
  Rect Reach() override;
  Colour Tint() const override { return {}; }  // colours in the text replace the label's own
  // The text as it is laid out now.
  Text& Current();

 protected:
  Vec2 Needed() override { return TextSize(); }
  Vec2 Pivot() const override;

 private:
  Text mText;
  std::string mKey, mTranslated;
};

// Makes the links of a label tappable. It belongs on the label's object.
class Links : public Touchable {
 public:
  Handlers<const std::string&> tapped;  // the name in the link
  void OnClick(const Press& press) override;
};

}  // namespace engine
