/*
 * Starts the attack of a boss's troop and picks the routine for each boss by its type. The group
 * only hands over: once the routine runs, it chooses the enemies.
 */
#include "battle/bosses/group_actions.h"

#include <fmt/format.h>

#include <stdexcept>

#include "battle/actions/action_events.h"
#include "battle/bosses/kinds/desert_wolf.h"
#include "battle/bosses/kinds/dragon.h"
#include "battle/bosses/kinds/ice_bear.h"
#include "battle/bosses/kinds/minotaur.h"
#include "data/tables/BossType.h"

namespace battle {

void BossGroupBattleAction::HandleActionEvent(ActionEvent& event) {
  // The loss of a target is kept from the base class, because the boss's routine goes on to the
  // next enemy without the group.
  if (!event.Is<GEAttackTargetDestroyed>()) UnitGroupBattleAction::HandleActionEvent(event);
}

void BossGroupBattleAction::Attack(BattleGroup& enemy) {
  ChangeAction(Make<BossGroupAttackAction>(mGroup, enemy, this));
}

UnitAction* BossGroupAttackAction::NewMemberAttack(Unit& unit) const {
  Boss* const boss = dynamic_cast<Boss*>(&unit);
  if (!boss) return SBUnitGroupAttack::NewMemberAttack(unit);
  switch (boss->BossType) {
    case data::ERId::BOSS_TYPE_DRAGON:
      return Make<DragonAttackGroupAction>(*boss);
    case data::ERId::BOSS_TYPE_ICE_BEAR:
      return Make<IceBearAttackGroupAction>(*boss);
    case data::ERId::BOSS_TYPE_ICE_BEAR_SON:
      return Make<IceBearSonAttackGroupAction>(*boss);
    case data::ERId::BOSS_TYPE_DESERT_WOLF:
      return Make<DesertWolfAttackGroupAction>(*boss);
    case data::ERId::BOSS_TYPE_MINOTAUR:
      return Make<MinotaurAttackGroupAction>(*boss);
    // A new boss type needs a case above, or its troop throws here when it attacks.
    default:
      throw std::runtime_error(fmt::format("Can not handle boss rid: {}", boss->RID));
  }
}

}  // namespace battle
