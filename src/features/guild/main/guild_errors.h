// How the guild's screens call the server, and what happens when the player no longer belongs to the guild:
//
//   const auto answer = co_await guild::Ask<wire::GuildLog>({});
//   if (!answer) co_return;                                        // the player has been told why
#pragma once
#include "engine/base/event.h"
#include "net/errors.h"
#include "state/ask.h"

namespace features {

namespace guild {

// Call it when the server says that the player is no longer in the guild. Forgets the guild and its chat at once. As
// soon as input is free (a running animation of the dice ends first), a box shows `message`. Its OK button closes all
// views above ViewGuild one after the other, the newest first, runs `callback`, and closes ViewGuild. If ViewGuild is
// not open, the button only runs `callback`. A second call during that time changes nothing.
void ForceQuitGuild(std::string message, engine::Callback<> callback = {});
// True from that call until the last view has closed. Meanwhile, screens must start nothing new and ignore raw taps.
bool IsBeingForcedOut();
// Raised at the start of a forced exit. A tutorial that walks through the guild ends here.
inline engine::Event<> forcedOut;

void OnRefused(int64_t code);
void OnArenaRefused(int64_t code);
// The text for an error code of the guild arena or its shop; 0 for other codes.
int ArenaErrorText(int64_t code);
std::vector<int64_t> ArenaErrorCodes();

// Like state::Ask(), but NOT_IN_GUILD calls ForceQuitGuild(), and GUILD_TEAM_NOT_OPEN closes the screens of the teams,
// even if the asking view has been closed. Add .Expect() as usual, but no .OnRefused(), which would replace this.
template <class Call, class... Values>
state::Asking<Call> Ask(typename Call::request request, Values... values) {
  return state::Ask<Call>(std::move(request), std::move(values)...)
      .Expect(net::NOT_IN_GUILD)
      .Expect(net::GUILD_TEAM_NOT_OPEN)
      .OnRefused(OnRefused);
}

// Like guild::Ask(), and tells the errors of the guild arena in red toasts.
template <class Call, class... Values>
state::Asking<Call> AskArena(typename Call::request request, Values... values) {
  auto asking = guild::Ask<Call>(std::move(request), std::move(values)...).OnRefused(OnArenaRefused);
  for (const int64_t code : ArenaErrorCodes()) asking = std::move(asking).Expect(code);
  return asking;
}

}  // namespace guild

struct GuildArenaError {
  // For a call that was sent with state::Ask().Quietly(): tells its error in a box, whose OK runs `onOk`.
  static void ShowError(const state::wire::Error& error, engine::Callback<> onOk);
};

}  // namespace features
