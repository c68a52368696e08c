// The chat server: whoever has joined a channel hears what is said on it. The last lines are saved for those who join
// later. A guild's channel is for its members alone. The server itself says who sent a line. Invented players leave one
// when they look in, also before the first guest comes.
#pragma once
#include <list>
#include <map>
#include <set>

#include "localserver/connection/link.h"
#include "localserver/world/world.h"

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
  void HearNeighbours(const std::string& channel);
  void Tell(const std::string& channel, const SavedLine& line);

  const GameServer& mGame;
  engine::TcpListener mListener;
  std::list<Guest> mGuests;
  std::map<std::string, Records<SavedLine>> mHistory;  // by channel, oldest first
  std::map<int64_t, Records<SavedLine>> mNews;         // those that have grown in this step, as KeepLines() takes them
  int64_t mMinute = 0;                                 // when neighbours were last heard
  std::uint32_t mLastId = 0;
};

}  // namespace localserver
