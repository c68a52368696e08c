// Where the player chooses a game server.
#pragma once
#include "app/landing/servers.h"
#include "engine/widgets/images.h"
#include "engine/widgets/list.h"
#include "ui/view.h"

namespace app {

// Shows the server that was chosen last, else the newest.
class ViewSelectServer : public ui::View {
 public:
  PART(engine::Sprite, labelServerStatus);
  PART(engine::Label, labelServerName, labelNum);
  PART(engine::Button, buttonSelectServer);       // to the full list
  PART(engine::Button, buttonLogin, btnLoginNo);  // the second one in the place of the first when the server is down

  void SetInfo(const std::vector<ServerInfo>& serverList);
  void OnStart() override;

 private:
  void OnSetServer(const ServerInfo& info);
  void OnTapSelectServer();
};

// One server in the list, or one that the account has played on.
class WidgetServerInfo : public engine::Component {
 public:
  PART(engine::Sprite, spriteStatus);
  PART(engine::Label, labelServerName, labelServerAreaNumber, labelPlayerLevel);
  PART(engine::Object, newServerMark, selected);
  PART(engine::Button, button);

  // `playerLevel` 0: never played there.
  void SetInfo(const ServerInfo& s, int playerLevel, engine::Callback<const ServerInfo&> onChooseServer);
};

// All servers in groups of 20 areas, the newest group first; before them those that the account knows.
class ViewChangeServer : public ui::View {
 public:
  int FIELD(MaxShowNumber, 20);
  PART(engine::List, grid, buttongrid);  // grid lists the servers, buttongrid the groups

  engine::Callback<const ServerInfo&> onSelectServer;

  void SetInfo(const std::vector<ServerInfo>& serverList);
  void OnStart() override;

 private:
  struct Row {
    ServerInfo server;
    int playerLevel = 0;
  };
  struct Group {
    std::string name;
    std::vector<Row> rows;
    bool isOpen = false;
  };
  std::vector<Group> GroupsOf(const std::vector<ServerInfo>& serverList) const;
  static std::vector<Row> PlayedOn(const std::vector<ServerInfo>& serverList);
  void Display(const std::vector<Row>& rows);
  void OnTapServer(const ServerInfo& info);
};

// Shows the selection, and hides it when the player wants to log in.
engine::Routine<> LandingSelectServerPharse();

}  // namespace app
