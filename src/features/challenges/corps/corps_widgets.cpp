/*
 * Fills the tabs, level cards and treasure boxes of the corps trials from the shared level
 * objects. Cards and boxes keep a pointer to their level and read it again on a tap, so they act
 * on its state at that moment. Each Init can be called again to turn a widget to another chapter's
 * level. A card hands its tap up to ViewCorps, while a box asks the server itself and then redraws
 * from its level.
 */
#include "features/challenges/corps/corps_widgets.h"

#include "data/localisation.h"
#include "data/tables/CorpsBattle.h"
#include "data/tables/Localization.h"
#include "data/tables/MapLevel.h"
#include "data/tables/texts_levels.h"
#include "engine/base/log.h"
#include "features/challenges/corps/view_corps.h"
#include "features/rewards/view_reward_helper.h"
#include "features/rewards/view_rewards.h"
#include "proto/battles.sproto.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::UIHelper::ColorFromHex;
using namespace data::ERId;

COMPONENT(features::WidgetCorpsTab, engine::Component)
COMPONENT(features::WidgetCropsLevel, engine::Component)
COMPONENT(features::WidgetCorpsBox, engine::Component)

void ShowCorpsRules(std::span<const engine::Ref<engine::Label>> labels, const CorpsLevel& level) {
  const std::vector<std::string> rules = level.RuleDescription();
  // Too many rules are only logged: the loop below runs over the labels, so the surplus is not
  // shown.
  if (rules.size() > labels.size()) engine::Log::Error("Rule number is more than 3 tips");
  size_t allText = 0;
  for (const std::string& rule : rules) allText += rule.size();
  for (size_t i = 0; i < labels.size(); ++i) {
    labels[i]->Show(i < rules.size());
    if (i >= rules.size()) continue;
    labels[i]->text = rules[i];
    // Lengths are counted in bytes. In a parent 90 high, texts of 10 and 20 bytes get heights of
    // 30 and 60.
    labels[i]->SetHeight(labels[i]->GetObject().Parent()->Size().y * float(rules[i].size()) / float(allText));
  }
}

void WidgetCorpsTab::Init(int chapter) {
  const state::CorpsBattleData& corps = GameData::GetCorpsBattleData();
  // The chapter's first level stands for the whole chapter when the unlock level is looked up, so
  // a chapter must have at least one level.
  const int firstLevel = corps.ChapterLevels.at(chapter).front()->CorpBattleId;
  GetObject().name = fmt::format("Tab_{:02}", chapter);
  LAB_Diff->text = Loc::Str(LOC_TXT_CHALLENGE, chapter);
  LAB_Level->text = Loc::Str(LOC_BUILDING_UNLOCK, data::CorpsBattleCsvData::UnlockLevel(firstLevel));
  IMG_Complete->SetActive(corps.IsChapterUnlock(chapter) && corps.IsChapterAllWin(chapter));
  ShowUnlocked(corps.IsChapterUnlock(chapter));
}

// Kept apart from Init because ViewCorps::GotoChapter also calls it, to make the tab of a locked
// chapter usable.
void WidgetCorpsTab::ShowUnlocked(bool unlocked) {
  toggle->SetEnabled(unlocked);
  LAB_Diff->Show(unlocked);
  Unlock->SetActive(!unlocked);
}

void WidgetCropsLevel::Init(std::shared_ptr<CorpsLevel> level) {
  Data = std::move(level);
  const data::CorpsBattleRecord& row = data::CorpsBattleCsvData::At(Data->CorpBattleId);
  Num->text = std::to_string(Data->ChapterOrder + 1);
  CorpsLevelName->text = Loc::Str(row.NameKey);
  RecommendedLevel->text = Loc::Str(LOC_CORPS_ADVISED_LEVEL, data::MapLevelCsvData::RecommendedLevel(Data->MapLevelId));
  HeroName->text = CorpsCaptainName(*Data);
  HeroPortrait->name = row.UISprite;
  ColorBackground->colour = ColorFromHex("#" + row.UIBackgroundColor);
  ColorLight->colour = ColorFromHex("#" + row.UILightColor);
  ShowCorpsRules(LevelCondition, *Data);
  ShowPrizes(Rewards, CorpsPrizes(*Data));
  // The parts below show one of three states: locked, open but not won, or won. A win counts only
  // on an unlocked level.
  for (const auto& part : {DisableMask, LevelStateLock}) part->SetActive(!Data->Unlocked);
  for (const auto& part : {HightLight, LevelState}) part->SetActive(Data->Unlocked && !Data->IsWin);
  WinStars->SetActive(Data->Unlocked && Data->IsWin);
  // The handler reads Data at the time of the tap, so it follows the level that the card shows
  // now. A locked level ignores the tap.
  Collider->click.Set(this, [this] {
    if (Data->Unlocked) GetObject().GetAbove<ViewCorps>()->WidgetCropsLevelOnClickEvent(Data);
  });
}

// The big box belongs to the chapter but is given a level too, whose flags for the big treasure
// and the win it reads.
void WidgetCorpsBox::Init(std::shared_ptr<CorpsLevel> level, bool big) {
  Data = std::move(level);
  mIsBig = big;
  LabelLevelText->text = big ? Loc::Str(LOC_TXT_CHALLENGE, Data->Chapter)
                             : Loc::Str(LOC_MAPLEVEL, ui::UIHelper::GetNumberWord(Data->ChapterOrder + 1));
  ButtonBox->Show(big ? Data->HasBigTreasures : Data->HasSmallTreasures);
  ButtonBox->click.Set(this, &WidgetCorpsBox::OnTapBox);
  mark->SetActive(Data->IsWin);
  UpdateState();
}

void WidgetCorpsBox::UpdateState() {
  TreasureState->name =
      fmt::format("ui_Crusade_TreasureBox_{}{}", mIsBig ? "" : "Silver_", IsOpen() ? "Open" : "Close");
  CanOpenLight->SetActive(Data->IsWin && !IsOpen());
}

engine::Routine<> WidgetCorpsBox::OnTapBox() {
  // Before the win a tap only previews the rewards, and no request is sent.
  if (!Data->IsWin) co_return ui::ViewManager::Show<ViewRewardsPreview>().SetCorpChallengeRewardInfo(*Data, mIsBig);
  if (IsOpen()) co_return;
  // IndexOrder counts from 0 but the request counts from 1, so the level at index 4 is sent as 5.
  const int number = Data->IndexOrder + 1;
  const auto answer =
      co_await state::Ask<state::wire::CorpsChallengeOpenTreasure>({.level = number, .large = mIsBig}, number, mIsBig);
  if (!answer) co_return;
  // The box is drawn from the flags in Data, so this has to wait for the answer. Without an answer
  // the box stays as it was.
  UpdateState();
  ViewRewardHelper::ShowReward(answer.before, answer->rewards);
}

}  // namespace features
