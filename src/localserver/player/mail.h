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

// Parcels are kept however many there are. Of the other letters the oldest makes room for the hundred-and-first.
void Post(Account& account, const Letter& letter);

// All letters, oldest first. Clients drop one whose time is over, and never ask for its number again. So a parcel that
// nobody has opened by then, or an unread letter, comes again under a new one. Only an answer that tells the time may
// ask for them: without it the client would keep the old one, too.
const Records<Mail>& CurrentMails(Caller& me);

}  // namespace localserver
