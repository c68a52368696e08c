// The gateway and the chat.
#include <nlohmann/json.hpp>

#include "engine/device/http.h"
#include "net/chat_server.h"
#include "tests/localserver/server_test.h"

namespace localserver {
namespace {

using nlohmann::json;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using enum net::ChatServer::EChannel;

struct ServicesTest : ServerTest {
  std::string Get(const std::string& path) {
    engine::HttpGet request(server->Address() + path);
    while (!request.Poll()) server->Step();
    return request.Error().empty() ? request.Body() : request.Error();
  }
};

TEST_F(ServicesTest, AnswersWhatIsAskedBeforeTheLogin) {
  EXPECT_EQ(json::parse(Get("/getversion?version=0.9.10&group=1")).at("error"), 0);
  EXPECT_EQ(json::parse(Get("/getpatch?x=1")).at("version"), "");
  for (const json& notice : json::parse(Get("/getgroupannouncement?group=1")))
    EXPECT_TRUE(notice.at("hide").is_number() && notice.at("order").is_number() && !notice.at("content").empty());
  const json servers = json::parse(Get("/getserverlist"));
  std::set<std::string> states;
  for (const json& entry : servers) {
    EXPECT_THAT(entry, SizeIs(11));
    EXPECT_EQ(entry.at("port"), server->game.Port());
    EXPECT_EQ(entry.at("chat_port"), server->chat.Port());
    states.insert(entry.at("status").get<std::string>() + " " + entry.at("online_user_num_state").get<std::string>());
  }
  EXPECT_THAT(states, ElementsAre("Closed Full", "Maintained Normal", "Open Full", "Open Normal"));
  EXPECT_EQ(Get("/../accounts.bin"), "HTTP status 404");
  server->gateway.answers["/getversion"] = R"({"error":1})";
  EXPECT_EQ(Get("/getversion"), R"({"error":1})");
}

TEST_F(ServicesTest, RunsInsideTheGame) {
  engine::HttpGet request(Start(folder) + "/getversion");
  while (!request.Poll()) engine::Engine::Step(0.01f);
  EXPECT_EQ(request.Body(), R"({"error":0})");
}

// Somebody in the chat, and what he hears on each channel.
struct Talker : engine::Component {
  void Created() override {
    chat.OnConnectedEvent.Add(this, [this] { chat.Join(World, "world"); });
    chat.OnReceiveMessageEvent.Add(
        this, [this](auto channel, const auto& message) { heard[channel].push_back(message.body); });
    chat.OnReceiveHistoryEvent.Add(this, [this](auto, const auto& messages) { history += messages.size(); });
  }
  void Update() override { chat.Update(); }
  net::ChatServer chat{*this};
  std::vector<std::string> heard[2];
  size_t history = 0;
};

struct ChatTest : ServerTest {
  Talker& Enter(const char* playerId) {
    Talker& talker = engine::Object::Make(playerId).Add<Talker>();
    talker.chat.SetAddress(playerId, "127.0.0.1", server->chat.Port());
    talker.chat.Connect();
    Play(12);
    return talker;
  }
};

TEST_F(ChatTest, CarriesMessagesToWhoeverJoined) {
  server->chat.faults.history = 80;
  Talker &anna = Enter("1"), &bob = Enter("2");
  EXPECT_EQ(anna.history, 80u);
  server->chat.faults = {};
  bob.chat.Join(Guild, "guild_7");
  Play();
  anna.chat.Publish(World, {.body = "hello"});
  bob.chat.Publish(Guild, {.body = "anybody?"});
  Play();
  EXPECT_THAT(anna.heard[World], ElementsAre("hello"));  // his own words too
  EXPECT_THAT(bob.heard[World], ElementsAre("hello"));
  EXPECT_THAT(anna.heard[Guild], IsEmpty());
  EXPECT_THAT(bob.heard[Guild], ElementsAre("anybody?"));

  anna.chat.Join(Guild, "guild_7");
  bob.chat.Leave(Guild);
  Play();
  anna.chat.Publish(Guild, {.body = "too late"});
  Play();
  EXPECT_THAT(bob.heard[Guild], SizeIs(1));
  EXPECT_THAT(anna.heard[Guild], ElementsAre("too late"));

  server->chat.faults.refuseJoin = true;
  EXPECT_EQ(Enter("3").chat.GetChannelName(World), "");
  server->chat.faults.out = 3;
  anna.chat.Publish(World, {.body = "lost"});
  Play();
  EXPECT_EQ((anna.chat.State() == net::ChatServer::EState::Connected) +
                (bob.chat.State() == net::ChatServer::EState::Connected),
            1);
}

}  // namespace
}  // namespace localserver
