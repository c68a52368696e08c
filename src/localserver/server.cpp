#include "localserver/server.h"

#include "engine/scene/singleton.h"

namespace localserver {

namespace {

struct Host : engine::Singleton<Host> {
  void Update() override { server->Step(); }
  std::unique_ptr<Server> server;
};

}  // namespace

// Looking for newcomers costs more than all the rest of an idle step, so only one door is looked at each time.
void Server::Step() {
  switch (mTurn++ % 3) {
    case 0:
      gateway.Admit();
      break;
    case 1:
      game.Admit();
      break;
    case 2:
      chat.Admit();
      break;
  }
  gateway.Step();
  game.Step();
  chat.Step();
}

std::string Start(const std::filesystem::path& folder, bool newPlayersAreHome) {
  Host& host = Host::Instance();
  if (!host.server) host.server = std::make_unique<Server>(folder);
  host.server->game.newPlayersAreHome = newPlayersAreHome;
  return host.server->Address();
}

}  // namespace localserver
