#include "net/connection.h"

#include "net/dev_client.h"
#include "tests/net/net_test.h"

namespace net {
namespace {

using namespace std::string_literals;
using testing::ElementsAre;
using testing::HasSubstr;

std::string Hex(std::string_view bytes) {
  std::string text;
  for (const char byte : bytes) text += fmt::format("{:02x}", uint8_t(byte));
  return text;
}

TEST(Crypto, MatchesPublishedValues) {
  EXPECT_EQ(DH::PowModP(5, 0), 1u);
  EXPECT_EQ(DH::PowModP(5, 1), 5u);
  EXPECT_EQ(DH::PowModP(5, 27), 7450580596923828125u);
  EXPECT_EQ(DH::PowModP(5, 28), 359414837200037511u);  // 5^28 - 2 P
  EXPECT_EQ(DH::PowModP(1234567890123456789u, DH::P - 1), 1u);

  const KeyAgreement client, server;
  EXPECT_EQ(client.Key(server.Public()), server.Key(client.Public()));
  EXPECT_EQ(client.Key(0), "\0\0\0\0\0\0\0\0"s);

  std::string payload(16, '\0');
  RC4 cipher("\1\2\3\4\5\6\7\10");
  cipher.Encode(payload);
  EXPECT_EQ(Hex(payload), "97ab8a1bf0afb96132f2f67258da15a8");
  payload.resize(4);
  cipher.Encode(payload);  // each call begins the key stream anew
  EXPECT_EQ(payload, "\0\0\0\0"s);

  EXPECT_EQ(Hex(ClientKeyDigest("")), "d41d8cd98f00b204");
  EXPECT_EQ(Hex(PayloadKeyDigest("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
}

// What a reader makes of a stream that comes in pieces of a given size.
std::string Read(std::string_view stream, size_t pieces) {
  FrameReader reader;
  std::string told;
  while (!stream.empty()) {
    const size_t count = std::min({pieces, stream.size(), reader.Free().size()});
    std::copy_n(stream.begin(), count, reader.Free().begin());
    reader.Received(count);
    stream.remove_prefix(count);
    try {
      while (const auto frame = reader.Next())
        told += fmt::format("{}/{}/{} ", frame->type, frame->packageId, frame->payload);
    } catch (const std::runtime_error& error) {
      return told + error.what();
    }
  }
  return told;
}

TEST(FrameReader, PutsAnyStreamTogether) {
  const std::string hi = PackFrame(5, 258, "hi"), one = PackFrame(2, 7, "!");
  EXPECT_EQ(Hex(hi), "070005020100006869");
  const std::pair<std::string, std::string> cases[] = {
      {hi, "5/258/hi "},
      {hi + one + hi, "5/258/hi 2/7/! 5/258/hi "},
      {hi.substr(0, 8), ""},
      {"\0\0"s, ""},
      {hi + "\0\0\0"s, "5/258/hi Invalid package length 0"},
      {"\5\0\1\0\0\0\0"s, "Invalid package length 5"},
      {"\1\0\1"s, "Invalid package length 1"},
  };
  for (const auto& [stream, told] : cases)
    for (const size_t pieces : {1, 2, 3, 8, 1000})
      EXPECT_EQ(Read(stream, pieces), told) << Hex(stream) << " by " << pieces;

  const std::string longest(65530, 'x');
  EXPECT_THROW(PackFrame(5, 1, longest + 'x'), std::length_error);
  EXPECT_EQ(Read(PackFrame(5, 1, longest.substr(1)), 9999), "5/1/" + longest.substr(1) + " ");
}

struct ConnectionTest : NetTest {
  // Opens a connection up to the handshake, which `peer` has not answered.
  void Reach(int port) {
    engine::Engine::Run(conn->Open("127.0.0.1", port, "account", 15));
    Play(2);
    peer = Accept();
  }
  void Open() {
    Reach(listener.Port());
    peer->Welcome(*peer->Read(), 99);
    Pump();
    ASSERT_TRUE(conn->IsReady()) << conn->GetLastError();
  }
  bool Pump(int updates = 4) {
    bool well = true;
    while (updates-- > 0) {
      well = well && conn->Update();
      Play(1);
    }
    return well;
  }

  std::shared_ptr<Connection> conn = std::make_shared<Connection>();
  std::unique_ptr<Peer> peer;
};

TEST_F(ConnectionTest, OpensAndCarriesCalls) {
  Open();
  EXPECT_EQ(peer->clientDigest, ClientKeyDigest("account"));
  const auto id = conn->Send("request");
  const auto frame = peer->Read();
  ASSERT_TRUE(frame);
  EXPECT_EQ(frame->payload, "request");
  EXPECT_EQ(frame->packageId, id);

  peer->Write(HEADER_RPC, "answer");
  peer->Write(HEADER_NOTIFY, "\1\0\0\0\0\0\0\0 and more"s);
  EXPECT_TRUE(Pump());
  EXPECT_EQ(conn->GetRPCPackage(), "answer");
  EXPECT_FALSE(conn->GetRPCPackage());
  EXPECT_EQ(conn->GetNotifyCode(), 1u);
  EXPECT_EQ(conn->GetNotifyCode(), 0u);
}

TEST_F(ConnectionTest, SaysWhyItDoesNotOpen) {
  struct Case {
    const char* error;
    std::function<void()> act;
  };
  const Case cases[] = {
      {"Handshake failed: timeout", [&] { Play(1, 15); }},
      {"Handshake failed: invalid data", [&] { peer->Write(HEADER_HANDSHAKE_RES, std::string(11, 'x')); }},
      {"Handshake failed: invalid data", [&] { peer->Write(HEADER_HANDSHAKE_RES, std::string(13, 'x')); }},
      {"Socket is closed by remote peer",
       [&] {
         peer->Read();
         peer->Close();
       }},
  };
  for (const auto& [error, act] : cases) {
    conn = std::make_shared<Connection>();
    Reach(listener.Port());
    EXPECT_TRUE(conn->IsConnected());
    EXPECT_FALSE(conn->Send("too early"));
    act();
    if (!Pump()) conn->Disconnect();
    Play(1);
    EXPECT_FALSE(conn->IsConnected());
    EXPECT_EQ(conn->GetLastError(), error);
  }
  conn = std::make_shared<Connection>();
  Reach(1);
  EXPECT_THAT(conn->GetLastError(), HasSubstr("refused"));
}

TEST_F(ConnectionTest, EchoesTheLastPackageId) {
  Reach(listener.Port());
  const auto handshake = peer->Read();
  EXPECT_NE(handshake->packageId, 0u);
  peer->Write(HEADER_FIX, "of no use to a client", 7);
  Pump();
  EXPECT_EQ(conn->GetCurrentPackageId(), 7u);
  peer->Welcome(*handshake, 1);
  Pump();
  EXPECT_EQ(conn->Send("call"), 1u);
}

TEST_F(ConnectionTest, EndsOnDamage) {
  const std::pair<std::string, const char*> cases[] = {
      {"\0\0\0"s, "Invalid package length 0"},
      {"\5\0\2\0\0\0\0"s, "Invalid package length 5"},
      {PackFrame(HEADER_NOTIFY, 1, "1234567"), "push: the data ends too early"},
      {std::string(70000, '\xFF'), "Socket is closed by remote peer"},  // longer than any frame can be
  };
  for (const auto& [bytes, error] : cases) {
    conn = std::make_shared<Connection>();
    Open();
    peer->Write(bytes);
    EXPECT_FALSE(Pump(20));
    EXPECT_EQ(conn->GetLastError(), error);
  }
}

TEST_F(ConnectionTest, RefusesAPayloadThatFitsNoFrame) {
  Open();
  EXPECT_FALSE(conn->Send(std::string(65531, 'x')));
  EXPECT_THAT(conn->GetLastError(), HasSubstr("65531 bytes"));
  EXPECT_FALSE(peer->Read());
  EXPECT_TRUE(conn->Send(std::string(65530, 'x')));
}

TEST_F(ConnectionTest, SpeaksWithoutPackageIds) {
  conn = std::make_shared<Connection2>();
  Reach(listener.Port());
  // type 3 after the length, then the public value
  const std::string handshake = peer->ReadBytes();
  EXPECT_EQ(Hex(handshake.substr(0, 3)), "110003");
  const KeyAgreement agreement;
  std::string reply;
  engine::PutNumber(reply, agreement.Public());
  peer->Write(PackFrame(HEADER_HANDSHAKE_RES, {}, reply));
  Pump();
  std::string answer = "answer";
  RC4(agreement.Key(engine::ByteReader(handshake.substr(3)).Number<uint64_t>())).Encode(answer);
  peer->Write(PackFrame(HEADER_RPC, {}, answer));
  Pump();
  EXPECT_EQ(conn->GetRPCPackage(), "answer");
}

template <class T>
engine::Routine<> Keep(engine::Routine<T> routine, T* result) {
  *result = co_await std::move(routine);
}

TEST_F(ConnectionTest, Pings) {
  Open();
  bool first = true, second = false;
  engine::Engine::Run(Keep(conn->Ping(5), &first));
  Play(1, 5);
  EXPECT_FALSE(first);
  EXPECT_EQ(conn->GetLastError(), "Ping timeout");
  peer->Write(HEADER_PONG, "late");
  Pump();
  engine::Engine::Run(Keep(conn->Ping(5), &second));  // satisfied by the pong that is there
  EXPECT_TRUE(second);
}

TEST_F(ConnectionTest, ProbesAddresses) {
  engine::LogCapture told(engine::LogLevel::Info);
  engine::Engine::Run(PingEx::Ssh("127.0.0.1", listener.Port()));
  engine::Engine::Run(PingEx::Url(fmt::format("http://127.0.0.1:{}/", listener.Port())));
  Play(2);
  Accept()->Write("SSH-2.0");
  Play(2);
  ASSERT_EQ(told.entries.size(), 1u);
  EXPECT_THAT(told.entries[0].text, HasSubstr(": answered"));
  Play(1, 15);
  ASSERT_EQ(told.entries.size(), 2u);
  EXPECT_THAT(told.entries[1].text, HasSubstr("/: no answer"));
}

TEST_F(ConnectionTest, TakesOverALostSession) {
  using Lost = std::optional<std::string>;
  Open();
  const auto old = conn;
  const std::string oldKey = peer->key;
  const std::pair<std::string, Lost> cases[] = {{"\1answer", "answer"}, {"\1", {}}, {"\0answer"s, {}}, {"", {}}};
  for (const auto& [reply, expected] : cases) {
    conn = std::make_shared<Connection>();
    Open();
    Lost lost;
    engine::Engine::Run(Keep(conn->Fix(old, 15, 42), &lost));
    EXPECT_EQ(Hex(peer->Read()->payload), "630000002a000000" + Hex(PayloadKeyDigest(oldKey)));
    if (!reply.empty()) peer->Write(HEADER_FIX_RES, reply);
    Pump();
    Play(1, 15);
    EXPECT_EQ(lost, expected);
    EXPECT_EQ(conn->GetLastError(), reply.empty() ? "Fix timeout" : "");
    EXPECT_TRUE(conn->IsReady());
  }
}

}  // namespace
}  // namespace net
