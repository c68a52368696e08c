#pragma once
#include "localserver/player/holdings.h"
#include "localserver/world/clock.h"
#include "localserver/world/texts.h"

namespace localserver {

struct Caller;

struct Letter {
  Phrase sender, subject, body;
  Amounts parcel;
  int64_t time = Now();
};

// A full mailbox loses an old letter, if possible one without a parcel.
void Post(Account& account, const Letter& letter);
inline constexpr int64_t ExpiredLetter = 0;  // in place of its number

// All letters, oldest first. Clients drop one whose time is over, and never ask for its number again. So while the
// clock may be ahead, parcels are kept; once it is set right they come again under new numbers.
const Records<Mail>& CurrentMails(Caller& me);

}  // namespace localserver
