/*
 * Puts modifiers and states on units for a derived skill, and shows the matching battle text. The
 * three Add helpers pass on the same mDuration and name the skill itself as the source, while
 * ShowChange is static and touches no unit.
 */
#include "battle/hero_skills/lasting_skill.h"

#include "battle/units/unit.h"
#include "data/tables/BattleText.h"

namespace battle {

void LastingSkill::AddPercentage(Unit& unit, EAttributeType type, FInt share) const {
  unit.AddAttributeModifier(type, share, mDuration, this, EAttriubteModifierType::Percentage);
}

void LastingSkill::AddConstant(Unit& unit, EAttributeType type, FInt amount) const {
  unit.AddAttributeModifier(type, amount, mDuration, this, EAttriubteModifierType::Constant);
}

void LastingSkill::AddState(Unit& unit, EUnitStateModiferType type, FInt param) {
  unit.StateBuff.AddModifier(type, mDuration, param, this);
}

void LastingSkill::ShowChange(Change change, const ChangeText& text) {
  using namespace data::ERId;
  // Attribute 0 in `second` means that only one attribute changed, which selects the text for a
  // single value.
  const bool hasTwo = text.second.attribute != 0;
  const int buff = hasTwo ? BATTLE_TXT_BUFF_UP2 : BATTLE_TXT_BUFF_UP;
  const int debuff = hasTwo ? BATTLE_TXT_BUFF_DOWN2 : BATTLE_TXT_BUFF_DOWN;
  ShowText({.rid = change == Change::Buff ? buff : debuff,
            .first = text.first,
            .second = text.second,
            .mapPos = text.mapPos,
            .height = text.height,
            .delay = text.delay});
}

}  // namespace battle
