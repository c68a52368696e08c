/*
 * Shows the presents for the player's level as a list with one row for each table record, and lets
 * him claim them. A row keeps just its level; whether it is ahead, claimable or taken is worked
 * out from GameData when it is filled and again after a claim. A claim thus redraws its own row
 * and leaves the rest of the list alone. Once the rows are laid out, the list scrolls to the first
 * one not yet taken.
 */
#include "features/events/pages/level_page.h"

#include "data/tables/Heroes.h"
#include "data/tables/LevelRewards.h"
#include "features/events/pages/gains.h"
#include "features/quests/quest_common.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"

namespace features {

using state::GameData;

COMPONENT(features::WidgetLevelRewardItem, engine::Component)
COMPONENT(features::WidgetPageLevelReward, engine::Component)

void WidgetLevelRewardItem::SetInfo(const data::LevelRewardsRecord& row) {
  mLevel = row.Level;
  labelLevel->text = std::to_string(mLevel);
  const bool hasHero = row.Hero != 0;
  // A hero takes the first slot, and hasHero then serves as the offset for the others: with a hero
  // Reward1 goes to items[1], without one to items[0].
  if (hasHero) items.at(0)->SetHeroInfo(row.Hero, 1, row.HeroStar, 0, data::HeroesCsvData::CharacterType(row.Hero));
  FillRewardSlots({items.begin() + hasHero, items.end()}, NamedItems({{row.Reward1, row.RewardNum1},
                                                                      {row.Reward2, row.RewardNum2},
                                                                      {row.Reward3, row.RewardNum3},
                                                                      {row.Reward4, row.RewardNum4}}));
  buttonReceive->click.Set(this, &WidgetLevelRewardItem::OnTapReceive);
  UpdateState();
}

void WidgetLevelRewardItem::UpdateState() {
  // The two flags leave exactly one of button, received mark and ahead mark visible. For a row of
  // level 10, a player of level 9 sees the ahead mark, one of level 10 the button, and after the
  // claim the received mark.
  const bool reached = GameData::Player.Level >= mLevel, taken = GameData::IsLevelupRewardReceived(mLevel);
  spriteBG->name = reached ? "ui_Event_LevelUPPanel_Green_" : "ui_Event_LevelUPPanel_Gray_";
  buttonReceive->Show(reached && !taken);
  received->SetActive(reached && taken);
  ahead->SetActive(!reached);
}

engine::Routine<> WidgetLevelRewardItem::OnTapReceive() {
  // Made before the request, because the rewards change what the player has while the answer is
  // awaited.
  const engine::Callback<> showPower = events::PowerFromNow();
  const auto answer = co_await state::Ask<state::wire::ReceiveLevelupRewards>({.level = mLevel}, mLevel);
  // On failure the row stays as it was, so the button can be tapped again.
  if (!answer) co_return;
  ViewRewardHelper::ShowReward(answer.before, answer->rewards, showPower);
  UpdateState();
}

// The list begins where the player has something to take, or to look forward to.
engine::Routine<> WidgetPageLevelReward::Build() {
  grid->Fill<WidgetLevelRewardItem>(data::LevelRewardsCsvData::Data, [](auto& row, auto& gift) { row.SetInfo(gift); });
  co_await engine::Frames(2);  // the rows have their places by then
  const auto rows = grid->Rows<WidgetLevelRewardItem>();
  const auto open = std::ranges::find_if(rows, [](const auto* row) { return !row->received->Active(); });
  // With everything taken there is no open row, and an open first row needs no scrolling; both
  // leave the list at its start.
  if (open != rows.end() && open != rows.begin()) grid->view->CentreOn((*open)->GetObject());
}

}  // namespace features
