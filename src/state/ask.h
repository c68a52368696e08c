// The one way in which a screen calls the game server:
//
//   const auto answer = co_await state::Ask<wire::BuyRunePackage>({.id = id}, id);
//   if (!answer) co_return;                                   // the player has been told why
//   ViewRewardHelper::ShowReward(answer.before, answer->rewards);
//
// A call has two halves. The state's half always happens, also when the view has gone by then: an error is shown, and
// any other answer goes to GameData::Update(response, values...), with the values that follow the request. They are
// copied; a hero or quest is passed as its shared_ptr. Without the values that Update() needs, it does not compile.
// The screen's half is the rest of the routine, and ends with the view. It keeps what else it wants to compare in
// local variables from before the co_await.
//
// Where a call changes the state in another way, a function takes the place of Update(). It cannot capture anything:
//
//   co_await state::Ask<wire::GuildJoin>(request, [](const auto&, int64_t id) { GameData::UpdateGuildId(id); }, id);
#pragma once
#include "engine/scene/routine.h"
#include "proto/sproto.h"
#include "state/game_data.h"

namespace state {

// How a call ended, whatever its type.
struct CallOutcome {
  proto::AnyRecord record;  // empty: no answer came
  // Of a refused call. An answer that the state could not take is logged, and has the code CLIENT_EXCEPTION.
  std::shared_ptr<wire::Error> error;
  PlayerData before;  // the player just before the answer was applied

  explicit operator bool() const { return record.data && !error; }  // accepted and applied
  int64_t ErrorCode() const;                                        // one of net::Errors; 0: no error came
};

template <class Call>
struct Answer : CallOutcome {
  explicit Answer(CallOutcome outcome) : CallOutcome(std::move(outcome)) {}
  // Throws when no answer came.
  const Call::response& operator*() const {
    if (!record.data) throw std::runtime_error("a call that was not answered has no response");
    return *static_cast<const Call::response*>(record.data.get());
  }
  const Call::response* operator->() const { return &**this; }
};

// A call that is ready to go out, whatever its type.
struct PreparedCall {
  proto::AnyRecord request;
  std::shared_ptr<wire::Error> (*errorOf)(const void* response);
  std::function<void(const void* response)> apply;
  void (*refused)(int64_t code) = nullptr;
  std::vector<int64_t> expected;
  bool quiet = false, background = false;

  static engine::Routine<CallOutcome> Send(PreparedCall call);
};

// What Ask() gives. The call goes out when it is awaited, or started: Run(Ask<...>(...).Start()).
template <class Call>
class [[nodiscard]] Asking {
 public:
  using Outcome = CallOutcome;
  using Result = Answer<Call>;
  explicit Asking(PreparedCall call) : mCall(std::move(call)) {}

  // No box for this error, or for any: the screen looks at ErrorCode() and tells the player itself.
  Asking Expect(int64_t code) && {
    mCall.expected.push_back(code);
    return std::move(*this);
  }
  Asking Quietly() && {
    mCall.quiet = true;
    return std::move(*this);
  }
  // The state's half of a call that failed. The code is 0 when no answer came.
  Asking OnRefused(void (*change)(int64_t code)) && {
    mCall.refused = change;
    return std::move(*this);
  }
  // For what the player does not wait for: input stays free, other calls may be under way, and a lost connection is
  // neither told nor mended.
  Asking InBackground() && {
    mCall.background = true;
    return std::move(*this);
  }

  engine::Routine<CallOutcome> Start() && { return PreparedCall::Send(std::move(mCall)); }

 private:
  PreparedCall mCall;
};

namespace asking {

// Stands for any parameter, to find out whether GameData has an Update() for a response at all.
struct Any {
  template <class T>
  operator T&() const;
};
template <class Response>
concept NeedsValues = requires(const Response& response, Any any) { GameData::Update(response, any); } ||
                      requires(const Response& response, Any any) { GameData::Update(response, any, any); };

template <class T>
const T& Pass(const T& value) {
  return value;
}
template <class T>
T& Pass(const std::shared_ptr<T>& shared) {
  if (!shared) throw std::runtime_error("a value for GameData::Update is null");
  return *shared;
}

template <class Response>
void Apply(const Response& response) {
  if constexpr (requires { GameData::Update(response); })
    GameData::Update(response);
  else
    static_assert(!NeedsValues<Response>, "GameData::Update needs more than this response: pass it after the request.");
}
template <class Response, class First, class... Rest>
void Apply(const Response& response, const First& first, const Rest&... rest) {
  if constexpr (std::is_invocable_v<First, const Response&, const Rest&...>) {
    static_assert(engine::WithoutCaptures<First>, "The state's half outlives the view: pass values, capture nothing.");
    first(response, rest...);
  } else {
    GameData::Update(response, Pass(first), Pass(rest)...);
  }
}

template <class T>
constexpr bool IsBorrowed = (std::is_pointer_v<T> && !engine::WithoutCaptures<T>) || !engine::IsOwnValue<T>;
template <class T>
constexpr bool IsBorrowed<engine::Ref<T>> = true;

}  // namespace asking

template <class Call, class... Values>
Asking<Call> Ask(typename Call::request request, Values... values) {
  static_assert(!(asking::IsBorrowed<Values> || ...), "The state's half outlives the view: pass values, no pointers.");
  using Response = Call::response;
  return Asking<Call>({
      .request = {&Call::request::Type, proto::Make(std::move(request))},
      .errorOf = [](const void* response) { return static_cast<const Response*>(response)->error; },
      .apply = [=](const void* response) { asking::Apply(*static_cast<const Response*>(response), values...); },
  });
}

}  // namespace state
