// The hall of the player's guild: its banner, its members, and the doors to the teams and to the guild arena. The home
// HUD opens it with a fresh record of the guild, which is then changed in place and never fetched again.
#pragma once
#include "engine/widgets/list.h"
#include "features/home/screens.h"
#include "ui/view.h"

namespace features {

class WidgetGuildAccess;
class WidgetGuildEmblem;
class WidgetGuildLog;
class WidgetGuildMemberDetail;
class WidgetGuildMemberInfo;
class WidgetGuildRewardSign;
class WidgetGuildSetting;

namespace screen {

// Opens the view of the guild arena at `page`. The hall sends this request once it has fetched `arena`.
struct GuildArenaView {
  // Shared with the shop and the hall, which shows some of it when the view has closed. Change it in place.
  std::shared_ptr<wire::GetGuildArenaInfo::response> arena;
  std::shared_ptr<wire::GuildInfo> guild;
  int myRole = 0;  // row of GuildRole
  GuildArena::Page page = GuildArena::Page::Usual;
};

}  // namespace screen

// A door of the hall, which may still be locked.
class LockableButton : public engine::Component {
 public:
  PART(engine::Button, button);
  PART(engine::Object, unlocked, locked);

  void SetInfo(bool isUnlocked, engine::Callback<> onTap);
};

class ViewGuild : public ui::View {
 public:
  PART(WidgetGuildEmblem, banner);
  PART(engine::Label, labelGuildID, labelGuildNum, labelGuildArenaPoint, labelAnnouncement);
  PART(engine::Button, buttonGuildLog, buttonGuildList, buttonSetting, buttonRewardSign);
  PART(LockableButton, buttonBattleBoss, buttonGuildArena);
  PART(engine::List, gridMember);
  PART(engine::Object, guildMain, redHintSign, redHintTeam, redHintArena);
  PART(WidgetGuildMemberInfo, ownMemberInfo);
  PART(WidgetGuildMemberDetail, memberDetail);
  PART(WidgetGuildSetting, guildSetting);
  PART(WidgetGuildLog, guildLog);
  PART(WidgetGuildAccess, guildAccess);
  PART(WidgetGuildRewardSign, guildRewardSign);

  void SetInfo(std::shared_ptr<state::wire::GuildInfo> data);
  void UpdateInfo() override;  // the guild's ring points, the red dots and the doors

  // The hall is hidden while the arena is open. `callback` runs when that has been opened, and not after an error.
  void OpneGuildArena(engine::Callback<> callback = {}) { Run(EnterArena({.opened = std::move(callback)})); }
  void OpneGuildArenaWithShop() { Run(EnterArena({.page = screen::GuildArena::Page::Shop})); }
  engine::Routine<> EnterArena(screen::GuildArena asked);
  engine::Routine<> EnterTeams(engine::Callback<> afterStart);
  void TapBattleBossByTutorial(engine::Callback<> afterStartCallback);

  // Call these when the server has accepted the change.
  void UpdateLeader(int64_t playerId);
  void UpdateKickMember(int64_t playerId);

  void OnCreate() override;
  void OnStart() override;

 private:
  void ShowArms();
  void ShowMembers();
  engine::Routine<> OnTapLog();
  void OnTapSetting();
  void EventRefreshGuildData(uint64_t code);

  std::shared_ptr<state::wire::GuildInfo> mGuildInfo;
  std::shared_ptr<state::wire::GetGuildArenaInfo::response> mArena;  // what the arena's view was opened with last
  int mMyRole = 0;
};

}  // namespace features
