#include "features/challenges/crusade/view_crusade_challenge.h"

#include "app/game_mgr.h"
#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/VIP.h"
#include "engine/scene/tween.h"
#include "features/battle/enter_battle.h"
#include "features/challenges/crusade/crusade_details.h"
#include "features/challenges/crusade/view_crusade_shop.h"
#include "features/home/screens.h"
#include "features/rewards/view_rewards.h"
#include "proto/battles.sproto.h"
#include "state/ask.h"
#include "ui/roots.h"
#include "ui/scrolling/widget_drag_bg.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;

VIEW(features::ViewCrusadeChallenge, ui::View, "View/Challenges/ViewCrusadeChallenge")

[[maybe_unused]] static const bool crusadeProvided =
    Screens::Provide<screen::Crusade>([](const screen::Crusade& asked) {
      auto& view = ViewManager::Show<ViewCrusadeChallenge>();
      view.SetInfo(asked.isBackFromGame, asked.shop);
      return &view;
    });

static state::CursadeChallengeData& Crusade() { return GameData::CursadeChallengeData; }
static int ResetsLeft() { return data::VIPCsvData::CrusadeChallenge(GameData::Player.VIP) - Crusade().ResetCount; }

void ViewCrusadeChallenge::SetInfo(bool isBackFromGame, bool thenShop) {
  if (std::exchange(endBattleData.CrusadeWon, {}).value_or(false)) Crusade().SelectedIndex = 0;
  map->PlaceOnLand();
  for (int level = 1; level <= map->LevelCount(); ++level) {
    map->Node(level).button->click.Set(this, [this, level] { OnTapLevel(level); });
    map->Node(level).buttonTreasure->click.Set(this, [this, level] { Run(OnTapTreasure(level)); });
  }
  buttonResetTimes->click.Set(this, &ViewCrusadeChallenge::OnTapResetTimes);
  buttonShop->click.Set(this, &ViewCrusadeChallenge::OpenShop);
  buttonRules->click.Set(this, [this] { crusadeRules->SetInfo({}); });
  ui::WidgetDragBG::limit = ui::WidgetDragBG::LimitFor(ui::Roots::Scene().Size());
  map->GetObject().SetPosition({MapPlace(Crusade().CurrentLevel), 0, 0});
  UpdateInfo();
  Run(Open(isBackFromGame, thenShop));
}

engine::Routine<> ViewCrusadeChallenge::Open(bool isBackFromGame, bool thenShop) {
  if (Crusade().FreeReset()) co_await Reset();
  const int level = Crusade().CurrentLevel;
  if (isBackFromGame && level >= 1 && level <= map->LevelCount() && StageOf(Crusade(), level) == CrusadeStage::Won)
    mAnimation = Run(map->DrawLine(level, true));
  if (thenShop) OpenShop();
}

float ViewCrusadeChallenge::MapPlace(int level) const {
  return float(ui::WidgetDragBG::limit) * (level > AUTO_SLIDE_LEVEL && level <= map->LevelCount() ? -1 : 1);
}

void ViewCrusadeChallenge::UpdateInfo() {
  if (!mAnimation.Running())
    for (int level = 1; level <= map->LevelCount(); ++level) map->ShowLevel(level, StageOf(Crusade(), level));
  labelLeftTimes->text = std::to_string(ResetsLeft());
  mIsLoadOver = !Crusade().FreeReset();
}

void ViewCrusadeChallenge::OpenShop() { ViewManager::Show<ViewCrusadeShop>().TryRefresh(); }

void ViewCrusadeChallenge::OnTapLevel(int level) {
  if (level > Crusade().CurrentLevel) return ViewManager::RedMessage(Loc::Str(LOC_MAPLEVEL_LOCK));
  const auto* data = Crusade().FindLevelData(level);
  if (!data) return;
  const engine::Callback<int> challenge{this, &ViewCrusadeChallenge::OnTapChallenge};
  if (data->HasWin) {
    if (data->History) ViewManager::Show<ViewCrusadeLevelSingleDetail>().SetInfoHistory(level, *data->History);
  } else if (data->BattleCount() == 1) {
    ViewManager::Show<ViewCrusadeLevelSingleDetail>().SetInfo(level, data->Battles[0], challenge);
  } else if (data->BattleCount() == 2) {
    ViewManager::Show<ViewCrusadeLevelDoubleDetail>().SetInfo(level, Crusade().SelectedIndex, data->Battles, challenge);
  }
}

