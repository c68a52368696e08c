// The message board of the player's team: lines that the server keeps, not a live chat.
#pragma once
#include "engine/widgets/buttons.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_input.h"

namespace features {

class WidgetGuildTeamChat : public engine::Component {
 public:
  PART(engine::Label, labelText);
  PART(engine::TextInput, inputMessage);
  PART(engine::Button, buttonSend);
  PART(engine::ScrollView, scrollView);
  PART(engine::Listener, chatShadow);  // covers the board of a player without a team, and tells him why

  void UpdateInfo();  // fetches nothing: shows the board with the lines of GameData
  void Hide() { Show(false); }
  engine::Routine<> OnTapSend();
  static std::string GetBoardValue();

  void Created() override;

 private:
  engine::Routine<> ScrollToEnd();

  engine::RoutineRef mScrolling;
};

}  // namespace features
