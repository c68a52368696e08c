#include "battlefield/ground/battle_ground.h"

#include <algorithm>

#include "data/tables/MapLevel.h"
#include "engine/draw/light.h"
#include "engine/draw/mesh.h"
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

static bool IsNight(const battle::StartByHomeData& start) {
  return start.LevelType() == battle::ELevelType::Story && data::MapLevelCsvData::EliteLevel(start.LevelId);
}

// The land is painted in the light of its day, so its colours are dimmed. Figures are lit anew in each frame, and stay
// brighter: both sides must be told apart.
static void DimForNight(engine::Object& ground) {
  constexpr engine::Colour OverLand{0.47f, 0.54f, 0.76f, 1}, OverFigures{0.82f, 0.87f, 1, 1};
  for (engine::Mesh* mesh : ground.AllBelow<engine::Mesh>())
    mesh->material.SetColour(mesh->material.GetColour() * OverLand);
  engine::Light& light = engine::Light::Current();
  light.haze = light.haze * OverLand;
  for (engine::Colour* part : {&light.sun, &light.sky, &light.ground}) *part = *part * OverFigures;
}

void BattleGround::Created() {
  const battle::StartByHomeData& start = battle::startByHomeData;
  engine::Object& ground = engine::Templates::Make(TemplateOf(NumberFor(start)), &GetObject());
  if (IsNight(start)) DimForNight(ground);
}

}  // namespace battlefield
