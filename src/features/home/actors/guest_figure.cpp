/*
 * Builds the model of a guest's hero under the given parent and scales it, or returns null.
 */
#include "features/home/actors/guest_figure.h"

#include "data/tables/Heroes.h"
#include "engine/base/log.h"
#include "engine/scene/templates.h"
#include "proto/shared.sproto.h"

namespace features {

engine::Model* MakeGuestFigure(const state::wire::HeroBase* hero, engine::Object& parent) {
  constexpr float Stature = 1.25f;  // a head taller than the townsfolk
  // A missing hero becomes id 0 and goes through the same lookup as an unknown one.
  const int id = hero ? int(hero->id) : 0;
  if (!data::HeroesCsvData::Data.contains(id)) {
    engine::Log::Warning("The home base cannot show the hero {}", id);
    return nullptr;
  }
  engine::Object* figure = engine::Templates::TryMake("Heroes/Model/" + data::HeroesCsvData::Prefab3d(id), &parent);
  // The table may know a hero whose model can't be made, so callers must check for null.
  if (!figure) return nullptr;
  figure->SetScale(Stature);
  return figure->Get<engine::Model>();
}

}  // namespace features
