// Plays the program as a person would, from a text file of one step a line:
//
//   tap buttonStart            press the uppermost shown object of that name (or path), once it can be touched
//   type captain               into the field that has the focus
//   wait 1.5                   seconds of game time
//   wait for ViewServerList    until an object of that name is shown
//   wait until gone Loading
//   screenshot title.png       fails when the picture is blank
//   quit
//
// A step that waits gives up after 30 seconds; a step that fails ends the program. `#` begins a comment.
#pragma once
#include <string>

#include "engine/scene/component.h"

namespace engine {

class Script : public Component {
 public:
  // Throws when the file is missing or a step is unknown. The script lives across scenes.
  static Script& Play(const std::string& file);
  static Script& PlayText(const std::string& text, const std::string& name);

  // The last step is done. After a failed one the reason is in the log.
  bool Succeeded() const { return mSucceeded; }
  Handlers<> finished;

 private:
  struct Step {
    int line;
    std::string verb, argument;
  };
  Routine<> Run(std::vector<Step> steps, std::string name);
  Routine<> Do(Step step);
  bool mSucceeded = false;
};

}  // namespace engine
