#include "features/challenges/troops/view_attack_on_detail.h"

#include "app/landing/landing.h"
#include "app/services/analytics.h"
#include "core/save_store.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/PlayModeAttackOn.h"
#include "features/battle/ask_to_start.h"
#include "features/battle/enter_battle.h"
#include "features/challenges/shared.h"
#include "features/home/screens.h"
#include "proto/battles.sproto.h"
#include "state/levels/troops_challenge.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using app::AnalyticsMissionType;
using data::Loc;
using data::PlayModeAttackOnCsvData;
using state::GameData;
using ui::UIHelper::ColorFromHex;
using namespace data::ERId;

COMPONENT(features::WidgetAttackOnDetailDifficultButton, engine::Component)
VIEW(features::ViewAttackOnDetail, ui::View, "View/Challenges/ViewAttackOnDetail")

namespace {

struct Drill {
  int mode;
  int recommendation;  // a text
  const char* colour;  // of the numbers in the head line
  AnalyticsMissionType mission;
};
constexpr Drill Drills[] = {
    {ATTACKON_GOLD, LOC_ATTACKON_INFANTRY_RECOMMAND_TIPS, "#8DD6FC", AnalyticsMissionType::TroopsGold},
    {ATTACKON_BATTLESOUL, LOC_ATTACKON_KNIGHT_RECOMMAND_TIPS, "#FDD978", AnalyticsMissionType::TroopsBattleSoul},
    {ATTACKON_STONE, LOC_ATTACKON_ARCHER_RECOMMAND_TIPS, "#C3FD78", AnalyticsMissionType::TroopsStone}};

const Drill* DrillOf(int mode) {
  const auto drill = std::ranges::find(Drills, mode, &Drill::mode);
  return drill == std::end(Drills) ? nullptr : drill;
}

void ReportDrill(int mode) {
  constexpr std::string_view FirstGoldKey = "VellSaveFirstChallengeGold";
  if (mode == ATTACKON_GOLD && !core::VellSave::HasKey(FirstGoldKey)) {
    app::AnalyticsMgr::MissionDone(AnalyticsMissionType::TroopsGoldFirstChallenge);
    core::VellSave::SetInt(FirstGoldKey, 1);
    core::VellSave::Save();
  }
  if (const Drill* drill = DrillOf(mode)) app::AnalyticsMgr::MissionDone(drill->mission);
}

std::vector<Prize> DrillPrizes(const data::PlayModeAttackOnRecord& row, int subLevel) {
  std::vector<Prize> prizes;
  const auto add = [&](const std::vector<int>& items, const std::vector<int>& counts) {
    if (items.at(subLevel) > 0) prizes.push_back({items[subLevel], counts.at(subLevel)});
  };
  add(row.OutputItem1, row.OutputItem1MinCount);
  add(row.OutputItem2, row.OutputItem2MinCount);
  add(row.OutputItem3, row.OutputItem3MinCount);
  add(row.OutputItem4, row.OutputItem4MinCount);
  add(row.OutputItem5, row.OutputItem5MinCount);
  return prizes;
}

[[maybe_unused]] const bool drillProvided = [] {
  app::Landing::started.Add([] { ViewAttackOnDetail::LastSubLevels.clear(); });
  return Screens::Provide<screen::TroopsDetail>([](const screen::TroopsDetail& asked) {
    auto& view = ui::ViewManager::Show<ViewAttackOnDetail>();
    view.SetInfo(asked.mode);
    return &view;
  });
}();

}  // namespace

int FirstDifficulty(const std::vector<int>& requiredLevels, int playerLevel, int remembered) {
  int highest = 0;
  for (int number = 1; number <= std::ssize(requiredLevels); ++number) {
    if (playerLevel < requiredLevels[number - 1]) continue;
    if (number == remembered) return number;
    highest = number;
  }
  return highest;
}

void WidgetAttackOnDetailDifficultButton::Init(const std::string& name, bool unlocked, int unlockLevel, bool won) {
  title->text = name;
  title->alpha = unlocked ? 1 : 0.55f;
  titleUnlockLevel->text = Loc::Str(LOC_BUILDING_UNLOCK, unlockLevel);
  lock->SetActive(!unlocked);
  toggle->SetEnabled(unlocked);
  star->Parent()->SetActive(unlocked);
  star->SetActive(won);
}

