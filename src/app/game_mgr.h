// Keeps the game in step with the world outside it: pauses, maintenance, the server's clock and flags, and the way back
// to the title.
#pragma once
#include <functional>

#include "core/time_clock.h"
#include "engine/scene/singleton.h"
#include "state/wire.h"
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

  // Filled in by the battlefield: from the preparation to the way home. No new day cuts a battle off.
  static inline std::function<bool()> isInBattle = [] { return false; };

  // The mailbox (features/mail), which this folder cannot include, sets `maxMailId` and listens to `synchronized`.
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

  std::optional<core::DateTime> mPauseAt;       // when the game was paused, by the device's clock
  std::optional<core::DateTime> mLastSyncTime;  // when the server last answered, by the device's clock
  bool mSyncing = false;
  engine::Ref<ui::Workable> mWorkable;
  ui::Work mWork;  // held while the connection is pinged after a pause
};

// What the account remembers on this device.
struct GameLocalSave {
  // Opens the saves of an account after a login; `accountId` is the account's name followed by the player's id. Saves
  // of another version of the game are cleared, except for the default object; in another language, those that hold
  // what the server has written.
  static void Init(const std::string& accountId);
};

}  // namespace app
