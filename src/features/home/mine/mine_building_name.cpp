/*
 * Redraws the mine's sign every 0.2 seconds from the shared mine data and plays the gold
 * animations. UpdateUI also ends a shift that has run out by writing MINEOVER into that data,
 * which HomeHUD::OnTapMine then reads. A harvest comes back through mineHarvested to
 * PlayRewardAnim.
 */
#include "features/home/mine/mine_building_name.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "engine/base/clock.h"
#include "features/home/hud/home_hud.h"
#include "features/home/mine/mine_rules.h"
#include "state/game_data.h"
#include "state/heroes/fight_power.h"

namespace features {

using state::GameData;
using namespace data::ERId;

COMPONENT(features::MineBuildingName, engine::Component)

void MineBuildingName::Started() {
  if (HomeHUD* hud = HomeHUD::Find()) {
    hud->mineHarvested.Add(this, &MineBuildingName::PlayRewardAnim);
    for (const auto& bubble : {spriteBubble1, spriteBubble2}) bubble->click.Set(hud, &HomeHUD::OnTapMine);
  }
  UpdateUI();
  Every(0.2f, 0.2f, {this, &MineBuildingName::UpdateUI});
}

void MineBuildingName::UpdateUI() {
  using enum state::GoldMineState;
  using namespace std::chrono_literals;
  state::MineData& mine = GameData::GetMineData();
  const core::DateTime now = core::TimeClock::Now();
  // Must precede the lines below, so that the same pass already shows the finished shift's bubble.
  if (mine.MineState == MINEING && mine.ExploredEndTime() <= now) mine.MineState = MINEOVER;

  const bool idle = mine.MineState == NOTMINE, working = mine.MineState == MINEING;
  const bool unlocked = GameData::IsGoldMineExploreUnlocked();
  // At 200 idle seconds the plate is up and small gains float. From 300 the bubble replaces the
  // plate, while gains go on floating until two hours.
  const bool gathered = idle && now - mine.ExploredBeginTime >= 300s;
  const int idleText = unlocked ? LOC_GOLD_MINE_HUD_2 : LOC_PAN_MINE_CLICK_INTO_MINE;
  plate->SetActive(!gathered);
  labelExploreDesc->text = data::Loc::Str(idle ? idleText : working ? LOC_GOLD_MINE_HUD_3 : LOC_GOLD_MINE_HUD_1);
  labelExploreLeftTime->Show(working);
  if (working) labelExploreLeftTime->text = MineTimeLeft(mine);
  spriteBubble1->Show(gathered);
  spriteBubble2->Show(mine.MineState == MINEOVER);
  redPoint->SetActive(idle && unlocked);
  if (idle && now - mine.ExploredBeginTime < 2h) ShowGetGold();
}

void MineBuildingName::ShowGetGold() {
  // UpdateUI calls this far more often than it may play, so a gain waits until more than 3 seconds
  // after the last. A hidden sign returns before the time is noted.
  if (engine::Time::now - mLastShowGetGoldTime <= 3 || !GetObject().Active()) return;
  mLastShowGetGoldTime = engine::Time::now;
  labelGetGold->text = fmt::format("+{}", state::MineFloatingGain(state::FightPowerHelper::CalculateTotalFightPower()));
  tweenGetGold->Play();
}

void MineBuildingName::PlayRewardAnim(int gold) {
  mLastShowGetGoldTime = engine::Time::now;  // no small gain floats through it
  UpdateUI();
  labelGoldNum->text = std::to_string(gold);
  tweenReward->Play();
}

}  // namespace features
