#include "battle/steering/move/rear_dust.h"

#include "battle/core/battle_helper.h"
#include "battle/groups/unit_group.h"
#include "data/tables/Characters.h"
#include "data/tables/Effects.h"

namespace battle {

void RearDust::Raise(UnitGroup& group) {
  // Finding the last rank compares all pairs of members, which a battle that nobody watches can spare.
  if (!Presentation::current && !Presentation::transcript) return;
  for (const Unit* unit : BattleHelper::GetBoardUnitsByGroupDirection(group, -group.Direction()))
    mEffects.push_back(PlayEffect({.rid = data::ERId::EFFECT_WALK_DUST, .mapPos = unit->MapPos(), .attachTo = unit}));
}

void RearDust::RaiseIfHeavy(UnitGroup& group) {
  // Lone heroes and bosses have no row.
  const int rid = group.CharacterType();
  if (data::CharactersCsvData::Data.contains(rid) && data::CharactersCsvData::HasMoveDustEffects(rid)) Raise(group);
}

void RearDust::Stop() {
  for (const EffectId effect : mEffects) Show(cue::StopEffect{effect});
  mEffects.clear();
}

}  // namespace battle
