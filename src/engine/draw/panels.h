// Dear ImGui behind Renderer::drawPanels. Nothing of it runs while nobody draws panels. Otherwise they are laid out in
// every frame, also without a window, so scripts and tests can work them.
#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/maths.h"

namespace engine {

struct Panels {
  static void Draw();  // what this frame has laid out
  static void Stop();

  // For scripts. Places are the panels' own: screen points from the top left.
  struct Text {
    std::string text;
    Vec2 left{0}, right{0};  // its two ends, at half height
  };
  // A text that was seen in the last frame, the uppermost first. One that equals `text` wins over one that holds it.
  static std::optional<Text> Find(std::string_view text);
  static bool IsTyping();  // a field has the keyboard

  // What a script does in place of mouse and keyboard. It holds from the next frame on, until it is changed.
  struct Hand {
    std::optional<Vec2> pointer;
    bool isPressing = false;
    int key = 0;        // a Key that is held
    float wheel = 0;    // these two act once
    std::string typed;  // UTF-8
  };
  static Hand hand;
};

}  // namespace engine
