// The game's own server on this machine: gateway, game server and chat server on loopback, with a world of their own.
// Whoever owns it calls Step() once a frame; tests call it between two steps of their clients, and set `faults` to see
// them suffer. docs/localserver.md tells how it is built.
//
// The game plays against it unless it is told another gateway:
//
//   localserver::Server& server = localserver::Start(Files::DataDir());
//   app::Start(language, server.Address());
//   const std::string account = server.AddPlayer("tests/scripts/players/veteran.json");
//   localserver::MoveClock(24h);
#pragma once
#include <chrono>
#include <filesystem>

#include "localserver/connection/chat_room.h"
#include "localserver/connection/game_server.h"
#include "localserver/connection/gateway.h"

namespace localserver {

class Server {
  std::unique_ptr<Realm> mRealm;  // stands first, because the public members use it

 public:
  // Keeps its world in the folder, as store.h tells. Takes free ports.
  explicit Server(const std::filesystem::path& folder);
  ~Server();

  void Step();
  std::string Address() const { return fmt::format("http://127.0.0.1:{}", gateway.Port()); }  // of the gateway

  // Makes the account that a JSON file describes, unless it exists, and returns its name; it has no password. Call it
  // once the texts are loaded. Throws std::runtime_error with the file's name and what is wrong in it.
  std::string AddPlayer(const std::filesystem::path& file);

  GameServer game{*mRealm, 0};
  ChatRoom chat{game, 0};
  Gateway gateway{0, game.Port(), chat.Port()};

 private:
  int mTurn = 0;
};

// Runs a server until the program ends. The engine calls its Step().
Server& Start(const std::filesystem::path& folder, bool newPlayersAreHome = false);

// For developers: these move the clock of the whole program until it ends, so client and server agree at once. When
// they pass 05:00, a player who is logged in is sent back to the title.
void MoveClock(std::chrono::seconds by);
void MoveClockTo(std::chrono::seconds timeOfDay);  // forwards, until local clocks next show this time

}  // namespace localserver
