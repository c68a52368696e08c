// What this room asks of the home base above. The home scene installs its own while it runs; the default does nothing.
#pragma once
#include <functional>
#include <memory>

namespace ui {

class HomePort {
 public:
  virtual ~HomePort() = default;
  virtual bool IsHome() { return false; }
  virtual void UpdateInfo(int /*oldGold*/, int /*oldGem*/) {}  // the counters roll from these to what the player has
  virtual void UpdateInfoLevelUp() {}
  // Fades to black, calls `black`, fades back and calls `finished`.
  virtual void FadeInOut(std::function<void()> black, std::function<void()> finished) {
    black();
    finished();
  }
  virtual void Show() {}  // shows the home HUD again
  // From a battle: leaves it for the home base, perhaps to show the elite levels there.
  virtual void GoHome(bool /*eliteLevels*/) {}

  static inline std::unique_ptr<HomePort> instance = std::make_unique<HomePort>();
};

}  // namespace ui
