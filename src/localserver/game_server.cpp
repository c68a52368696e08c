#include "localserver/game_server.h"

#include "data/csv_manager.h"
#include "engine/base/bytes.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "localserver/calls.h"
#include "localserver/newcomers.h"
#include "localserver/tutorials.h"
#include "proto/guild_team.sproto.h"
#include "proto/protocol.h"

namespace localserver {

using engine::Log;
using engine::Time;
using net::Frame;
using namespace QuillornSprotoType;

namespace {

constexpr std::size_t AnswersKept = 32;
constexpr std::int64_t SeqNumEnd = 1 << 28;  // numbers of answers start again at 1 there

// Every response has its error in the same place, so this one stands for all.
proto::AnyRecord Failure(std::int64_t code, const std::string& why) {
  return {&ShowedChapter::response::Type,
          proto::Make<ShowedChapter::response>({.error = proto::Make<Error>({.code = code, .msg = why})})};
}

template <class Response>
proto::AnyRecord Done(Response response) {
  return {&Response::Type, proto::Make(std::move(response))};
}

template <class Request>
Request Read(std::string_view bytes) {
  Request request;
  proto::Decode(bytes, request);
  return request;
}

bool IsLogin(std::int64_t tag) {
  return tag == PlayerLogin::Tag || tag == PlayerCreate::Tag || tag == PlayerReLogin::Tag;
}

// Calls that clients send without waiting are never asked for again, and would only hide others of the same package.
bool IsGuarded(std::int64_t tag, std::string_view request) {
  static constexpr std::int64_t unguarded[] = {PlayerLogin::Tag,         PlayerCreate::Tag,
                                               Synchronize::Tag,         HomePromotePlayers::Tag,
                                               HomeTopArenaPlayers::Tag, HasNewGuildTeamsInfo::Tag};
  if (tag == GetGuildTeamsInfo::Tag) return Read<GetGuildTeamsInfo::request>(request).force;
  return std::ranges::find(unguarded, tag) == std::end(unguarded);
}

}  // namespace

void GameServer::Admit() {
  while (auto socket = mListener.Accept()) mClients.push_back({.link = Link(std::move(socket), ++mLastId, faults)});
}

void GameServer::Step() {
  for (Client& client : mClients)
    if (client.link.IsOpen()) Serve(client);
  mClients.remove_if([](const Client& client) { return !client.link.IsOpen() && (!client.account || client.kicked); });
  mAccounts.Step();
}

void GameServer::Serve(Client& client) try {
  client.link.Receive();
  while (const auto frame = client.link.Next()) {
    if (frame->type == net::HEADER_RPC) Answer(client, *frame);
    if (frame->type == net::HEADER_FIX) Resume(client, *frame);
  }
  client.link.Flush();
} catch (const std::exception& error) {
  Log::Warning("The local game server hangs up: {}", error.what());
  client.link.Close();
}

void GameServer::Push(std::uint64_t code) {
  std::string payload;
  engine::PutNumber(payload, code);
  for (Client& client : mClients)
    if (client.link.IsOpen() && client.account) client.link.Write(net::HEADER_NOTIFY, payload);
}

void GameServer::Answer(Client& client, const Frame& call) {
  const proto::Payload payload(call.payload);
  const std::int64_t tag = payload.header.type;
  const proto::AnyRecord answer = Perform(client, tag, payload.Record());
  if (client.account && !client.kicked) {
    if (!IsLogin(tag)) client.account->player->seqNum = client.account->player->seqNum % (SeqNumEnd - 1) + 1;
    mAccounts.Changed();
  }
  const std::string packed = proto::PackAnswer(answer, payload.header.session);
  if (IsGuarded(tag, payload.Record())) client.answers.push_back({call.packageId, packed});
  if (client.answers.size() > AnswersKept) client.answers.pop_front();
  if (faults.lostAnswers > 0)
    --faults.lostAnswers;
  else
    client.link.Write(net::HEADER_RPC, packed);
}

proto::AnyRecord GameServer::Perform(Client& client, std::int64_t tag, std::string_view request) try {
  if (const std::int64_t error = std::exchange(faults.error, 0)) return Failure(error, "As asked for.");
  if (client.kicked) return Failure(net::PLAYER_KICKOFF, "Somebody else has logged in with your account.");
  switch (tag) {
    case PlayerLogin::Tag:
      return LogIn(client, request);
    case PlayerCreate::Tag:
      return Create(client, request);
    case PlayerReLogin::Tag:
      return LogInAgain(client, request);
  }
  Allow(client.account, "Log in first.");
  const auto handler = Handlers().find(tag);
  if (handler == Handlers().end()) return Failure(net::SERVER_ERROR, "Not in the local server.");
  return handler->second(*client.account, request);
} catch (const Refused& refused) {
  return Failure(refused.code, refused.what());
} catch (const std::exception& error) {
  const proto::Call* call = proto::QuillornProtocol::Find(tag);
  Log::Warning("The local server failed at {}: {}", call ? call->name : "an unknown call", error.what());
  return Failure(net::SERVER_ERROR, error.what());
}

static void CheckName(const Link& link, const std::string& account) {
  Allow(!account.empty() && link.clientDigest == net::ClientKeyDigest(account),
        "This connection belongs to another account.");
}

void GameServer::TakeOver(Client& client, Account& account) {
  for (Client& other : mClients)
    if (&other != &client && other.account == &account) other.kicked = true;
  client.account = &account;
}

// The same connection id and account, and the answer that was lost with the old connection.
void GameServer::Resume(Client& client, const Frame& wish) {
  engine::ByteReader in(wish.payload, "resume");
  const auto id = in.Number<std::uint32_t>(), packageId = in.Number<std::uint32_t>();
  const auto isMeant = [&](const Client& other) {
    return &other != &client && other.link.id == id && in.Left() == net::PayloadKeyDigest(other.link.key);
  };
  const auto old = std::ranges::find_if(mClients, isMeant);
  if (faults.refuseResume || old == mClients.end()) return client.link.Write(net::HEADER_FIX_RES, std::string(1, '\0'));

  client.link.id = id;
  client.account = std::exchange(old->account, nullptr);
  client.kicked = old->kicked;
  client.answers = std::move(old->answers);
  old->link.Close();
  const auto found = std::find_if(client.answers.rbegin(), client.answers.rend(),
                                  [&](const Answered& answer) { return answer.packageId == packageId; });
  client.link.Write(net::HEADER_FIX_RES, "\1" + (found != client.answers.rend() ? found->payload : ""));
}

// Refused unless the account is the one that the handshake named, and the password is right.
template <class Request>
Account& GameServer::Known(const Client& client, const Request& request) {
  CheckName(client.link, request.accountId);
  Account* account = mAccounts.Find(request.accountId);
  if (!account || !Accounts::IsPassword(*account, request.password))
    throw Refused("No such account.", net::PLAYER_NOT_EXISTS);
  return *account;
}

// A new session: everything the player has.
template <class Login>
proto::AnyRecord GameServer::Enter(Client& client, Account& account) {
  StartDay(account);
  Regenerate(*account.player);
  account.changedMainQuests.clear();
  account.changedDailyQuests.clear();
  TakeOver(client, account);
  return Done(typename Login::response{.player = account.player,
                                       .serverTime = Now(),
                                       .timezoneOffset = Time::DeviceZone(Time::DeviceTicks()),
                                       .guildTeamIsOpen = false});
}

proto::AnyRecord GameServer::LogIn(Client& client, std::string_view request) {
  Account& account = Known(client, Read<PlayerLogin::request>(request));
  data::CsvManager::Init();
  return Enter<PlayerLogin>(client, account);
}

proto::AnyRecord GameServer::Create(Client& client, std::string_view bytes) {
  const auto request = Read<PlayerCreate::request>(bytes);
  CheckName(client.link, request.accountId);
  if (mAccounts.Find(request.accountId)) throw Refused("This account exists.", net::PLAYER_EXISTS);
  data::CsvManager::Init();
  Account account{.id = request.accountId};
  Accounts::SetPassword(account, request.password);
  CreatePlayer(account, mAccounts.Count() + 1);
  if (newPlayersAreHome) SkipTutorials(*account.player);
  return Enter<PlayerCreate>(client, mAccounts.Add(std::move(account)));
}

proto::AnyRecord GameServer::LogInAgain(Client& client, std::string_view bytes) {
  const auto request = Read<PlayerReLogin::request>(bytes);
  Account& account = Known(client, request);
  if (request.seqNum != account.player->seqNum) throw Refused("Out of sync.", net::OUT_OF_SYNC);
  TakeOver(client, account);
  return Done(PlayerReLogin::response{.serverTime = Now()});
}

}  // namespace localserver
