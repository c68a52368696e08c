// The rules of a guild that need no screen.
#pragma once
#include <array>

#include "core/time_clock.h"
#include "state/terms.h"
#include "state/wire.h"

namespace features::guild {

using state::terms::DaysToImpeach, state::terms::GemsToFound, state::terms::MostMembers, state::terms::SignBoxes;
inline constexpr uint64_t NotifyNoGuild = 1002;  // the server's push to a player who has lost his guild

// What the player may do on a member's sheet.
enum class Power { None, Dismiss, Leave, Manage, Impeach, ImpeachLater };
Power PowerOver(const state::wire::GuildPlayer& member, int64_t myId, int myRole, core::DateTime now);

std::string RoleName(int64_t role);        // empty for an unknown one
std::string MemberCount(int64_t members);  // "12/30"
std::string WaitToJoin(int64_t until, core::DateTime localNow);
std::string LogText(const state::wire::GuildLogDateInfo& day);  // a line for each entry; names are not escaped

int SignThreshold(int box);  // signatures that open box 1 to 4
// How far each stretch of the bar is filled, 0 to 1. Each ends at its threshold.
std::array<float, SignBoxes> SignProgress(int signatures, const std::array<int, SignBoxes>& thresholds);

}  // namespace features::guild
