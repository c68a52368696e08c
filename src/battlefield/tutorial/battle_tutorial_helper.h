// Which battle and which script belong to a row of the table Tutorial. Each script names its rows in its own file:
//
//   static const bool known = BattleTutorialHelper::Provide<BattleTutorialSwapHero>({TUTORIAL_SWAP_HERO_BATTLE});
#pragma once
#include <map>

#include "battle/setup/battle_init_data.h"
#include "battlefield/tutorial/battle_tutorial.h"

namespace battlefield {

struct BattleTutorialHelper {
  // Makes the input of the tutorial's battle. Throws for an id that the table lacks. A tutorial that is no battle gets
  // no files.
  static battle::BattleInitData CreateBattleInitData(int recordId);
  // Makes the tutorial's script and calls its Init(). Returns null for an id without one.
  static std::shared_ptr<BattleTutorial> CreateTutorial(int id);
  static bool HasScript(int id) { return Makers().contains(id); }

  template <class Script>
  static bool Provide(std::initializer_list<int> ids) {
    for (const int id : ids) Makers()[id] = [] { return std::make_shared<Script>(); };
    return true;
  }
  static std::map<int, std::function<std::shared_ptr<BattleTutorial>()>>& Makers();
};

}  // namespace battlefield
