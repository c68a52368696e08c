// The game server: who is logged in on which connection, and the answers that were lost on the way.
#pragma once
#include <deque>
#include <list>

#include "localserver/accounts.h"
#include "localserver/link.h"
#include "proto/record_type.h"

namespace localserver {

class GameServer {
 public:
  GameServer(std::filesystem::path accounts, int port) : mListener(port), mAccounts(std::move(accounts)) {}

  void Admit();  // whoever waits to be connected
  void Step();
  int Port() const { return mListener.Port(); }
  bool newPlayersAreHome = false;  // all tutorials behind them

  // A push to everybody; see Header::HEADER_NOTIFY.
  void Push(std::uint64_t code);

  struct : Faults {
    bool refuseResume = false;
    int lostAnswers = 0;     // so many calls are done, but their answers don't go out
    std::int64_t error = 0;  // what the next call is answered with instead of being done
  } faults;

 private:
  struct Answered {
    std::uint32_t packageId;  // the call's
    std::string payload;      // in the clear
  };
  // Stays behind when its connection is lost, until another one takes it over or the player logs in again.
  struct Client {
    Link link;
    Account* account = nullptr;    // null before a login
    bool kicked = false;           // by a later login of the same account
    std::deque<Answered> answers;  // the last ones
  };

  void Serve(Client& client);
  void Answer(Client& client, const net::Frame& call);
  proto::AnyRecord Perform(Client& client, std::int64_t tag, std::string_view request);
  proto::AnyRecord LogIn(Client& client, std::string_view request);
  proto::AnyRecord Create(Client& client, std::string_view request);
  proto::AnyRecord LogInAgain(Client& client, std::string_view request);
  template <class Request>
  Account& Known(const Client& client, const Request& request);
  template <class Login>
  proto::AnyRecord Enter(Client& client, Account& account);
  void TakeOver(Client& client, Account& account);
  void Resume(Client& client, const net::Frame& wish);

  engine::TcpListener mListener;
  Accounts mAccounts;
  std::list<Client> mClients;
  std::uint32_t mLastId = 0;  // of a connection
};

}  // namespace localserver
