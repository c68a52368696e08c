// What the clients of this room ask of the rooms above. Those install themselves here when the program starts; until
// then nothing is shown and nobody is logged in.
#pragma once
#include <functional>
#include <memory>
#include <string>

namespace net {

// The visible half: `ui` and `app`.
class ScreenPort {
 public:
  virtual ~ScreenPort() = default;
  // A call is under way: input is locked until EndWork(), and the busy indicator shows after half a second.
  virtual void BeginWork() {}
  virtual void EndWork() {}
  // The system's message box, with one button. While another is up this one is dropped, `closed` with it.
  virtual void ShowBox(const std::string& /*text*/, const std::string& /*button*/, std::function<void()> /*closed*/) {}
  // The game has to start anew: says why, and restarts once the player has read it. Never dropped.
  virtual void ForceRestart(const std::string& why) {
    ShowBox(why, {}, [this] { RestartGame(); });
  }
  virtual void RedMessage(const std::string& /*text*/) {}
  virtual void RestartGame() {}
  virtual void UploadUserLog(const std::string& /*type*/, const std::string& /*log*/) {}
};

// The player: `state`.
class PlayerPort {
 public:
  virtual ~PlayerPort() = default;
  // The player's login credentials. The password may be empty.
  virtual std::string AccountId() { return {}; }
  virtual std::string Password() { return {}; }
  // Counts answered calls, as the server does: the two must agree when he logs in again.
  virtual int SeqNum() { return -1; }
  virtual void IncSeqNum() {}

  virtual std::string Name() { return {}; }
  virtual int Level() { return 1; }
  virtual int Head() { return 0; }
  virtual int HeadFrame() { return 0; }
  virtual int64_t GuildId() { return 0; }  // 0: in none
};

struct Ports {
  static inline std::unique_ptr<ScreenPort> screen = std::make_unique<ScreenPort>();
  static inline std::unique_ptr<PlayerPort> player = std::make_unique<PlayerPort>();
};

}  // namespace net
