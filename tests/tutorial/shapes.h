// Gives the window another shape before each touch of a robot, so that a hand or box which stays behind is noticed.
#pragma once
#include "engine/device/window.h"

namespace tutorial {

class Shapes {
 public:
  ~Shapes() { Take(0); }
  void Next() { Take(++mTaken % std::size(All)); }

 private:
  static constexpr int All[][2] = {{1136, 640}, {960, 720}, {1600, 720}};
  static void Take(size_t shape) { engine::Window::Resize(All[shape][0], All[shape][1]); }
  size_t mTaken = 0;
};

}  // namespace tutorial
