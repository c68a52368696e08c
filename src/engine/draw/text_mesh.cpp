#include "engine/draw/text_mesh.h"

#include "engine/scene/type.h"

namespace engine {

COMPONENT(TextMesh, Visible, (text, font, size, colour, secondColour, gradient, outline, outlineWidth, align))

Text& TextMesh::Current() {
  // Colours that only fade leave the layout as it is: the alpha is given when it is drawn.
  mText.Set(text, {.font = font,
                   .size = size,
                   .colour = colour.WithAlpha(1),
                   .bottomColour = gradient ? std::optional(secondColour.WithAlpha(1)) : std::nullopt,
                   .outline = outline,
                   .outlineWidth = outlineWidth * size,
                   .align = align,
                   .pixelsPerUnit = 40 / std::max(size, 1e-3f)});
  return mText;
}

Vec2 TextMesh::Size() { return Current().Size(); }

void TextMesh::Draw(SceneView& view) {
  const float alpha = gradient ? std::max(colour.a, secondColour.a) : colour.a;
  if (text.empty() || alpha <= 0) return;
  view.Add(*this, Current().Letters(), GetObject().World(), {1, 1, 1, alpha});
}

}  // namespace engine
