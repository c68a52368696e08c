#pragma once
#include <compare>
#include <string>
#include <string_view>

#include "state/wire.h"

namespace state {

// A quest of the board (the story's and random ones) or of the day.
class QuestData {
 public:
  enum class QuestType { DAILY, MAIN };

  int Id = 0;  // row of DailyQuest or of MainQuest
  bool Accepted = false;
  int Slot = 0;  // on the board, from 1
  int Progress = 0;
  int ProgressTotal = 0;
  QuestType Type = QuestType::MAIN;

  bool Completed() const { return Progress >= ProgressTotal; }

  // Only for quests of the board.
  bool IsMainQuest() const;  // of the story
  bool IsRandomQuest() const;
  int Chapter() const;
  int ConditionParamId() const;
  int OfferDialogId() const;
  int CompletedDialogId() const;

  // What the player has seen of it: remembered on this device until he claims the reward.
  enum Seen { DetailPage = 1, CompleteAnim = 2 };
  bool HaveSeenDetailPage() const { return HaveSeen(DetailPage); }
  bool HaveSeenCompleteAnim() const { return HaveSeen(CompleteAnim); }
  void SetSeen(Seen what) const;
  void ForgetSeen() const;

 private:
  std::string_view GetLocalStoreKey() const;
  bool HaveSeen(Seen what) const;
};

enum class MissionCompleteState { CANREWARD = 1, NOTCOMPLETE, REWARDED };

// A target of the first seven days. GameData leaves name, condition and rewards empty; the screen fills them in on
// copies of its own.
class MissionProgressData {
 public:
  int Id = 0;  // row of DailyQuest
  std::string MissionName;
  int ProgressCurrent = 0;
  int ProgressTotal = 0;
  bool Accepted = false;  // the reward has been claimed
  std::string AccomplishConditionType;
  proto::Records<wire::Item> Rewards;

  MissionCompleteState CompleteState() const {
    if (ProgressCurrent < ProgressTotal) return MissionCompleteState::NOTCOMPLETE;
    return Accepted ? MissionCompleteState::REWARDED : MissionCompleteState::CANREWARD;
  }
  bool CanReward() const { return CompleteState() == MissionCompleteState::CANREWARD; }

  // Sorts claimable quests first and claimed ones last.
  friend auto operator<=>(const MissionProgressData& a, const MissionProgressData& b) {
    return a.CompleteState() != b.CompleteState() ? a.CompleteState() <=> b.CompleteState() : a.Id <=> b.Id;
  }
};

}  // namespace state
