#include "engine/widgets/layout.h"

#include <boost/container_hash/hash.hpp>

#include "engine/widgets/interface.h"

namespace engine {

COMPONENT(Arranger, Component, (byName, gap, pivot, fits, padding), (Arrange, ArrangeLater))
COMPONENT(Grid, Arranger, (cell, perLine, downwards, squeezes))
COMPONENT(Table, Arranger, (columns, align))
COMPONENT(SafeFrame, Component)

// The arrangers that are shown, or were in the last frame.
static std::vector<Ref<Arranger>>& Watched() {
  static auto& watched = *new std::vector<Ref<Arranger>>;
  return watched;
}

void Arranger::Shown() {
  ArrangeLater();
  if (!std::exchange(mWatched, true)) Watched().push_back(this);
}

bool Arranger::ArrangeChanged() {
  std::vector<Ref<Arranger>>& watched = Watched();
  std::erase_if(watched, [](const Ref<Arranger>& one) {
    if (one) one->mWatched = one->Running();
    return !one || !one->mWatched;
  });
  const auto depth = [](const Ref<Arranger>& one) { return one->GetObject().Depth(); };
  if (!std::ranges::is_sorted(watched, std::greater(), depth)) std::ranges::stable_sort(watched, std::greater(), depth);
  bool any = false;
  for (size_t i = 0; i < watched.size(); ++i)
    Guard("layout", [&] {
      Arranger* one = watched[i].Get();
      if (!one || one->mArranged == one->Current()) return;
      one->Arrange();
      any = true;
    });
  return any;
}

std::vector<Object*> Arranger::Rows() const {
  std::vector<Object*> rows;
  for (const auto& child : GetObject().Children())
    if (child->ActiveSelf() && !child->Dying()) rows.push_back(child.get());
  if (before)
    std::ranges::stable_sort(rows, [&](Object* a, Object* b) { return before(*a, *b); });
  else if (byName)
    std::ranges::stable_sort(rows, {}, &Object::name);
  return rows;
}

void Arranger::Arrange() {
  const std::vector<Object*> rows = Rows();
  std::vector<Vec2> places(rows.size());
  const Vec2 whole = Lay(rows, places), around{padding.x + padding.z, padding.y + padding.w};
  if (fits) GetObject().SetSize(whole + around);
  const Rect box = BoxOf(GetObject());
  const Vec2 spare = Vec2(box.Width(), box.Height()) - whole - around;
  const Vec2 upperLeft{box.left + spare.x * pivot.x, box.top - spare.y * (1 - pivot.y)};
  mWhole = {upperLeft.x, upperLeft.y - whole.y - around.y, upperLeft.x + whole.x + around.x, upperLeft.y};
  for (size_t i = 0; i < rows.size(); ++i)
    rows[i]->SetPosition(
        {upperLeft.x + padding.x + places[i].x, upperLeft.y - padding.w - places[i].y, rows[i]->Position().z});
  mArranged = Current();
}

Vec2 Grid::Lay(const std::vector<Object*>& rows, std::vector<Vec2>& places) const {
  const int line = perLine > 0 ? perLine : std::max(int(rows.size()), 1);
  Vec2 step = cell + gap, whole{0};
  if (const int lines = (int(rows.size()) + line - 1) / line; squeezes && lines > 1)
    step.y = std::min(step.y, (BoxOf(GetObject()).Height() - cell.y) / float(lines - 1));
  for (int i = 0; i < int(rows.size()); ++i) {
    const Vec2 corner = Vec2(downwards ? i / line : i % line, downwards ? i % line : i / line) * step;
    places[size_t(i)] = corner + cell / 2.0f;
    whole = glm::max(whole, corner + cell);
  }
  return whole;
}

void SafeFrame::LateUpdate() {
  if (GetObject().Parent()->GetAbove<SafeFrame>()) return;
  const InterfaceRoot* root = GetObject().GetAbove<InterfaceRoot>();
  const Rect safe = root->SafeArea();
  GetObject().SetScale(safe.Height() / root->GetObject().Size().y);
  GetObject().SetPosition({safe.Centre(), 0});
}

// A child with a size of its own counts only by that: measuring everything in every row of a long list takes too long.
size_t Table::SizesHash() const {
  size_t hash = 0;
  for (const auto& child : GetObject().Children()) {
    if (!child->ActiveSelf()) continue;
    Rect box = BoxOf(*child);
    if (box.Width() <= 0 || box.Height() <= 0) box = BoundsBelow(*child, child.get());
    boost::hash_combine(hash, box.Width());
    boost::hash_combine(hash, box.Height());
  }
  return hash;
}

Vec2 Table::Lay(const std::vector<Object*>& rows, std::vector<Vec2>& places) const {
  const size_t across = columns > 0 ? size_t(columns) : std::max<size_t>(rows.size(), 1);
  std::vector<float> widths(std::min(across, rows.size())), heights((rows.size() + across - 1) / across);
  std::vector<Rect> boxes;  // what each measures around its own place
  for (size_t i = 0; i < rows.size(); ++i) {
    const Rect box = BoundsBelow(*rows[i], &GetObject());
    const Vec3 at = rows[i]->Position();
    boxes.push_back({box.left - at.x, box.bottom - at.y, box.right - at.x, box.top - at.y});
    widths[i % across] = std::max(widths[i % across], box.Width());
    heights[i / across] = std::max(heights[i / across], box.Height());
  }
  Vec2 corner{0}, whole{0};
  for (size_t i = 0; i < rows.size(); ++i) {
    if (i % across == 0 && i > 0) corner = {0, corner.y + heights[i / across - 1] + gap.y};
    const Vec2 room{widths[i % across], heights[i / across]};
    const Vec2 spare = room - Vec2(boxes[i].Width(), boxes[i].Height());
    places[i] = corner + Vec2(spare.x * align.x - boxes[i].left, spare.y * (1 - align.y) + boxes[i].top);
    whole = glm::max(whole, corner + room);
    corner.x += room.x + gap.x;
  }
  return whole;
}

}  // namespace engine
