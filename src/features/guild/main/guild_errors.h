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

// The server has ended the membership. The guild and its chat are left at once. As soon as input is free (a roll of the
// dice runs to its end), a box shows `message`. Its OK closes every view that was opened after the guild's, the newest
// first and each after the one before has gone; then `callback` runs, and the guild's view closes. No screen has to
// register for this. Without the guild's view there is only the box. A second call meanwhile adds nothing.
void ForceQuitGuild(std::string message, engine::Callback<> callback = {});
// True from then until the last view has gone. Screens start nothing new meanwhile, and ignore raw taps.
bool IsBeingForcedOut();
// Raised at the start of a forced exit. A tutorial that walks through the guild ends here.
inline engine::Event<> forcedOut;

void OnRefused(int64_t code);
void OnArenaRefused(int64_t code);
// What the codes of the guild arena and its shop say; 0 for others.
int ArenaErrorText(int64_t code);
std::vector<int64_t> ArenaErrorCodes();

// As state::Ask(). NOT_IN_GUILD starts the forced exit, and GUILD_TEAM_NOT_OPEN closes the screens of the teams, also
// when the asking view has gone. Add .Expect() as usual, but no .OnRefused(), which would replace this.
template <class Call, class... Values>
state::Asking<Call> Ask(typename Call::request request, Values... values) {
  return state::Ask<Call>(std::move(request), std::move(values)...)
      .Expect(net::NOT_IN_GUILD)
      .Expect(net::GUILD_TEAM_NOT_OPEN)
      .OnRefused(OnRefused);
}

// The same, and the errors of the guild arena are told in red toasts.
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
