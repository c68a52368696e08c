// The shader programs behind Material::shader, and the values of the scene that all of them get.
#pragma once
#include "engine/draw/gl.h"
#include "engine/draw/material.h"

namespace engine {

struct Shaders {
  // What the running camera sees: set once before its things are drawn.
  struct View {
    Mat4 viewProjection{1};
    Vec3 eye{0}, forward{0, 0, 1};
    Vec3 towardsSun{0, 1, 0};  // in the world
    bool haze = false;
  };
  static void SetView(const View& view);

  static void UseFlat(const Material* material);  // corners of a canvas; null: plain
  static void UseMesh(const Material& material, const Mat4& world);
  enum class Figures { Solid, Fading, Outline };
  static void UseFigures(Figures kind);

  // All of them, so that no frame waits for one.
  static void Build();
  static void Free();
};

}  // namespace engine
