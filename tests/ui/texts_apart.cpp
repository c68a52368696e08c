/*
 * Finds texts whose letters lie on one another and reports each such pair as a test failure.
 * CheckTextsApart() has TextsBelow() collect the labels that can be seen, with a world rectangle
 * for each letter, and then compares each pair once through Touch(). Pairs in one table are let
 * off, and so are pairs where IsHidden() finds a sprite drawn between the two. Nothing is kept
 * between calls, so the answer holds for the scene as it stands at that moment.
 */
#include "tests/ui/texts_apart.h"

#include <gtest/gtest.h>

#include "engine/widgets/images.h"
#include "engine/widgets/interface.h"
#include "engine/widgets/label.h"
#include "engine/widgets/layout.h"
#include "engine/widgets/play_tween.h"

namespace ui {
namespace {

using engine::Interface;
using engine::Label;
using engine::Object;
using engine::Rect;

constexpr float Unit = engine::InterfaceRoot::WorldSize / 640;  // of the interface, in the world

// The label is borrowed from the scene, so an entry is good while the scene stays unchanged. `all`
// encloses the letters, of which there is at least one.
struct SeenText {
  Label* label;
  int64_t order;              // on the canvas
  std::vector<Rect> letters;  // in the world, without outlines and shadows
  Rect all;
};

// What a tween moves may pass over other texts.
bool IsMoving(const Object& object) {
  const auto* tween = object.GetAbove<engine::PlayTween>();
  return tween && tween->Playing();
}

std::vector<SeenText> TextsBelow(const Object& object) {
  std::vector<SeenText> texts;
  for (Label* label : object.AllBelow<Label>()) {
    const engine::Drawing* drawing = label->SeenAlpha() > 0.5f ? label->Shape() : nullptr;
    if (!drawing || IsMoving(label->GetObject())) continue;
    const engine::InterfacePlace place = Interface::PlaceOf(label->GetObject());
    SeenText text{label, place.order, {}, {}};
    const std::vector<engine::Corner>& corners = drawing->Corners();
    // Outline and shadow repeat the letters in layers of equal size, and the letters themselves
    // come last. With both, 4 letters have 48 corners: the loop starts at 32 and takes 4 corners
    // at a time.
    const size_t layers = 1 + (label->outlineWidth > 0) + (label->shadowOffset != engine::Vec2(0));
    for (size_t i = corners.size() - corners.size() / layers; i < corners.size(); i += 4) {
      const engine::Vec3 low = corners[i].at, high = corners[i + 2].at;
      Rect letter = engine::Moved({low.x, low.y, high.x, high.y}, label->GetObject().World());
      // A letter scrolled out of the clip area has no width or height left and is dropped.
      if (place.clip) letter = Overlap(letter, *place.clip);
      if (letter.Width() > 0 && letter.Height() > 0) text.letters.push_back(letter);
    }
    // front() below needs at least one letter.
    if (text.letters.empty()) continue;
    text.all = text.letters.front();
    for (const Rect& letter : text.letters) text.all = text.all.Joined(letter);
    texts.push_back(std::move(text));
  }
  return texts;
}

// What two places share, if it is more than letters need of air: half a unit beside each other.
std::optional<Rect> Touch(const Rect& a, const Rect& b) {
  // In units: if `a` ends at 10 and `b` begins at 10.3, the widened `b` begins at 9.8 and they
  // touch. In height they may share up to one whole unit.
  const Rect shared = Overlap(a, {b.left - Unit / 2, b.bottom, b.right + Unit / 2, b.top});
  if (shared.Width() <= 0 || shared.Height() <= Unit) return {};
  return shared;
}
std::optional<Rect> Touch(const SeenText& one, const SeenText& other) {
  // Cheap test first: letters lie within `all`, so texts apart here cannot touch below.
  if (!Touch(one.all, other.all)) return {};
  for (const Rect& a : one.letters)
    for (const Rect& b : other.letters)
      if (const std::optional<Rect> shared = Touch(a, b)) return shared;
  return {};
}

// Both labels must be direct children of the table; labels deeper in its cells are still checked.
bool AreInOneTable(const Label& a, const Label& b) {
  const Object* parent = a.GetObject().Parent();
  return parent && parent == b.GetObject().Parent() && parent->Get<engine::Table>();
}

// The sprite must lie strictly between the two orders and be at least half opaque. It is enough
// that it covers the centre of the shared place.
bool IsHidden(const Object& object, const Rect& place, int64_t above, int64_t below) {
  return std::ranges::any_of(object.AllBelow<engine::Sprite>(), [&](engine::Sprite* sprite) {
    const int64_t order = Interface::PlaceOf(sprite->GetObject()).order;
    if (order <= above || order >= below || sprite->SeenAlpha() * sprite->colour.a < 0.5f) return false;
    const Rect cover = engine::Moved(sprite->Box(), sprite->GetObject().World());
    return cover.Contains(place.Centre());
  });
}

}  // namespace

void CheckTextsApart(const Object& object) {
  const std::vector<SeenText> texts = TextsBelow(object);
  for (size_t i = 0; i < texts.size(); ++i)
    for (size_t j = i + 1; j < texts.size(); ++j) {
      const SeenText &a = texts[i], &b = texts[j];
      const std::optional<Rect> touch = Touch(a, b);
      if (!touch || AreInOneTable(*a.label, *b.label)) continue;
      // minmax() returns references; they point into `texts`, which outlives them.
      const auto [lower, upper] = std::minmax(a.order, b.order);
      if (IsHidden(object, *touch, lower, upper)) continue;
      ADD_FAILURE() << '"' << a.label->text << "\" touches \"" << b.label->text << "\"\n"
                    << a.label->GetObject().Path() << '\n'
                    << b.label->GetObject().Path();
    }
}

}  // namespace ui
