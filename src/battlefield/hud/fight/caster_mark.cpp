/*
 * Shows whether one hero can pay for and cast his skill, and how far it has cooled down. Init()
 * stores a pointer to the hero, which Update() reads in every frame.
 */
#include "battlefield/hud/fight/caster_mark.h"

#include "battle/core/battle_data.h"
#include "battle/units/unit.h"
#include "ui/items/icons.h"

COMPONENT(battlefield::WidgetCasterMark, engine::Component)

namespace battlefield {

void WidgetCasterMark::Init(const battle::Unit& hero) {
  mHero = &hero;
  heroIcon->name = ui::UIHelper::GetHeroIcon(hero.RID);
  labelCost->text = std::to_string(hero.SkillPointCost);
}

void WidgetCasterMark::Update() {
  if (!mHero) return;
  // Not BattleRun::CanCastSkill(): every mark would blink whenever somebody else casts.
  const bool canCast = !mHero->IsDead() && mHero->CanCastSkill() &&
                       battle::BattleData::GetTeamData(mHero->Side).SkillPoint >= mHero->SkillPointCost;
  // Acts only on a change, or the animation would start again in every frame.
  if (canCast != ready->ActiveSelf()) {
    ready->SetActive(canCast);
    Get<engine::PlayTween>()->Play(canCast);
  }
  // A cooldown time of 0 must not reach the division. A timer of 3 out of 12 fills 0.25.
  const bool cools = !mHero->IsDead() && mHero->SkillCoolDownTime > 0;
  coolDown->share = cools ? (mHero->SkillCoolDownTimer / mHero->SkillCoolDownTime).ToFloat() : 0;
  medal->grey = mHero->IsDead();
  medal->alpha = mHero->IsDead() ? 0.45f : 1;
}

}  // namespace battlefield
