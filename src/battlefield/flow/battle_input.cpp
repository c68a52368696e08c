// Touches on the field during the fight. A tap on one of the player's heroes orders his skill; a touch that moves is no
// tap.
#include "battlefield/flow/battle_manager.h"
#include "ui/input/map_input_handler.h"

namespace battlefield {
namespace {

using ui::EInputOperatorHandlerKind;
using ui::PlayerInputHandler;

void TapFieldOfBattle(engine::Vec2 screenPos) {
  if (BattleManager* manager = BattleManager::Find()) manager->TapField(screenPos);
}

class BattleInputOperatorHandler : public ui::MapInputHandler {
  void OnClick(int, engine::Vec2 screenPos, int) override { TapFieldOfBattle(screenPos); }
};

// The camera stays where the tutorial has put it, but still eases back into its limits.
class BattleTutorialInputOperatorHandler : public ui::IInputOperatorHandler {
 public:
  BattleTutorialInputOperatorHandler() { _currentOperator = std::make_unique<ui::BattleEmptyOperator>(); }
  void OnClick(int, engine::Vec2 screenPos, int) override { TapFieldOfBattle(screenPos); }
  void Update() override { _currentOperator->Update(); }
};

[[maybe_unused]] const bool fightInputKnown =
    PlayerInputHandler::Provide<BattleInputOperatorHandler>(EInputOperatorHandlerKind::Battle) &&
    PlayerInputHandler::Provide<BattleTutorialInputOperatorHandler>(EInputOperatorHandlerKind::TutorialBattle);

}  // namespace
}  // namespace battlefield
