/*
 * Draws the mark of a place and the bar with the player's own standing. The bar takes rank and
 * power from its caller and reads the rest from the game data, so it must be filled again when
 * those change.
 */
#include "features/arena/panes/own_card.h"

#include "features/arena/main/arena_battles.h"
#include "features/arena/main/arena_popups.h"
#include "features/arena/main/arena_rules.h"
#include "state/arena/arena_data.h"
#include "state/arena/arena_pay.h"
#include "ui/items/icons.h"

namespace features {

using state::GameData;

COMPONENT(features::WidgetArenaPlace, engine::Component)
COMPONENT(features::WidgetArenaPlayer, engine::Component, (), (OnTapSetDefend))

void WidgetArenaPlace::SetInfo(std::int64_t rank) {
  // Rank 2 gets its icon and no number. Ranks 0 and 4 clear the icon and show the text of
  // PlaceText.
  const bool medal = rank >= 1 && rank <= 3;
  spriteMedal->name = medal ? ui::UIHelper::GetRankIcon(int(rank)) : "";
  labelRank->text = arena_rules::PlaceText(rank);
  labelRank->Show(!medal);
}

void WidgetArenaPlayer::SetInfo(WidgetArenaDetailTeam& detailTeam, int rank, int playerPower) {
  place->SetInfo(rank);
  ShowHeadWithHero(*heroSlot, Summaries(GameData::GetHeroes()), GameData::GetPlayerHead(), GameData::GetPlayerFrame());
  labelName->text = GameData::Player.Name;
  labelLevel->text = PlayerLevelText(GameData::Player.Level);
  labelHonorPoint->text = std::to_string(GameData::GetArenaData().Point);
  labelPower->text = std::to_string(playerPower);
  power->SetActive(playerPower != 0);
  const auto reward = state::arena_pay::OfDay(rank);
  // The labels follow the order of the day's rewards. There must not be more labels than rewards,
  // or `at` throws.
  for (size_t i = 0; i < dailyRewards.size(); ++i)
    dailyRewards[i]->text = rank == 0 ? "---" : std::to_string(reward.at(i).count);
  buttonSetDefend->click.Set(this, &WidgetArenaPlayer::OnTapSetDefend);
  // The defenders are read at the tap, so a line-up changed after SetInfo is the one shown.
  buttonPreview->click.Set(&detailTeam, [&detailTeam] { detailTeam.SetInfo(GameData::GetArenaData().DefenderHeroes); });
}

void WidgetArenaPlayer::OnTapSetDefend() { arena::SetDefence(); }

}  // namespace features
