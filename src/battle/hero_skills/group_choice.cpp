/*
 * Narrows a side's groups to the living ones and ranks them for skills that choose a target. The
 * sorts are stable, so ties keep the manager's order.
 */
#include "battle/hero_skills/group_choice.h"

#include <stdexcept>

#include "battle/units/hero.h"

namespace battle {

UnitGroup& TroopOf(const Unit& caster) {
  if (!caster.UnitGroup()) throw std::runtime_error("The caster belongs to no troop");
  return *caster.UnitGroup();
}

std::vector<BattleGroup*> GroupsNearestFirst(ETeamSide side, FVector2 point) {
  std::vector<BattleGroup*> groups = LivingGroups(BattleGroupManager::Find(side));
  // Squared distances rank like true ones, so no root is needed.
  std::ranges::stable_sort(groups, {},
                           [&](const BattleGroup* group) { return (group->Center - point).SqrMagnitude(); });
  return groups;
}

std::vector<UnitGroup*> TroopsWeakestFirst(ETeamSide side) {
  std::vector<UnitGroup*> troops = LivingTroops(side);
  std::ranges::stable_sort(troops, {}, [](const UnitGroup* troop) { return troop->CalcCurHPPercentage(true); });
  return troops;
}

UnitGroup* TroopOfWeakestHero(ETeamSide side) {
  std::vector<UnitGroup*> troops = LivingTroops(side);
  // Must come first, because `strength` dereferences Hero.
  std::erase_if(troops, [](const UnitGroup* troop) { return !troop->Hero || troop->Hero->IsDead(); });
  const auto strength = [](const UnitGroup* troop) {
    // Pairs compare the share first. At equal shares, armour 30 gives -30 and beats armour 10 with
    // -10.
    return std::pair(troop->Hero->PercentargetHP(), -troop->Hero->Armor());
  };
  return troops.empty() ? nullptr : *std::ranges::min_element(troops, {}, strength);
}

}  // namespace battle
