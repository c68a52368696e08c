// The view after a lost battle: what would help, the way home, and, for a level of the map, another try.
#pragma once
#include "state/levels/level_data.h"
#include "ui/view.h"

namespace battlefield {

// Returns the id of the text that tells why the level cannot be fought again now; 0 when it can.
int BattleAgainRefusal(const state::LevelData& level, std::int64_t energy);

class ViewBattleLose : public ui::View {
 public:
  PART(engine::Button, buttonBattleAgain, buttonReturn);
  PART(engine::Label, advice);

  void SetInfo(int levelId) { mLevelId = levelId; }
  void OnStart() override;

 private:
  void ShowAdvice();
  void OnTapBattleAgain();
  int mLevelId = 0;
};

}  // namespace battlefield
