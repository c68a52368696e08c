// A player who sends any calls after his login. Each is answered or refused, and he can log in afterwards.
#include <fuzzer/FuzzedDataProvider.h>

#include "data/localisation.h"
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "localserver/prepared_player.h"
#include "localserver/realm.h"
#include "tests/localserver/realm/random_calls.h"

using namespace localserver;
using engine::Time;

static constexpr int64_t Noon = Time::UnixEpochTicks + (22'002LL * 24 + 12) * 3600 * Time::TicksPerSecond;
static int64_t ticks = Noon;

static std::string FirstWorld() {
  Time::deviceTicks = [] { return ticks; };
  LocalizationMgr::Init();
  ticks = Noon - 5 * 3600 * Time::TicksPerSecond;
  Realm realm("");
  AddPreparedPlayer(realm, engine::Files::Read("tests/scripts/players/veteran.json").value());
  OpenEverything(realm, realm.store.Read().accounts.at(0)->id);
  // Each call copies the world, so it is a small one: the strongest guild, the one whose master is away, and the
  // player's own.
  realm.store.Change([](World& world) { world.guilds.erase(world.guilds.begin() + 1, world.guilds.begin() + 7); });
  ticks = Noon;
  realm.PassTime();  // by now everybody who wants to join his guild has done so
  return proto::Encode(realm.store.Read());
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static const std::string first = FirstWorld();
  ticks = Noon;
  Realm realm("");
  realm.store.Change([](World& world) { proto::Decode(first, world); });
  const int64_t player = realm.store.Read().accounts.at(0)->id;
  FuzzedDataProvider input(data, size);
  const auto draw = [&](size_t below) { return input.ConsumeIntegralInRange<size_t>(0, below - 1); };
  for (int calls = 0; calls < 30 && input.remaining_bytes() > 0; ++calls) {
    if (draw(30) == 0) ticks += int64_t(draw(24)) * 3600 * Time::TicksPerSecond;
    const proto::Call& call = proto::QuillornProtocol::Calls[draw(proto::QuillornProtocol::Calls.size())];
    const auto request = call.request.make();
    RandomCalls(realm.store.Read(), player, draw, true).Fill(call.request, request.get());
    ShowedChapter::response outcome;
    proto::Decode(proto::Encode(realm.Answer(player, call.tag, proto::Encode({call.request, request.get()}))), outcome);
    if (outcome.error && outcome.error->code == net::SERVER_ERROR) std::abort();
  }
  if (!FaultOf(realm.Snapshot(player)).empty()) std::abort();
  return 0;
}