engine::Routine<> ViewCrusadeChallenge::OnTapChallenge(int selectIndex) {
  const int level = Crusade().CurrentLevel;
  const auto* battle = Crusade().FindBattleData(level, selectIndex);
  if (!battle) co_return;
  const int mapLevel = battle->MapLevelId;
  // The choice binds the player only once the server has taken it.
  const auto choose = [](const auto&, int team) { Crusade().SelectedIndex = team; };
  if (co_await state::Ask<state::wire::CrusadeChallengeStartBattle>({.level = level, .selectLevel = selectIndex},
                                                                    choose, selectIndex))
    EnterBattle({.LevelId = mapLevel, .CrusadeChallengeId = level, .CrusadeChallengeSelected = selectIndex});
}

engine::Routine<> ViewCrusadeChallenge::OnTapTreasure(int level) {
  const CrusadeStage stage = StageOf(Crusade(), level);
  if (stage == CrusadeStage::ToFight) {
    map->Node(level).treasureNew->SetActive(false);
    ViewManager::Show<ViewRewardsPreview>().SetCursadeChanllengeRewardInfo(level);
  }
  if (stage != CrusadeStage::Won) co_return;
  const auto open = [](const state::wire::CrusadeChallengeReward::response& response) {
    Crusade().Update(response, [] {
      if (auto* view = ViewManager::GetView<ViewCrusadeChallenge>()) view->Advance();
    });
  };
  if (co_await state::Ask<state::wire::CrusadeChallengeReward>({.level = level}, open))
    map->Node(level).SetInfo(level, CrusadeStage::Done);
}

// The player has seen what the chest held.
void ViewCrusadeChallenge::Advance() {
  mAnimation.Stop();
  UpdateInfo();
  const int level = Crusade().CurrentLevel;
  if (level >= 1 && level <= map->LevelCount()) mAnimation = Run(PlayAdvance(level));
}

// The line is drawn to the new level, then its chest and the node after it pop in.
engine::Routine<> ViewCrusadeChallenge::PlayAdvance(int level) {
  const bool hasNext = level < map->LevelCount();
  const auto pop = [](engine::Component& part) {
    part.Show(true);
    engine::ScaleTo(part.GetObject(), 1, 0.3f).From(engine::Vec3(0.2f)).Eased(engine::Ease::OutBack);
  };
  map->Node(level).buttonTreasure->Show(false);
  if (hasNext) map->Node(level + 1).Show(false);
  if (level == AUTO_SLIDE_LEVEL + 1) engine::MoveXTo(map->GetObject(), MapPlace(level), 0.6f);
  co_await map->DrawLine(level, false);
  pop(*map->Node(level).buttonTreasure);
  map->Node(level).treasureNew->SetActive(true);
  if (hasNext) pop(map->Node(level + 1));
}

engine::Routine<> ViewCrusadeChallenge::OnTapResetTimes() {
  if (Crusade().FreeReset()) co_return co_await Reset();  // the call at the opening has failed
  if (ResetsLeft() < 1) co_return ViewManager::RedMessage(Loc::Str(LOC_CRUSADE_REFRESH_NULL));
  if (co_await ui::Confirm(Loc::Str(LOC_CRUSADE_REFRESH_ALREADY))) co_await Reset();
}

engine::Routine<> ViewCrusadeChallenge::Reset() {
  if (!co_await state::Ask<state::wire::CrusadeChallengeReset>({})) co_return;
  app::GameMgr::Instance().Synchronize({}, true);  // a chest that was left closed comes by letter
  mAnimation.Stop();
  UpdateInfo();
  map->GetObject().SetPosition({MapPlace(1), 0, 0});
}

}  // namespace features
