/*
 * Matches calls to the game server with their answers and recovers when a connection or an answer
 * is lost. A guarded call goes through SendGuarded() and Exchange(), by way of ConnectAndSend()
 * when there is no logged-in connection. CallRPC() queues each sent call in mClientRequests, and
 * Update() later either dispatches its answer or reports it late. A late guarded call goes on to
 * FixConnect(), which resumes the session on a new connection; an unguarded one just ends.
 */
#include "net/game_client.h"

#include "core/log.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/reach.h"
#include "net/errors.h"
#include "net/ports.h"
#include "net/version.h"
#include "proto/player.sproto.h"

namespace net {

using data::Loc;
using engine::Log;
using engine::Routine;
using engine::Time;
using namespace data::ERId;
using namespace QuillornSprotoType;

namespace {

// The calls that make a connection logged in. The sequence number does not count them.
bool IsLogin(const proto::RecordType& request) {
  // Compares addresses: each record type is identified by its one Type object.
  return &request == &PlayerLogin::request::Type || &request == &PlayerCreate::request::Type ||
         &request == &PlayerReLogin::request::Type;
}

template <class... Login>
bool IsGoodLogin(const proto::AnyRecord& response) {
  const auto good = [](const auto& login) { return login && !login->HasError(); };
  return (good(response.As<typename Login::response>()) || ...);
}

}  // namespace

void GameClient::SetServerAddress(std::string host, int port) {
  mServerIp = std::move(host);
  mServerPort = port;
}

void GameClient::Connect(std::string host, int port, Callback<bool> done) {
  SetServerAddress(std::move(host), port);
  Connect(std::move(done));
}

void GameClient::Connect(Callback<bool> done) { Run(OpenConnection(std::move(done))); }

Routine<> GameClient::OpenConnection(Callback<bool> done) {
  // mConn is set before the wait because Update() pumps only mConn, and the handshake needs that.
  // The local reference makes this attempt report on its own connection even if another Connect()
  // replaces mConn meanwhile.
  const auto conn = mConn = std::make_shared<Connection>();
  mLastSendTime = Time::DeviceTicks();
  co_await conn->Open(mServerIp, mServerPort, mClientKey, TIMEOUT);
  if (!conn->IsReady()) Log::Warning("No connection to the game server: {}", conn->GetLastError());
  done(conn->IsReady());
}

// Closes the socket but keeps the object, so Update() still hands out what had already been
// received.
void GameClient::Disconnect(std::string_view reason) {
  if (!mConn) return;
  if (!reason.empty()) Log::Info("Disconnected from the game server: {}", reason);
  mConn->Disconnect();
}

void GameClient::Ping(Callback<bool> done) {
  if (IsConnected())
    Run(PingConnection(std::move(done)));
  else
    done(false);
}

Routine<> GameClient::PingConnection(Callback<bool> done) { done(co_await mConn->Ping(PING_TIMEOUT)); }

void GameClient::Reset() {
  StopRoutines();
  mClientRequests.clear();
  EndWork();
  Disconnect();
}

void GameClient::EndWork() {
  // The exchange pairs each BeginWork() with one EndWork(), so Reset() may call this when nothing
  // is under way.
  if (std::exchange(mWorking, false)) Ports::screen->EndWork();
}

void GameClient::Fail(int text, const Ended& ended) {
  Ports::screen->ShowBox(Loc::Str(text), Loc::Str(LOC_OK), {});
  ended(nullptr);
}

std::optional<GameClient::Outgoing> GameClient::Encode(const proto::AnyRecord& request) {
  std::optional<Outgoing> call;
  engine::Guard(request.type->name, [&] { call.emplace(request); });
  return call;
}

void GameClient::SendGuarded(proto::AnyRecord request, Ended ended) {
  const auto call = mWorking ? std::nullopt : Encode(request);
  if (!call) return ended(nullptr);
  mWorking = true;
  Ports::screen->BeginWork();
  const Ended finish = [this, ended](Answer answer) {
    // Unlocks first: a callback that sends the next guarded call would otherwise find mWorking set
    // and have it dropped.
    EndWork();
    ended(answer);
  };
  if (IsConnected() && mConn->loggedIn)
    Exchange(*call, finish);
  else
    Run(ConnectAndSend(*call, finish));
}

void GameClient::Exchange(const Outgoing& outgoing, Ended ended) {
  const bool sent = CallRPC(outgoing, [this, ended](Answer answer, const Request& call) {
    if (answer)
      ended(answer);
    else
      Run(FixConnect(call, ended));
  });
  if (sent) {
    mLastSendTime = Time::DeviceTicks();
  } else {
    Disconnect(mConn->GetLastError());
    Fail(LOC_NETWORK_CONNECT_FAILED, ended);
  }
}

Routine<> GameClient::ConnectAndSend(Outgoing outgoing, Ended ended) {
  if (!IsConnected()) co_await OpenConnection();
  if (!IsConnected()) {
    Fail(LOC_NETWORK_CONNECT_FAILED, ended);
    co_return;
  }
  PlayerReLogin::request login{.accountId = Ports::player->AccountId(), .version = Version::Number};
  login.seqNum = Ports::player->SeqNum();
  if (const std::string password = Ports::player->Password(); !password.empty()) login.password = password;
  const Outgoing relogin({&PlayerReLogin::request::Type, proto::Make(login)});
  // The coroutine ends long before the answer comes, so the handler holds its own copies of the
  // call and callback. The login itself goes through Exchange() too, so its late answer is fetched
  // like any other.
  Exchange(relogin, [this, outgoing, ended](Answer answer) {
    // The player has already been told by then, so no second box is shown.
    if (!answer) return ended(nullptr);
    const auto error = answer->As<PlayerReLogin::response>()->error;
    if (!error) return Exchange(outgoing, ended);
    Disconnect("the login was refused");
    const bool outOfSync = error->code == Errors::OUT_OF_SYNC;
    Ports::screen->ForceRestart(outOfSync ? Loc::Str(LOC_OUT_OF_SYNC) : error->msg);
    if (outOfSync) Ports::screen->UploadUserLog("out_of_sync", fmt::format("{}", fmt::join(mMsgHistory, "")));
    ended(nullptr);
  });
}

// An answer that is late may be lost, or its connection dead: a new one takes the session over and asks for it.
Routine<> GameClient::FixConnect(Request lost, Ended ended) {
  // This replaces mConn; lost.conn keeps the old connection, whose id and key the resume needs.
  co_await OpenConnection();
  const bool connected = IsConnected();
  std::optional<std::string> payload;
  if (connected) payload = co_await mConn->Fix(lost.conn, TIMEOUT, lost.packageId);
  lost.conn->Disconnect();

  proto::AnyRecord answer;
  const auto read = [&] {
    const proto::Payload found(*payload);
    // The session number shows whether the resumed payload answers this very call. Anything else
    // leaves `answer` empty and counts as lost.
    if (!found.IsAnswer() || found.header.session != lost.session) return;
    answer = proto::Decode(found.Record(), lost.call->response);
  };
  if (payload) engine::Guard("resumed answer", read);
  if (answer.data) {
    // Copied before Received() runs: if the lost call was itself the login, the old flag is still
    // false and Received() raises it.
    mConn->loggedIn = lost.conn->loggedIn;
    Received(*lost.call, answer);
    ended(&answer);
  } else {
    Fail(connected ? LOC_NETWORK_TIMEOUT : LOC_NETWORK_CONNECT_FAILED, ended);
  }
}

void GameClient::SendUnguarded(proto::AnyRecord request, std::function<void(Answer, std::string_view)> ended) {
  const auto call = Encode(request);
  if (!call) return ended(nullptr, "Disconnect");
  // A call on a connection that never logged in would be refused, and count all the same.
  if (IsConnected() && (mConn->loggedIn || IsLogin(*request.type))) {
    const auto handler = [ended](Answer answer, const Request&) { ended(answer, answer ? "" : "Timeout"); };
    if (CallRPC(*call, handler)) return;
    Disconnect(mConn->GetLastError());
  }
  ended(nullptr, "Disconnect");
}

bool GameClient::CallRPC(const Outgoing& outgoing, std::function<void(Answer, const Request&)> handler) {
  // Numbers run on across connections and are used up even when sending fails, so no two calls
  // share one.
  const std::optional<uint32_t> packageId = mConn->Send(outgoing.encoded.Pack(++mSession));
  if (!packageId) return false;
  const proto::Call& call = outgoing.encoded.GetCall();
  mClientRequests.push_back({mSession, Time::realNow, *packageId, &call, mConn, std::move(handler)});
  AddMsgLog(call.request);
  engine::Reach::Note("call", call.name);
  OnSendEvent.Raise(*packageId, outgoing.request);
  return true;
}

void GameClient::Update() {
  if (mConn) {
    // The connection's own IsConnected() asks only about the socket, whereas this class's also
    // wants the cipher. Using the latter here would leave the handshake without anyone to receive
    // its reply.
    if (mConn->IsConnected() && !mConn->Update()) Disconnect(mConn->GetLastError());
    if (const auto payload = mConn->GetRPCPackage()) Dispatch(*payload);
    if (const uint64_t code = mConn->GetNotifyCode()) OnReceiveNotify.Raise(code);
  }
  // Calls queue in sending order with the same time limit, so the front one is always the first to
  // expire. At most one expires per update.
  if (!mClientRequests.empty() && Time::realNow - mClientRequests.front().sendTime > TIMEOUT) {
    const Request late = std::move(mClientRequests.front());
    mClientRequests.pop_front();
    late.handler(nullptr, late);
  }
}

void GameClient::Dispatch(std::string_view packed) {
  const proto::Payload payload(packed);
  if (!payload.IsAnswer()) return;
  const int64_t session = payload.header.session;
  const auto found = std::ranges::find(mClientRequests, session, &Request::session);
  if (found == mClientRequests.end()) return;  // it came too late
  const proto::AnyRecord answer = proto::Decode(payload.Record(), found->call->response);
  // Taken out of the queue before its handler runs, since the handler may send another call and so
  // change the queue.
  const Request request = std::move(*found);
  mClientRequests.erase(found);
  // Comes before the handler, which may depend on it: after a relogin, loggedIn is already true
  // when the handler sends the waiting call.
  Received(*request.call, answer);
  request.handler(&answer, request);
  AddMsgLog(*answer.type);
}

void GameClient::Received(const proto::Call& call, const proto::AnyRecord& answer) {
  if (IsGoodLogin<PlayerLogin, PlayerCreate, PlayerReLogin>(answer)) mConn->loggedIn = true;
  // Counts answers, not sends, and those with an error as well. At 41, a relogin leaves 41 and the
  // next ordinary answer makes it 42; a call that times out for good adds nothing.
  if (!IsLogin(call.request)) Ports::player->IncSeqNum();
  OnReceiveEvent.Raise(0, answer);
}

void GameClient::AddMsgLog(const proto::RecordType& record) {
  // A call's line shows the number before its answer; the answer's line, written after Received(),
  // shows the raised one.
  mMsgHistory.push_back(fmt::format("{} {} seqNum:{}\n", core::Log::TimeStamp(), record.name, Ports::player->SeqNum()));
  if (mMsgHistory.size() > 30) mMsgHistory.pop_front();
}

}  // namespace net
