// Reminders that the device shows while the game is away.
#pragma once
#include <vector>

#include "core/time_clock.h"
#include "engine/device/services.h"

namespace app {

struct NotifyMgr {
  static void RegisterAllEvents();  // call when the game is paused; does nothing before the login
  static void CancelAllEvents();    // call when the game is resumed

  // Lists the reminders due after `now`, a time on the device's wall clock: free rations at 12:00, 17:00 and 21:00,
  // two days of absence, full rations, and the end of the gold mine's work.
  static std::vector<engine::Notification> Reminders(core::DateTime now);
};

}  // namespace app
