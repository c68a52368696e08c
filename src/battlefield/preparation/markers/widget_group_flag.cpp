/*
 * Floats banners over troops and manages the set of them during a battle. Movement has two halves:
 * UpdatePosition works out place and bob in battle steps, and LateUpdate lets the glides follow
 * those values. Init must come before both, as it sets the group, the rest height and the glides'
 * starting points. GroupFlags makes the flags when a battle starts, steps them, and drops those
 * whose troop has died or dealt damage to its target.
 */
#include "battlefield/preparation/markers/widget_group_flag.h"

#include <numbers>

#include "battle/core/battle_data.h"
#include "battle/groups/battle_group_manager.h"
#include "battle/rules/battle_config.h"
#include "battle/setup/battle_troop.h"
#include "battle/units/unit_helper.h"
#include "core/time_clock.h"
#include "data/tables/Characters.h"
#include "engine/base/random.h"
#include "engine/scene/tween.h"
#include "ui/camera/camera_handler.h"

namespace battlefield {

using engine::Ease;
using engine::ScaleTo;
using engine::Vec3;

COMPONENT(battlefield::WidgetGroupFlag, engine::Component)
COMPONENT(battlefield::GroupFlags, engine::Component)

void WidgetGroupFlag::Init(const battle::UnitGroup& group) {
  constexpr float Pi = std::numbers::pi_v<float>;
  mGroup = &group;
  const bool isOwn = group.Side == battle::Side::Player;
  ShowArmyType(group, *armyTypeSprite, *plate);
  line->colour = isOwn ? battle::BattleConfig::Team1GroupFlagColor : battle::BattleConfig::Team2GroupFlagColor;

  const float lowered = isOwn ? 3 : 0;  // so that the flags of two troops that meet do not hide each other
  mRestHeight = armyTypeSprite->GetObject().Position().y - lowered;
  if (level) level->SetPosition(level->Position() - Vec3(0, lowered, 0));
  if (const int character = group.CharacterType()) {
    // The bob is an eighth of the character's height, so 1 for a height of 8. Without a character
    // type both values stay 0 and the flag does not bob.
    mBobHeight = battle::UnitHelper::GetHeight(character).ToFloat() * 0.125f;
    // The sine's absolute value peaks twice in a run cycle: a cycle of 0.8 seconds gives a bob
    // every 0.4. The floor of 0.1 prevents a division by zero.
    mBobRate = 2 * Pi / std::max(data::CharactersCsvData::RunAnimationTime(character).ToFloat(), 0.1f);
  }
  // A random start keeps the flags from bobbing in unison.
  mBobClock = engine::Random::Float(0, Pi);

  mMapPos = core::FVector2::ToVector2(group.CalculateCharactersAndHeroCenter());
  // The glides jump to their start, so that the flag does not slide in from elsewhere.
  mPlaceGlide.Jump({mMapPos.x, 0, mMapPos.y});
  mIconGlide.Jump({0, mRestHeight, 0});
  LateUpdate();
  Animate(ScaleTo(armyTypeSprite->GetObject(), 1, 0.4f).From(Vec3(0)));
}

engine::Tween& WidgetGroupFlag::Animate(engine::Tween tween) {
  // Show, Hide, OnSelect and Deinit scale the same icon, so two of their animations must not run
  // together.
  mAnimation.Kill();
  return mAnimation = std::move(tween);
}

void WidgetGroupFlag::Deinit() {
  // The shrinking and the delay before destruction both take 0.3 seconds; change them together.
  Animate(ScaleTo(armyTypeSprite->GetObject(), 0, 0.3f));
  GetObject().Destroy(0.3f);
}

void WidgetGroupFlag::Show(bool animation) {
  GetObject().SetActive(true);
  Animate(ScaleTo(armyTypeSprite->GetObject(), 1, 0.3f).From(Vec3(0)).Eased(Ease::OutBack));
  if (!animation) mAnimation.Complete();
}

void WidgetGroupFlag::Hide(bool animation) {
  const auto hide = [this] { GetObject().SetActive(false); };
  // Without animation the icon keeps its full scale, and completing the tween has to run the
  // callback that switches the object off.
  Animate(ScaleTo(armyTypeSprite->GetObject(), animation ? 0 : 1, 0.4f)).OnDone({this, hide});
  if (!animation) mAnimation.Complete();
}

void WidgetGroupFlag::OnSelect() {
  engine::Object& icon = armyTypeSprite->GetObject();
  Animate(engine::Sequence(this)
              .Append(ScaleTo(icon, {2, 2, 1}, 0.1f).Eased(Ease::OutQuart))
              .Append(ScaleTo(icon, 1, 0.2f).Eased(Ease::OutQuart)));
}

void WidgetGroupFlag::ShowResistanceHint(const battle::UnitGroup& selected) {
  resistanceRoot->ShowHint(MatchupOf(selected.ArmyType, mGroup->ArmyType));
}

void WidgetGroupFlag::UpdatePosition() {
  constexpr float Step = core::TimeClock::DeltaTimeF;
  const engine::Vec2 centre = core::FVector2::ToVector2(mGroup->Center);
  // In the preparation the flag sits right on the group, without trailing or bobbing.
  if (battle::BattleData::BattleState == battle::EBattleState::Preparation) {
    mMapPos = centre;
    mBob = 0;
    return;
  }
  if (level) level->SetActive(false);
  mBobClock += Step;
  // When floating ends, the last bob dies away gradually instead of dropping to 0.
  mBob = mIsBumpy ? mBobHeight * std::abs(std::sin(mBobClock * mBobRate)) : engine::Lerp(mBob, 0.0f, Step);
  // While it floats, the flag closes a tenth of the gap at each step: 10 becomes 9, then 8.1.
  mMapPos = engine::Lerp(mMapPos, centre, mIsBumpy ? 0.1f : Step);
}

void WidgetGroupFlag::LateUpdate() {
  constexpr float Foreshortening = 0.8658946f;
  if (!mGroup) return;
  GetObject().SetWorldPosition(mPlaceGlide.Follow({mMapPos.x, 0, mMapPos.y}));
  armyTypeSprite->GetObject().SetPosition(mIconGlide.Follow({0, mRestHeight + mBob * Foreshortening, 0}));
  ui::CameraHandler::FacingCamera(GetObject());
}

void GroupFlags::OnStartBattle() {
  Clear();
  for (const battle::UnitGroup* group : battle::BattleGroupManager::FindUnitGroup(battle::ETeamSide::All)) {
    if (group->Data().IsBoss || group->Hero) continue;
    auto& flag = flagTemplate.Make<WidgetGroupFlag>(&GetObject());
    flag.Init(*group);
    flag.StartFloating();
    mFlags.emplace_back(&flag);
  }
}

void GroupFlags::OnStepped(int steps) {
  std::erase_if(mFlags, [](const engine::Ref<WidgetGroupFlag>& flag) {
    const battle::UnitGroup& group = flag->Group();
    const bool hasMet = group.IsDead() || group.HasMadeDamageToAttackTarget;
    // A removed flag gets no more steps, so it shrinks where it is and no longer reads its group.
    if (hasMet) flag->Deinit();
    return hasMet;
  });
  // Catches up on all steps since the last call, towards the centre as it is now: three steps turn
  // a gap of 10 into 7.29.
  for (const auto& flag : mFlags)
    for (int step = 0; step < steps; ++step) flag->UpdatePosition();
}

void GroupFlags::Clear() {
  // Destroying the children also removes flags that are still shrinking and have already left
  // mFlags.
  GetObject().DestroyChildrenNow();
  mFlags.clear();
}

}  // namespace battlefield
