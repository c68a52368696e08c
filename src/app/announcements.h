// News of the operators: at the title once a day, and whenever the player asks for them in the settings.
#pragma once
#include "app/servers.h"
#include "engine/scene/templates.h"
#include "engine/widgets/layout.h"
#include "engine/widgets/scroll_view.h"
#include "ui/view.h"

namespace app {

// Fetches the news of the group of servers and shows them, unless the player has seen them today. Without them the game
// goes on, too.
engine::Routine LandingGetGroupAnnouncementPharse();
// Fetches those of the current server, which the settings show. Nobody is told of a failure.
engine::Routine LandingGetServerAnnouncementPharse();

// One button for each announcement, and the text of the chosen one.
class ViewAnnouncement : public ui::View {
 public:
  engine::Ref<engine::Label> LabelTitle, LabelContent;
  engine::Ref<engine::Links> links;  // on the content
  engine::Ref<engine::Arranger> CategoryButtonGrid;
  engine::Ref<engine::ScrollView> ScrollContent;
  engine::Template categoryButton;

  void SetInfo(GameServerData::Announcements announcements);

 private:
  void SetAnnouncementInfo(size_t i);
  GameServerData::Announcements mAnnouncements;
};

}  // namespace app
