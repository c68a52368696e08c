// One chapter of the world map, by day and by night: its landscape with a node for each level. Its template is
// Map/<StoryMap.MapPrefab>, which generators/worldmap makes from Map/Page.
#pragma once
#include "engine/widgets/play_tween.h"
#include "features/worldmap/map/diorama.h"
#include "features/worldmap/map/level_node.h"

namespace features {

class MapPage : public engine::Component {
 public:
  // Tween groups of `All`. The page appears as the map opens, is there at once, or slides as the player turns to an
  // earlier or a later chapter.
  enum Move { Appear = 101, AtOnce = 701, InBack = 501, OutBack = 502, InOn = 601, OutOn = 602 };

  PART(Diorama, diorama);
  PART(engine::PlayTween, All, IMG_Map_Elite);
  // The template gives the positions of their children in the land's units; the page moves the children to where the
  // camera shows these places.
  PART(engine::Object, PathPoint_Normal, PathPoint_Elite, Other, lamps);
  engine::Template FIELD(node);

  // Makes the nodes of both modes. A level without its anchor "Point_<n>" gets none.
  void SetInfo(int chapter);
  int Chapter() const { return mChapter; }
  const std::vector<engine::Ref<WidgetLevelNode>>& Nodes() const { return mNodes; }
  void ShowMode(bool elite, bool fade);

 private:
  void AddNodes(engine::Object& layer, bool elite);

  int mChapter = 0;
  std::vector<engine::Ref<WidgetLevelNode>> mNodes;
};

}  // namespace features
