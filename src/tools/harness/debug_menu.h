// A row of buttons that switch the layers of a battlefield on and off: ./play --scene map_layers.
#pragma once
#include <string>
#include <vector>

#include "engine/base/maths.h"
#include "tools/console/dev_panel.h"

namespace tools {

class DebugMenu : public DevPanel {
 public:
  void AddDebugItem(std::string name, engine::Callback<> action);  // throws if there is a button of that name
  void Started() override;

 private:
  void Draw() override;
  void ToggleFog();

  std::vector<std::pair<std::string, engine::Callback<>>> mItems;
  engine::Vec2 mOtherHaze{1e6f, 2e6f};  // start and end of the haze that ToggleFog() switches to
};

}  // namespace tools
