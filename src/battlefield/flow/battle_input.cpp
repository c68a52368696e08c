// Touches on the field during the fight. A tap on one of the player's heroes orders his skill; a touch that moves is no
// tap.
#include "battle/core/battle_data.h"
#include "battle/core/battle_object_manager.h"
#include "battle/run/skill_time.h"
#include "battle/units/hero.h"
#include "battlefield/flow/battle_manager.h"
#include "battlefield/stage.h"
#include "engine/device/input.h"
#include "engine/draw/camera.h"
#include "engine/run/script.h"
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

// Returns the screen point where a tap makes one of the player's heroes cast now, if there is one.
std::optional<engine::Vec2> PlaceOfReadyHero() {
  constexpr float ChestHeight = 2;
  if (battle::BattleData::BattleState != battle::EBattleState::Battle) return {};
  if (!PlayerInputHandler::Instance().isActive) return {};
  for (const battle::Hero* hero : battle::BattleObjectManager::FindHero(battle::Side::Player)) {
    const engine::Vec3 chest{hero->MapPos().X.ToFloat(), ChestHeight, hero->MapPos().Y.ToFloat()};
    const engine::Vec2 place = engine::Camera::Main()->WorldToScreen(chest);
    if (Stage::GetClickHero(place)) return place;
  }
  return {};
}

engine::Routine<> CastByTapStep(engine::Script::Values) {
  const auto isOver = [] { return battle::BattleRun::Outcome() != battle::EBattleOutcome::None; };
  co_await engine::Until([&] { return isOver() || PlaceOfReadyHero(); });
  if (isOver()) throw std::runtime_error("The battle was decided before a hero was ready");
  engine::Input::Tap(*PlaceOfReadyHero());
  co_await engine::Seconds(0.2f);
  if (!battle::SkillTime::IsRunning()) throw std::runtime_error("The tap has cast nothing");
}

// Heroes move, and which of them is ready depends on the seed: a script cannot name the place itself.
[[maybe_unused]] const bool scriptsCast = [] {
  engine::Script::Teach("cast by tap", CastByTapStep);
  return true;
}();

[[maybe_unused]] const bool fightInputKnown =
    PlayerInputHandler::Provide<BattleInputOperatorHandler>(EInputOperatorHandlerKind::Battle) &&
    PlayerInputHandler::Provide<BattleTutorialInputOperatorHandler>(EInputOperatorHandlerKind::TutorialBattle);

}  // namespace
}  // namespace battlefield
