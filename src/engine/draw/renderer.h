// Draws a frame: cameras by their order with what their layers hold, the interface, and developer panels on top.
// Needs the window's GL context; without one (tests of logic) nothing is drawn and every question still works.
#pragma once
#include <string>

#include "engine/base/event.h"
#include "engine/draw/visible.h"
#include "engine/scene/object.h"

namespace engine {

struct Renderer {
  // Draws in every frame from now on (Engine::draw). Once, after the window was opened.
  static void Start();
  static void Stop();  // frees everything of GL; before the window closes
  // False: only Pixels() and Screenshot() draw. Drawing by software is nearly all that a headless frame costs.
  static inline bool everyFrame = true;

  // Widgets are drawn sharp at so many pixels in an interface unit: the interface's root sets it when the screen
  // changes its size.
  static float PixelsPerUnit();
  static void SetPixelsPerUnit(float pixels);

  // Raised in each frame: the widgets add their drawings to the canvas, in the interface's world units.
  static inline Event<Canvas&> drawInterface;
  // Tells where figures, particles and world sprites on an object belong among the widgets. Unless it is set, their
  // sorting order decides.
  static inline std::function<InterfacePlace(const Object& object)> interfacePlace;
  // Developer panels call Dear ImGui here.
  static inline Event<> drawPanels;

  static void DrawFrame();

  // Draws the picture anew and reads it: rows of red, green, blue, alpha, the top row first.
  static std::vector<uint8_t> Pixels();
  static Vec2 Size();  // of the picture, in pixels
  // What a camera has drawn into its target, in the same order.
  static std::vector<uint8_t> PixelsOf(Texture& target);
  // As a PNG. False when it cannot be written.
  static bool Screenshot(const std::string& file);

  static inline int drawCalls = 0, triangles = 0;  // of the last frame
};

}  // namespace engine
