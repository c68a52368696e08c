// What the arena tells when it opens: the end of a week, and what the last battle has brought.
#pragma once
#include "ui/items/item_slots.h"
#include "ui/view.h"

namespace features {

class ViewArenaNewWeek : public ui::View {
 public:
  PART(engine::Label, labelLastRank, labelLastPoints, labelStartPoints, labelAllPoints);
  void SetInfo(int lastWeekRank, int lastWeekHonorPoint, int currentWeekInitHonorPoint, int currentHonorPoint);
};

class ViewArenaHonorUp : public ui::View {
 public:
  PART(engine::Label, labelEarnPoints, labelEarnRank, labelRank);
  PART(engine::Object, opponentChanged, opponentUnchanged, rankUp, rankUnchanged);
  void SetInfo(int earnHonorPoint, int earnRank, int rank, bool opponentChange);
};

// A new best place, and its reward.
class ViewArenaHistoryRecord : public ui::View {
 public:
  PART(engine::Label, labelRank);
  PART(ui::WidgetItemInfo, reward);
  void SetInfo(int rank, int itemId, int itemNum);
};

// Shows those of the three that are due, one after the other.
engine::Routine<> ShowArenaResults(int rank);

}  // namespace features
