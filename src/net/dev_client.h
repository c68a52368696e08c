// A client for trying a server without the game. It writes its messages to the log.
#pragma once
#include "net/connection.h"
#include "proto/protocol.h"

namespace net {

// A bare game-server client for load tests: one call at a time, no time-outs. Made with std::make_shared.
class Client : public Connection {
 public:
  enum class Status { OK, DISCONNECT, PENDING };  // PENDING: the call before is not answered yet

  template <class Call>
  Status Send(const typename Call::request& request, std::function<void(const typename Call::response&)> answered) {
    return SendCall(request, [answered](std::string_view record) {
      typename Call::response response;
      proto::Decode(record, response);
      answered(response);
    });
  }
  // Takes what has come in; once a frame.
  void Process();

 private:
  using ResponseHandler = std::function<void(std::string_view record)>;
  Status SendCall(proto::RecordRef request, ResponseHandler handler);

  int64_t mSession = 0;
  ResponseHandler mCurrentHandler;  // of the one pending call
};

// A connection to servers of an earlier form.
struct Connection2 : Connection {
  Connection2() : Connection(false) {}
};

// Log whether an address answers within 15 seconds. Run them with Engine::Run.
struct PingEx {
  static constexpr float TIMEOUT = 15;
  static engine::Routine<> Url(std::string url);             // to a web request
  static engine::Routine<> Ssh(std::string host, int port);  // with a greeting, as secure shells do
};

}  // namespace net
