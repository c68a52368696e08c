#include "features/guild/tower/tower_widgets.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/TeamTournamen.h"
#include "proto/guild_team.sproto.h"
#include "state/game_data.h"
#include "state/guild/guild_team_data.h"

namespace features {

COMPONENT(features::WidgetGuildTowerTourProgress, engine::Component)
COMPONENT(features::WidgetGuildTowerBonusEffect, ui::WidgetPlayTween)
COMPONENT(features::WidgetGuildTowerChatBubble, ui::WidgetPlayTween)
COMPONENT(features::WidgetGuildTowerRules, ui::WidgetPlayTween)
COMPONENT(features::WidgetGuildCrusadeRushResultUnit, engine::Component)
COMPONENT(features::WidgetGuildCrusadeRushResult, ui::WidgetPlayTween)

void WidgetGuildTowerTourProgress::SetInfo(int currentTour) {
  constexpr int Cycle = 10, HardPoint = 4, TrophyColumn = 3;
  const int here = (currentTour + Cycle - 1) % Cycle;
  for (int i = 0; i < std::ssize(points); ++i) {
    const char* ahead = i == HardPoint ? "ui_CrusadeRound_Red" : "ui_CrusadeRound_Blue";
    points[i]->name = i < here ? "ui_CrusadeRound_Gray" : ahead;
    lights.at(i)->SetActive(i == here);
  }
  const bool atTreasure = here == Cycle - 1 && data::TeamTournamenCsvData::Data.contains(currentTour);
  treasureLight->SetActive(atTreasure);
  mIsShowReward = atTreasure && state::GameData::GetGuildCurrentTeamData().MyselfInfo->maxTourId < currentTour;
  if (!atTreasure) return reward->SetActive(false);
  reward->SetActive(!std::exchange(mCurrentRewardHideState, false) && mIsShowReward);
  itemInfo->SetItemInfo(data::TeamTournamenCsvData::At(currentTour).NormalDrop.at(TrophyColumn));
}

void WidgetGuildTowerTourProgress::HideReward() {
  reward->SetActive(false);
  mCurrentRewardHideState = true;
}

void WidgetGuildTowerBonusEffect::Play(Callback played) {
  SetInfo({this, [this, played] {
             played();
             GetObject().SetActive(false);
           }});
}

void WidgetGuildTowerChatBubble::Show(const std::string& des, engine::Vec3 pos, bool isRight) {
  GetObject().SetWorldPosition(pos);
  GetObject().SetPosition({engine::Vec2(GetObject().Position()), 0});
  labelText->text = des;
  leftArrow->SetActive(!isRight);
  rightArrow->SetActive(isRight);
  body->SetPosition({-(isRight ? rightArrow : leftArrow)->Position().x, body->Position().y, 0});
  SetInfo({});
}

void WidgetGuildCrusadeRushResultUnit::SetInfo(const state::wire::GuildTeamBattleCleanOutReward& swept) {
  labelTour->text = data::Loc::Str(data::ERId::LOC_PAN_GUILD_TOWER_LEVEL, +swept.tour);
  for (size_t i = 0; i < itemInfos.size(); ++i) {
    itemInfos[i]->Show(false);
    if (i >= swept.rewards.size()) continue;
    engine::Guard("reward of a rush", [&] {
      itemInfos[i]->SetItemInfo(int(swept.rewards[i]->id), int(swept.rewards[i]->count));
      itemInfos[i]->Show(true);
    });
  }
}

void WidgetGuildCrusadeRushResult::SetInfo(const proto::Records<state::wire::GuildTeamBattleCleanOutReward>& rewards) {
  SetInfo(Callback());
  gridResult->Fill<WidgetGuildCrusadeRushResultUnit>(rewards,
                                                     [](auto& row, const auto& swept) { row.SetInfo(*swept); });
}

}  // namespace features
