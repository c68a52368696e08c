#include "battle/groups/unit_group.h"

#include <algorithm>

#include "battle/map/map_helper.h"
#include "battle/rules/battle_config.h"
#include "battle/rules/jamming_rule.h"
#include "battle/setup/battle_troop.h"
#include "battle/state_walk.h"
#include "battle/units/hero.h"
#include "battle/units/unit_helper.h"

namespace battle {
namespace {

// Map units.
constexpr FInt SlotJitter = 0.15_fi;
constexpr FInt SelectionColliderOffset = 4;  // the box for touches also covers the hero in front
constexpr FInt MinSightRadius = 40;
constexpr FInt SightBeyondAttack = 4;

}  // namespace

void UnitGroup::Init(FVector2 startPosition, FVector2 startDirection, const BattleTroopParam& troop) {
  mData = &troop;
  mCharacterType = troop.CharacterType;
  FormationType = troop.FormationType;
  mFormation = {FormationType, troop.FormationSpaceX, troop.FormationSpaceY, SlotJitter, troop.CharacterNum};
  ChangeAction(Make<DefaultUnitGroupAction>(*this));

  ArmyType = troop.ArmyType;
  IsLongRange = troop.IsRanged;
  IsBossGroup = troop.IsBoss;
  BaseSpeed = troop.MoveSpeed;
  SpeedAccele = troop.MoveSpeedAccele;
  ChargeMaxSpeed = troop.ChargeMaxSpeed;
  ChargeAccele = troop.ChargeAccele;
  InitJammingFactor();

  StartDirection = startDirection;
  SetDirection(startDirection.Normalize());  // normalised twice, which changes the last digit of a slanted heading
  InitPos = startPosition;
  SetMapPos(startPosition);
  Center = FormationCenter;
  InitRanges(startPosition);
}

// Archers see exactly as far as they shoot.
void UnitGroup::InitRanges(FVector2 startPosition) {
  const FInt width = mFormation.Width();
  const FInt height = mFormation.Height();
  BoxColliderRange = core::Box2D(Center, width, height, mDirection);
  SelectedColliderRange = core::Box2D(Center + StartDirection * (SelectionColliderOffset / 2),
                                      width + SelectionColliderOffset, height, StartDirection);

  const FInt reach = mData->AttackRadius;
  const bool isArcher = mCharacterType == chara::Archer;
  const FInt sight = isArcher ? reach : std::max(reach + SightBeyondAttack, MinSightRadius);
  const FInt mapHeight = MapHelper::MapHeight();
  FOV = core::Sector(startPosition, sight, FInt::PI / 2, StartDirection);
  DetectionRange = core::Box2D({startPosition.X, mapHeight / 2}, sight, mapHeight, FVector2{1, 0});
  SightRange = {Center, isArcher ? reach : width + reach};
}

// The last rule that applies sets the group's pace, while each member multiplies them all.
void UnitGroup::InitJammingFactor() {
  int percentage = 100;
  for (const auto* rule : JammingRuleManager::FindAll<ArmyTypeMoveSpeedJammingRule>(Side))
    if (SharesBit(rule->AllowedArmyType, ArmyType)) percentage = rule->FactorPercentage;
  for (const auto* rule : JammingRuleManager::FindAll<UnitTypeMoveSpeedJammingRule>(Side))
    if (rule->AllowedCharacter == mCharacterType) percentage = rule->FactorPercentage;
  MoveSpeedJammingFactor = FInt(percentage) / 100;
}

void UnitGroup::LaterInit() {
  UpdateAABBBoundingBox();
  MaxHitPoint = 0;
  for (Unit* unit : mUnits) {
    MaxHitPoint += unit->MaxHitPoint;
    unit->InitJammingFactor();
  }
  UpdateCharacterAndHeroCenter();
}

void UnitGroup::GameUpdate() {
  if (IsDead()) return;
  AttributeModifier.GameUpdate();
  mAction->Update();
}

void UnitGroup::LaterGameUpdate() {
  if (mUpdateCenterTicker <= 0) {
    UpdateCharacterAndHeroCenter();
    UpdateAABBBoundingBox();
    mUpdateCenterTicker = BattleConfig::UpdateGroupUnitsCenterInterval;
  }
  --mUpdateCenterTicker;
}

void UnitGroup::Deinit() {
  if (SteeringGroup) SteeringGroup->RemoveGroup(*this);
}

void UnitGroup::Walk(StateWalk& walk) const {
  BattleGroup::Walk(walk);
  walk("velocity", mVelocity);
  walk("innerForceTicker", mInnerForceTicker);
  AttributeModifier.Walk(walk);
}

void UnitGroup::AddMember(BattleObject& member) {
  Unit& unit = dynamic_cast<Unit&>(member);
  BattleGroup::AddMember(unit);
  mUnits.push_back(&unit);
  if (unit.IsHero())
    Hero = static_cast<battle::Hero*>(&unit);
  else
    mCharacters.push_back(&unit);
  mFormation.AddUnit(unit);
}

void UnitGroup::RemoveMember(BattleObject& member) {
  Unit& unit = dynamic_cast<Unit&>(member);
  mFormation.RemoveUnit(unit);
  std::erase(mUnits, &unit);
  std::erase(mCharacters, &unit);
  if (Hero == &unit) Hero = nullptr;
  if (SteeringGroup) SteeringGroup->RemoveUnit(unit);
  BattleGroup::RemoveMember(unit);
}

FInt UnitGroup::CalcCurHPPercentage(bool includeHero) const {
  std::int64_t current = 0;
  std::int64_t maximum = 0;
  for (const Unit* unit : includeHero ? mUnits : mCharacters) {
    if (unit->IsDead()) continue;
    current += unit->CurHitPoint;
    maximum += unit->MaxHitPoint;
  }
  return maximum > 0 ? FInt(current) / maximum : 0;
}

void UnitGroup::RunCommandToAllUnits(Command* command) {
  for (Unit* unit : mCharacters) unit->RunCommand(command);
  if (Hero) Hero->RunCommand(command);
}

void UnitGroup::SendActionEventToAllUnits(const ActionEvent& event) {
  for (Unit* unit : mUnits) unit->SendActionEvent(event);
}

void UnitGroup::SetMapPos(FVector2 position) {
  if (position == mMapPos) return;
  mMapPos = position;
  FormationCenter = GetGroupFormationCenter();
  SightRange.Center = FormationCenter;
  DetectionRange.Center = {FormationCenter.X, FInt(MapHelper::MapHeight()) / 2};
  BoxColliderRange.Center = FormationCenter;
  SelectedColliderRange.Center = FormationCenter + mDirection * SelectionColliderOffset / 2;
  FOV.Center = position;
}

void UnitGroup::SetDirection(FVector2 direction) {
  mDirection = direction.Normalize();
  BoxColliderRange.Direction = mDirection;
  FOV.SetDirection(mDirection);
}

void UnitGroup::SetVelocity(FVector2 velocity) {
  mVelocity = velocity;
  // A velocity that is too short cannot be normalised, and as a heading it would shrink the formation to a point.
  if (velocity.SqrMagnitude() > 0) SetDirection(velocity.Normalize());
}

FVector2 UnitGroup::MeanPosition(const std::vector<Unit*>& units) const {
  if (units.empty()) return FormationCenter;
  FVector2 sum;
  for (const Unit* unit : units) sum += unit->MapPos();
  return sum / units.size();
}

bool UnitGroup::CheckIsInSight(const BattleGroup& group, bool includeHero) const {
  if (group.BoxColliderRange.IsIntersect(SightRange) || FOV.IsInSector(group.Center)) return true;
  return includeHero && Hero && Hero->IsRanged &&
         group.BoxColliderRange.IsIntersect(core::Circle{Hero->MapPos(), Hero->AttackRadius});
}

}  // namespace battle
