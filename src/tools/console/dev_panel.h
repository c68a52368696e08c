// A component that draws with Dear ImGui while it is active and enabled.
#pragma once
#include "engine/scene/component.h"

namespace tools {

class DevPanel : public engine::Component {
 public:
  static float Scale();  // of the font: a whole factor that grows with the screen

  void Shown() override;
  void Hidden() override;

 protected:
  virtual void Draw() = 0;

  // Begins a window in the upper left corner that fits its content. The caller ends it with ImGui::End().
  static void BeginCorner(const char* title, float scale = Scale());
};

}  // namespace tools
