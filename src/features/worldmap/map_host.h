// What the world map tells whoever has opened it: the home base's HUD installs itself here. The default does nothing.
#pragma once
#include <memory>
#include <string_view>

namespace features {

class MapHost {
 public:
  virtual ~MapHost() = default;
  virtual bool HasTutorial() { return false; }  // one is showing
  virtual void ShowTutorial(std::string_view /*className*/) {}
  virtual void ShowMapTutorial() {}  // a page has come to rest
  virtual void TryCheckTravelShop() {}
  virtual void CheckHintsAfterRushComplete() {}

  static inline std::unique_ptr<MapHost> instance = std::make_unique<MapHost>();
};

}  // namespace features
