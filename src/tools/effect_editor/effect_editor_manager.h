// Shows the records of the Effects table without a battle: `./play --scene effect_editor`. One effect is selected, and
// a click, a drag with the right button, a step through the list or the auto play plays it. The selection and the speed
// are kept from one run to the next.
#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "core/fvector.h"
#include "engine/scene/singleton.h"
#include "engine/scene/type.h"
#include "ui/input/drag_play_effect.h"

namespace ui {
BOOST_DESCRIBE_ENUM(EDragPlayEffectKind, Distance, Time)
}

namespace tools {

class EffectEditorManager : public engine::SceneSingleton<EffectEditorManager> {
 public:
  static constexpr float SlowestSpeed = 0.1f, FastestSpeed = 2;

  int FIELD(selIndex, 0);  // into effectsRidList
  bool FIELD(autoPlay, false);
  float FIELD(autoPlayRate, 1);       // effects per second of game time, also for a drag by time; 0 or less: none
  float FIELD(dragPlayDistance, 10);  // map units
  ui::EDragPlayEffectKind FIELD(dragPlayKind, ui::EDragPlayEffectKind::Distance);
  float FIELD(timeScale, 1);    // of the whole game clock
  core::FVector2 lastClickPos;  // steps and the auto play scatter their effects around it
  std::vector<int> effectsRidList;

  int SelectedRid() const { return effectsRidList.at(selIndex); }
  void SelectNext(int steps);          // wraps around, and plays the new one
  void PlayAt(core::FVector2 mapPos);  // during a pause the effect waits at its start
  bool IsPause() const { return mIsPause; }
  void SetPause(bool paused);
  void TestAll();  // plays every record once, and logs those that fail

  static std::filesystem::path HistoryFile();

  void Started() override;
  void Update() override;
  void FixedUpdate() override;
  void Destroyed() override;

 private:
  void Restore();
  // effect_editor_panel.cpp
  void DrawPanel();
  void DrawControls();
  void DrawList();

  float mAutoPlayTimer = 0;  // seconds to the next play
  bool mIsPause = false;
  bool mIsDrawGUI = true;
  std::string mFilter;    // of the list's names
  int mListedIndex = -1;  // the row that the list has last scrolled to
};

std::string EffectInfoOf(int rid);  // the values of its record, one a line

}  // namespace tools
