// The view of the map itself: the border of the playable area, the tint of the scenery, and aids for developers.
// Stage::Map() returns the scene's.
#pragma once
#include <string>
#include <vector>

#include "engine/draw/material.h"
#include "engine/draw/sprite2d.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"

namespace battle {
class BattleMap;
}

namespace battlefield {

class VisBattleMap : public engine::Component {
 public:
  PART(engine::Sprite2D, MapBroad, DebugMapGrid);
  std::string FIELD(ruleDescription);  // a line of the developers' overlay

  int Width = 0, Height = 0;            // map units
  int BroadWidth = 0, BroadHeight = 0;  // of the playable area

  void Init(const battle::BattleMap& map);
  void Deinit();
  void Reset() { RestoreTineColor(); }

  void DisplayMapBroad(float seconds);  // flashes the border once; does nothing during a flash
  void DisplayMapBroad();               // shows the border until the battle starts
  void HideMapBroad();

  // The scenery is all that stands below the object tagged "MapScene".
  void ChangeTineColor(engine::Colour colour);
  void RestoreTineColor();

  void DisplayMapGrid() { DebugMapGrid->Show(true); }
  void HideMapGrid() { DebugMapGrid->Show(false); }
  // Draws the positions under the pointer, the skill points and the groups' numbers. Call it from a developer panel.
  void DrawDebugInfo();

  void Created() override;
  void Destroyed() override;

 private:
  struct UsedColour {
    engine::Ref<engine::Component> wearer;
    engine::Material* material;
    engine::Colour colour;
  };

  std::vector<UsedColour> mUsedColours;  // the original colours, while the scenery is tinted
  engine::Colour mUsedHaze;
  engine::Colour mBroadColour;
  engine::Tween mFlash;
  bool mShowsGroups = false;
};

}  // namespace battlefield
