/*
 * Teaches the console a command that shows the battle guide with its drag path for the word
 * "battle", and otherwise a dialog with a tap on the object of the given name.
 */
#include "engine/run/script.h"
#include "tutorial/overlay/battle_guide.h"
#include "tutorial/overlay/preparation_path.h"
using namespace tutorial;
static engine::Routine<> Probe(engine::Script::Values v) {
  if (v[0] == "battle") {
    auto& g = TutorialBattleGuide::Make();
    g.fullscreenButton->Show(true);
    g.ShowDialog(12);
    BattleTutorialPreparationPath::Make().InitDragPath(*g.hand, {130, 64});
  } else {
    auto& o = Tutorial::Make();
    o.ShowDialog(181);
    o.Run(o.Tap(*engine::Scenes::Find(v[0]), {100, 100}));
  }
  co_return;
}
static const bool probed = (engine::Script::Teach("probe WHAT", Probe), true);
