// What belongs to one day or week of a player. When the clock returns to a day that had begun, he finds it as he left
// it; what he has earned in the meantime stays his.
#pragma once
#include "localserver/world/world.h"

namespace localserver {

// The only way in which a player's day becomes another one: so whatever begins anew each day is also taken up again.
void CopyDay(const Account& from, Account& to);
void CopyWeek(const Account& from, Account& to);
Account BlankDay(const Account& account);  // on which nothing has been used

// Before an absence: notes the day and the week, in case that it turns out to be the clock that was ahead.
void LeaveDay(World& world, const Account& account);
// The clock has been set right: takes back what the ends of days, and perhaps of a week, have done since then.
void ReturnToWeek(const World& world, Account& account, bool hasEnded);
// The player's next login after that: he goes on with the day that he had left.
void ReturnToDay(World& world, Account& account);
// That day has been put aside, and is his next one. Null: there is none.
std::shared_ptr<Account> TakeBegunDay(World& world, int64_t player);

}  // namespace localserver
