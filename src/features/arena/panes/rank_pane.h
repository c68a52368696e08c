// The arena's third pane: the top of the ladder as it stands now.
#pragma once
#include "engine/widgets/list.h"
#include "features/arena/panes/own_card.h"

namespace features {

class WidgetArenaRank : public engine::Component {
 public:
  PART(WidgetArenaPlace, place);
  PART(ui::WidgetItemInfo, heroIconInfo);
  PART(engine::Label, labelName, labelLevel, labelHonorPoint);
  PART(engine::Button, buttonPlayerDes);

  void SetInfo(WidgetArenaDetailTeam& detailTeam, std::shared_ptr<state::wire::ArenaPlayer> player);
};

class ContentArenaRank : public engine::Component {
 public:
  PART(WidgetArenaPlayer, widgetPlayer);
  PART(engine::List, gridRank);

  // Call it each time the pane is selected. It asks the server until an answer has come, and then never again.
  void Init(WidgetArenaDetailTeam& detailTeam, int rank);

 private:
  engine::Routine<> DoFetchNew(engine::Ref<WidgetArenaDetailTeam> detailTeam);

  bool mAsked = false;  // the answer has come, or is on its way
};

}  // namespace features
