// What raises a hero. Tutorials end with these requests inside, so others call them too.
#pragma once
#include "localserver/accounts.h"
#include "proto/heroes.sproto.h"

namespace localserver {

std::shared_ptr<QuillornSprotoType::Hero> HeroOf(const Account& account,
                                                 std::int64_t id);  // Refused when he isn't there

void UpgradeHero(Account&, const QuillornSprotoType::HeroUpgrade::request&, QuillornSprotoType::HeroUpgrade::response&);
void EquipHero(Account&, const QuillornSprotoType::HeroEquip::request&, QuillornSprotoType::HeroEquip::response&);
void BreakHero(Account&, const QuillornSprotoType::HeroBreak::request&, QuillornSprotoType::HeroBreak::response&);
void UpgradeEquipment(Account&, const QuillornSprotoType::EquipmentUpgrade::request&,
                      QuillornSprotoType::EquipmentUpgrade::response&);
void EvolveEquipment(Account&, const QuillornSprotoType::EquipmentEvolve::request&,
                     QuillornSprotoType::EquipmentEvolve::response&);

}  // namespace localserver
