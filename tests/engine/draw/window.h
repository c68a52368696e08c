// A window in memory, drawn by software, for tests of pictures.
#pragma once
#include <gtest/gtest.h>

#include "engine/device/window.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/scene/engine.h"

namespace engine {

class DrawTest : public testing::Test {
 protected:
  static constexpr int Width = 320, Height = 240;

  void SetUp() override {
    ASSERT_TRUE(Window::Open({.title = "test", .width = Width, .height = Height, .headless = true}));
    Renderer::Start();
  }
  void TearDown() override {
    Engine::Reset();
    Renderer::drawInterface.Clear();
    Renderer::drawPanels.Clear();
    Renderer::SetPixelsPerUnit(1);
    Renderer::Stop();
    Window::Close();
    Window::Resize(1136, 640);  // the screen's size without a window
  }

  // A camera whose world units are pixels, with the origin in the middle.
  Camera& FlatCamera(std::string tag = "UICamera") {
    Object& object = Object::Make("camera");
    object.tag = std::move(tag);
    Camera& camera = object.Add<Camera>();
    camera.perspective = false;
    camera.halfHeight = Height / 2.0f;
    camera.nearPlane = -100;
    camera.farPlane = 100;
    camera.clear = Colour{0, 0, 0, 1};
    return camera;
  }

  // "#RRGGBB" at a place counted from the middle, y up.
  static std::string At(int x, int y) {
    const std::vector<uint8_t> pixels = Renderer::Pixels();
    const uint8_t* pixel = &pixels[size_t((Height / 2 - 1 - y) * Width + Width / 2 + x) * 4];
    return fmt::format("#{:02X}{:02X}{:02X}", pixel[0], pixel[1], pixel[2]);
  }
};

}  // namespace engine
