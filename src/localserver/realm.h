// The game without its connections: the saved world, and every way in which it changes. Each function first lets the
// world catch up with the clock, and each changes it wholly or not at all. Nobody may hear of a change before Save()
// has told that it is on the disk.
#pragma once
#include <map>

#include "localserver/world/store.h"
#include "proto/record_type.h"

namespace localserver {

class Realm {
 public:
  // A notice to another player whom a change concerns.
  struct Push {
    static constexpr uint64_t TeamsChanged = 1001, LostGuild = 1002;
    int64_t player;
    uint64_t code;
    bool operator==(const Push&) const = default;
  };

  explicit Realm(std::filesystem::path file) : store(std::move(file)) {}

  std::shared_ptr<const Account> FindAccount(const std::string& login) const;  // null when there is none
  // Returns the new player's id. `prepare` may make more of him than a newcomer.
  int64_t Create(const std::string& login, const std::function<void(World&, Account&)>& prepare);
  // A login: begins the player's day if a new one is due, and returns all that he has.
  Player Snapshot(int64_t player);
  // True when the world's day has turned since the player's last login. Until the next login he plays on with the
  // counts that his client has. False for a newcomer in the guided start, whom nothing should interrupt.
  bool AwaitsNewDay(int64_t player) const;

  // The response to any call but a login. A refusal is a response with an error.
  proto::AnyRecord Answer(int64_t player, int64_t tag, std::string_view request);
  void PassTime();
  // Keeps the last lines of these guilds' chats; 0 stands for the world's.
  void KeepLines(const std::map<int64_t, Records<SavedLine>>& byGuild);
  // See Store::Save(). Of changes that are taken back nobody is told.
  void Save(std::function<void(int refusal)> saved = [](int) {});
  std::vector<Push> TakePushes() { return std::exchange(mPushes, {}); }

  Store store;
  // Whether threads write to the disk and make the keys of passwords while frames go on. While this is false each frame
  // waits for them, so that what happens in it never depends on the machine's speed.
  bool usesThreads = false;

 private:
  void Change(int64_t byPlayer, const Store::Step& change, const Store::Step& visit = {});

  std::vector<Push> mPushes;
};

// A response to any call that tells of this error; `until` is when the player may try again.
proto::AnyRecord Refusal(wire::Error error, int64_t until = 0);
// The same for the exception being handled. Only a refusal gives the player its own words; any other exception is a
// fault of the server, whose cause goes to the log. Call it only inside a catch block.
proto::AnyRecord Failure(int64_t tag);

}  // namespace localserver
