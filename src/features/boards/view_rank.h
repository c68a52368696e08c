// The leaderboards: ten boards on seven tabs. Each is fetched when it is first chosen, and kept while the screen is
// open.
#pragma once
#include <map>

#include "features/boards/rank_details.h"
#include "features/boards/rank_rows.h"
#include "features/guild/team/line_ups.h"
#include "ui/view.h"

namespace features {

// The button of one board. A tap on the chosen one counts too: it asks again for a board that did not come.
class WidgetRankSubTab : public engine::Component {
 public:
  boards::Board FIELD(board, boards::Board::Person);
  PART(engine::Button, button);
  PART(engine::Object, selected);
};

// A tab, and the drawer under it that holds the buttons of its boards.
class WidgetRankToggleNameSub : public engine::Component {
 public:
  PART(engine::Toggle, toggle);
  PART(engine::Object, drawer);  // unrolls downwards; the tabs below give way
  std::vector<engine::Ref<WidgetRankSubTab>> FIELD(subTabs);

  boards::Board Chosen() const { return subTabs[mChosen]->board; }
  void Choose(size_t subTab);
  engine::Routine<> Slide(bool open);

 private:
  size_t mChosen = 0;
};

class ViewRank : public ui::View {
 public:
  std::vector<engine::Ref<WidgetRankToggleNameSub>> FIELD(tabs);
  PART(engine::Object, pages, notArrived);
  engine::Template FIELD(page);
  PART(WidgetRankPlayerRankInfo, widgetRankPlayerRankInfo);
  PART(WidgetRankMemberDetail, widgetRankMemberDetail);
  PART(WidgetRankPersonDetail, widgetRankPersonDetail);
  PART(WidgetRankGuildDetail, widgetRankGuildDetail);
  PART(WidgetGuildTeamLineUp, widgetGuildTeamLineUp);

  void SetInfo(const boards::wire::LeaderboardPlayer::response& personBoard);

 private:
  void OnTapTab(WidgetRankToggleNameSub& tab);
  engine::Routine<> MoveDrawers(engine::Ref<WidgetRankToggleNameSub> last, engine::Ref<WidgetRankToggleNameSub> next);
  engine::Routine<> ShowBoard(boards::Board board);
  void Keep(boards::Board board, boards::Standings standings);
  void OpenDetail(boards::Board board, const boards::Entry& entry);

  engine::Ref<WidgetRankToggleNameSub> mCurrentToggle;
  std::map<boards::Board, engine::Ref<WidgetRankContent>> mPages;  // of the boards that have come
  engine::RoutineRef mShowing;
};

}  // namespace features
