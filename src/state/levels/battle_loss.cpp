/*
 * Copies reported losses over the stored ones, for a guild team battle or the crusade.
 */
#include "state/levels/battle_loss.h"

#include "proto/battles.sproto.h"
#include "proto/guild_team.sproto.h"

namespace state {

void BattleLossTroopDataExtra::Update(const wire::GuildBattleTroopLossInfo& lost) {
  AllDead = lost.allDead;
  HeroDead = lost.heroDead;
  DeadNum = lost.deadNum;
  CharactersHitPointLose.clear();
  if (lost.hpLost.empty()) return;
  // The first number is the hero's or the tower's, the rest the soldiers': of 50, 10, 0 they get
  // 10 and 0.
  HitPointLose = lost.hpLost.front();
  CharactersHitPointLose.assign(lost.hpLost.begin() + 1, lost.hpLost.end());
}

void BattleLossTroopDataExtra::Update(const wire::CrusadeHero& lost) {
  AllDead = lost.allDead;
  HeroDead = lost.heroDead;
  DeadNum = lost.character;
  HitPointLose = lost.hp;
}

}  // namespace state
