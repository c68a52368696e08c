// Celebrates a rise of the player's total fight power: rolls the number up, then closes by itself. If the power rises
// again meanwhile, the open popup shows that, too.
#pragma once
#include "ui/view.h"

namespace features {

class ViewFightPower : public ui::View {
 public:
  PART(engine::Label, labelPowerValue, labelAddPowerValue);

  // Does nothing if the power has not risen; `closed` then never runs.
  static void Show(int oldPower, int newPower, engine::Callback<> closed = {});

  void SetInfo(int oldPower, int newPower);
  void OnStart() override;
  void OnClose() override;

 private:
  engine::Routine<> WaitForPlay(int oldPower, int newPower);
  engine::Routine<> WaitClose();
  void Play(int oldPower, int newPower);

  engine::PartRef<engine::PlayTween> mPanelTween;
  engine::Tween mTotalPowerTween;
  engine::RoutineRef mWait;  // waits before the first rise is rolled up
};

}  // namespace features
