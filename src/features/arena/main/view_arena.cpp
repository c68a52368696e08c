/*
 * Runs the arena's screen: it takes the server's list of opponents, connects the buttons and tabs,
 * and fills a pane when its tab is chosen. The opponents and the rank are kept in the view and
 * passed on to the panes, so a refresh replaces them here first. Select is the one place that
 * switches panes, whether the call comes from a tab, from the opening or from the way into the
 * shop. Once the opening tween has finished, the view starts the chain of results.
 */
#include "features/arena/main/view_arena.h"

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "data/tables/Shop.h"
#include "data/tables/Tutorial.h"
#include "engine/widgets/input_lock.h"
#include "features/arena/main/arena_results.h"
#include "features/arena/panes/defend_pane.h"
#include "features/arena/panes/rank_pane.h"
#include "features/home/hud/home_hud.h"
#include "features/shops/base/shop_counter.h"
#include "proto/arena.sproto.h"
#include "state/ask.h"
#include "ui/view_manager.h"

namespace features {

using state::GameData;
using namespace data::ERId;

VIEW(features::ViewArena, ui::View, "View/Arena/ViewArena")

[[maybe_unused]] static const bool arenaProvided = Screens::Provide<screen::Arena>([](const screen::Arena& asked) {
  auto& view = ui::ViewManager::Show<ViewArena>();
  view.SetInfo(*asked.opponents);
  if (asked.shop) view.afterStart.Add(&view, &ViewArena::OpenShop);
  return &view;
});

void ViewArena::SetInfo(const state::wire::ArenaRefreshOpponents::response& response) {
  mArenaBattleData = {.mRank = int(response.arenaRank), .mOpponents = response.opponents};
  mPlayerPower = response.battlePower;
  // Stored before UpdateInfo below, which reads the number of tickets from GameData.
  GameData::Update(response);

  // The values are read at the tap, so a rank that came with a later refresh is the one shown.
  buttonRules->click.Set(this, [this] {
    const state::ArenaData& arena = GameData::GetArenaData();
    rules->SetInfo(mArenaBattleData.mRank, arena.HistoryHighRank, arena.TotalPoint);
  });
  // UpdateInfo goes along as the callback, so the ticket label is renewed after a purchase.
  buttonAddTickets->click.Set(this, [this] { purchaseChallenge->SetInfo({this, &ViewArena::UpdateInfo}); });
  const std::pair<engine::Toggle&, ArenaTag> tabs[] = {{*toggleBattle, ArenaTag::Battle},
                                                       {*toggleDefend, ArenaTag::Defend},
                                                       {*toggleRank, ArenaTag::Rank},
                                                       {*toggleReward, ArenaTag::Reward}};
  for (const auto& [toggle, tag] : tabs)
    toggle.changed.Set(this, [this, tag](bool on) {
      // Ignores the tab that goes off; the one that goes on does the switching.
      if (on) Select(tag);
    });
  UpdateInfo();
  // Forgets the tab of an earlier showing. Otherwise Select would take Battle for already chosen
  // and leave the old opponents in the pane.
  mCurrentArenaTag = ArenaTag::Unkown;
  toggleBattle->SetOn(true);
  // Called directly as well, so that the pane is filled even if the toggle was on before and
  // reports no change. Should it report one, the second call returns at once.
  Select(ArenaTag::Battle);

  HomeHUD* hud = HomeHUD::Find();
  // The tutorial on defence follows the one that unlocks the arena, and is offered until it has
  // been shown.
  if (hud && GameData::IsTutorialShowed(TUTORIAL_UNLOCK_ARENA) &&
      !GameData::IsTutorialShowed(TUTORIAL_ARENA_DEFEND_HERO))
    hud->ShowTutorial("TutorialUnlockArenaDefendHero");
}

void ViewArena::OpenShop() {
  toggleBattle->SetOn(false);
  toggleReward->SetOn(true);
  Select(ArenaTag::Reward);
}

void ViewArena::UpdateInfo() {
  // A negative count is shown as 0.
  labelChallengeCount->text = data::Loc::Str(LOC_ARENA_TICKET_ALL_COUNT, std::max(0, GameData::GetArenaTicketCount()));
}

void ViewArena::OnStartTweenFinished() { Run(ShowArenaResults(mArenaBattleData.mRank)); }

void ViewArena::Select(ArenaTag tag) {
  // Stores the new tag and compares the old one in a single step; a repeated choice ends here and
  // does not fill the pane again.
  if (std::exchange(mCurrentArenaTag, tag) == tag) return;
  contentBattle->Show(tag == ArenaTag::Battle);
  contentDefend->Show(tag == ArenaTag::Defend);
  contentRank->Show(tag == ArenaTag::Rank);
  contentShop->SetActive(tag == ArenaTag::Reward);
  objRuneParent->SetActive(tag != ArenaTag::Reward);
  if (tag == ArenaTag::Battle) FillBattlePane();
  if (tag == ArenaTag::Defend) contentDefend->Init(*detailTeam, mArenaBattleData.mRank, mPlayerPower);
  if (tag == ArenaTag::Rank) contentRank->Init(*detailTeam, mArenaBattleData.mRank);
  if (tag == ArenaTag::Reward) counter->TryRefresh(SHOP_ARENA);
}

void ViewArena::FillBattlePane() {
  // The pane gets a callback for its refresh button, and the routine behind it runs on this view,
  // not on the pane.
  contentBattle->SetInfo(*detailTeam, mArenaBattleData, {this, [this] { Run(OnTapRefresh()); }}, mPlayerPower);
}

engine::Routine<> ViewArena::OnTapRefresh() {
  constexpr int CardsLeave = 140, CardsCome = 130;  // tween groups
  const auto answer = co_await state::Ask<state::wire::ArenaRefreshOpponents>({});
  // Without an answer the old opponents stay, and no tween is played.
  if (!answer) co_return;
  mArenaBattleData = {.mRank = int(answer->arenaRank), .mOpponents = answer->opponents};
  // Taken after the answer and held until the routine ends, so it covers both tweens but not the
  // wait for the server.
  const engine::InputLock lock;
  const auto still = [this] { return !contentBattle->refreshTween->Playing(); };
  contentBattle->refreshTween->Play(CardsLeave);
  co_await engine::Until(still);
  // Filled between the two tweens, while the old cards are out, so the player does not see them
  // change.
  FillBattlePane();
  contentBattle->refreshTween->Play(CardsCome);
  co_await engine::Until(still);
}

}  // namespace features
