// Dear ImGui behind Renderer::drawPanels. Nothing of it runs while nobody draws panels.
#pragma once

namespace engine {

struct Panels {
  static void Draw();
  static void Stop();
};

}  // namespace engine
