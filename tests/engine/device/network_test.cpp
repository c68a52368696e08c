/*
 * Tests HttpGet, TcpSocket and TcpListener over real sockets, without threads of its own. Soon
 * calls a condition again and again, and the condition also moves the other side along: it steps
 * the small web server or accepts the connection, then asks the client how far it is. Neither side
 * may therefore block for long. Listeners ask for port 0, so the system picks a free one and Port
 * tells which.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/device/http.h"
#include "engine/device/tcp.h"

namespace engine {
namespace {

using namespace std::chrono_literals;

// Waits until the condition holds. Returns false when it does not within some seconds.
template <class F>
bool Soon(F holds) {
  // With a sleep of at least 1 ms per round this waits five seconds or more before it gives up.
  for (int i = 0; i < 5000; ++i) {
    if (holds()) return true;
    std::this_thread::sleep_for(1ms);
  }
  return false;
}

// Answers each request with the same bytes and hangs up.
struct WebServer {
  // Does at most one step and never waits: it returns while there is no peer or nothing to read. A
  // peer that has hung up gives no bytes and gets no answer, and dropping it frees the place for
  // the next.
  void Step() {
    if (!peer) peer = listener.Accept();
    uint8_t request[4096];
    if (!peer || !peer->Readable()) return;
    if (peer->Receive(request) > 0) peer->Send(answer);
    peer.reset();
  }
  std::string answer;
  TcpListener listener{0};
  std::unique_ptr<TcpSocket> peer;
};

// The proxy that the environment names, while this lives. Empty: none. The developer's own exceptions are forgotten.
struct WebProxy {
  explicit WebProxy(const std::string& address) {
    setenv("http_proxy", address.c_str(), 1);
    for (const char* exceptions : {"no_proxy", "NO_PROXY"}) unsetenv(exceptions);
  }
  ~WebProxy() { unsetenv("http_proxy"); }
  // The environment belongs to the whole process, and the end of a copy would take the proxy away
  // too early.
  WebProxy(const WebProxy&) = delete;
};

void TellEveryEnding() {
  const std::string ok = "HTTP/1.1 200 OK\r\nConnection: close\r\n";
  // A body that ends too soon is kept: 9 bytes are promised, 5 arrive, and "hello" stays beside
  // the error. One above the limit is dropped whole. The redirect leads to a file, which must be
  // refused just as when it is asked for directly.
  const std::string cases[][4] = {
      // address (empty: the server's own), answer, body, part of the error
      {"", ok + "Content-Length: 5\r\n\r\nhello", "hello", ""},
      {"", ok + "Content-Length: 0\r\n\r\n", "", ""},
      {"", "HTTP/1.1 404 Not Found\r\nConnection: close\r\nContent-Length: 2\r\n\r\nno", "no", "404"},
      {"", ok + "Content-Length: 9\r\n\r\nhello", "hello", "partial"},
      {"", ok + "Content-Length: 200\r\n\r\n" + std::string(200, 'x'), "", "more than 100 bytes"},
      {"", "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n", "", "protocol"},
      {"http://127.0.0.1:1/", "", "", "connect"},
      {"file:///etc/hostname", "", "", "protocol"},
      {"not an address", "", "", "URL"},
  };
  for (const auto& [address, answer, body, error] : cases) {
    WebServer server;
    server.answer = answer;
    const std::string own = fmt::format("http://127.0.0.1:{}/getversion", server.listener.Port());
    // The second argument is the limit in bytes that the "more than 100 bytes" case exceeds with
    // 200.
    HttpGet request(address.empty() ? own : address, 100);
    EXPECT_TRUE(Soon([&] {
      server.Step();
      return request.Poll();
    }));
    EXPECT_EQ(request.Body(), body);
    // An empty text is found in any error, so the next check proves nothing for the good cases;
    // this one does.
    EXPECT_EQ(request.Error().empty(), error.empty());
    EXPECT_NE(request.Error().find(error), std::string::npos) << request.Error();
  }
}

// What this machine serves is asked directly, since a proxy elsewhere can't reach it.
TEST(HttpGet, TellsEveryEnding) {
  // Nothing is expected to listen on port 1. If requests to this machine went through that proxy,
  // the good answers would turn into connection errors.
  for (const char* address : {"", "http://127.0.0.1:1"}) {
    SCOPED_TRACE(address);
    const WebProxy proxy(address);
    TellEveryEnding();
  }
}

TEST(HttpGet, AsksOtherMachinesThroughTheProxy) {
  WebServer server;
  server.answer = "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: 5\r\n\r\nhello";
  const WebProxy proxy(fmt::format("http://127.0.0.1:{}", server.listener.Port()));
  // The address is from a range reserved for documentation, so the answer can only come through
  // the proxy.
  HttpGet request("http://192.0.2.1/");
  EXPECT_TRUE(Soon([&] {
    server.Step();
    return request.Poll();
  }));
  EXPECT_EQ(request.Body(), "hello");
}

TEST(HttpGet, CanBeDroppedHalfway) {
  WebServer server;
  HttpGet request(fmt::format("http://127.0.0.1:{}/", server.listener.Port()));
  // The server is never stepped, so no answer can exist. The request is then destroyed while it is
  // still under way, before the server.
  EXPECT_FALSE(request.Poll());
}

TEST(TcpSocket, CarriesFramesBothWaysAndNoticesTheEnd) {
  TcpListener listener(0);
  // The second host is a name and has to be looked up first. Both connections use the same
  // listener in turn.
  for (const char* host : {"127.0.0.1", "localhost"}) {
    TcpSocket client;
    client.Connect(host, listener.Port());
    std::unique_ptr<TcpSocket> server;
    ASSERT_TRUE(Soon([&] {
      if (!server) server = listener.Accept();
      return !client.Connecting() && server;
    })) << client.Error();
    ASSERT_TRUE(client.Connected());

    EXPECT_FALSE(server->Readable());
    EXPECT_TRUE(client.Send("ping"));
    ASSERT_TRUE(Soon([&] { return server->Readable(); }));
    uint8_t frame[16];
    EXPECT_EQ(server->Receive(frame), 4);
    server->Close();
    // The end of a connection makes it readable as well; Receive then tells it apart from data by
    // returning 0.
    ASSERT_TRUE(Soon([&] { return client.Readable(); }));
    EXPECT_EQ(client.Receive(frame), 0);
  }
}

TEST(TcpSocket, GivesUpOnAPeerThatTakesNothing) {
  TcpListener listener(0);
  TcpSocket client;
  client.Connect("127.0.0.1", listener.Port());
  ASSERT_TRUE(Soon([&] { return !client.Connecting(); }));
  // 32 MiB are more than the system's buffers take while nobody reads. The connection stands
  // without Accept, since the system completes it by itself.
  const std::string tooMuch(32 << 20, 'x');
  EXPECT_FALSE(client.Send(tooMuch, 0.05f));
  // Part of the data may be on its way already, so the connection can't be used for another frame
  // and is closed.
  EXPECT_FALSE(client.Connected());
  EXPECT_FALSE(client.Error().empty());
  EXPECT_FALSE(client.Send("more"));
}

TEST(TcpSocket, SaysWhyItCannotConnect) {
  // The first fails on connecting, the second on the lookup, as names below .invalid are reserved
  // never to exist.
  for (const char* host : {"127.0.0.1", "no-such-host.invalid"}) {
    TcpSocket client;
    client.Connect(host, 1);
    EXPECT_TRUE(Soon([&] { return !client.Connecting(); }));
    EXPECT_FALSE(client.Connected());
    EXPECT_FALSE(client.Error().empty());
  }
  const TcpListener listener(0);
  EXPECT_THROW(TcpListener second(listener.Port()), std::runtime_error);
}

}  // namespace
}  // namespace engine
