#include "features/challenges/troops/view_attack_on.h"

#include "data/localisation.h"
#include "data/tables/Item.h"
#include "data/tables/Localization.h"
#include "data/tables/PlayModeAttackOn.h"
#include "features/home/screens.h"
#include "state/levels/troops_challenge.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using namespace data::ERId;

COMPONENT(features::WidgetAttackOnLevel, engine::Component)
VIEW(features::ViewAttackOn, ui::View, "View/Challenges/ViewAttackOn")

[[maybe_unused]] static const bool troopsProvided = Screens::Provide<screen::TroopsChallenge>(
    [](const screen::TroopsChallenge&) { return &ui::ViewManager::Show<ViewAttackOn>(); });

void WidgetAttackOnLevel::Init(int mode) {
  const data::PlayModeAttackOnRecord& row = data::PlayModeAttackOnCsvData::At(mode);
  const state::TroopsLevelData& today = GameData::GetTroopsAttack(mode);
  const bool unlocked = GameData::IsTroopsChallengeAttackUnlocked(mode);
  levelBg->colour = ui::UIHelper::ColorFromHex(row.UIColorTint);
  levelBg->grey = !unlocked;
  for (const auto& soldier : levelHead) soldier->name = row.UILevelCharacterIcon;
  levelName->text = Loc::Str(row.TitleName);
  levelName->alpha = unlocked ? 1 : 0.6f;
  levelRewards->text = Loc::Str(row.UILevelRewardInfo);
  spriteReward->name = data::ItemCsvData::UISpriteIcon(row.OutputItem1.at(0));
  lockedRoot->SetActive(!unlocked);
  unlockedRoot->SetActive(unlocked);
  unlockLevel->text = Loc::Str(LOC_BUILDING_UNLOCK, row.KnightLevelRequired.at(0));
  remainingChallengeCount->text = fmt::format("{}/{}", today.CurrentChallengeCount, today.MaxChallengeCount);
  doubleBouns->SetActive(today.BonusTimes > 1);
  btnEnter->click.Set(this, [mode, unlocked] {
    if (unlocked) Screens::Open(screen::TroopsDetail{mode});
  });
}

void ViewAttackOn::OnStart() {
  warriorBattle->Init(ATTACKON_STONE);
  knightBattle->Init(ATTACKON_BATTLESOUL);
  archerBattle->Init(ATTACKON_GOLD);
}

}  // namespace features
