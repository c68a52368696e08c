/*
 * Builds the scene "map_layers", in which a battlefield is made in parts and sorted under
 * "MapScene", and shows a row of buttons that switch those parts on and off. One table ties each
 * label to a path in that tree and to the models that belong there; the builder, the sorting and
 * the buttons all read it. The menu is added last, when the layers exist, because each press looks
 * its layer up by path and throws if there is none.
 */
#include "tools/harness/debug_menu.h"

#include <imgui.h>

#include "battle/core/battle_object_manager.h"
#include "battle/units/hero.h"
#include "battlefield/figures/vis_object.h"
#include "engine/draw/light.h"
#include "engine/draw/mesh.h"
#include "engine/land/landscape.h"
#include "engine/scene/scenes.h"
#include "engine/scene/templates.h"

namespace tools {
namespace {

using engine::Object;

// The order matters: "Tree_test" has to stand before "Tree_test/Object011" and its siblings,
// because the builder looks the parent up when it makes the child. Unused places in models are
// null and are skipped.
constexpr struct {
  const char* label;
  const char* path;                     // below "MapScene"
  std::array<const char*, 3> models{};  // those whose names begin so lie there
} SceneryLayers[] = {{"Hill", "rock_large04"},
                     {"Rock", "rock_all"},  // and all that no other layer takes: houses, fences
                     {"Opaque Trees", "Tree_all", {"Scenery/Pine", "Scenery/Tree"}},
                     {"Ground", "Ground"},
                     {"Transparent Trees", "Tree_test"},
                     {"Trees1", "Tree_test/Object011", {"Scenery/Bush", "Scenery/Thicket"}},
                     {"Trees2", "Tree_test/Object012", {"Scenery/Fern", "Scenery/Reeds"}},
                     {"Trees3", "Tree_test/Object013", {"Scenery/Tuft", "Scenery/Wheat"}},
                     {"Trees4", "Tree_test/Object014", {"Scenery/Daisies", "Scenery/Poppies", "Scenery/Bluebells"}}};

// Looks the layer up afresh on each call, so no caller keeps a pointer to an object that has gone
// with its scene.
Object& SceneryLayer(const std::string& path) {
  const Object* scene = engine::Scenes::Find("MapScene");
  Object* layer = scene ? scene->FindChild(path) : nullptr;
  if (!layer) throw std::runtime_error("this scene has no MapScene/" + path);
  return *layer;
}

// The first layer with a fitting start wins, in the order of the table. "Scenery/Fern2" goes to
// "Tree_test/Object012", while "Scenery/House" fits none and falls through to the rocks.
const char* LayerOfModel(std::string_view model) {
  for (const auto& layer : SceneryLayers)
    for (const char* start : layer.models)
      if (start && model.starts_with(start)) return layer.path;
  return "rock_all";
}

// Moves the faces that rise above the plain into meshes of their own.
void SplitOffHills(const Object& ground, Object& hills) {
  constexpr float Plain = 0.5f;
  for (engine::Mesh* low : ground.AllBelow<engine::Mesh>(false)) {
    auto& high = Object::Make("faces", &hills).Add<engine::Mesh>();
    // The vertices are copied whole, so the indices in the triangles mean the same corner in both
    // meshes.
    high.vertices = low->vertices;
    high.colours = low->colours;
    high.material = low->material;
    // Empties the low mesh's list first, as the loop writes the flat faces back into it while it
    // reads the old ones.
    const std::vector<int> all = std::exchange(low->triangles, {});
    for (auto face = all.begin(); face != all.end(); face += 3) {
      // One corner above the plain is enough: a face with heights 0, 0 and 0.6 goes to the hills,
      // so their slopes reach down to the plain.
      const bool rises = std::any_of(face, face + 3, [&](int i) { return low->vertices[size_t(i)].y > Plain; });
      std::copy_n(face, 3, std::back_inserter(rises ? high.triangles : low->triangles));
    }
    low->Changed();
    high.Changed();
  }
}

// A landscape is a few meshes as a rule. This one is made in parts, which are then sorted into the layers.
void BuildFieldInLayers() {
  // The flag is shared by all landscapes, so it is on only while this field is made; otherwise
  // later ones would come in parts too.
  engine::Landscape::inLayers = true;
  engine::Guard("map layers", [] { engine::Templates::Make("Battle/Field"); });
  engine::Landscape::inLayers = false;

  Object& scene = *engine::Scenes::Find("MapScene");
  for (const auto& layer : SceneryLayers) {
    const std::string path = layer.path;
    // "Tree_test/Object011" becomes "Object011" below "Tree_test". Without a slash, npos + 1 wraps
    // round to 0, so the name is the whole path and the parent is the scene itself.
    const size_t slash = path.find('/');
    Object::Make(path.substr(slash + 1), slash == path.npos ? &scene : &SceneryLayer(path.substr(0, slash)));
  }
  // The children are listed first because SetParent() changes the very list that would be walked.
  std::vector<Object*> parts;
  for (const auto& child : scene.GetBelow<engine::Landscape>()->GetObject().Children()) parts.push_back(child.get());
  for (Object* part : parts) {
    if (part->name.starts_with("Scenery/")) part->SetParent(&SceneryLayer(LayerOfModel(part->name)), true);
    if (part->name == "Ground") part->SetParent(&SceneryLayer("Ground"), true);
  }
  // Has to follow the sorting, since it takes the meshes from what lies under "Ground" by then.
  SplitOffHills(SceneryLayer("Ground"), SceneryLayer("rock_large04"));
  Object::Make("DebugMenu").Add<DebugMenu>();
}

// The initialiser runs before the program's main work and registers the scene by name; the value
// itself is of no use.
[[maybe_unused]] const bool layerSceneIsDefined = [] {
  engine::Scenes::Define("map_layers", BuildFieldInLayers);
  return true;
}();

void Invert(Object& object) { object.SetActive(!object.ActiveSelf()); }

void ToggleHeroes() {
  // Each view is flipped from its own state, and a hero without a view is passed over.
  for (const battle::Hero* hero : battle::BattleObjectManager::FindHero(battle::ETeamSide::All))
    if (const auto* view = battlefield::VisObject::Of(hero)) Invert(view->GetObject());
}

}  // namespace

COMPONENT(tools::DebugMenu, engine::Component)

void DebugMenu::AddDebugItem(std::string name, engine::Callback<> action) {
  // The name is also the ImGui id of the button, and two equal ids in one window would clash.
  if (std::ranges::any_of(mItems, [&](const auto& item) { return item.first == name; }))
    throw std::runtime_error("the menu has two buttons " + name);
  mItems.emplace_back(std::move(name), std::move(action));
}

void DebugMenu::Started() {
  AddDebugItem("Heroes", ToggleHeroes);
  // The layer may be captured by reference because the table lives as long as the program.
  for (const auto& layer : SceneryLayers)
    AddDebugItem(layer.label, {this, [&layer] { Invert(SceneryLayer(layer.path)); }});
  AddDebugItem("Fog", {this, &DebugMenu::ToggleFog});
}

void DebugMenu::ToggleFog() {
  // The first press puts the far haze into the light and keeps the light's own values here; the
  // second puts them back.
  std::swap(engine::Light::Current().hazeFrom, mOtherHaze.x);
  std::swap(engine::Light::Current().hazeFull, mOtherHaze.y);
}

void DebugMenu::Draw() {
  constexpr float Side = 88;  // eleven fit the usual window
  BeginCorner("Layers", 1);
  // An action must not add items, since this loop is still walking the list when it runs.
  for (const auto& [label, action] : mItems) {
    // A label 100 wide gets a button of 108; a short one keeps the full 88.
    const float width = std::max(Side, ImGui::CalcTextSize(label.c_str()).x + 8);
    if (ImGui::Button(label.c_str(), {width, Side})) action();
    ImGui::SameLine(0, 4);
  }
  ImGui::End();
}

}  // namespace tools