void ViewAttackOnDetail::SetInfo(int mode) {
  mTroopsChallengeId = mode;
  UpdateHeadLine();
  UpdateDifficultButtons();
  buttonBattle->click.Set(this, &ViewAttackOnDetail::OnTapBattle);
  buttonBattle->SetEnabled(GameData::GetTroopsAttack(mode).CurrentChallengeCount > 0);
}

void ViewAttackOnDetail::UpdateHeadLine() {
  const data::PlayModeAttackOnRecord& row = PlayModeAttackOnCsvData::At(mTroopsChallengeId);
  const state::TroopsLevelData& today = GameData::GetTroopsAttack(mTroopsChallengeId);
  headLineBackground->colour = ColorFromHex(row.UIColorTint);
  headLineCharacter->name = row.UILevelCharacterIcon;
  headLineText->text = Loc::Str(row.TitleName);
  headLineText->outline = ColorFromHex(row.UITitleNameColorTint);
  if (const Drill* drill = DrillOf(mTroopsChallengeId))
    for (const auto& label :
         {headLineEnergyCost, headLineEnergyCostNum, headLineChallengeCount, headLineChallengeCountNum})
      label->colour = ColorFromHex(drill->colour);
  headLineChallengeCountNum->text = fmt::format("{}/{}", today.CurrentChallengeCount, today.MaxChallengeCount);
  doubleBouns->SetActive(today.BonusTimes > 1);
}

void ViewAttackOnDetail::UpdateDifficultButtons() {
  const data::PlayModeAttackOnRecord& row = PlayModeAttackOnCsvData::At(mTroopsChallengeId);
  const int level = GameData::Player.Level;
  const int first = FirstDifficulty(row.KnightLevelRequired, level, LastSubLevels[mTroopsChallengeId]);
  for (int i = 0; i < std::ssize(difficultButtons); ++i) {
    WidgetAttackOnDetailDifficultButton& button = *difficultButtons[i];
    button.Show(i < std::ssize(row.KnightLevelRequired));
    if (i >= std::ssize(row.KnightLevelRequired)) continue;
    const int required = row.KnightLevelRequired[i];
    button.Init(Loc::Str(row.SubLevelName.at(i)), level >= required, required,
                GameData::GetTroopsAttack(mTroopsChallengeId).IsWin(i + 1));
    button.toggle->SetOn(i + 1 == first);
    button.toggle->changed.Set(this, [this, i](bool on) {
      if (on) Select(i);
    });
  }
  Select(std::max(first - 1, 0));
}

void ViewAttackOnDetail::Select(int subLevel) {
  mSelectedSubLevel = subLevel;
  const data::PlayModeAttackOnRecord& row = PlayModeAttackOnCsvData::At(mTroopsChallengeId);
  levelDes->text = Loc::Str(row.Description.at(subLevel));
  labelTitle->text =
      fmt::format("{} · {}", Loc::Str(row.UIDetailViewTitle.at(subLevel)), Loc::Str(row.SubLevelName.at(subLevel)));
  ShowPrizes(rewardList, DrillPrizes(row, subLevel));
  if (const Drill* drill = DrillOf(mTroopsChallengeId))
    playerTips->text = Loc::Str(drill->recommendation, row.RecommendNum.at(subLevel));
  headLineEnergyCostNum->text = fmt::format("-{}", row.EnergyCostAfterWin.at(subLevel));
}

engine::Routine<> ViewAttackOnDetail::OnTapBattle() {
  const int mode = mTroopsChallengeId, difficulty = SelectedDifficulty();
  if (GameData::Player.Energy() < PlayModeAttackOnCsvData::At(mode).EnergyCostAfterWin.at(difficulty - 1))
    co_return TellTooLittleEnergy(LOC_NO_ENOUGH_ENERGY);
  if (!co_await AskToStart<state::wire::TroopsChallengeStartBattle>({.id = mode, .level = difficulty},
                                                                    LOC_NO_ENOUGH_ENERGY))
    co_return;
  ReportDrill(mode);
  LastSubLevels[mode] = difficulty;
  EnterBattle({.LevelId = PlayModeAttackOnCsvData::At(mode).MapLevel1.at(difficulty - 1),
               .AttackOnId = mode,
               .AttackOnSubLevelId = difficulty});
}

}  // namespace features
