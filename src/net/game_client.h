// The connection to the game server. Calls go out as records and come back as records. Screens don't call it
// themselves: state::Ask (state/ask.h) sends, shows errors and updates the state.
//
// Send() is for what the player does: one call at a time, with input locked, and it connects, logs in again and fetches
// lost answers as need be. SendAsync() is for logging in and for what nobody waits for: it just tries.
#pragma once
#include <deque>
#include <string>
#include <vector>

#include "engine/scene/singleton.h"
#include "net/connection.h"
#include "proto/protocol.h"

namespace net {

class GameClient : public engine::Singleton<GameClient> {
 public:
  template <class... A>
  using Callback = engine::Callback<A...>;

  static constexpr float TIMEOUT = 15;  // seconds for each of: connecting, the handshake, a call, a resume
  static constexpr float PING_TIMEOUT = 5;

  // Exactly one of the two callbacks runs, `failed` perhaps before this returns: the call was dropped because another
  // is under way, the server can't be reached or refuses the login, or the answer is lost for good. The player has been
  // told why, except for a dropped one and for a request that cannot be encoded, which is logged.
  template <class Call>
  void Send(typename Call::request request, Callback<const typename Call::response&> answered, Callback<> failed = {});

  // `ended` gets the answer, or null and the reason "Timeout" or "Disconnect".
  template <class Call>
  void SendAsync(typename Call::request request, Callback<const typename Call::response*, std::string_view> ended);

  // The same two for a request of any type.
  using Answer = const proto::AnyRecord*;  // null: there is none
  using Ended = std::function<void(Answer)>;
  void SendGuarded(proto::AnyRecord request, Ended ended);
  void SendUnguarded(proto::AnyRecord request, std::function<void(Answer, std::string_view)> ended);
  bool IsBusy() const { return mWorking; }  // Send() would drop a call now
  bool AwaitsAnswers() const { return !mClientRequests.empty(); }

  void SetClientKey(std::string key) { mClientKey = std::move(key); }  // the account that connects
  void SetServerAddress(std::string host, int port);
  const std::string& ServerIp() const { return mServerIp; }
  int ServerPort() const { return mServerPort; }

  // A new connection, up to the handshake; it takes a login call to make it useful.
  void Connect(Callback<bool> done);
  void Connect(std::string host, int port, Callback<bool> done);
  bool IsConnected() const { return mConn && mConn->IsReady(); }
  void Disconnect(std::string_view reason = {});
  void Ping(Callback<bool> done);
  int64_t LastSendTime() const { return mLastSendTime; }  // device ticks of the last Connect() or Send()
  // For a restart of the game: disconnects and forgets calls under way without calling back.
  void Reset();

  engine::Event<uint32_t, proto::RecordRef> OnSendEvent;     // package id, request
  engine::Event<uint32_t, proto::RecordRef> OnReceiveEvent;  // 0, response
  engine::Event<uint64_t> OnReceiveNotify;  // 1: the server closes; 1001: guild teams; 1002: out of the guild

  void Update() override;  // hands out at most one answer and one push

 private:
  struct Request {
    int64_t session;
    double sendTime;  // real seconds
    uint32_t packageId;
    const proto::Call* call;
    std::shared_ptr<Connection> conn;  // that carries it
    std::function<void(Answer, const Request&)> handler;
  };

  // A call, encoded once however often it takes to get it out.
  struct Outgoing {
    explicit Outgoing(proto::AnyRecord record) : request(std::move(record)), encoded(request) {}
    proto::AnyRecord request;
    proto::EncodedRequest encoded;
  };
  // Done before anything is locked or counted. None for a request that is wrong, which is logged.
  static std::optional<Outgoing> Encode(const proto::AnyRecord& request);

  // Sends a call and keeps it until it is answered or too late. False: it never went out.
  bool CallRPC(const Outgoing& outgoing, std::function<void(Answer, const Request&)> handler);
  // Sends a call and, when the answer is late, fetches it. The player has been told when there is none.
  void Exchange(const Outgoing& outgoing, Ended ended);
  engine::Routine<> OpenConnection(Callback<bool> done = {});
  engine::Routine<> PingConnection(Callback<bool> done);
  engine::Routine<> ConnectAndSend(Outgoing outgoing, Ended ended);
  engine::Routine<> FixConnect(Request lost, Ended ended);
  void Dispatch(std::string_view payload);
  void Received(const proto::Call& call, const proto::AnyRecord& answer);
  static void Fail(int text, const Ended& ended);  // tells the player, then whoever waits
  void EndWork();
  void AddMsgLog(const proto::RecordType& record);

  std::string mServerIp, mClientKey;
  int mServerPort = 0;
  std::shared_ptr<Connection> mConn;    // null before the first
  bool mWorking = false;                // a guarded call is under way
  int64_t mSession = 0;                 // of the last call
  std::deque<Request> mClientRequests;  // in the order they went out
  int64_t mLastSendTime = 0;
  std::deque<std::string> mMsgHistory;  // the last calls and answers, for reports
};

template <class Call>
void GameClient::Send(typename Call::request request, Callback<const typename Call::response&> answered,
                      Callback<> failed) {
  SendGuarded({&Call::request::Type, proto::Make(std::move(request))}, [=](Answer answer) {
    if (answer)
      answered(*answer->template As<typename Call::response>());
    else
      failed();
  });
}

template <class Call>
void GameClient::SendAsync(typename Call::request request,
                           Callback<const typename Call::response*, std::string_view> ended) {
  SendUnguarded({&Call::request::Type, proto::Make(std::move(request))}, [=](Answer answer, std::string_view error) {
    ended(answer ? answer->template As<typename Call::response>().get() : nullptr, error);
  });
}

}  // namespace net
