#include "battlefield/preparation/markers/battle_group_indicator.h"

#include "battle/groups/battle_group_manager.h"
#include "battle/map/map_helper.h"
#include "battle/setup/battle_troop.h"
#include "battlefield/preparation/battle_prepare_manager.h"
#include "ui/camera/camera_handler.h"

namespace battlefield {

COMPONENT(battlefield::BattleGroupIndicator, engine::Component)

static int ShownLevelOf(const battle::BattleTroopParam& troop) {
  if (troop.TowerParam) return troop.TowerParam->DifferentLevel;
  if (troop.HeroParam && !(troop.IsBoss && troop.CharacterParam)) return troop.HeroParam->DifferentLevel;
  return troop.CharacterParam.value().DifferentLevel;
}

void BattleGroupIndicator::Init(battle::BattleGroup& target) {
  mPlacement.emplace(target);
  mState = State::None;
  AttackRange->Show(false);
  if (target.IsLongRange) AttackRange->BuildMesh(target.Data().AttackRadius.ToFloat());
  InitGroupInfo();
  LateUpdate();
}

void BattleGroupIndicator::InitGroupInfo() {
  constexpr float FootprintMargin = 1;  // map units
  const battle::BattleGroup& group = Target();
  const battle::BattleTroopParam& troop = group.Data();
  ShowArmyType(group, *armyTypeSprite, *plate);
  GroupLevelText->text = fmt::format("Lv{}", ShownLevelOf(troop));
  BossLevelText->text = fmt::format("Lv {}", ShownLevelOf(troop));
  groupInfoNode->SetActive(!troop.IsBoss);
  bossMarkSprite->Show(troop.IsBoss);

  // The icon stands at the group's far corner, where it hides nobody.
  const engine::Vec2 size(mPlacement->BoundingWidth(), mPlacement->BoundingHeight());
  groupInfoNode->SetPosition({-size.x / 2, 0, -size.y / 2});

  footprint->Show(group.Side != battle::Side::Player && !troop.IsBoss);
  footprint->size = (size + FootprintMargin) * footprint->unitsPerWorld;
  footprint->colour = White;
}

void BattleGroupIndicator::ChangeState(State newState) {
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
  mBounce.Kill();
  mBounce = engine::MoveTo(armyTypeSprite->GetObject(), {0, 6, 0}, 0.15f).From(engine::Vec3(0, 5, 0));
  mBounce.Eased(engine::Ease::OutCubic).Loop(2, engine::Loop::BackAndForth);
}

void BattleGroupIndicator::HintEnemies(battle::EArmyType selected) const {
  const BattlePrepareManager* preparation = BattlePrepareManager::Find();
  if (!preparation) return;
  for (const battle::BattleGroup* enemy : battle::BattleGroupManager::Find(Target().EnemySide))
    if (BattleGroupIndicator* box = preparation->GetSelectedBox(*enemy))
      box->ShowMatchup(MatchupOf(selected, enemy->ArmyType));
}

void BattleGroupIndicator::ShowMatchup(Matchup matchup) {
  resistanceRoot->ShowHint(matchup);
  footprint->colour = matchup == Matchup::Even ? White : matchup == Matchup::Counters ? Green : Red;
}

void BattleGroupIndicator::LateUpdate() {
  if (!mPlacement) return;
  const battle::FVector2 place = Target().Data().IsBoss ? Target().MapPos() : mPlacement->BoundingCenter();
  GetObject().SetWorldPosition(battle::MapHelper::MapToWorld(place));
  ui::CameraHandler::FacingCamera(*groupInfoNode);
  ui::CameraHandler::FacingCamera(resistanceRoot->GetObject());
  ui::CameraHandler::FacingCamera(bossMarkSprite->GetObject());
}

}  // namespace battlefield
