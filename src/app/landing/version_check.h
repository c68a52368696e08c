// May this version of the game still play?
#pragma once
#include "ui/view.h"

namespace app {

// Ends when the gateway lets this version in. An old one gets no further than the box that leads to the new one.
engine::Routine<> LandingCheckUpgradePharse();

// Says which version there is and opens its address. Nothing closes it.
class UpgradeMessageBox : public ui::View {
 public:
  PART(engine::Label, lineMsg1, lineMsg2, lineMsg3);
  PART(engine::Button, buttonOk);

  void SetInfo(const std::string& line1, const std::string& line2, const std::string& line3, const std::string& url);
};

}  // namespace app
