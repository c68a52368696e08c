/*
 * Components of a model gallery: tabs that switch pages, a shelf of icons, rows of figures, and a
 * button that plays a clip on them. Gallery rebuilds the stage for each page but replaces the
 * world only when its path changes. Parade lines up figures with an Attack1 clip, and ClipButton
 * acts on models with that same clip.
 */
#include "tools/gallery.h"

#include "engine/base/resources.h"
#include "engine/draw/model.h"
#include "engine/land/landscape.h"
#include "engine/scene/scenes.h"
#include "engine/widgets/images.h"

namespace tools {

using namespace engine;

COMPONENT(tools::Gallery, Component)
COMPONENT(tools::IconShelf, Component)
COMPONENT(tools::Parade, Component)
COMPONENT(tools::ClipButton, Component)

// Each tab reports its state when it starts, so the first page opens by itself.
void Gallery::Started() {
  for (const Page& page : pages)
    page.tab->changed.Add(this, [this, &page](bool on) {
      if (on) Open(page);
    });
}

void Gallery::Open(const Page& page) {
  stage->DestroyChildrenNow();
  // Pages of one world share it as it stands.
  if (page.world.Path() != mWorldPath) {
    if (mWorld) mWorld->DestroyNow();
    mWorldPath = page.world.Path();
    mWorld = page.world ? &page.world.Make() : nullptr;
  }
  if (page.content) page.content.Make(stage.Get());
}

void IconShelf::Created() {
  for (const std::string& icon : icons) {
    Object& object = tile.Make(&GetObject());
    object.Get<Sprite>()->colour = colour;
    object.Find("icon")->Get<Sprite>()->name = icon;
  }
}

void Parade::Started() {
  std::vector<std::shared_ptr<const ModelData>> units;
  for (const std::string& path : Resources::List("Models", Resources::Kind::Text)) {
    // Cuts off "Models/", which is 7 characters; what stands before the next slash is the folder.
    const std::string name = path.substr(7);
    if (!std::ranges::count(ModelData::FigureFolders, name.substr(0, name.find('/')))) continue;
    if (const auto unit = ModelData::Load(name); unit->clips.contains("Attack1")) units.push_back(unit);
  }
  std::ranges::stable_sort(units, {}, [](const auto& unit) { return unit->height; });
  const Landscape* landscape = GetObject().GetAbove<Landscape>();
  float z = 0;
  for (size_t next = 0; next < units.size();) {
    // The room that each takes grows with its height.
    std::vector<float> ends{0};
    // Collects the edges of the slots. A row takes at least two units if there are so many, then
    // more until `width` is reached: with a width of 10 and slots of 4, the edges are 0, 4, 8, 12.
    for (size_t i = next; i < units.size() && (ends.size() < 3 || ends.back() < width); ++i)
      ends.push_back(ends.back() + std::max(units[i]->height * 0.95f, units[i]->shadow * 2.2f));
    // The units are sorted by height, so the last of the row is its tallest.
    const float size = units[next + ends.size() - 2]->height;
    for (size_t i = 0; i + 1 < ends.size(); ++i, ++next) {
      Object& object = Object::Make(units[next]->name, &GetObject());
      // The middle of the slot, shifted by half the row: for those edges x is -4, 0 and 4.
      const Vec3 at{(ends[i] + ends[i + 1] - ends.back()) / 2, 0, z};
      object.SetPosition(at + Vec3(0, landscape ? landscape->HeightAt(at) : 0, 0));
      object.SetRotation(FromEuler({0, 180, 0}));
      Model& model = object.Add<Model>();
      model.SetData(units[next]);
      if (model.HasClip("Idle")) model.SetClip("Idle");
    }
    z += depth * std::max(1.0f, size / 3);
  }
}

void ClipButton::Started() {
  Get<Button>()->click.Add(this, [this] {
    for (Model* model : Scenes::FindAll<Model>())
      if (model->HasClip("Attack1") && model->CrossFade(clip)) model->Queue("Idle");
  });
}

}  // namespace tools
