// Keeps the game in step with the world outside it: pauses, maintenance, the server's clock and flags, and the way back
// to the title.
#pragma once
#include <functional>

#include "core/time_clock.h"
#include "engine/scene/singleton.h"
#include "proto/player.sproto.h"
#include "ui/boxes/workable.h"

namespace app {

class GameMgr : public engine::Singleton<GameMgr> {
 public:
  static void Init() { Instance(); }

  // Fetches the server's clock and flags, at most once a minute unless forced. `onComplete` runs after each answer, a
  // failed one too; not when nothing is sent.
  void Synchronize(engine::Callback<> onComplete = {}, bool force = false);

  // Ends the connections and whatever is under way, and goes back to the title.
  static void RestartGame();
  static inline engine::Event<> restarting;  // the mailbox clears itself on this

  // The mailbox, which lies in a room above, sets the first and listens to the second.
  static inline std::function<int64_t()> maxMailId = [] { return 0; };
  static inline engine::Event<const QuillornSprotoType::Synchronize::response&> synchronized;

  void Created() override;

 private:
  void OnNotify(uint64_t code);
  void OnPaused();
  void OnResumed();
  void OnQuit();
  engine::Routine<> OnWriteFailed();
  void CheckConnections();

  std::optional<core::DateTime> mPauseAt;       // on the device's clock
  std::optional<core::DateTime> mLastSyncTime;  // the same; of the last answer
  bool mSyncing = false;
  engine::Ref<ui::Workable> mWorkable;
  ui::Work mWork;  // held while the connection is pinged after a pause
};

// What the account remembers on this device.
struct GameLocalSave {
  // After each login; the name is the account's id and the player's. What another version of the game stored is
  // dropped, except for the default object.
  static void Init(const std::string& accountId);
};

}  // namespace app
