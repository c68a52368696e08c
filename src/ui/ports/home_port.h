// What the popups of a new level and a new feature ask of the scene that they open in, home base or battle. That scene
// installs its own while it runs. The default is for all others, and for tests without a HUD: it does nothing.
#pragma once
#include <functional>
#include <memory>

namespace ui {

class HomePort {
 public:
  virtual ~HomePort() = default;
  virtual bool IsHome() { return false; }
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
