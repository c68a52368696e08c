#include "battlefield/results/view_battle_lose.h"

#include "app/loading/scene_loading.h"
#include "battle/rules/jamming_rule.h"
#include "battle/run/battle_run.h"
#include "battle/setup/start_by_home_data.h"
#include "battlefield/flow/battle_manager.h"
#include "core/utils.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "data/tables/Sfx.h"
#include "state/game_data.h"
#include "state/levels/jamming_rule.h"
#include "ui/sound/sfx_manager.h"
#include "ui/view_manager.h"

namespace battlefield {

using state::GameData;

VIEW(battlefield::ViewBattleLose, ui::View, "View/Battle/ViewBattleLose")

namespace {

// What the battle's rules ask for beside the enemy's end, as the preparation words it.
std::string WinCondition() {
  using enum state::EJamRuleWarpper;
  for (const core::JSONObject& rule : battle::JammingRuleManager::Current.ToJsonObject().list) {
    const auto word = core::Utils::ParseEnum(rule["rule"].str, None);
    if (word >= WinBattleTroopHealthRule && word <= WinBattleSurviveRule)
      return state::JammingRules::GetDescription(rule);
  }
  return {};
}

}  // namespace

int BattleAgainRefusal(const state::LevelData& level, std::int64_t energy) {
  if (level.Entry >= level.MaxEntry()) return data::ERId::LOC_CHALLENGE_TIMES_MAX;
  const int least = data::MapLevelCsvData::EliteLevel(level.Id) ? 12 : 6;
  return energy < std::max(least, level.EnergyCost()) ? data::ERId::LOC_NO_ENOUGH_ENERGY_2 : 0;
}

void ViewBattleLose::OnStart() {
  ui::SFXManager::Instance().Play(data::ERId::SFX_BATTLE_LOSE);
  if (battle::BattleRun::Outcome() == battle::EBattleOutcome::LostByRule)
    advice->text = WinCondition();
  else if (battle::startByHomeData.LevelType() == battle::ELevelType::Arena)  // heroes cast by themselves there
    advice->SetKey("LOC_PAN_BATTLE_LOSE_ADVICE_ARENA");
  buttonReturn->Show(GameData::IsLoaded());
  buttonBattleAgain->Show(!GameData::IsLoaded() || GameData::Level(mLevelId));
  buttonReturn->click.Set([] { BattleManager::Instance().LeaveAfterResult(); });
  buttonBattleAgain->click.Set(this, &ViewBattleLose::OnTapBattleAgain);
}

void ViewBattleLose::OnTapBattleAgain() {
  if (!GameData::IsLoaded()) return BattleManager::Instance().LeaveAfterResult();
  if (const int refusal = BattleAgainRefusal(*GameData::Level(mLevelId), GameData::Player.Energy()))
    return ui::ViewManager::RedMessage(data::Loc::Str(refusal));
  Close();
  app::GameLoadingManager::LoadBattleAtBattle(data::MapLevelCsvData::BattleScene(mLevelId));
}

}  // namespace battlefield
