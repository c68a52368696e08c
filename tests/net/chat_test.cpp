#include <nlohmann/json.hpp>

#include "data/tables/Chat.h"
#include "data/tables/ChatData.h"
#include "net/chat_manager.h"
#include "net/ports.h"
#include "tests/net/net_test.h"
#include "tests/state/tables.h"

namespace net {
namespace {

using nlohmann::json;
using testing::ElementsAre;
using testing::IsEmpty;
using enum ChatServer::EChannel;

struct Panel : ChatView {
  void Push(EChannel channel, const ProtoMessage& message) override {
    if (message.body == "scripted")
      ++scripted;
    else
      shown[channel].push_back(message.body);
  }
  void Push(EChannel channel, const std::vector<ProtoMessage>& messages) override {
    for (const ProtoMessage& message : messages) Push(channel, message);
  }
  void ClearChannelMessage(EChannel channel) override { shown[channel].clear(); }
  std::vector<std::string> shown[2];
  size_t scripted = 0;
};

struct ChatPlayer : PlayerPort {
  std::string Name() override { return "Anna"; }
  int Level() override { return 12; }
  int Head() override { return 1004; }
  int64_t GuildId() override { return guild; }
  int64_t guild = 0;
};

struct ChatTest : NetTest {
  ChatTest() {
    state::Rows<data::ChatCsvData>() = {{.LevelMax = 100, .TimeMin = 60, .TimeMax = 120, .Chat1 = 1, .Chat1weight = 1}};
    state::Rows<data::ChatDataCsvData>()[1] = {.Type = "SYSTEM",
                                               .ChatName = data::ERId::LOC_CHATDATA_CHATNAME_1,
                                               .ChatDetail = data::ERId::LOC_CHATDATA_CHATDETAIL_1};
    Ports::player.reset(player = new ChatPlayer);
  }
  ~ChatTest() override { Ports::player = std::make_unique<PlayerPort>(); }

  void EnterHome(const char* playerId = "77") {
    panel = &engine::Object::Make("panel").Add<Panel>();
    chat.EnterHome(*panel, playerId, "127.0.0.1", listener.Port());
    Play(2);
    if (auto next = Accept()) {
      peer = std::move(next);
      peer->Welcome(*peer->Read(), 1);
      Play();
    }
  }
  // The next request, as "action channel".
  std::string Requested() {
    const auto frame = peer->Read();
    if (!frame) return {};
    const json request = json::parse(frame->payload);
    session = request.value("session", 0);
    return request.value("action", request.value("proto", "")) + " " + request.value("channel", "");
  }
  void Say(const json& message) {
    peer->Write(HEADER_RPC, message.dump());
    Play(3);
  }
  void Accept(json history) {
    Say({{"proto", "res"}, {"session", session}, {"ok", true}, {"error", ""}, {"history", std::move(history)}});
  }
  static json Message(const std::string& channel, const std::string& body) {
    return {{"proto", "msg"}, {"channel", channel}, {"body", body}, {"t", 5}, {"parameters", {{"UserName", "Bob"}}}};
  }
  using NetTest::Accept;

  ChatManager& chat = ChatManager::Instance();
  ChatPlayer* player;
  Panel* panel = nullptr;
  std::unique_ptr<Peer> peer;
  int session = 0;
};

TEST_F(ChatTest, ShowsWhatIsSaid) {
  EnterHome();
  EXPECT_EQ(peer->clientDigest, ClientKeyDigest("77"));
  EXPECT_EQ(Requested(), "join world");
  json history = json::array();
  for (int i = 0; i < 60; ++i) history.push_back(Message("world", std::to_string(i)));
  Accept(history);
  EXPECT_EQ(panel->shown[World].size(), 60u);
  Say(Message("world", "hello"));
  Say(Message("elsewhere", "not for us"));
  Say({{"proto", "msg"}, {"channel", "world"}, {"body", 5}});  // damaged
  EXPECT_EQ(panel->shown[World].back(), "hello");

  ChangeScene();
  Say(Message("world", "nobody looks"));
  EnterHome();  // still connected: the new panel gets what was kept
  EXPECT_EQ(panel->shown[World].size() + panel->scripted, 50u);
  EXPECT_EQ(panel->shown[World].back(), "nobody looks");

  chat.Disconnect();
  EnterHome();
  EXPECT_THAT(panel->shown[World], IsEmpty()) << "the history comes anew, perhaps in another language";
}

TEST_F(ChatTest, PublishesOnJoinedChannels) {
  EnterHome();
  Requested();
  chat.Submit(World, "too early");
  Accept(json::object());  // how some servers write an empty list
  chat.Submit(Guild, "no guild");
  chat.Submit(World, "hi \"all\"");
  const auto frame = peer->Read();
  EXPECT_EQ(json::parse(frame->payload),
            json::parse(R"({"proto": "msg", "channel": "world", "body": "hi \"all\"", "t": 0, "parameters": {"Type": 0,
                            "UserName": "Anna", "Level": "12", "Head": 1004, "HeadFrame": 0, "Role": 0}})"));
  EXPECT_FALSE(peer->Read());
  EXPECT_THAT(panel->shown[World], IsEmpty());
}

TEST_F(ChatTest, FollowsTheGuild) {
  player->guild = 5;
  EnterHome();
  EXPECT_EQ(Requested(), "join world");
  EXPECT_EQ(Requested(), "join guild_5");
  Accept(json::array({Message("guild_5", "welcome")}));
  EXPECT_THAT(panel->shown[Guild], ElementsAre("welcome"));

  player->guild = 6;
  chat.JoinGuildChat();
  EXPECT_EQ(Requested(), "leave guild_5");
  EXPECT_EQ(Requested(), "join guild_6");
  Say(Message("guild_5", "from the old one"));
  player->guild = 0;
  chat.JoinGuildChat();
  Accept(json::array({Message("guild_6", "too late")}));
  EXPECT_EQ(Requested(), "leave guild_6");
  EXPECT_THAT(panel->shown[Guild], IsEmpty());
}

TEST_F(ChatTest, StartsAfreshForAnotherPlayer) {
  EnterHome("77");
  Requested();
  Accept(json::array({Message("world", "to 77")}));
  EnterHome("78");
  EXPECT_EQ(peer->clientDigest, ClientKeyDigest("78"));
  EXPECT_EQ(Requested(), "join world");
  EXPECT_THAT(panel->shown[World], IsEmpty());
}

TEST_F(ChatTest, FillsTheWorldChannelWithScriptedLines) {
  EnterHome();
  Requested();
  Accept(json::array());
  EXPECT_EQ(panel->scripted, 1u);
  const auto longestPause = float(data::ChatCsvData::Data.front().TimeMax);  // at this level
  Play(1, longestPause);
  EXPECT_EQ(panel->scripted, 2u);
  chat.Disconnect();
  Play(1, longestPause);
  EXPECT_EQ(panel->scripted, 2u);
}

TEST_F(ChatTest, ReconnectsWhenThePlayerWantsToTalk) {
  EnterHome();
  peer->Close();
  Play();
  EXPECT_FALSE(chat.IsConnected());
  chat.Submit(World, "lost");
  EnterHome();
  EXPECT_TRUE(chat.IsConnected());
  EXPECT_EQ(Requested(), "join world");
  EXPECT_EQ(session, 2);
}

}  // namespace
}  // namespace net
