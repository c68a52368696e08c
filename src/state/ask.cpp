#include "state/ask.h"

#include "net/errors.h"
#include "net/game_client.h"
#include "proto/shared.sproto.h"
#include "state/screen_port.h"

namespace state {

int64_t CallOutcome::ErrorCode() const { return error ? +error->code : 0; }

// The state's half. The game client calls it, whether or not somebody still waits.
static CallOutcome TakeAnswer(const PreparedCall& call, const proto::AnyRecord* answer) {
  CallOutcome outcome{.before = GameData::Player.Copy()};
  if (answer) {
    outcome.record = *answer;
    outcome.error = call.errorOf(answer->data.get());
  }
  if (outcome) {
    if (!engine::Guard(answer->type->name, [&] { call.apply(answer->data.get()); }))
      outcome.error = proto::Make<wire::Error>({.code = net::CLIENT_EXCEPTION});
    return outcome;
  }
  if (call.refused) engine::Guard("refused call", [&] { call.refused(outcome.ErrorCode()); });
  const bool expected = call.quiet || std::ranges::find(call.expected, outcome.ErrorCode()) != call.expected.end();
  // A player who was thrown out must hear of it, whatever the screen expects.
  if (outcome.error && (!expected || outcome.ErrorCode() == net::PLAYER_KICKOFF))
    Ports::screen->ShowServerError(*outcome.error);
  return outcome;
}

engine::Routine<CallOutcome> PreparedCall::Send(PreparedCall call) {
  const auto send = [&](engine::Callback<CallOutcome> done) {
    const auto ended = [call, done](const proto::AnyRecord* answer, std::string_view = {}) {
      done(TakeAnswer(call, answer));
    };
    if (call.background)
      net::GameClient::Instance().SendUnguarded(call.request, ended);
    else
      net::GameClient::Instance().SendGuarded(call.request, ended);
  };
  // A restart of the game drops the call without an answer.
  co_return (co_await engine::Await<CallOutcome>(send)).value_or(CallOutcome());
}

}  // namespace state
