// Plays the program as a person would, from a text file of one step a line:
//
//   tap buttonStart              press and release
//   hold buttonLevelUp 2         press for so many seconds
//   drag hero_3 0.4,0.5 cell_22  press at the first place, move through the others, release at the last
//   scroll list -3               turn the wheel there; away from the player is positive
//   type captain                 into the field that has the focus
//   key Return                   press and release a key: Escape, Tab, Backspace, Left, F1, A ...
//   wait 1.5                     seconds of game time
//   wait for ViewServerList      until it is shown
//   wait until gone Loading
//   expect "Level 12"            until a shown label holds that text
//   expect "1,200" in labelGold  the same, at or below that object
//   expect LOC_PAN_MAIL_NO_MAIL  a text by its key, so that it may be worded anew; also for the steps above
//   screenshot title.png         fails when the picture is blank
//   play steps/login.txt         the steps of another file, named from this file's folder
//   quit
//
// For the developers' tools. `type`, `key` and `expect` reach their panels too.
//
//   load scene playground
//   press "Restart"              a button, check box or entry of a panel, by the text that it shows
//   fill "Hero Id" 105           the field or slider at the left of that label
//   choose "Mode" "BlastTestMode"  from the list that drops down there
//   point at 0.5,0.5             move the mouse
//   click right 0.5,0.5          and `drag right`, with the other button
//   key down "Left Ctrl"         until `key up "Left Ctrl"`
//
// A place is the name or path of an object (the uppermost that is shown; a widget, or something in the world that has
// a collider), a "text" that a label shows, or x,y in shares of the screen from its lower left corner. A step waits
// until its first place can be touched.
//
// A step that waits gives up after 30 seconds; a step that fails ends the program. `#` begins a comment.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace engine {

class Script : public Component {
 public:
  // Throws when the file is missing or a step is unknown. The script lives across scenes.
  static Script& Play(const std::string& file);
  static Script& PlayText(const std::string& text, const std::string& name);

  // The words of a step that stand where its form (see Teach) has words in capitals.
  using Values = std::vector<std::string>;
  // Adds a step that the engine cannot know, for instance "skip NUMBER hours". In a form, NUMBER stands for a number,
  // another word in capitals for any word or quoted text, and one that ends in "..." for the rest of the line.
  static void Teach(std::string form, std::function<Routine<>(Values)> run);

  // True after the last step. When a step fails, the reason is in the log.
  bool Succeeded() const { return mSucceeded; }

 private:
  struct Step {
    std::string where;  // file, line number and the line itself
    std::function<Routine<>(Values)> run;
    Values values;
  };
  static void Read(const std::string& text, const std::string& file, int depth, std::vector<Step>& steps);
  Routine<> RunSteps(std::vector<Step> steps);
  bool mSucceeded = false;
};

}  // namespace engine
