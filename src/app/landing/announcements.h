// News of the operators: at every landing, and whenever the player asks for them in the settings.
#pragma once
#include "app/landing/servers.h"
#include "engine/widgets/list.h"
#include "engine/widgets/scroll_view.h"
#include "ui/view.h"

namespace app {

class Landing;

// Fetches the news of the group of servers and shows them. After a failure the game goes on without them.
engine::Routine<> LandingGetGroupAnnouncementPharse(engine::Ref<Landing> landing);
// Fetches the current server's news, which the settings show. The player is not told of a failure.
engine::Routine<> LandingGetServerAnnouncementPharse();

// One button for each announcement, and the text of the chosen one.
class ViewAnnouncement : public ui::View {
 public:
  PART(engine::Label, LabelTitle, LabelContent);
  PART(engine::Links, links);  // the web links in LabelContent
  PART(engine::List, CategoryButtonGrid);
  PART(engine::ScrollView, ScrollContent);

  void SetInfo(const GameServerData::Announcements& announcements);

 private:
  void SetAnnouncementInfo(const AnnouncementInfo& announcement);
};

}  // namespace app
