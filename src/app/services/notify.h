// Reminders that the device shows while the game is away.
#pragma once
#include <vector>

#include "core/time_clock.h"
#include "engine/device/services.h"

namespace app {

struct NotifyMgr {
  static void RegisterAllEvents();  // when the game is paused; nothing before the login
  static void CancelAllEvents();    // when it comes back

  // What is due after `now`, a time on the device's wall clock: rations at noon, at five and at nine, two days without
  // the player, a full larder, and the end of the gold mine.
  static std::vector<engine::Notification> Reminders(core::DateTime now);
};

}  // namespace app
