/*
 * Keeps models by the id of their cue and shows them on the stage. Make() and Move() set the place
 * where a figure should be, and Update() draws it there through the figure's glide. Cues for an
 * unknown id are ignored by Move() and Remove().
 */
#include "battlefield/figures/loose_figures.h"

#include "battle/map/map_helper.h"
#include "battle/run/skill_time.h"
#include "battlefield/stage.h"
#include "engine/scene/templates.h"

namespace battlefield {

using battle::MapHelper;

void LooseFigures::Make(const battle::cue::Model& cue) {
  constexpr std::string_view Folder = "Prefab/";
  // "Prefab/A/B" is looked up as "A/B". A path without the folder is used as it is.
  const std::string_view path = cue.path.substr(cue.path.starts_with(Folder) ? Folder.size() : 0);
  engine::Object& object = engine::Templates::Make(path, Get<Stage>()->Units.Get());
  Figure& figure = mFigures[cue.id];
  figure = {&object, object.GetBelow<engine::Model>(), MapHelper::MapToWorld(cue.mapPos, cue.height)};
  // Without the jump the first Follow() would glide in from the origin.
  figure.glide.Jump(figure.place);
  object.SetPosition(figure.place);
  if (cue.direction != battle::FVector2{}) object.SetRotation(engine::LookAlong(MapHelper::MapToWorld(cue.direction)));
  if (figure.model) figure.model->Play(cue.clip);
}

void LooseFigures::Move(const battle::cue::MoveModel& cue) {
  const auto found = mFigures.find(cue.id);
  if (found == mFigures.end()) return;
  engine::Vec3& place = found->second.place;
  // The height stays as Make() set it, and map Y becomes world z.
  place = {cue.mapPos.X.ToFloat(), place.y, cue.mapPos.Y.ToFloat()};
}

void LooseFigures::Remove(battle::ModelId id) {
  // Taking the entry out first makes the map shrink at each call, which ends the loop in Clear().
  const auto entry = mFigures.extract(id);
  if (entry && entry.mapped().object) entry.mapped().object->DestroyNow();
}

void LooseFigures::Clear() {
  while (!mFigures.empty()) Remove(mFigures.begin()->first);
}

void LooseFigures::Update() {
  for (auto& [id, figure] : mFigures) {
    if (figure.object) figure.object->SetPosition(figure.glide.Follow(figure.place));
    if (figure.model) figure.model->speed = battle::SkillTime::IsRunning() ? 0 : Get<Stage>()->Pace();
  }
}

}  // namespace battlefield
