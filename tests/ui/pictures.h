// Pictures of what a person would see, drawn without a window into the folder for temporary files.
// PICTURE_SIZE=1600x720 in the environment gives the window another size.
#pragma once
#include <cstdio>

#include "engine/device/window.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "tests/ui/fixture.h"

namespace ui {

class PictureTest : public UiTest {
 protected:
  PictureTest() {
    engine::WindowOptions options = {.headless = true};
    if (const char* size = std::getenv("PICTURE_SIZE")) std::sscanf(size, "%dx%d", &options.width, &options.height);
    opened = engine::Window::Open(options);
    if (opened) engine::Renderer::Start();
  }
  ~PictureTest() override {
    engine::Engine::Reset();
    engine::Renderer::Stop();
    if (opened) engine::Window::Close();
  }
  void SetUp() override { ASSERT_TRUE(opened); }

  // Some frames later, when all tweens have ended.
  static void Save(const std::string& name) {
    for (int i = 0; i < 3; ++i) Step(0.3f);
    EXPECT_TRUE(engine::Renderer::Screenshot(testing::TempDir() + "ui_" + name + ".png")) << name;
  }

 private:
  bool opened;
};

}  // namespace ui
