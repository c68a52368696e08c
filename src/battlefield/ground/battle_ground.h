// The landscape and the light that a battle is fought in. It makes them below its own object when the scene is built,
// for the battle that startByHomeData names.
#pragma once
#include "battle/setup/start_by_home_data.h"
#include "engine/scene/type.h"

namespace battlefield {

class BattleGround : public engine::Component {
 public:
  static constexpr int Count = 13;

  // A story level lies in its chapter's ground, and each kind of challenge has its place. From 1 to Count.
  static int NumberFor(const battle::StartByHomeData& start);
  static std::string TemplateOf(int number);

  void Created() override;
};

}  // namespace battlefield
