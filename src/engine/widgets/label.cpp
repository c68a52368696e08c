#include "engine/widgets/label.h"

#include "engine/scene/scenes.h"
#include "engine/widgets/interface.h"

namespace engine {

COMPONENT(Label, Widget,
          (SetKey, text, font, size, align, alignUp, wrap, shrink, maxLines, markup, shown, lineGap, letterGap,
           bottomColour, outline, outlineWidth, shadow, shadowOffset))
COMPONENT(Links, Touchable)

void Label::SetKey(std::string key) {
  mKey = std::move(key);
  text = mTranslated = translate ? translate(mKey) : mKey;
}

void Label::TranslateAll() {
  for (Label* label : Scenes::FindAll<Label>(true))
    if (!label->mKey.empty() && label->text == label->mTranslated) label->SetKey(label->mKey);
}

Rect Label::Reach() {
  const Rect box = Box();
  const float excess = wrap || shrink ? 0 : std::max(0.f, TextSize().x - box.Width());
  return {box.left - excess, box.bottom, box.right + excess, box.top};
}

Text& Label::Current() {
  const Vec2 room = GetObject().Size(), low = -Pivot() * room;
  mText.Set(text, {.font = font,
                   .size = size,
                   .colour = colour,
                   .bottomColour = bottomColour,
                   .outline = outline,
                   .outlineWidth = outlineWidth,
                   .shadow = shadow,
                   .shadowOffset = shadowOffset,
                   .lineGap = lineGap,
                   .letterGap = letterGap,
                   .box = {low.x, low.y, low.x + room.x, low.y + room.y},
                   .align = align,
                   .alignUp = alignUp,
                   .wrap = wrap,
                   .shrink = shrink,
                   .maxLines = maxLines,
                   .markup = markup});
  mText.ShowFirst(shown);
  return mText;
}

Vec2 Label::Pivot() const {
  const Vec2 room = GetObject().Size();
  const float across = align == Align::Left ? 0 : align == Align::Right ? 1 : 0.5f;
  const float up = alignUp == AlignUp::Bottom ? 0 : alignUp == AlignUp::Top ? 1 : 0.5f;
  return {room.x > 0 ? pivot.x : across, room.y > 0 ? pivot.y : up};
}

const Drawing* Label::Shape() { return text.empty() ? nullptr : &Current().Letters(); }

void Links::OnClick(const Press& press) {
  Label* label = Get<Label>();
  const std::string link = label ? label->LinkAt(Interface::ToObject(GetObject(), press.position)) : "";
  if (!link.empty()) tapped.Raise(link);
}

}  // namespace engine
