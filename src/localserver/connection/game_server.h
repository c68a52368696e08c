// The game server's connections: who is logged in on which, and the answers that were lost on the way. What a call does
// is decided by the realm (realm.h).
#pragma once
#include <deque>
#include <future>
#include <list>
#include <map>

#include "localserver/connection/link.h"
#include "localserver/connection/passwords.h"
#include "proto/player.sproto.h"
#include "proto/record_type.h"

namespace localserver {

class Realm;

class GameServer {
 public:
  GameServer(Realm& realm, int port) : mRealm(realm), mListener(port) {}

  void Admit();  // accepts the waiting connections
  void Step();
  int Port() const { return mListener.Port(); }

  // A push to everybody who is logged in; see Header::HEADER_NOTIFY. 1 sends them back to the title.
  void Push(uint64_t code);
  void PushTo(int64_t player, uint64_t code);
  // The logged-in player whose id has this digest; 0 for anybody else.
  int64_t PlayerOf(const std::string& clientDigest) const;
  Realm& GetRealm() const { return mRealm; }

  bool newPlayersAreHome = false;  // all tutorials behind them
  // After some wrong passwords another one is refused only after a pause. While this is false there is none, as frames
  // that run faster than real time would make the client give up.
  bool loginsMayWait = false;
  // Whether this machine's player is in a battle. No new day cuts one off, however long it is paused.
  std::function<bool()> isInBattle = [] { return false; };

  struct : Faults {
    bool refuseResume = false;
    int lostAnswers = 0;  // this many calls are carried out without sending their answers
    int64_t error = 0;    // what the next call is answered with instead of being done
  } faults;

 private:
  struct Answered {
    uint32_t packageId;   // the call's
    std::string payload;  // in the clear
  };
  // A client is kept when its connection is lost, until another connection takes it over or the player logs in again.
  struct Client {
    Link link;
    int64_t player = 0;                 // 0 before a login
    bool kicked = false;                // by a later login of the same account
    bool wasSentAway = false;           // to log in for a new day
    std::deque<Answered> answers;       // the last ones
    std::optional<net::Frame> waiting;  // the frame that is served next; a login waits here for `key`
    std::shared_future<PasswordKey> key;
    int64_t namedPlayer = 0;  // the player whom that login names; 0 if unknown
    int64_t enters = 0;       // the player whom it logs in, once the answer goes out
  };
  struct WrongPasswords {
    int count = 0;
    int64_t last = 0;  // its time
  };
  // Client and server both count the answered calls of a player. When they disagree, he has missed a change.
  struct Sequence {
    int64_t number = 1;
    int64_t background = 0;  // how many of the last calls were ones that change nothing for the client
  };

  void LetTimePass();
  void Serve(Client& client);
  void SendAwayForNewDay(Client& client);
  bool IsIdle(int64_t player);
  void Receive(Client& client, net::Frame frame);
  bool MustWait(const Client& client) const;
  void Answer(Client& client, const net::Frame& call);
  void Send(Client& client, uint32_t packageId, int64_t tag, bool isBackground, const std::string& packed);
  proto::AnyRecord Perform(Client& client, int64_t tag, std::string_view request);
  int64_t Identify(Client& client, const std::string& login);
  int64_t Create(Client& client, const std::string& login);
  template <class Login>
  proto::AnyRecord Enter(Client& client, int64_t player);
  proto::AnyRecord EnterAgain(Client& client, const QuillornSprotoType::PlayerReLogin::request& request);
  void TakeOver(Client& client, int64_t player);
  void Resume(Client& client, const net::Frame& wish);
  static void Notify(Client& client, uint64_t code);

  Realm& mRealm;
  engine::TcpListener mListener;
  std::list<Client> mClients;
  std::map<int64_t, Sequence> mSequences;             // by player
  std::map<int64_t, int64_t> mLastActive;             // by player: when he last waited for a call, or was in a battle
  std::map<int64_t, WrongPasswords> mWrongPasswords;  // by player, since his last login
  int64_t mTimePassedAt = 0;                          // when LetTimePass() last ran
  uint32_t mLastId = 0;                               // of a connection
};

}  // namespace localserver
