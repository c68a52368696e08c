/*
 * Marks a group with its level, army type and ground frame, and colours enemies by how the
 * selected group fares against them. Init binds the group and fills in the fixed parts, and
 * LateUpdate then keeps the marker over the group and turned to the camera. ChangeState on the
 * selected group's indicator goes through HintEnemies, which finds the indicators of the other
 * side and calls ShowMatchup on each one found.
 */
#include "battlefield/preparation/markers/battle_group_indicator.h"

#include "battle/groups/battle_group_manager.h"
#include "battle/groups/unit_group.h"
#include "battle/map/map_helper.h"
#include "battle/setup/battle_troop.h"
#include "battle/units/hero.h"
#include "battle/units/unit_helper.h"
#include "battlefield/figures/vis_object.h"
#include "battlefield/preparation/battle_prepare_manager.h"
#include "ui/camera/camera_handler.h"

namespace battlefield {

COMPONENT(battlefield::BattleGroupIndicator, engine::Component)

static int ShownLevelOf(const battle::BattleTroopParam& troop) {
  // A tower's level goes first, then a hero's. A boss with both a hero and a character shows the
  // character's level. A troop with neither tower nor hero must have a CharacterParam.
  if (troop.TowerParam) return troop.TowerParam->DifferentLevel;
  if (troop.HeroParam && !(troop.IsBoss && troop.CharacterParam)) return troop.HeroParam->DifferentLevel;
  return troop.CharacterParam.value().DifferentLevel;
}

// Returns the rectangle around the members as they stand. A formation's own size also counts its empty places: three
// engines in a ring take the room of seven.
static engine::Rect GroundOf(const battle::BattleGroup& group) {
  // Members at (10, 4) with radius 1 and (14, 6) with radius 2 give low (9, 3) and high (16, 8).
  // The start of 0 for high suits a map whose coordinates are not negative.
  engine::Vec2 low(std::numeric_limits<float>::max()), high(0);
  for (const battle::BattleObject* member : group.MemberList()) {
    const engine::Vec2 place = core::FVector2::ToVector2(member->MapPos());
    low = glm::min(low, place - member->ColliderRadius().ToFloat());
    high = glm::max(high, place + member->ColliderRadius().ToFloat());
  }
  return {.left = low.x, .bottom = low.y, .right = high.x, .top = high.y};
}

// Map units by which a flag rises to clear a giant, or the life bar that a hero wears in a series of battles.
static float FlagLift(const battle::BattleGroup& group) {
  constexpr float SoldierHeight = 6, OverBar = 3;
  const battle::UnitGroup* troop = group.AsUnitGroup();
  if (!troop || troop->Data().IsBoss) return 0;
  // A hero's bar decides before height does, so a tall hero with a bar still gets 3. Without a
  // bar, a character 9 high gives 3, and one 5 high gives 0.
  if (const VisObject* hero = VisObject::Of(troop->Hero); hero && hero->GetHealthBar()) return OverBar;
  if (troop->CharacterType() == 0) return 0;
  return std::max(0.0f, battle::UnitHelper::GetHeight(troop->CharacterType()).ToFloat() - SoldierHeight);
}

void BattleGroupIndicator::Init(battle::BattleGroup& target) {
  // This comes first because Target() and the steps below read mPlacement.
  mPlacement.emplace(target);
  mState = State::None;
  AttackRange->Show(false);
  if (target.IsLongRange) AttackRange->BuildMesh(target.Data().AttackRadius.ToFloat());
  InitGroupInfo();
  LateUpdate();
}

void BattleGroupIndicator::InitGroupInfo() {
  constexpr float FootprintMargin = 2;  // map units
  const battle::BattleGroup& group = Target();
  const battle::BattleTroopParam& troop = group.Data();
  ShowArmyType(group, *armyTypeSprite, *plate);
  GroupLevelText->text = fmt::format("Lv{}", ShownLevelOf(troop));
  BossLevelText->text = fmt::format("Lv {}", ShownLevelOf(troop));
  groupInfoNode->SetActive(!troop.IsBoss);
  bossMarkSprite->Show(troop.IsBoss);

  // The player's groups are still marching in, so they go by their formation.
  const bool isFramed = group.Side != battle::Side::Player && !troop.IsBoss;
  engine::Vec2 size(mPlacement->BoundingWidth(), mPlacement->BoundingHeight()), middle(0);
  // LateUpdate puts this object at the bounding centre, so the middle is stored relative to it: a
  // ground centre of (20, 10) and a bounding centre of (22, 11) give (-2, -1).
  if (isFramed) {
    const engine::Rect ground = GroundOf(group);
    size = {ground.Width(), ground.Height()};
    middle = ground.Centre() - core::FVector2::ToVector2(mPlacement->BoundingCenter());
  }

  // The icon stands at the group's far corner, where it hides nobody.
  groupInfoNode->SetPosition({middle.x - size.x / 2, FlagLift(group), middle.y - size.y / 2});

  footprint->Show(isFramed);
  footprint->GetObject().SetPosition({middle.x, footprint->GetObject().Position().y, middle.y});
  // The margin is the total for both sides: a group of 10 by 6 gets a frame of 12 by 8, one unit
  // clear all round.
  footprint->size = (size + FootprintMargin) * footprint->unitsPerWorld;
  footprint->colour = White;
}

void BattleGroupIndicator::ChangeState(State newState) {
  // Only the direct changes between None and Selected have effects. A change by way of another
  // state just stores the state and leaves hints and range as they are.
  const State oldState = std::exchange(mState, newState);
  if (oldState == State::Selected && newState == State::None) {
    HideRestrictionHint();
    AttackRange->Reverse(true);
  } else if (oldState == State::None && newState == State::Selected) {
    ShowArmyTypeSprite();
    ShowRestrictionHint();
    if (Target().IsLongRange) AttackRange->Forward();
  }
}

void BattleGroupIndicator::ShowArmyTypeSprite() {
  // An earlier bounce would contend with the new one for the same position. The icon goes from 5
  // to 6 and back, 0.3 seconds in all, and so ends at 5.
  mBounce.Kill();
  mBounce = engine::MoveTo(armyTypeSprite->GetObject(), {0, 6, 0}, 0.15f).From(engine::Vec3(0, 5, 0));
  mBounce.Eased(engine::Ease::OutCubic).Loop(2, engine::Loop::BackAndForth);
}

void BattleGroupIndicator::HintEnemies(battle::EArmyType selected) const {
  const BattlePrepareManager* preparation = BattlePrepareManager::Find();
  if (!preparation) return;
  // Enemies without an indicator are skipped. Hiding takes this same path with the army type None,
  // so it relies on MatchupOf answering Even for that.
  for (const battle::BattleGroup* enemy : battle::BattleGroupManager::Find(Target().EnemySide))
    if (BattleGroupIndicator* box = preparation->GetSelectedBox(*enemy))
      box->ShowMatchup(MatchupOf(selected, enemy->ArmyType));
}

void BattleGroupIndicator::ShowMatchup(Matchup matchup) {
  resistanceRoot->ShowHint(matchup);
  footprint->colour = matchup == Matchup::Even ? White : matchup == Matchup::Counters ? Green : Red;
}

void BattleGroupIndicator::LateUpdate() {
  // An update may come before Init has set the group.
  if (!mPlacement) return;
  const battle::FVector2 place = Target().Data().IsBoss ? Target().MapPos() : mPlacement->BoundingCenter();
  GetObject().SetWorldPosition(battle::MapHelper::MapToWorld(place));
  // Only the icon's node and the boss mark turn; turning the whole object would tilt the ground
  // frame too.
  ui::CameraHandler::FacingCamera(*groupInfoNode);
  ui::CameraHandler::FacingCamera(bossMarkSprite->GetObject());
}

}  // namespace battlefield
