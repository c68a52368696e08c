// The sources of attribute modifiers that are not skills. A skill's id is that of its record, so these ids are higher
// than all of those.
//
//   unit.AddAttributeModifier(EAttributeType::Damage, -0.7_fi, 6, &IceBearSkillRoarBuffSource, kind);
#pragma once
#include "battle/core/damage_source.h"

namespace battle {

class FixedBuffSource final : public IBuffSource {
 public:
  constexpr explicit FixedBuffSource(int rid) : mRid(rid) {}
  int BuffRID() const override { return mRid; }

 private:
  int mRid;
};

inline constexpr FixedBuffSource MoveToBattlePlaceBuffSource(9999);
inline constexpr FixedBuffSource UnitRunToFormationPosition(10000);
inline constexpr FixedBuffSource CharacterBattleSkill(19999);
inline constexpr FixedBuffSource IceBearSkillRoarBuffSource(20000);
inline constexpr FixedBuffSource EmptyBuffSource(30000);  // the bonus of the heroes in the first tutorial battle

}  // namespace battle
