/*
 * Sizes and shows the border of the playable area, and tints the scenery of a map. The steady
 * border and its flash share one sprite, so showing or hiding it first stops a running flash.
 * Tinting stores each original colour in mUsedColours, and a non-empty list is the sign that the
 * light's haze has been changed as well. RestoreTineColor() can therefore run at any time.
 */
#include "battlefield/ground/vis_battle_map.h"

#include "battle/map/battle_map.h"
#include "battle/map/map_settings.h"
#include "engine/draw/light.h"
#include "engine/draw/mesh.h"
#include "engine/draw/model.h"
#include "engine/scene/scenes.h"

namespace battlefield {

COMPONENT(battlefield::VisBattleMap, engine::Component)

void VisBattleMap::Created() { mBroadColour = MapBroad->colour; }

void VisBattleMap::Init(const battle::BattleMap& map) {
  // Half of the margin lies on each side: were it 4, a map 20 wide would get a border 16 wide,
  // placed at 2. A map smaller than the margin gets size 0.
  constexpr int Margin = battle::MapSettings::BroadWidth;
  Width = map.Width();
  Height = map.Height();
  BroadWidth = std::max(Width - Margin, 0);
  BroadHeight = std::max(Height - Margin, 0);
  MapBroad->GetObject().SetPosition({Margin / 2, MapBroad->GetObject().Position().y, Margin / 2});
  MapBroad->size = engine::Vec2(BroadWidth, BroadHeight) * MapBroad->unitsPerWorld;
  DebugMapGrid->size = engine::Vec2(Width, Height) * DebugMapGrid->unitsPerWorld;
  HideMapBroad();
}

void VisBattleMap::Deinit() {
  HideMapBroad();
  HideMapGrid();
  RestoreTineColor();
  Width = Height = BroadWidth = BroadHeight = 0;
}

void VisBattleMap::DisplayMapBroad(float seconds) {
  if (mFlash.Playing()) return;
  DisplayMapBroad();
  // Each of the two legs takes half the time: with 1 second, 0.5 to fade in and 0.5 to fade out.
  mFlash = engine::TweenTo(MapBroad.Get(), &engine::Sprite2D::colour, mBroadColour, seconds / 2)
               .From(mBroadColour.WithAlpha(0))
               .Loop(2, engine::Loop::BackAndForth)
               .OnDone({this, &VisBattleMap::HideMapBroad});
}

void VisBattleMap::DisplayMapBroad() {
  mFlash.Kill();
  // A flash that was stopped halfway has left the sprite partly transparent.
  MapBroad->colour = mBroadColour;
  MapBroad->Show(true);
}

void VisBattleMap::HideMapBroad() {
  mFlash.Kill();
  MapBroad->Show(false);
}

void VisBattleMap::ChangeTineColor(engine::Colour colour) {
  // Without this, a second tint would multiply the first and store tinted colours as the
  // originals: 0.5 twice would give 0.25.
  RestoreTineColor();
  const engine::Object* scenery = engine::Scenes::FindTag("MapScene");
  if (!scenery) return;
  const auto tint = [&](auto* wearer) {
    mUsedColours.push_back({wearer, &wearer->material, wearer->material.GetColour()});
    wearer->material.SetColour(wearer->material.GetColour() * colour);
  };
  std::ranges::for_each(scenery->AllBelow<engine::Mesh>(), tint);
  std::ranges::for_each(scenery->AllBelow<engine::Model>(), tint);
  if (mUsedColours.empty()) return;
  // The haze is darkened too, or the distance would stay bright.
  engine::Colour& haze = engine::Light::Current().haze;
  mUsedHaze = std::exchange(haze, haze * colour);
}

void VisBattleMap::RestoreTineColor() {
  if (!mUsedColours.empty()) engine::Light::Current().haze = mUsedHaze;
  // The list is emptied before the loop, so another call does nothing.
  for (const UsedColour& used : std::exchange(mUsedColours, {}))
    if (used.wearer) used.material->SetColour(used.colour);
}

// The light belongs to the program, and would stay dark for the next scene.
void VisBattleMap::Destroyed() { RestoreTineColor(); }

}  // namespace battlefield
