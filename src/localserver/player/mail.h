#pragma once
#include "localserver/player/holdings.h"
#include "localserver/world/clock.h"
#include "localserver/world/texts.h"

namespace localserver {

struct Letter {
  Phrase sender, subject, body;
  Amounts parcel;
  int64_t time = Now();
};

// A full mailbox loses an old letter, if possible one without a parcel.
void Post(Account& account, const Letter& letter);

}  // namespace localserver
