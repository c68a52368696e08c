// The chat server: whoever has joined a channel hears what is said on it. The last messages are kept for those
// who join later, until the game ends. A guild's channel is for its members alone. The server itself
// says who sent a message, and invented players have had a few words on a channel before the first guest comes.
#pragma once
#include <deque>
#include <list>
#include <map>
#include <set>

#include "localserver/connection/link.h"

namespace localserver {

class GameServer;

class ChatRoom {
 public:
  ChatRoom(const GameServer& game, int port) : mGame(game), mListener(port) {}

  void Admit();  // accepts the waiting connections
  void Step();
  int Port() const { return mListener.Port(); }

  struct : Faults {
    bool refuseJoin = false;
  } faults;

 private:
  struct Guest {
    Link link;
    std::set<std::string> channels;
  };
  void Serve(Guest& guest);
  void Hear(Guest& guest, const std::string& text);
  bool MayUse(const Guest& guest, const std::string& channel) const;
  void Tell(const std::string& channel, const std::string& message);

  const GameServer& mGame;
  engine::TcpListener mListener;
  std::list<Guest> mGuests;
  std::map<std::string, std::deque<std::string>> mHistory;  // by channel, oldest first
  std::uint32_t mLastId = 0;
};

}  // namespace localserver
