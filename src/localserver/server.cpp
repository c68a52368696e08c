#include "localserver/server.h"

#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/device/app.h"
#include "engine/scene/singleton.h"
#include "localserver/prepared_player.h"
#include "localserver/realm.h"
#include "localserver/world/clock.h"

namespace localserver {

namespace {

struct Host : engine::Singleton<Host> {
  void Update() override {
    server->game.loginsMayWait = server->game.GetRealm().usesThreads = engine::App::realTime;
    server->Step();
  }

  std::unique_ptr<Server> server;
};

}  // namespace

Server::Server(const std::filesystem::path& folder) : mRealm(std::make_unique<Realm>(folder / "world.bin")) {
  gateway.worldWasDamaged = mRealm->store.WasDamaged();
  gateway.hasOtherWorld = [this] { return mRealm->store.HasOtherWorld(); };
}

Server::~Server() = default;

// While the disk is at work everybody waits, as the next answer may depend on what is being saved. Frames go on. The
// game server comes last, because its next call may set the disk to work again.
//
// Checking a port for new connections costs more than all the rest of an idle step, so each step checks only one of the
// three ports.
void Server::Step() {
  if (!mRealm->store.Poll()) return;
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
  for (const Realm::Push& push : mRealm->TakePushes()) game.PushTo(push.player, push.code);
  gateway.Step();
  chat.Step();
  game.Step();
  if (!mRealm->store.IsSaving()) mRealm->Save();  // what nobody waits for: what time has done, and lines of the chat
}

std::string Server::AddPlayer(const std::filesystem::path& file) try {
  const std::optional<std::string> description = engine::Files::Read(file);
  if (!description) throw std::runtime_error("It cannot be read.");
  mRealm->store.SaveNow();  // nothing may change while something is being saved
  const std::string login = AddPreparedPlayer(*mRealm, *description);
  mRealm->store.SaveNow();
  return login;
} catch (const std::runtime_error& error) {
  throw std::runtime_error(fmt::format("{}: {}", file.string(), error.what()));
}

Server& Start(const std::filesystem::path& folder, bool newPlayersAreHome) {
  Host& host = Host::Instance();
  if (!host.server) host.server = std::make_unique<Server>(folder);
  host.server->game.newPlayersAreHome = newPlayersAreHome;
  return *host.server;
}

void MoveClock(std::chrono::seconds by) {
  using engine::Time;
  using Ticks = std::chrono::duration<int64_t, std::ratio<1, Time::TicksPerSecond>>;
  Time::deviceTicks = [before = Time::deviceTicks, ahead = Ticks(by).count()] {
    const auto system = std::chrono::duration_cast<Ticks>(std::chrono::system_clock::now().time_since_epoch());
    return (before ? before() : Time::UnixEpochTicks + system.count()) + ahead;
  };
}

void MoveClockTo(std::chrono::seconds timeOfDay) {
  MoveClock(std::chrono::seconds((timeOfDay.count() - SecondOfDay() + SecondsOfDay) % SecondsOfDay));
}

}  // namespace localserver
