// The words that every part of a battle shares: its numbers, its sides, and the kinds of its fighters and damage.
#pragma once
#include <optional>
#include <string_view>
#include <type_traits>

#include "core/fvector.h"
#include "state/heroes/army_type.h"

namespace battle {

using core::FInt;
using core::FVector2;
using core::operator""_fi;
using state::EArmyType;

// These four and EArmyType have a bit for each value, so that a rule or a search can name several.
enum class ETeamSide { None = 0, Team1 = 1, Team2 = 2, All = 3 };
enum class EUnitFlag { None = 0, Melee = 1, Ranged = 2, All = 3 };
enum class EUnitTargetType { None = 0, Hero = 1, Troop = 2, Boss = 4, Summon = 8, All = 15 };
enum class EGender { None = 0, Male = 1, Female = 2, All = 3 };

// Whether two sets of such bits have one in common.
template <class Flags>
  requires std::is_enum_v<Flags>
constexpr bool SharesBit(Flags a, Flags b) {
  return (static_cast<int>(a) & static_cast<int>(b)) != 0;
}

// A dead unit is Die while its death plays and Destroyed afterwards. A dead tower stays Die.
enum class EBattleObjStatus { None, Normal, Abnormal, Die, Destroyed };
enum class EDamageType { None, Physical, Magical };
// How a killing blow throws the body.
enum class EDamageSourceSpecialization { None, Blast, BlowOff };
enum class EFormationType { None, Cone, Rhombus, Round, Square, Wings };

// The fixed roles of the two teams. Inside a class with a member `Side`, write `battle::Side::Player`.
struct Side {
  static constexpr ETeamSide Player = ETeamSide::Team1;
  static constexpr ETeamSide Ai = ETeamSide::Team2;
  static constexpr ETeamSide Down = Player;  // Down marches towards -X, Up towards +X
  static constexpr ETeamSide Up = Ai;
  static constexpr ETeamSide Blue = Down;
  static constexpr ETeamSide Red = Up;

  // The side that a table names by "Player", "AI" or "All".
  static constexpr std::optional<ETeamSide> TeamSide(std::string_view word) {
    if (word == "Player") return Player;
    if (word == "AI") return Ai;
    if (word == "All") return ETeamSide::All;
    return std::nullopt;
  }
};

inline constexpr ETeamSide BothTeams[] = {ETeamSide::Team1, ETeamSide::Team2};

constexpr ETeamSide EnemyOf(ETeamSide side) { return side == ETeamSide::Team1 ? ETeamSide::Team2 : ETeamSide::Team1; }

constexpr std::string_view NameOf(ETeamSide side) {
  constexpr std::string_view Names[] = {"None", "Team1", "Team2", "All"};
  return Names[static_cast<int>(side) & 3];
}

}  // namespace battle
