// The Skill and Projectiles tables name values of enumerations by word.
#pragma once
#include <boost/describe/enum.hpp>

#include "battle/skills/base_skill.h"
#include "core/utils.h"

namespace battle {

BOOST_DESCRIBE_ENUM(EDamageType, None, Physical, Magical)
BOOST_DESCRIBE_ENUM(EDamageSourceSpecialization, None, Blast, BlowOff)
BOOST_DESCRIBE_ENUM(ESkillDamageType, None, AOE, DOT, SDT, All)
BOOST_DESCRIBE_ENUM(ETargetTeam, None, Friendly, Enemy, All)

// Letter case does not count, and an empty or unknown word gives None.
template <class Enum>
Enum ParseWord(std::string_view word) {
  return core::Utils::ParseEnum(word, Enum::None);
}

}  // namespace battle
