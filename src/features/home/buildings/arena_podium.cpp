/*
 * Puts the arena's top three on their places and shows their names in turn. UpdateHero rebuilds
 * figures and name plates from the current ranking and restarts the timer, which then calls
 * ShowNextName; the two share mPlates and mTurn.
 */
#include "features/home/buildings/arena_podium.h"

#include "engine/draw/text.h"
#include "engine/scene/templates.h"
#include "engine/scene/type.h"
#include "features/home/actors/guest_figure.h"
#include "features/home/buildings/scene_marker.h"
#include "features/home/hud/home_hud.h"
#include "proto/player.sproto.h"
#include "state/arena/arena_top_rank.h"
#include "state/game_data.h"
#include "ui/items/icons.h"

namespace features {

using state::GameData;

COMPONENT(features::BuildingArenaTopRank, features::Building)

void BuildingArenaTopRank::UpdateHero() {
  constexpr float NameSeconds = 3;
  for (const auto& plate : std::exchange(mPlates, {}))
    if (plate) plate->DestroyNow();
  const auto& players = GameData::GetArenaTopRankData().HeroesData;
  int rank = 0;
  for (engine::Object* place : {first.Get(), second.Get(), third.Get()}) {
    place->DestroyChildrenNow();
    // The rank rises even for a place that stays empty, so each place keeps its own rank. The
    // place was cleared before, so no old figure remains there.
    if (++rank > int(players.size())) continue;
    const auto& player = *players[rank - 1];
    const engine::Model* figure = MakeGuestFigure(player.bestHero.get(), *place);
    if (!figure) continue;
    engine::Object& plate = engine::Templates::Make("View/Home/PodiumName", HomeHUD::Instance().sceneHUDRoot.Get());
    plate.Find("badge")->Get<engine::Sprite>()->name = ui::UIHelper::GetRankIcon(rank);
    plate.GetBelow<engine::Label>()->text = engine::Text::Escape(std::string(player.name));
    auto& marker = plate.Add<SceneMarker>();
    marker.target = place;
    marker.offset = {0, figure->Height() + 1, 0};
    marker.isSign = true;
    mPlates.push_back(&plate);
  }
  mTurn = 0;
  ShowNextName();
  // Without this, each update would add another timer and the names would change too fast.
  CancelCalls();
  Every(NameSeconds, NameSeconds, {this, &BuildingArenaTopRank::ShowNextName});
}

void BuildingArenaTopRank::ShowNextName() {
  for (size_t i = 0; i < mPlates.size(); ++i) {
    // With three plates, turn 4 shows the plate at index 1. With none the loop does not run, so
    // there is no division by zero.
    mPlates[i]->SetActive(i == mTurn % mPlates.size());
    if (mPlates[i]->ActiveSelf()) engine::PlayTweens(*mPlates[i], 100);
  }
  ++mTurn;
}

}  // namespace features
