#include "features/home/buildings/arena_podium.h"

#include "data/tables/Heroes.h"
#include "engine/base/log.h"
#include "engine/draw/text.h"
#include "engine/scene/templates.h"
#include "engine/scene/type.h"
#include "features/home/buildings/scene_marker.h"
#include "features/home/hud/home_hud.h"
#include "state/arena/arena_top_rank.h"
#include "state/game_data.h"
#include "ui/items/icons.h"

namespace features {

using state::GameData;

COMPONENT(features::BuildingArenaTopRank, features::Building)

void BuildingArenaTopRank::UpdateHero() {
  constexpr float PlateStep = 28;  // interface units: the places are too close for names side by side
  for (const auto& plate : std::exchange(mPlates, {}))
    if (plate) plate->DestroyNow();
  const auto& players = GameData::GetArenaTopRankData().HeroesData;
  int rank = 0;
  for (engine::Object* place : {first.Get(), second.Get(), third.Get()}) {
    place->DestroyChildrenNow();
    if (++rank > int(players.size())) continue;
    const auto& player = *players[rank - 1];
    const int hero = player.bestHero ? int(player.bestHero->id) : 0;
    const auto& heroes = data::HeroesCsvData::Data;
    const bool known = std::ranges::any_of(heroes, [&](const auto& row) { return row.first == hero; });
    if (!known || !engine::Templates::TryMake("Heroes/Model/" + data::HeroesCsvData::Prefab3d(hero), place)) {
      engine::Log::Warning("The podium cannot show the hero {}", hero);
      continue;
    }
    place->Children().back()->SetScale(1.2f);
    engine::Object& plate = engine::Templates::Make("View/Home/PodiumName", HomeHUD::Instance().sceneHUDRoot.Get());
    plate.Find("plate")->SetPosition({0, PlateStep * float(3 - rank), 0});
    plate.Find("badge")->Get<engine::Sprite>()->name = ui::UIHelper::GetRankIcon(rank);
    plate.GetBelow<engine::Label>()->text = engine::Text::Escape(std::string(player.name));
    auto& marker = plate.Add<SceneMarker>();
    marker.target = first;
    marker.offset = {0, 5, 0};
    mPlates.push_back(&plate);
  }
}

}  // namespace features
