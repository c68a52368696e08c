#include "state/ask.h"

#include <gmock/gmock.h>

#include "net/errors.h"
#include "proto/guild.sproto.h"
#include "proto/player.sproto.h"
#include "state/screen_port.h"
#include "tests/expect_error.h"
#include "tests/state/scripted_server.h"

namespace state {
namespace {

using Rename = wire::PlayerChangeName;
using testing::ElementsAre;

static_assert(asking::NeedsValues<Rename::response> && asking::NeedsValues<wire::HeroUpgrade::response> &&
              asking::NeedsValues<wire::SkillTreeUpgrade::response> && !asking::NeedsValues<wire::GuildJoin::response>);

std::vector<std::string> asked;  // what the screen saw

struct AskTest : testing::Test {
  struct Boxes : ScreenPort {
    void ShowServerError(const wire::Error& error, std::function<void()>) override {
      asked.push_back(fmt::format("box {}", error.code));
    }
  };
  struct Screen : engine::Component {
    engine::Routine<> Send(Asking<Rename> call) {
      const auto answer = co_await std::move(call);
      asked.push_back(answer ? answer.before.Name + " is " + GameData::Player.Name
                             : fmt::format("failed {}", answer.ErrorCode()));
    }
  };

  AskTest() {
    Ports::screen = std::make_unique<Boxes>();
    GameData::Player.Name = "Tom";
    server.Answer<Rename>({.ok = true});
  }
  ~AskTest() override { Ports::screen = std::make_unique<ScreenPort>(); }

  static Asking<Rename> To(std::string name) { return Ask<Rename>({.name = name}, name); }
  std::vector<std::string> Outcome(Asking<Rename> call) {
    screen.Run(screen.Send(std::move(call)));
    server.Play();
    return std::exchange(asked, {});
  }

  ScriptedServer server;
  Screen& screen = engine::Object::Make("screen").Add<Screen>();
};

TEST_F(AskTest, TheStateTakesTheAnswerWithOrWithoutTheScreen) {
  EXPECT_THAT(Outcome(To("Anna")), ElementsAre("Tom is Anna"));
  server.Answer<Rename>({.ok = false});
  EXPECT_THAT(Outcome(To("Taken")), ElementsAre("Anna is Anna"));

  server.Answer<Rename>({.ok = true});
  screen.Run(screen.Send(To("Bert")));
  screen.GetObject().DestroyNow();
  server.Play();
  EXPECT_EQ(GameData::Player.Name, "Bert");
  EXPECT_THAT(asked, ElementsAre());
}

TEST_F(AskTest, AnErrorIsShownUnlessTheScreenExpectsIt) {
  server.Answer<Rename>({.error = proto::Make<wire::Error>({.code = net::NOT_IN_GUILD}), .ok = true});
  EXPECT_THAT(Outcome(To("Anna").Expect(net::GUILD_IS_FULL)), ElementsAre("box 108", "failed 108"));
  const auto note = [](int64_t code) { asked.push_back(fmt::format("state {}", code)); };
  EXPECT_THAT(Outcome(To("Anna").Expect(net::NOT_IN_GUILD).OnRefused(note)), ElementsAre("state 108", "failed 108"));
  server.Answer<Rename>({.error = proto::Make<wire::Error>({.code = net::PLAYER_KICKOFF})});
  EXPECT_THAT(Outcome(To("Anna").Quietly()), ElementsAre("box 102", "failed 102"));
  EXPECT_EQ(GameData::Player.Name, "Tom");
}

TEST_F(AskTest, AFunctionCanTakeThePlaceOfUpdate) {
  const auto shout = [](const auto&, const std::string& name) { GameData::Player.Name = name + "!"; };
  EXPECT_THAT(Outcome(Ask<Rename>({}, shout, std::string("Anna"))), ElementsAre("Tom is Anna!"));
  ExpectError("no room");
  const auto fail = [](const auto&) { throw std::runtime_error("no room"); };
  EXPECT_THAT(Outcome(Ask<Rename>({}, fail)), ElementsAre("failed 10000"));
}

TEST_F(AskTest, ADroppedCallFails) {
  screen.Run(screen.Send(To("Anna")));
  EXPECT_THAT(Outcome(To("Bert")), ElementsAre("failed 0", "Tom is Anna"));
}

}  // namespace
}  // namespace state
