/*
 * Holds the guild's calculations and texts as functions that change no state. The caller passes in
 * the current time, the player's id and his role, so the results depend on those arguments and the
 * data tables.
 */
#include "features/guild/main/guild_rules.h"

#include <fmt/ranges.h>

#include "data/localisation.h"
#include "data/tables/GuildRole.h"
#include "data/tables/GuildSign.h"
#include "data/tables/Localization.h"
#include "proto/guild.sproto.h"

namespace features::guild {

using core::TimeUtility;
using data::Loc;
using namespace data::ERId;
namespace wire = state::wire;

// The order of the checks matters. The player's own sheet comes first, then the owner's power over
// others. What remains is an ordinary member, who can act only on the leader, by impeachment.
Power PowerOver(const wire::GuildPlayer& member, int64_t myId, int myRole, core::DateTime now) {
  const bool leads = member.role == GUILD_ROLE_OWNER;
  if (member.id == myId) return leads ? Power::Dismiss : Power::Leave;
  if (myRole == GUILD_ROLE_OWNER) return leads ? Power::None : Power::Manage;
  if (!leads) return Power::None;
  // The limit itself counts: exactly DaysToImpeach days after member.time, impeachment is open.
  const bool isGone = now - TimeUtility::ClampToClientTime(member.time) >= std::chrono::days(DaysToImpeach);
  return isGone ? Power::Impeach : Power::ImpeachLater;
}

std::string RoleName(int64_t role) {
  return data::GuildRoleCsvData::RecordIdValue.contains(int(role)) ? Loc::Str(data::GuildRoleCsvData::RoleKey(role))
                                                                   : "";
}

std::string MemberCount(int64_t members) { return fmt::format("{}/{}", members, MostMembers); }

std::string WaitToJoin(int64_t until, core::DateTime localNow) {
  // Rounds down to whole minutes: 61 minutes 59 seconds become 61, shown as 1 and 1. A time
  // already past gives a negative count, which is raised to 0.
  const auto left = std::chrono::floor<std::chrono::minutes>(TimeUtility::ClampToClientTime(until) - localNow);
  const int64_t minutes = std::max<int64_t>(left.count(), 0);
  return Loc::Str(LOC_GUILD_JOIN_GUILD_CD, minutes / 60, minutes % 60);
}

static std::string LogLine(const wire::GuildLogTimeInfo& entry) {
  // The position is the meaning: type 1 takes the first text and type 7 the last. Other types give
  // an empty line, except KickedOut, whose text also names who did it.
  constexpr int Texts[] = {LOC_GUILD_LOG_ESTABLISH, LOC_GUILD_LOG_JOIN,   LOC_GUILD_LOG_LEAVE, LOC_GUILD_LOG_ALLOW,
                           LOC_GUILD_LOG_NOTALLOW,  LOC_GUILD_LOG_BECOME, LOC_GUILD_LOG_SIGN};
  constexpr int KickedOut = 8;
  const std::string &time = entry.time, &name = entry.name, &by = entry.nameOperate;
  const std::string who = time + " " + RoleName(entry.role) + " " + name;
  if (entry.type == KickedOut) return Loc::Str(LOC_PAN_GUILD_DETAIL_SOMEONE_BE_KICKED_OUT, who, by);
  return entry.type >= 1 && entry.type <= std::ssize(Texts) ? Loc::Str(Texts[entry.type - 1], who) : "";
}

std::string LogText(const wire::GuildLogDateInfo& day) {
  std::vector<std::string> lines;
  for (const auto& entry : day.logs) lines.push_back(LogLine(*entry));
  return fmt::format("{}", fmt::join(lines, "\n"));
}

// `box` counts from 0, so 0 reads the row SIGN_1.
int SignThreshold(int box) { return data::GuildSignCsvData::SignNumber(SIGN_1 + box); }

std::array<float, SignBoxes> SignProgress(int signatures, const std::array<int, SignBoxes>& thresholds) {
  std::array<float, SignBoxes> filled{};
  for (int i = 0; i < SignBoxes; ++i) {
    const int from = i > 0 ? thresholds[i - 1] : 0;
    // With thresholds 10, 20 and 30, 15 signatures fill the first stretch to 1, the second to 5/10
    // = 0.5 and the third to 0. The lower bound of 1 avoids a division by zero when two thresholds
    // are equal.
    filled[i] = std::clamp(float(signatures - from) / float(std::max(thresholds[i] - from, 1)), 0.f, 1.f);
  }
  return filled;
}

}  // namespace features::guild
