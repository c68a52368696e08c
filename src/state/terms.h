// Prices and limits that no sheet has. The screens tell them to the player and the game's server holds him to them, so
// both read them here.
#pragma once

namespace state::terms {

inline constexpr int MostMembers = 30;    // of a guild
inline constexpr int GemsToFound = 300;   // a guild
inline constexpr int DaysToImpeach = 14;  // that a guild's leader must have been away
inline constexpr int SignBoxes = 4;       // of the guild's book
inline constexpr int GemsOfCrestTransfer = 100;
inline constexpr int StonesOfMissedDay = 100;  // to make up for a day of the first week
inline constexpr int MostHearts = 3;           // that the innkeeper gives
inline constexpr int DigsOfDay = 30;
inline constexpr int MostLockedSeats = 2;  // of the feast

}  // namespace state::terms
