// What screens ask of the story and the tutorials above. They install themselves here when the program starts; without
// them there is nothing to tell, and every screen goes straight on.
#pragma once
#include <memory>
#include <string_view>

#include "engine/base/event.h"
#include "engine/scene/object.h"

namespace ui {

class GuidePort {
 public:
  virtual ~GuidePort() = default;

  virtual bool HasTutorial(int /*id*/) { return false; }
  // Makes the overlay of a home tutorial, which begins on the message "Show". Null: there is no such class.
  virtual engine::Object* MakeTutorial(std::string_view /*className*/) { return nullptr; }
  virtual bool IsTutorialShowing() { return false; }
  virtual bool IsDialogShowing() { return false; }

  // A row of the table Dialog. It stays on the screen after `finished`, until it is stopped.
  struct Dialog {
    int id = 0;
    bool tellServer = true;  // reports to the server that the player has seen the dialogue
    bool startBlack = false;
    // Runs before `finished` if the server gives a hero for the dialogue. `pennants` above 0: the player had him
    // already and gets so many pennants.
    engine::Callback<int /*hero*/, int /*pennants*/> heroJoined;
  };
  virtual bool HasDialog(int /*id*/) { return false; }
  virtual void PlayDialog(Dialog /*dialog*/, engine::Callback<> finished) { finished(); }
  virtual void StopDialog() {}

  virtual void DropTutorial() {}  // takes the overlay away unfinished: a call on which it depends has failed

  static inline std::unique_ptr<GuidePort> instance = std::make_unique<GuidePort>();
};

}  // namespace ui
