/*
 * Builds a chapter's page and switches it between its normal and its elite look. SetInfo first
 * moves the template's anchors to their projected places, then hangs a node on each anchor that
 * matches a level, so ShowMode only has to choose which layer is active.
 */
#include "features/worldmap/map/map_page.h"

#include "features/worldmap/map/map_rules.h"

namespace features {

COMPONENT(features::MapPage, engine::Component)

void MapPage::SetInfo(int chapter) {
  mChapter = chapter;
  // The projected positions overwrite the ones from the template, so a second call would project
  // them twice.
  for (const auto& layer : {PathPoint_Normal, PathPoint_Elite, Other, lamps})
    for (const auto& anchor : layer->Children())
      if (anchor.get() != Other.Get()) anchor->SetPosition({diorama->Project(engine::Vec2(anchor->Position())), 0});
  AddNodes(*PathPoint_Normal, false);
  AddNodes(*PathPoint_Elite, true);
}

void MapPage::AddNodes(engine::Object& layer, bool elite) {
  int number = 0;
  for (const int level : GetLevels(mChapter, elite)) {
    // The number goes up even when the anchor is missing, so the levels after it keep their own
    // points.
    engine::Object* anchor = layer.FindChild(fmt::format("Point_{}", ++number));
    if (!anchor) continue;
    WidgetLevelNode& made = node.Make<WidgetLevelNode>(anchor);
    made.SetInfo(level);
    mNodes.emplace_back(&made);
  }
}

void MapPage::ShowMode(bool elite, bool fade) {
  constexpr int Dusk = 401, Dawn = 402;
  PathPoint_Normal->SetActive(!elite);
  PathPoint_Elite->SetActive(elite);
  if (fade)
    IMG_Map_Elite->Play(elite ? Dusk : Dawn);
  else
    IMG_Map_Elite->Get<engine::Widget>()->alpha = elite ? 1 : 0;
}

}  // namespace features
