// Where the player chooses a game server.
#pragma once
#include "app/servers.h"
#include "engine/scene/templates.h"
#include "engine/widgets/images.h"
#include "engine/widgets/layout.h"
#include "engine/widgets/scroll_view.h"
#include "ui/view.h"

namespace app {

// Shows the server that was chosen last, else the newest.
class ViewSelectServer : public ui::View {
 public:
  engine::Ref<engine::Sprite> labelServerStatus;
  engine::Ref<engine::Label> labelServerName, labelNum;
  engine::Ref<engine::Button> buttonSelectServer;  // to the full list
  engine::Ref<engine::Button> buttonLogin,
      btnLoginNo;  // the second one in the place of the first when the server is down

  void SetInfo(const std::vector<ServerInfo>& serverList);
  void OnStart() override;

 private:
  void OnSetServer(const ServerInfo& info);
  void OnTapSelectServer();
};

// One server in the list, or one that the account has played on.
class WidgetServerInfo : public engine::Component {
 public:
  engine::Ref<engine::Sprite> spriteStatus;
  engine::Ref<engine::Label> labelServerName, labelServerAreaNumber, labelPlayerLevel;
  engine::Ref<engine::Object> newServerMark, selected;
  engine::Ref<engine::Button> button;

  // `playerLevel` 0: never played there.
  void SetInfo(const ServerInfo& s, int playerLevel, engine::Callback<const ServerInfo&> onChooseServer);
};

// All servers in groups of 20 areas, the newest group first; before them those that the account knows.
class ViewChangeServer : public ui::View {
 public:
  int MaxShowNumber = 20;
  engine::Ref<engine::Arranger> grid, buttongrid;  // of the servers, of the groups
  engine::Ref<engine::ScrollView> ScollView;
  engine::Template serverRow, groupButton;

  engine::Callback<const ServerInfo&> onSelectServer;

  void SetInfo(const std::vector<ServerInfo>& serverList);

 private:
  struct Row {
    ServerInfo server;
    int playerLevel = 0;
  };
  static std::vector<Row> PlayedOn(const std::vector<ServerInfo>& serverList);
  void AddGroup(const std::string& name, std::vector<Row> rows, bool isOpen);
  void Display(const std::vector<Row>& rows);
  void OnTapServer(const ServerInfo& info);
};

// Shows the selection, and hides it when the player wants to log in.
engine::Routine LandingSelectServerPharse();

}  // namespace app
