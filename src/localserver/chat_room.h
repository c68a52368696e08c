// The chat server: whoever has joined a channel hears what is said on it. It remembers nothing.
#pragma once
#include <list>
#include <set>

#include "localserver/link.h"

namespace localserver {

class ChatRoom {
 public:
  explicit ChatRoom(int port) : mListener(port) {}

  void Admit();  // whoever waits to be connected
  void Step();
  int Port() const { return mListener.Port(); }

  struct : Faults {
    bool refuseJoin = false;
    int history = 0;  // earlier messages, made up for whoever joins
  } faults;

 private:
  struct Guest {
    Link link;
    std::set<std::string> channels;
  };
  void Serve(Guest& guest);
  void Hear(Guest& guest, const std::string& text);

  engine::TcpListener mListener;
  std::list<Guest> mGuests;
  std::uint32_t mLastId = 0;
};

}  // namespace localserver
