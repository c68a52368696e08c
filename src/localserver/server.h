// A world of one's own: gateway, game server and chat server on loopback, without threads. Whoever owns it calls Step()
// once a frame; tests call it between two steps of their clients, and set `faults` to see them suffer.
//
// The game plays against it unless it is told another gateway:
//
//   const std::string gateway = localserver::Start(Files::DataDir());
#pragma once
#include "localserver/chat_room.h"
#include "localserver/game_server.h"
#include "localserver/gateway.h"

namespace localserver {

class Server {
 public:
  // Keeps its accounts in "accounts.bin" of the folder. Takes free ports.
  explicit Server(const std::filesystem::path& folder) : game(folder / "accounts.bin", 0) {}

  void Step();
  std::string Address() const { return fmt::format("http://127.0.0.1:{}", gateway.Port()); }  // of the gateway

  GameServer game;
  ChatRoom chat{0};
  Gateway gateway{0, game.Port(), chat.Port()};

 private:
  int mTurn = 0;
};

// Runs one until the program ends and gives its address. The engine steps it.
std::string Start(const std::filesystem::path& folder, bool newPlayersAreHome = false);

}  // namespace localserver
