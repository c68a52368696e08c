/*
 * Drives a Connection with a single pending call and offers two reachability probes that log their
 * result. SendCall() stores the handler, and Process() pumps the connection and passes the
 * answer's record to it.
 */
#include "net/dev_client.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/device/http.h"

namespace net {

using engine::Log;
using engine::Routine;
using engine::Time;

Client::Status Client::SendCall(proto::RecordRef request, ResponseHandler handler) {
  if (!IsReady()) return Status::DISCONNECT;
  if (mCurrentHandler) return Status::PENDING;
  mCurrentHandler = std::move(handler);
  // Qualified because the Send template of this class hides the inherited one.
  Connection::Send(proto::PackRequest(request, ++mSession));
  return Status::OK;
}

void Client::Process() {
  if (IsConnected() && !Update()) Disconnect();
  const auto packed = GetRPCPackage();
  if (!packed) return;
  const proto::Payload payload(*packed);
  // The handler is cleared before it runs, so it can send the next call without getting PENDING.
  if (const auto handler = std::exchange(mCurrentHandler, nullptr); handler && payload.IsAnswer())
    handler(payload.Record());
}

Routine<> PingEx::Url(std::string url) {
  engine::HttpGet request(url);
  const double end = Time::realNow + TIMEOUT;
  co_await engine::Until([&] { return request.Poll() || Time::realNow >= end; });
  const bool answered = request.Poll() && request.Error().empty();
  Log::Info("{}: {}", url, answered ? "answered" : "no answer " + request.Error());
}

Routine<> PingEx::Ssh(std::string host, int port) {
  engine::TcpSocket socket;
  socket.Connect(host, port);
  const double end = Time::realNow + TIMEOUT;
  // Being connected isn't enough: the wait goes on until the greeting is readable, the connection
  // fails or time runs out.
  co_await engine::Until(
      [&] { return (!socket.Connecting() && (!socket.Connected() || socket.Readable())) || Time::realNow >= end; });
  uint8_t greeting[128];
  const bool answered = socket.Readable() && socket.Receive(greeting) > 0;
  Log::Info("{}:{}: {}", host, port, answered ? "answered" : "no answer " + socket.Error());
}

}  // namespace net
