#include "battle/actions/action.h"

#include <gmock/gmock.h>

#include <functional>
#include <string>
#include <vector>

#include "battle/actions/action_events.h"
#include "battle/actions/tick_action.h"

namespace battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Note {
  int number;
};

// Writes all that happens to it into a shared diary.
class Link : public ChainAction<Link> {
 public:
  Link(std::vector<std::string>& diary, std::string name, Link* parent)
      : ChainAction(parent), mDiary(diary), mName(std::move(name)) {}

  Link& Grow(std::string name) {
    Link* const child = Make<Link>(mDiary, std::move(name), this);
    ChangeAction(child);
    return *child;
  }
  void Enter() override {
    Write("enters");
    Action::Enter();
  }
  void Exit() override {
    Write("exits");
    Action::Exit();
  }

  std::function<void(ActionEvent&)> onNote;

 private:
  void HandleActionEvent(ActionEvent& event) override {
    const Note* note = event.As<Note>();
    if (!note) return;
    Write(std::to_string(note->number));
    if (onNote) onNote(event);
  }
  void OnPending() override { Write("waits"); }
  void OnResume() override { Write("resumes"); }
  void Write(const std::string& what) { mDiary.push_back(mName + " " + what); }

  std::vector<std::string>& mDiary;
  std::string mName;
};

class ActionChain : public testing::Test {
 protected:
  ActionChain() { Step(); }
  ~ActionChain() override { BattleMemory::Release(); }

  std::vector<std::string> Step() {
    root.Update();
    return std::exchange(diary, {});
  }

  std::vector<std::string> diary;
  Link& root = *Make<Link>(diary, "root", nullptr);
  Link& middle = root.Grow("middle");
  Link& leaf = middle.Grow("leaf");
};

TEST_F(ActionChain, DeliversAllEventsDownwardsBeforeAnyUpwards) {
  leaf.SendActionEventUpwards(Note{5});
  middle.SendActionEventUpwards(Note{4});
  root.SendActionEventUpwards(Note{9});  // nobody is above the root
  middle.SendActionEvent(Note{3});
  root.SendActionEvent(Note{1});
  root.SendActionEvent(GEActionComplete{});
  root.SendActionEvent(Note{2});
  EXPECT_THAT(Step(), ElementsAre("root 1", "middle 1", "leaf 1", "root 2", "middle 2", "leaf 2", "middle 3", "leaf 3",
                                  "root 4", "middle 5", "root 5"));
  EXPECT_THAT(Step(), IsEmpty());
}

TEST_F(ActionChain, AUsedEventGoesNoFurther) {
  middle.onNote = [](ActionEvent& event) { event.SetUsed(); };
  root.SendActionEvent(Note{1});
  leaf.SendActionEventUpwards(Note{2});
  EXPECT_THAT(Step(), ElementsAre("root 1", "middle 1", "middle 2"));
}

TEST_F(ActionChain, AReportNamesItsSender) {
  std::vector<Action*> sources;
  root.onNote = [&](ActionEvent& event) { sources.push_back(event.sourceAction); };
  root.SendActionEvent(Note{1});
  root.SendActionEvent({Note{2}, &middle});
  leaf.SendActionEventUpwards(Note{3});
  Step();
  EXPECT_THAT(sources, ElementsAre(nullptr, &middle, &leaf));
}

TEST_F(ActionChain, WhatAHandlerSendsAheadOfThePassArrivesInThatPass) {
  leaf.onNote = [&](ActionEvent& event) {
    if (event.As<Note>()->number != 1) return;
    root.SendActionEvent(Note{2});
    leaf.SendActionEventUpwards(Note{3});
  };
  middle.SendActionEvent(Note{1});
  EXPECT_THAT(Step(), ElementsAre("middle 1", "leaf 1", "middle 3", "root 3"));
  EXPECT_THAT(Step(), ElementsAre("root 2", "middle 2", "leaf 2"));
}

TEST_F(ActionChain, ANewChildHearsNothingBeforeItsFirstStep) {
  root.onNote = [&](ActionEvent& event) {
    if (event.As<Note>()->number == 1) root.Grow("heir");
  };
  root.SendActionEvent(Note{1});
  root.SendActionEvent(Note{2});
  EXPECT_THAT(Step(), ElementsAre("root 1", "middle exits", "leaf exits", "heir enters", "root 2"));
  EXPECT_EQ(root.PreAction(), &middle);
  root.SendActionEvent(Note{3});
  EXPECT_THAT(Step(), ElementsAre("root 3", "heir 3"));
}

TEST_F(ActionChain, TheReportsOfAReplacedChainAreStillHeard) {
  root.onNote = [&](ActionEvent& event) {
    if (event.As<Note>()->number == 1) root.Grow("heir").SendActionEventUpwards(Note{4});
  };
  middle.SendActionEventUpwards(Note{1});
  middle.SendActionEventUpwards(Note{2});
  leaf.SendActionEventUpwards(Note{3});
  EXPECT_THAT(Step(), ElementsAre("root 1", "middle exits", "leaf exits", "heir enters", "root 2", "root 3"));
  EXPECT_THAT(Step(), ElementsAre("root 4"));
}

TEST_F(ActionChain, EnteringForgetsWaitingEventsAndAnExitIsForGood) {
  root.SendActionEvent(Note{1});
  leaf.SendActionEventUpwards(Note{2});
  middle.Exit();
  root.Enter();
  root.SendActionEvent(Note{3});
  EXPECT_THAT(Step(),
              ElementsAre("middle exits", "leaf exits", "root enters", "middle enters", "leaf enters", "root 3"));
}

TEST_F(ActionChain, PendingAndResumeGoFromTheTopDown) {
  root.Pending();
  EXPECT_EQ(root.CalculateDeep(), 3);
  middle.ExitCurrentAction();
  EXPECT_EQ(root.CalculateDeep(), 2);
  root.Resume();
  EXPECT_THAT(diary,
              ElementsAre("root waits", "middle waits", "leaf waits", "leaf exits", "root resumes", "middle resumes"));
}

TEST_F(ActionChain, EventsDoNotPileUpInMemory) {
  const auto exchangeEvents = [&] {
    root.SendActionEvent(Note{1});
    leaf.SendActionEventUpwards(Note{2});
    Step();
  };
  exchangeEvents();
  const std::size_t before = BattleMemory::BytesInUse();
  for (int i = 0; i < 2000; ++i) exchangeEvents();
  EXPECT_EQ(BattleMemory::BytesInUse(), before);
}

TEST(TickAction, FiresByItsPeriodAndWaitsWhileItMayNotRestart) {
  std::vector<int> fired;
  int call = 0;
  TickAction counter(
      3, 2, [&] { fired.push_back(call); }, [&] { return call < 5 ? 3 : 2; }, [&] { return call < 5 || call >= 9; });
  for (call = 1; call <= 13; ++call) counter.Tick();
  EXPECT_THAT(fired, ElementsAre(2, 5, 11, 13));

  int count = 0;
  TickAction everyStep(0, 0, [&] { ++count; });
  everyStep.Add([&] { count += 10; });
  everyStep.Tick();
  everyStep.Tick();
  EXPECT_EQ(count, 22);
}

}  // namespace
}  // namespace battle
