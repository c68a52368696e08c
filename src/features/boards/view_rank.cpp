/*
 * Takes the leaderboard screen from a tap to a filled page. A tap on a tab or on a button in its
 * drawer ends in OnTapTab, which moves the drawers and starts ShowBoard. That shows the page held
 * in mPages, or fetches the standings and lets Keep build one. SetInfo has to come first, since it
 * stores the person board and wires the taps.
 */
#include "features/boards/view_rank.h"

#include "engine/widgets/input_lock.h"
#include "features/guild/arena/view_player_detail.h"
#include "features/home/screens.h"
#include "proto/leaderboards.sproto.h"
#include "ui/view_manager.h"

namespace features {

using boards::Board;

COMPONENT(features::WidgetRankSubTab, engine::Component)
COMPONENT(features::WidgetRankToggleNameSub, engine::Component)
VIEW(features::ViewRank, ui::View, "View/Rank/ViewRank")

[[maybe_unused]] static const bool providesRank = Screens::Provide<screen::Rank>([](const screen::Rank& asked) {
  auto& view = ui::ViewManager::Show<ViewRank>();
  view.SetInfo(*asked.board);
  return &view;
});

// Only marks the button and remembers the index; the caller must follow with OnTapTab to bring up
// the board.
void WidgetRankToggleNameSub::Choose(size_t subTab) {
  mChosen = subTab;
  for (size_t i = 0; i < subTabs.size(); ++i) subTabs[i]->selected->SetActive(i == subTab);
}

engine::Routine<> WidgetRankToggleNameSub::Slide(bool open) {
  constexpr float Seconds = 0.1f;
  constexpr engine::Vec3 Shut{1, 0.01f, 1}, Open{1, 1, 1};
  drawer->SetActive(true);
  co_await engine::ScaleTo(*drawer, open ? Open : Shut, Seconds).From(open ? Shut : Open);
  // A closing drawer is switched off only after its scaling, or the movement would not be seen.
  drawer->SetActive(open);
}

void ViewRank::SetInfo(const boards::wire::LeaderboardPlayer::response& personBoard) {
  // Stored before any tap is handled, so ShowBoard finds a page for the person board and does not
  // fetch it.
  Keep(Board::Person, boards::Read(personBoard));
  for (const auto& tab : tabs) {
    tab->Choose(0);
    tab->toggle->changed.Set(this, [this, tab](bool on) {
      if (on) OnTapTab(*tab);
    });
    for (size_t i = 0; i < tab->subTabs.size(); ++i)
      tab->subTabs[i]->button->click.Set(this, [this, tab, i] {
        tab->Choose(i);
        OnTapTab(*tab);
      });
  }
  // Comes after the handlers are set, so that the change can reach OnTapTab. There must be at
  // least one tab.
  tabs.front()->toggle->SetOn(true);
}

void ViewRank::OnTapTab(WidgetRankToggleNameSub& tab) {
  // Another board of the same tab leaves the drawers alone. On the first call there is no last
  // tab, and MoveDrawers only opens the new one.
  if (mCurrentToggle.Get() != &tab) Run(MoveDrawers(mCurrentToggle, &tab));
  mCurrentToggle = &tab;
  // An earlier ShowBoard may still wait for its answer; left running, it could bring up its page
  // over the newer choice.
  mShowing.Stop();
  mShowing = Run(ShowBoard(tab.Chosen()));
}

engine::Routine<> ViewRank::MoveDrawers(engine::Ref<WidgetRankToggleNameSub> last,
                                        engine::Ref<WidgetRankToggleNameSub> next) {
  // Lives as long as the routine, so it spans both slides: about 0.2 seconds when one drawer
  // closes and another opens.
  const engine::InputLock lock;
  if (last) co_await last->Slide(false);
  co_await next->Slide(true);
}

engine::Routine<> ViewRank::ShowBoard(Board board) {
  const boards::Kind& kind = boards::KindOf(board);
  for (const auto& [other, content] : mPages) content->Show(false);
  notArrived->SetActive(false);
  if (!mPages.contains(board)) {
    auto standings = co_await kind.fetch();
    // A failed fetch puts nothing into mPages, so the next tap on this board fetches again.
    if (!standings) co_return notArrived->SetActive(true);
    Keep(board, std::move(*standings));
  }
  WidgetRankContent& content = *mPages.at(board);
  content.Show(true);
  widgetRankPlayerRankInfo->ShowOwn(kind, content.Own());
}

void ViewRank::Keep(Board board, boards::Standings standings) {
  auto& content = page.Make<WidgetRankContent>(pages.Get());
  content.SetInfo(boards::KindOf(board), std::move(standings),
                  {this, [this, board](const boards::Entry& entry) { OpenDetail(board, entry); }});
  mPages[board] = &content;
}

void ViewRank::OpenDetail(Board board, const boards::Entry& entry) {
  namespace wire = boards::wire;
  // The type held in `who` picks the detail window. What is left after three tests must be a
  // PlayerBaseInfo, or std::get throws.
  if (const auto* guild = std::get_if<wire::GuildBaseInfo>(&entry.who))
    return widgetRankGuildDetail->SetInfo(*guild, entry.rank);
  if (const auto* fighter = std::get_if<wire::ArenaPlayer>(&entry.who))
    return widgetRankPersonDetail->SetInfo(*fighter);
  if (const auto* team = std::get_if<wire::GuildTeamTeamBaseInfo>(&entry.who))
    return widgetGuildTeamLineUp->SetInfo(boards::MembersOf(*team));

  const auto& player = std::get<wire::PlayerBaseInfo>(entry.who);
  if (board == Board::GuildArenaPerson)
    Run(ViewGuildArenaPlayerDetail::Open(player.id));
  else
    widgetRankMemberDetail->SetInfo(entry.rank, player, board == Board::Person ? entry.score : +player.battlepower);
}

}  // namespace features
