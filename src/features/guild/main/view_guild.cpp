/*
 * Runs the guild's hall from one shared record of the guild. SetInfo() stores the record and draws
 * it through ShowArms(), ShowMembers() and UpdateInfo(); later changes go into the same record,
 * and only the part concerned is drawn again. EnterTeams() and EnterArena() ask the server before
 * they open anything, and they give up if the hall is closing or a forced exit has begun
 * meanwhile. The hall also listens for the server's push that the player has lost his guild, which
 * starts such an exit.
 */
#include "features/guild/main/view_guild.h"

#include "data/localisation.h"
#include "data/tables/GuildRole.h"
#include "data/tables/Localization.h"
#include "data/tables/texts_guild.h"
#include "features/guild/main/guild_emblem.h"
#include "features/guild/main/guild_errors.h"
#include "features/guild/main/guild_rules.h"
#include "features/guild/panels/guild_members.h"
#include "features/guild/panels/guild_panels.h"
#include "features/guild/panels/guild_sign.h"
#include "features/home/hud/home_hud.h"
#include "net/game_client.h"
#include "proto/guild.sproto.h"
#include "proto/guild_arena.sproto.h"
#include "state/guild/guild_data.h"
#include "state/guild/guild_team_data.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;
namespace wire = state::wire;

COMPONENT(features::LockableButton, engine::Component)
VIEW(features::ViewGuild, ui::View, "View/Guild/ViewGuild")

static const bool hallProvided = Screens::Provide<screen::Guild>([](const screen::Guild& asked) {
  auto& view = ViewManager::Show<ViewGuild>();
  view.SetInfo(asked.info);
  return &view;
});

// The arena is reached only through an open hall; without one the request does nothing. The result
// is null because the view opens later, once the server has answered.
static const bool arenaDoorProvided = Screens::Provide<screen::GuildArena>([](const screen::GuildArena& asked) {
  if (auto* hall = ViewManager::GetView<ViewGuild>()) hall->Run(hall->EnterArena(asked));
  return nullptr;
});

void LockableButton::SetInfo(bool isUnlocked, engine::Callback<> onTap) {
  unlocked->SetActive(isUnlocked);
  locked->SetActive(!isUnlocked);
  // UpdateInfo() calls this again and again, so the old handler must go first, or one tap would
  // open the door several times. A locked door is left with no handler.
  button->click.Clear();
  if (isUnlocked) button->click.Add(std::move(onTap));
}

void ViewGuild::OnCreate() { net::GameClient::Instance().OnReceiveNotify.Add(this, &ViewGuild::EventRefreshGuildData); }

void ViewGuild::OnStart() {
  buttonGuildLog->click.Set(this, &ViewGuild::OnTapLog);
  buttonGuildList->click.Set(this, [this] { guildAccess->SetInfo(); });
  buttonSetting->click.Set(this, &ViewGuild::OnTapSetting);
  buttonRewardSign->click.Set(this,
                              [this] { guildRewardSign->SetInfo(mGuildInfo->sign, {this, &ViewGuild::UpdateInfo}); });
}

void ViewGuild::SetInfo(std::shared_ptr<wire::GuildInfo> data) {
  // A missing record or sign entry is replaced by an empty one, because the methods below read
  // both without a check.
  mGuildInfo = data ? std::move(data) : std::make_shared<wire::GuildInfo>();
  if (!mGuildInfo->sign) mGuildInfo->sign = std::make_shared<wire::GuildSignInfo>();
  banner->labelName->text = mGuildInfo->name;
  labelGuildID->text = std::to_string(+mGuildInfo->id);
  labelGuildNum->text = guild::MemberCount(std::ssize(mGuildInfo->members));
  ShowArms();
  ShowMembers();
  UpdateInfo();
  if (HomeHUD* hud = HomeHUD::Find()) hud->CheckTutorialInGuild();
}

void ViewGuild::ShowArms() {
  banner->SetInfo(mGuildInfo->flag);
  labelAnnouncement->text = mGuildInfo->announcement;
  // An announcement that is empty or only spaces shows the default text. Only the label changes;
  // the record keeps what it had.
  if (labelAnnouncement->text.find_first_not_of(' ') == std::string::npos)
    labelAnnouncement->text = Loc::Str(LOC_GUILD_NO_MOTTO);
}

void ViewGuild::ShowMembers() {
  const auto& members = mGuildInfo->members;
  const auto own = std::ranges::find_if(members, [](const auto& member) { return member->id == GameData::Player.Id; });
  // The role has to be known before the list is filled, as each row receives it. A player who is
  // not in the list counts as an ordinary member, and his own row is hidden.
  mMyRole = own != members.end() ? int((*own)->role) : GUILD_ROLE_MEMBER;
  int place = 0;
  gridMember->Refill<WidgetGuildMemberInfo>(members, [&](WidgetGuildMemberInfo& row, const auto& member) {
    row.GetObject().name = fmt::format("Member{}", ++place);
    row.SetInfo(*memberDetail, member, mMyRole);
  });
  ownMemberInfo->Show(own != members.end());
  if (own != members.end()) ownMemberInfo->SetInfo(*memberDetail, *own, mMyRole);
  buttonSetting->Show(mMyRole == GUILD_ROLE_OWNER);
}

