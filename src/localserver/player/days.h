// What belongs to one day or week of a player. When the clock returns to a day that had begun, he finds it as he left
// it; what he has earned in the meantime stays his.
#pragma once
#include "localserver/world/world.h"

namespace localserver {

// The only way in which a player's day becomes another one: so whatever begins anew each day is also taken up again.
void CopyDay(const Account& from, Account& to);
void CopyWeek(const Account& from, Account& to);
Account BlankDay(const Account& account);  // on which nothing has been used

// Before an absence: the player's day and week, in case that it turns out to be the clock that was ahead.
Account LeaveDay(const World& world, const Account& account);
// The clock has been set right: takes back what the ends of days, and perhaps of a week, have done since then.
void ReturnToWeek(World& world, Account& account, const Account& left, bool hasEnded);
// The player's next login after that: he goes on with the day that he had left.
void ReturnToDay(World& world, Account& account);
// What he began ahead of its time is his next day. False: there is none, and a new one begins.
bool ResumeBegunDay(World& world, Account& account);
// Counts what comes once a day. False when it has already come, while the clock was ahead.
bool CountDay(proto::Integer& days, proto::Integer& most);

}  // namespace localserver
