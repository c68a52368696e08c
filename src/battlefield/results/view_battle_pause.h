// The pause view. It stops the battle and its music while it is open, and offers to quit where that is allowed.
#pragma once
#include "battle/setup/start_by_home_data.h"
#include "ui/view.h"

namespace battlefield {

enum class WayOut { None, Quit, Surrender };
// `newestLevel` is the furthest one on the player's map; 0 without a login.
WayOut WayOutOf(battle::ELevelType type, int newestLevel);

class ViewBattlePause : public ui::View {
 public:
  PART(engine::Button, btnQuit, btnSurrender);

  void OnCreate() override;
  void OnStart() override;
  void OnClose() override;

 private:
  void OnClickQuitButton();
};

}  // namespace battlefield
