// The landscape and the light of a battle. The component makes them below its own object when the scene is built, for
// the battle that startByHomeData names.
#pragma once
#include "battle/setup/start_by_home_data.h"
#include "engine/scene/type.h"

namespace battlefield {

class BattleGround : public engine::Component {
 public:
  static constexpr int Count = 13;
  static constexpr int Evening = 0;  // the prologue's: the first chapter's at sunset

  // Returns the number of a battle's ground: a story level has its chapter's, from 1 to Count, and each other kind of
  // battle its own.
  static int NumberFor(const battle::StartByHomeData& start);
  static std::string TemplateOf(int number);

  void Created() override;
};

}  // namespace battlefield
