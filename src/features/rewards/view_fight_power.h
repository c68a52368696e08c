// Celebrates a rise of the player's total might: rolls it up, then closes by itself. A rise that follows meanwhile goes
// on in the same popup.
#pragma once
#include "ui/view.h"

namespace features {

class ViewFightPower : public ui::View {
 public:
  PART(engine::Label, labelPowerValue, labelAddPowerValue);

  // Nothing, and no `closed`, when it has not risen.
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
  engine::RoutineRef mWait;  // of the first rise
};

}  // namespace features
