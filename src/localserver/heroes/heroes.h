// Calls on heroes that also run at the end of a tutorial, whose request may hold one of theirs.
#pragma once
#include "localserver/player/calls.h"

namespace localserver {

void UpgradeHero(Caller& me, In<HeroUpgrade> request, Out<HeroUpgrade> response);
void EquipHero(Caller& me, In<HeroEquip> request, Out<HeroEquip> response);
void BreakHero(Caller& me, In<HeroBreak> request, Out<HeroBreak> response);
void UpgradeEquipment(Caller& me, In<EquipmentUpgrade> request, Out<EquipmentUpgrade> response);
void EvolveEquipment(Caller& me, In<EquipmentEvolve> request, Out<EquipmentEvolve> response);
void EmbedSpar(Caller& me, In<SparEmbed> request, Out<SparEmbed> response);

Spar& SparOf(const Player& player, int64_t id);
bool IsFullyGrown(const Spar& spar);

}  // namespace localserver
