#include "features/home/mine/view_mine.h"

#include "data/localisation.h"
#include "data/tables/Heroes.h"
#include "data/tables/Localization.h"
#include "engine/base/log.h"
#include "features/home/screens.h"
#include "proto/shops.sproto.h"
#include "state/ask.h"
#include "state/heroes/fight_power.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using state::MineData;
using namespace data::ERId;
namespace UIHelper = ui::UIHelper;

COMPONENT(features::WidgetSelectHeroIcon, engine::Component)
COMPONENT(features::WidgetMineCondition, engine::Component)
COMPONENT(features::WidgetMineShift, engine::Component)
COMPONENT(features::WidgetMineHelpPage, ui::WidgetPlayTween)
VIEW(features::ViewMine, ui::View, "View/Mine/ViewMine")

[[maybe_unused]] static const bool mineProvided =
    Screens::Provide<screen::Mine>([](const screen::Mine&) { return &ui::ViewManager::Show<ViewMine>(); });

void WidgetSelectHeroIcon::SetInfo(const state::PlayerHeroData& hero) {
  mHeroId = hero.Id;
  labelLevel->text = std::to_string(hero.Level);
  labelLevel->Show(hero.Has);
  labelCharacterName->text = Loc::Str(data::HeroesCsvData::NameKey(hero.Id));
  labelCharacterName->alpha = hero.Has ? 1 : 0.45f;
  spriteHeroIcon->name = UIHelper::GetHeroIcon(hero.Id);
  spriteHeroIconColor->name = UIHelper::GetHeroBreakColorSprite(hero.Break);
  spriteRank->name = UIHelper::GetHeroRankSmallIconLeft(hero.Id);
  spriteStar->name = UIHelper::GetHeroSmallStars(hero.Star);
  spriteTroop->name = UIHelper::GetCharacterTypeSmallSpriteIcon(hero.Id);
  mask->SetActive(!hero.Has);
}

void WidgetMineHelpPage::Open(int totalFightPower) {
  labelTotalFightPower->text = std::to_string(totalFightPower);
  labelBasicProduce->text = std::to_string(state::MineBasicProduce(totalFightPower));
  SetInfo({});
}

void ViewMine::OnStart() {
  mPower = state::FightPowerHelper::CalculateTotalFightPower();
  mConditions = MineConditions(GameData::GetMineData().MineBuff);
  mConditions.resize(std::min(mConditions.size(), conditions.size()));
  int place = 0;
  girdHeroIcon->Fill<WidgetSelectHeroIcon>(MinePickerHeroes(), [&](auto& icon, const state::PlayerHeroData& hero) {
    icon.GetObject().name = fmt::format("miner_{}", ++place);
    icon.SetInfo(hero);
    if (hero.Has) icon.buttonClick->click.Set(this, [this, id = hero.Id] { OnClickHeroIcon(id); });
  });
  for (size_t i = 0; i < shifts.size(); ++i)
    shifts[i]->toggle->changed.Set(this, [this, i](bool on) {
      if (!on || !mIdle) return;
      mCurrentTime = MineData::TagTime[i];
      ShowChoice();
    });
  buttonRules->click.Set(this, [this] { helpPage->Open(mPower); });
  buttonStart->click.Set(this, &ViewMine::OnTapStart);
  RefreshPage();
}

void ViewMine::RefreshPage() {
  MineData& mine = GameData::GetMineData();
  mIdle = mine.MineState == state::GoldMineState::NOTMINE;
  mCurrentTime = mIdle ? MineData::TagTime[0] : mine.ContinueTime;
  // A hero who is gone has no icon, so he could never be taken out of the choice.
  if (mIdle) std::erase_if(mine.MineHeroIds, [](int hero) { return !GameData::Hero(hero); });
  if (!mIdle && mine.TimeIndex() == 0) engine::Log::Warning("The mine has a shift of {} seconds", mine.ContinueTime);
  const bool unlocked = GameData::IsGoldMineExploreUnlocked();
  buttonStart->Show(mIdle && unlocked);
  labelUnlock->Show(mIdle && !unlocked);
  labelMining->Show(!mIdle);
  for (size_t i = 0; i < shifts.size(); ++i) {
    const bool chosen = MineData::TagTime[i] == mCurrentTime;
    shifts[i]->toggle->SetOn(chosen);
    shifts[i]->mask->SetActive(!mIdle && !chosen);  // it also keeps touches from the toggle
    shifts[i]->countdown->SetActive(!mIdle && chosen);
  }
  ShowChoice();
  Update();
}

void ViewMine::ShowChoice() {
  const std::vector<int>& chosen = GameData::GetMineData().MineHeroIds;
  for (WidgetSelectHeroIcon* icon : girdHeroIcon->Rows<WidgetSelectHeroIcon>())
    icon->SetSelected(std::ranges::count(chosen, icon->HeroId()) > 0);
  labelSelectNum->text = fmt::format("{}/{}", chosen.size(), MineData::TOTAL_SELECT_NUM);
  labelSelectNum->colour = chosen.size() < MineData::TOTAL_SELECT_NUM ? UIHelper::RED_COLOR : UIHelper::GREEN_COLOR;
  int met = 0;
  for (size_t i = 0; i < conditions.size(); ++i) {
    conditions[i]->Show(i < mConditions.size());
    if (i >= mConditions.size()) continue;
    const bool isMet = mConditions[i].IsMet(chosen);
    met += isMet;
    conditions[i]->labelText->text = mConditions[i].text;
    conditions[i]->labelBonus->text = fmt::format("+{}%", mConditions[i].percent);
    conditions[i]->labelBonus->alpha = isMet ? 1 : 0.55f;
    conditions[i]->spriteCheck->name = isMet ? "ui_CheckBox2_s_on" : "ui_CheckBox2_s_off";
  }
  labelTotalPreProduction->text = std::to_string(state::MineEstimate(mPower, met, mCurrentTime));
}

void ViewMine::Update() {
  const MineData& mine = GameData::GetMineData();
  if (mIdle || mine.TimeIndex() == 0) return;
  shifts.at(mine.TimeIndex() - 1)->labelCountdown->text = MineTimeLeft(mine);
  if (mine.MineState == state::GoldMineState::MINEOVER) labelMining->text = Loc::Str(LOC_GOLD_MINE_HUD_1);
}

void ViewMine::OnClickHeroIcon(int hero) {
  if (!mIdle) return;
  std::vector<int>& chosen = GameData::GetMineData().MineHeroIds;
  if (std::erase(chosen, hero) == 0) {
    if (chosen.size() >= MineData::TOTAL_SELECT_NUM) return ui::ViewManager::RedMessage(Loc::Str(LOC_GOLD_MINE_4));
    chosen.push_back(hero);
  }
  ShowChoice();
}

engine::Routine<> ViewMine::OnTapStart() {
  const std::vector<int> heroes = GameData::GetMineData().MineHeroIds;
  if (heroes.size() < MineData::TOTAL_SELECT_NUM)
    co_return ui::ViewManager::RedMessage(Loc::Str(LOC_GOLD_MINE_1, MineData::TOTAL_SELECT_NUM));
  state::wire::StartGoldMine::request request{.maxTime = mCurrentTime};
  for (const int hero : heroes) request.heroes.push_back(hero);
  const auto begin = [](const auto&, const std::vector<int>& miners, int seconds) {
    GameData::GetMineData().UpdateAfterStartMine(miners, seconds);
  };
  if (co_await state::Ask<state::wire::StartGoldMine>(request, begin, heroes, mCurrentTime)) RefreshPage();
}

}  // namespace features
