#include "battlefield/ground/battle_ground.h"

#include <algorithm>

#include "engine/scene/templates.h"

namespace battlefield {

COMPONENT(battlefield::BattleGround, engine::Component)

int BattleGround::NumberFor(const battle::StartByHomeData& start) {
  constexpr int Hills = 2, Quarry = 8, Orchard = 10, Prairie = 11, Locks = 12;
  using Type = battle::ELevelType;
  switch (start.LevelType()) {
    case Type::Story:
      return std::clamp(start.LevelId % 10000 / 100, 1, Count);
    case Type::Troops:
      return Hills;
    case Type::Corps:
      return Prairie;
    case Type::Crusade:  // a long march, through one land after the other
      return 1 + std::max(start.CrusadeChallengeId, 0) % Count;
    case Type::Arena:
    case Type::ArenaDefender:
      return Orchard;
    case Type::GuildTower:
      return Quarry;
    case Type::GuildArena:
    case Type::GuildArenaDefender:
      return Locks;
    case Type::None:
      break;
  }
  return Evening;
}

std::string BattleGround::TemplateOf(int number) {
  if (number == Evening) return "World/BattlefieldEvening";
  return "World/Battlefield" + (number == 1 ? "" : std::to_string(number));
}

void BattleGround::Created() { engine::Templates::Make(TemplateOf(NumberFor(battle::startByHomeData)), &GetObject()); }

}  // namespace battlefield
