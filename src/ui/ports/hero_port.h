// What this room asks of the hero screens above. They install themselves here when the program starts.
#pragma once
#include <functional>
#include <memory>

#include "engine/scene/object.h"

namespace ui {

class HeroPort {
 public:
  virtual ~HeroPort() = default;
  // The tooltip of a hero beside the slot that shows him.
  virtual void ShowToolTip(engine::Object& /*slot*/, int /*hero*/, int /*level*/, int /*character*/) {}
  virtual void ShowInfo(int /*hero*/) {}  // opens the hero's information popup
  // The popup of a hero who joins. `pennants` above 0: the player had him already and gets so many pennants instead.
  // Runs `closed` once.
  virtual void ShowNewHero(int /*hero*/, int /*pennants*/, std::function<void()> closed) { closed(); }

  static inline std::unique_ptr<HeroPort> instance = std::make_unique<HeroPort>();
};

}  // namespace ui
