/*
 * Follows a battle object's hit points through its damage, cure and death events and shows them on
 * a two-layer bar above it. Init has to come first, as the hit points are read through the object
 * it stores. Damage and cure refresh the value and may call OnNotableChange, with which the bars
 * of bosses and common units show themselves. LateUpdate places the bar anew in each frame, turned
 * like the main camera.
 */
#include "battlefield/bars/health_bar.h"

#include "battle/core/battle_data.h"
#include "battle/groups/battle_group.h"
#include "battle/rules/battle_config.h"
#include "battle/units/hero.h"
#include "battlefield/bars/hero_marks.h"
#include "battlefield/figures/vis_hero.h"
#include "battlefield/hud/battle_gui_manager.h"
#include "battlefield/hud/fight/battle_start_hud.h"
#include "battlefield/hud/over_head.h"
#include "data/localisation.h"
#include "engine/base/clock.h"
#include "engine/widgets/interface.h"
#include "ui/items/icons.h"

namespace battlefield {

COMPONENT(battlefield::HealthBar, engine::Component)
COMPONENT(battlefield::BattleObjectHealBar, battlefield::HealthBar)
COMPONENT(battlefield::BossHealBar, battlefield::HealthBar)
COMPONENT(battlefield::HeroHealthBar, battlefield::HealthBar)
COMPONENT(battlefield::SkillColdDownIndicator, engine::Visible)

using battle::BattleConfig;

void HealthBar::Init(battle::BattleObject& object) {
  mObject = &object;
  const bool isOwn = object.Side == battle::Side::Player;
  healthBar->firstColour = isOwn ? BattleConfig::Team1HeroHpBarColor : BattleConfig::Team2HeroHpBarColor;
  healthBar->secondColour = isOwn ? BattleConfig::Team1HeroHpBarSecondColor : BattleConfig::Team2HeroHpBarSecondColor;
  healthBar->frame = isOwn ? "BarFrameFriend" : "BarFrameFoe";
  healthBar->SetValueImmediately(Share());
  Show(false);

  object.OnMadeDamageEvent.Listen(
      this, [this](battle::BattleObject&, battle::IDamageSource& source, int, int, int) { OnDamage(source); });
  object.OnCureEvent.Listen(this, [this](battle::ICureSource&, int, int) {
    healthBar->SetValue(Share());
    if (!mObject->IsDead()) OnNotableChange();
  });
  object.OnDeadEvent.Listen(this, [this](battle::BattleObject&, battle::IDamageSource&) { Show(false); });
}

float HealthBar::Share() const {
  // The lower limit of 1 keeps a maximum of 0 from becoming a division by zero.
  return static_cast<float>(mObject->CurHitPoint) / static_cast<float>(std::max(mObject->MaxHitPoint, 1));
}

void HealthBar::OnDamage(const battle::IDamageSource& source) {
  // This comes before the value is set, since it may show the bar: one that has just appeared then
  // slides from the old value, while one that stays hidden takes the new value at once. A dead
  // owner's bar is not brought back.
  if (!mObject->IsDead() && (anyDamageDisplay || source.IsTargetShowHP())) OnNotableChange();
  if (GetObject().ActiveSelf())
    healthBar->SetValue(Share());
  else
    healthBar->SetValueImmediately(Share());
}

// Measured from the parent, not from the bar itself, so that the shift by aside and the slide of a
// boss's bar don't feed into the next placement.
engine::Vec3 HealthBar::Place() const { return GetObject().Parent()->WorldPosition() + engine::Vec3(0, height, 0); }

// The bar shrinks and grows much less than the field does, so that it can be read from afar and hides nothing from
// close by.
float HealthBar::ScaleAt(const engine::Camera& camera) const {
  // At a visible height of 54 the scale is 1; at 108 it is 2 to the power of 0.65, about 1.57, and
  // not 2.
  constexpr float TrueSizeView = 54;  // world units from the lower to the upper edge of the screen
  const float distance = glm::distance(camera.GetObject().WorldPosition(), Place());
  return std::pow(2 * camera.HalfView().y * distance / TrueSizeView, 0.65f);
}

void HealthBar::LateUpdate() {
  const engine::Camera* camera = engine::Camera::Main();
  if (!camera) return;
  GetObject().SetPosition({0, height, 0});
  GetObject().SetRotation(camera->GetObject().WorldRotation());
  GetObject().SetScale(ScaleAt(*camera));
  // The shift goes along the bar's own right, which is the screen's right only because the
  // rotation has been set above.
  if (aside != 0) GetObject().SetWorldPosition(Place() + GetObject().WorldRotation() * engine::Vec3(aside, 0, 0));
}

void BattleObjectHealBar::OnNotableChange() {
  mDisplayTimer = 3;
  Show(true);
}

void BattleObjectHealBar::Update() {
  if (mDisplayTimer < 0) return;
  mDisplayTimer -= engine::Time::delta;
  if (mDisplayTimer <= 0) Show(false);
}

void BossHealBar::Init(battle::BattleObject& object) {
  HealthBar::Init(object);
  if (HeroMarks* marks = HeroMarks::Find()) marks->Add(*this, Extent);
}

void BossHealBar::ShowSkillProgress(int caption, float share) {
  skillName->text = data::Loc::Str(caption);
  skillProgress->SetValueImmediately(share);
  skillProgress->Show(true);
}

void BossHealBar::HideSkillProgress() { skillProgress->Show(false); }

void BossHealBar::LateUpdate() {
  HealthBar::LateUpdate();
  const engine::Camera* camera = engine::Camera::Main();
  const BattleGUIManager* gui = BattleGUIManager::Find();
  if (!camera || !gui || !gui->battleHud->GetObject().Active()) return;
  const engine::Vec3 up = camera->GetObject().WorldRotation() * engine::Vec3(0, 1, 0);
  const engine::Vec3 place = GetObject().WorldPosition(), top = place + up * Extent.top * GetObject().Scale().y;
  const engine::Vec2 seen = engine::Interface::FromScreen(engine::Vec2(camera->WorldToScreen(top)));
  const float hidden = (seen.y - gui->battleHud->FreeField().top) * InterfaceUnitAt(*camera, place);
  // The bar goes down by what stands above the free field, but by no more than its height over the
  // feet: with a height of 5, an excess of 3 lowers it by 3 and one of 8 by 5.
  if (hidden > 0) GetObject().SetWorldPosition(place - up * std::min(hidden, height));
}

void SkillColdDownIndicator::SetValue(float left) {
  mLeft = left;
  Show(left > 0);
}

void SkillColdDownIndicator::Draw(engine::SceneView& view) {
  mDrawing.Clear();
  mDrawing.Put(
      engine::Sprites::Find("PartWhite"), {-size / 2, -size / 2, size / 2, size / 2},
      {.colour = {0.04f, 0.06f, 0.1f, 0.72f}, .fill = engine::Look::Fill::Radial, .share = mLeft, .fromEnd = true});
  view.Add(*this, mDrawing, GetObject().World(), {});
}

void HeroHealthBar::Init(battle::BattleObject& object) {
  HealthBar::Init(object);
  const bool isOwn = object.Side == battle::Side::Player;
  badge->name = isOwn ? "HeroBadgeFriend" : "HeroBadgeFoe";
  armyType->name = ui::UIHelper::GetArmyTypeSpriteIcon(object.Group ? object.Group->ArmyType : object.ArmyType);
  // Without this check, an empty name would turn into the bare suffix.
  if (!armyType->name.empty())
    armyType->name += isOwn ? BattleConfig::Team1ArmyTypeIconSuffixName : BattleConfig::Team2ArmyTypeIconSuffixName;
  skillIndicator->SetValue(0);
  if (HeroMarks* marks = HeroMarks::Find()) marks->Add(*this, Extent);
}

// The cast is unchecked, so Init must have been given a hero.
battle::Hero& HeroHealthBar::Owner() const { return static_cast<battle::Hero&>(Data()); }

void HeroHealthBar::Update() {
  // Until the fight, the group's flag tells the army type.
  const bool hasBadge = battle::BattleData::BattleState != battle::EBattleState::Preparation;
  badge->Show(hasBadge);
  armyType->Show(hasBadge);

  const battle::Hero& hero = Owner();
  const VisHero3d* view = VisHero3d::Of(&hero);
  ShowReady(view && view->ShowsOutline());
  // This also keeps a cooldown time of 0 out of the division below. An enemy's indicator keeps the
  // 0 from Init and stays hidden. With 3 left of 12, the sector covers a quarter.
  if (hero.Side != battle::Side::Player || hero.SkillCoolDownTime <= 0) return;
  skillIndicator->SetValue(hero.SkillCoolDownTimer.ToFloat() / hero.SkillCoolDownTime.ToFloat());
}

void HeroHealthBar::ShowReady(bool isReady) {
  constexpr double BeatSeconds = 0.8;
  const auto beat = static_cast<float>(std::sin(engine::Time::now / BeatSeconds * glm::two_pi<double>()));
  // While the skill is ready, the scale swings between 1.03 and 1.27 every 0.8 seconds, so it is
  // set on each call; the sprite and the rays change only with the state.
  medal->SetScale(isReady ? 1.15f + 0.12f * beat : 1);
  if (isReady == ready->ActiveSelf()) return;
  ready->SetActive(isReady);
  badge->name = isReady ? "HeroBadgeReady" : "HeroBadgeFriend";
}

}  // namespace battlefield
