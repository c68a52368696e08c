/*
 * Adds to the unit view what a hero needs: colliders for taps, an aura and the outline of a ready
 * skill. HandleSkillPointFull() shows the outline with a flash, and the hero's cast or death hides
 * it again. The shader name of the figure's material is the only record of whether the outline is
 * shown.
 */
#include "battlefield/figures/vis_hero.h"

#include "battle/rules/battle_config.h"
#include "battle/setup/battle_param.h"
#include "data/tables/Effects.h"
#include "engine/draw/collider.h"

namespace battlefield {

COMPONENT(battlefield::VisHero3d, battlefield::VisUnit3d)

using battle::BattleConfig;

void VisHero3d::Init(battle::BattleObject& object) {
  VisUnit3d::Init(object);
  battle::Hero& hero = Data();
  hero.CastSkillEvent.Listen(this, &VisHero3d::HideOutline);
  AddColliders();
  // Aura 1 plays EFFECT_HERO_AURA1 and aura 3 the record two ids further, so the aura records must
  // have consecutive ids.
  if (const int aura = hero.HeroParam().AuraEffect; aura > 0)
    PlayEffect(data::ERId::EFFECT_HERO_AURA1 + aura - 1, 0, true);
}

// The box reaches over his bar, and is about as wide as a finger at the usual distance.
void VisHero3d::AddColliders() {
  const float height = Height();
  auto& body = GetObject().Add<engine::CapsuleCollider>();
  body.centre = {0, height / 2, 0};
  body.radius = 2;
  body.height = height + 1;
  // At a height of 6 the box is centred at 4 and is 8 high, so it reaches from the ground to 2
  // above his head.
  auto& around = GetObject().Add<engine::BoxCollider>();
  around.centre = {0, height / 2 + 1, 0};
  around.size = {6, height + 2, 6};
}

void VisHero3d::ShowOutline(bool shining) {
  engine::Material& material = figure->material;
  material.shader = "Toon/Outline_Pulse_Cheap_Alpha";
  material.SetNumber("_Outline_Width", BattleConfig::ShaderHeroSkillOutlineWidth);
  material.SetColour(BattleConfig::ShaderHeroSkillOutlineColor, "_Outline_Color");
  material.SetColour(BattleConfig::ShaderHeroSkillEmissionColor, "_Emission_Color");
  material.SetColour(BattleConfig::ShaderHeroSkillNormalColor, "_Normal_Color");
  material.SetNumber("_Pulse_Speed", BattleConfig::ShaderHeroSKillOutlinePluseSpeed);

  const auto shine = [this](float factor) { figure->material.SetNumber("_Shinness_Factor", factor); };
  // An older flash must end first, or it would go on overwriting the factor set below.
  mShine.Kill();
  shine(shining ? 1 : 0);
  if (shining)
    mShine =
        engine::CountTo(this, 1.0f, 0, BattleConfig::ShaderHeroSkillFadeInTime, shine).Eased(engine::Ease::OutQuint);
}

void VisHero3d::HideOutline() { figure->material.shader.clear(); }

void VisHero3d::HandleSkillPointFull() {
  PlayEffect(data::ERId::EFFECT_CAST_SKILL_READY, Data().Height.ToFloat() / 2, true);
  ShowOutline(true);
}

void VisHero3d::OnDead() {
  VisUnit3d::OnDead();
  HideOutline();
}

}  // namespace battlefield
