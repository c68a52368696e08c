#pragma once
#include "engine/device/window.h"

namespace battlefield {

// A screen of that size, in memory, on which nothing is drawn. Later tests get back the usual size.
class Screen {
 public:
  Screen(int width, int height) {
    EXPECT_TRUE(engine::Window::Open({.width = width, .height = height, .headless = true}));
  }
  Screen(const Screen&) = delete;
  ~Screen() {
    engine::Window::Close();
    engine::Window::Open({.headless = true});
    engine::Window::Close();
  }
};

}  // namespace battlefield
