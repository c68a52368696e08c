/*
 * Loads a hero's model as a child of the presenter, fits it to interface units and brings it back
 * to "Idle" after a clip. The shared base holds the model and its pitch; one presenter adds
 * dragging and tapping, the other remembers its hero's id and can greet him with an effect.
 * Turning and clips do nothing until a load has succeeded.
 */
#include "features/heroes/models/hero_presenter.h"

#include "data/tables/Heroes.h"
#include "engine/base/random.h"
#include "engine/scene/templates.h"

namespace features {

COMPONENT(features::HeroFigure, engine::Component)
COMPONENT(features::HeroPresenter, features::HeroFigure)
COMPONENT(features::GuildHeroPresenter, features::HeroFigure)

engine::Object* HeroFigure::Load(int heroId) {
  constexpr float LeastHeight = 2.4f, UsualDistance = 12;  // in the units of figures
  if (mAnim) mAnim->GetObject().DestroyNow();
  mAnim = {};
  if (!data::HeroesCsvData::Data.contains(heroId)) return nullptr;
  const data::HeroesRecord& row = data::HeroesCsvData::At(heroId);
  engine::Object* figure = engine::Templates::TryMake("Heroes/Model/" + row.Prefab3d, &GetObject());
  if (!figure) return nullptr;

  mAnim = figure->Get<engine::Model>();
  const float nearness = row.PresenterDistance > 0 ? UsualDistance / float(row.PresenterDistance) : 1;
  // The floor on the model's height keeps small heroes small. With height 260, a model 2 units
  // high and a distance of 15, nearness is 12 / 15 = 0.8 and the scale 260 / 2.4 * 0.8, about 87,
  // so he stands some 173 units tall.
  const float scale = height / std::max(mAnim->Data()->height, LeastHeight) * nearness;
  figure->Add<engine::Widget>();  // gives it its place among the widgets
  figure->SetScale(scale);
  figure->SetPosition({0, float(row.PresenterOffsetY) * scale, 0});
  mPitch = float(row.PresenterAngle);
  Turn(0);
  return figure;
}

void HeroFigure::Turn(float degrees) {
  constexpr float Facing = 160;  // towards the player, and a little to the right
  if (!mAnim) return;
  mAnim->GetObject().SetRotation(engine::FromEuler({-mPitch, 0, 0}) * engine::FromEuler({0, Facing + degrees, 0}));
}

void HeroFigure::PlayAnimWhenGetNewHero() {
  if (mAnim && mAnim->CrossFade("Cheer")) Run(Rest());
}

// Some clips are loops, so the figure is called back after one pass.
engine::Routine<> HeroFigure::Rest() {
  // The wait may outlast the figure or its clip: the reference tells whether this model still
  // exists, the name whether another clip has taken over, which must not be cut short.
  const engine::Ref<engine::Model> figure = mAnim;
  const std::string clip = figure->Clip();
  co_await engine::Seconds(figure->Length(clip));
  if (figure && figure->Clip() == clip) figure->CrossFade("Idle");
}

void HeroPresenter::Present(int heroId) {
  // Load() turns the new figure to its first direction, so the drag angle starts again from 0,
  // too.
  mYaw = 0;
  Load(heroId);
}

void HeroPresenter::Started() {
  if (!pressDown) return;
  pressDown->click.Add(this, &HeroPresenter::OnTap);
  pressDown->drag.Add(this, [this](engine::Vec2 delta) {
    mYaw -= delta.x;
    Turn(mYaw);
  });
}

void HeroPresenter::OnTap() {
  constexpr const char* Clips[] = {"Attack1", "Attack2", "Cheer"};
  if (!mAnim || mAnim->Clip() != "Idle") return;
  if (mAnim->CrossFade(Clips[engine::Random::Int(0, std::size(Clips))])) Run(Rest());
}

engine::Object* GuildHeroPresenter::Present(int heroId) {
  heroIdLast = heroId;
  engine::Object* figure = Load(heroId);
  // The flag is cleared only when a figure came, so a hero without a model leaves the effect to
  // the next one.
  if (figure && std::exchange(mIsEmpty, false))
    engine::Templates::Make("Effects/GuildCrusadeTower/FX_UI_Trial", &GetObject()).Destroy(4);
  return figure;
}

void GuildHeroPresenter::Unload() {
  GetObject().DestroyChildrenNow();
  mAnim = {};
  heroIdLast = 0;
}

}  // namespace features
