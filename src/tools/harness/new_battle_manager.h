// A battle without its controller, interface or outcome: ./play --scene battle_loop. It logs how long each module takes
// to set up, and then steps the bare loop of battle/driver.
#pragma once
#include <memory>
#include <string>

#include "engine/scene/type.h"

namespace battle {
class Battle;
}

namespace tools {

class NewBattleManager : public engine::Component {
 public:
  std::string FIELD(BattleMapFile), FIELD(PlayerDataFile);  // paths of resources

  NewBattleManager();
  ~NewBattleManager() override;  // ends the simulation, after the views of its scene have gone

  void Started() override;
  void FixedUpdate() override;

 private:
  void InitBattleMap();
  void StartFight();

  std::unique_ptr<battle::Battle> mBattle;
};

}  // namespace tools
