// Pictures of what a person would see, drawn without a window into the folder for temporary files.
#pragma once
#include "engine/device/window.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "tests/ui/fixture.h"

namespace ui {

class PictureTest : public UiTest {
 protected:
  PictureTest() {
    opened = engine::Window::Open({.headless = true});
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
