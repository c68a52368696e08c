// Keeps the bars of heroes who stand together side by side, so that each badge can be seen and tapped, and those of
// bosses, so that the names of their skills can be read. The bars keep their order, and glide to their places. It
// stands in Battle/BattleMap.
#pragma once
#include <vector>

#include "engine/draw/camera.h"
#include "engine/scene/singleton.h"

namespace battle {
class Hero;
}

namespace battlefield {

class HealthBar;

class HeroMarks : public engine::SceneSingleton<HeroMarks> {
 public:
  // `extent` is what the bar covers, in its own space. Only bars with the same one make room for each other.
  void Add(HealthBar& bar, engine::Rect extent);
  // Returns the player's hero whose badge is seen at a screen point, or null. A badge that shines counts as large as a
  // finger.
  battle::Hero* HeroAt(engine::Vec2 screenPos) const;

  void LateUpdate() override;  // before that of the bars, which are made later

 private:
  // Lengths are those of the picture at a distance of 1 from the camera.
  struct Mark {
    engine::Ref<HealthBar> bar;
    engine::Rect extent;
    engine::Vec2 middle{0}, size{0};  // where the bar belongs
    float x = 0;                      // where its middle shall be
    float aside = 0;                  // how far it is from where it belongs
  };
  void KeepOrder();
  void MakeRoom();

  std::vector<Mark> mMarks;  // from left to right
};

}  // namespace battlefield