void ViewGuild::UpdateInfo() {
  // The arena's answer is shared with its view and the shop, so its points may be newer than those
  // in the record. They are copied over before the label is written.
  if (mArena) mGuildInfo->arenaPoint = mArena->guildPoint;
  labelGuildArenaPoint->text = std::to_string(+mGuildInfo->arenaPoint);
  redHintSign->SetActive(!mGuildInfo->sign->signToday);
  redHintTeam->SetActive(GameData::IsUnlockGuildTeam() && !state::GuildTeamData::IsStartBattleCurrent());
  // Until the arena has been opened from this hall, mArena is null and the count in GuildData
  // decides alone. After that, both counts must be above 0 for the dot to show.
  redHintArena->SetActive((!mArena || mArena->myBattleCount > 0) && GameData::IsUnlockGuildArena() &&
                          GameData::GuildData.GuildArenaBattleCount > 0);
  buttonBattleBoss->SetInfo(GameData::IsUnlockGuildTeam(), {this, [this] { TapBattleBossByTutorial({}); }});
  buttonGuildArena->SetInfo(GameData::IsUnlockGuildArena(), {this, [this] { OpneGuildArena(); }});
}

void ViewGuild::TapBattleBossByTutorial(engine::Callback<> afterStartCallback) {
  Run(EnterTeams(std::move(afterStartCallback)));
}

engine::Routine<> ViewGuild::EnterTeams(engine::Callback<> afterStart) {
  if (!co_await state::GuildTeamData::GetGuildTeamInfoFromSever(false)) co_return;
  // The hall may have begun to close during the wait, so this is checked again before anything
  // opens.
  if (IsClosing() || guild::IsBeingForcedOut()) co_return;
  if (!GameData::GetGuildCurrentTeamData().IsValid)
    ViewManager::RedMessage(Loc::Str(LOC_PAN_GUILD_TEAM_UNABLE_JOIN));
  else if (HomeHUD* hud = HomeHUD::Find())
    hud->TapGuildTeam(afterStart);
}

engine::Routine<> ViewGuild::EnterArena(screen::GuildArena asked) {
  const auto answer = co_await guild::AskArena<wire::GetGuildArenaInfo>({});
  if (!answer || IsClosing() || guild::IsBeingForcedOut()) co_return;
  // This one object goes to the arena's view and stays here too, so UpdateInfo() sees what is
  // changed in it there.
  mArena = proto::Make(*answer);
  ui::View* arena = Screens::Open(screen::GuildArenaView{mArena, mGuildInfo, mMyRole, asked.page});
  // If no view opened, there is nothing to hide the hall behind, and `opened` does not run.
  if (!arena) co_return;
  // Any sooner, the base would show through the arena as it fades in.
  arena->afterStartTween.Add(this, [this, arena] { ViewManager::HideBehind(*arena, GetObject()); });
  asked.opened();
}

engine::Routine<> ViewGuild::OnTapLog() {
  const auto answer = co_await guild::Ask<wire::GuildLog>({});
  // An empty log opens no panel.
  if (answer && !answer->logs.empty()) guildLog->SetInfo(answer->logs);
}

void ViewGuild::OnTapSetting() {
  guildMain->SetActive(false);
  // The panel works on the same shared record, so drawing the arms and the announcement again is
  // enough when it hands back.
  guildSetting->SetInfo(mGuildInfo, {this, [this] {
                                       guildMain->SetActive(true);
                                       ShowArms();
                                     }});
}

void ViewGuild::UpdateLeader(int64_t playerId) {
  // Everyone else drops to ordinary member, which leaves no second owner. ShowMembers() then works
  // out mMyRole afresh, so the settings button disappears for a player who has handed over the
  // guild.
  for (const auto& member : mGuildInfo->members)
    member->role = member->id == playerId ? GUILD_ROLE_OWNER : GUILD_ROLE_MEMBER;
  ShowMembers();
}

void ViewGuild::UpdateKickMember(int64_t playerId) {
  std::erase_if(mGuildInfo->members.Set(), [=](const auto& member) { return member->id == playerId; });
  ShowMembers();
}

void ViewGuild::EventRefreshGuildData(uint64_t code) {
  // Other pushes arrive here too and are ignored. A hall that is already closing starts no exit.
  if (code == guild::NotifyNoGuild && !IsClosing()) guild::ForceQuitGuild(Loc::Str(LOC_GUILD_OPERATION_ERROR_TEAM_1));
}

}  // namespace features
