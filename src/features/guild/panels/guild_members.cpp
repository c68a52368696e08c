/*
 * Fills a member's row and the detail sheet that the row opens, and carries out what the player
 * may do to that member or to the guild. Both draw the common part through ShowMember. The sheet
 * offers buttons according to a single guild::Power, then fetches the member's heroes. The actions
 * follow one pattern: ask the player, call the server quietly, let Settle report a failure and
 * close the sheet, and only on success update or close the hall.
 */
#include "features/guild/panels/guild_members.h"

#include "data/localisation.h"
#include "data/tables/GuildRole.h"
#include "data/tables/Localization.h"
#include "features/guild/main/guild_errors.h"
#include "features/guild/main/guild_rules.h"
#include "features/guild/main/view_guild.h"
#include "features/profile/player_details.h"
#include "features/profile/player_icons.h"
#include "proto/guild.sproto.h"
#include "proto/heroes.sproto.h"
#include "state/guild/guild_team_data.h"
#include "ui/boxes/system_msg_box.h"
#include "ui/items/icons.h"
#include "ui/view_manager.h"
#include "ui/widgets/clock_text.h"

namespace features {

using data::Loc;
using state::GameData;
using ui::ViewManager;
using namespace data::ERId;
namespace wire = state::wire;

COMPONENT(features::WidgetGuildMemberFace, engine::Component)
COMPONENT(features::WidgetGuildMemberInfo, features::WidgetGuildMemberFace)
COMPONENT(features::WidgetGuildMemberDetail, ui::WidgetPlayTween)

void guild::CloseHall(int farewell) {
  // The team data is left here as well, so callers need only have cleared the guild id, which
  // guild::Forget does as part of their calls.
  GameData::GetGuildCurrentTeamData().LeaveGuildTeam();
  ViewManager::RedMessage(Loc::Str(farewell));
  if (auto* hall = ViewManager::GetView<ViewGuild>()) hall->Close();
}

void WidgetGuildMemberFace::ShowMember(const wire::GuildPlayer& member) {
  spriteIcon->name = ui::UIHelper::GetPlayerHead(member.head);
  spriteFrame->name = ui::UIHelper::GetPlayerFrame(member.frame);
  labelName->text = member.name;
  labelLevel->text = std::to_string(+member.level);
  labelVip->text = fmt::format("VIP {}", +member.vip);
  labelBattlePower->text = std::to_string(+member.battlePower);
  labelPost->text = guild::RoleName(member.role);
  labelOnlineTime->text = Loc::Str(LOC_PAN_GUILD_BATTLE_LAST_TIMES, ui::SinceText(member.time));
  crown->SetActive(member.role == GUILD_ROLE_OWNER);
}

void WidgetGuildMemberInfo::SetInfo(WidgetGuildMemberDetail& memberDetail, GuildMember data, int myRole) {
  ShowMember(*data);
  // The handler shares ownership of the record, so the sheet shows its contents as they are at the
  // tap. `myRole` is a plain copy: after a change of role the row offers the old powers until
  // SetInfo runs again. `memberDetail` is held by reference and must outlive the click.
  buttonInfo->click.Set(&memberDetail, [&memberDetail, data, myRole] { memberDetail.SetInfo(data, myRole); });
}

void WidgetGuildMemberDetail::SetInfo(GuildMember data, int myRole) {
  mData = std::move(data);
  face->ShowMember(*mData);
  using enum guild::Power;
  // One value decides about all the buttons, so rights that exclude each other can't appear
  // together. Manage is the one that shows two, kicking out and handing over; a power not named
  // below shows none.
  const guild::Power power = guild::PowerOver(*mData, GameData::Player.Id, myRole, core::TimeClock::Now());
  const auto offer = [this](engine::Button& button, bool shown, auto action) {
    button.Show(shown);
    button.click.Set(this, action);
  };
  offer(*buttonQuitGuild, power == Dismiss, &WidgetGuildMemberDetail::OnTapDismiss);
  offer(*buttonLeaveGuild, power == Leave, &WidgetGuildMemberDetail::OnTapLeave);
  offer(*buttonKickOut, power == Manage, &WidgetGuildMemberDetail::OnTapKick);
  offer(*buttonGiveGuild, power == Manage, &WidgetGuildMemberDetail::OnTapGive);
  offer(*buttonDownLeader, power == Impeach, &WidgetGuildMemberDetail::OnTapImpeach);
  // Takes the place of the impeach button while it is too early, and its tap only tells how many
  // days the leader must have been away.
  offer(*buttonDownLeaderDisable, power == ImpeachLater,
        [] { ViewManager::RedMessage(Loc::Str(LOC_GUILD_LOG_IMPEACH_FAILURE_PROMPT, guild::DaysToImpeach)); });
  SetInfo(Callback());
  // The sheet is reused for one member after another. Without the stop, a slow answer for the
  // previous member could fill the grid under the new one's name.
  mFetch.Stop();
  mFetch = Run(FetchHeroes());
}

engine::Routine<> WidgetGuildMemberDetail::FetchHeroes() {
  // Rows and count are cleared before the wait, so the last member's heroes are not on show
  // meanwhile, nor after a call that fails.
  heroIconGrid->rows->DestroyChildrenNow();
  labelHeroCount->text = "";
  const auto answer = co_await state::Ask<wire::PlayerAllHeroesInfo>({.playerId = mData->id});
  if (!answer) co_return;
  const auto heroes = HeroCatalogue(answer->heroes);
  // The catalogue also lists heroes that the member lacks, so the owned ones are counted apart: 12
  // owned among 40 entries reads "12/40".
  const auto owned = std::ranges::count_if(heroes, [](const auto& entry) { return entry.Has; });
  labelHeroCount->text = fmt::format("{}/{}", owned, heroes.size());
  heroIconGrid->Fill<WidgetArenaHeroInfo>(heroes, [this](WidgetArenaHeroInfo& icon, const auto& entry) {
    engine::Guard("a member's hero", [&] { icon.SetInfo(entry, +mData->id); });
  });
}

engine::Routine<bool> WidgetGuildMemberDetail::ConfirmAboutHim(int question) {
  // The name was typed by a player, so it is escaped before it goes into the text. It comes from
  // the face, which still holds it after OnTapKick has closed the sheet.
  return ui::Confirm(Loc::Str(question, engine::Text::Escape(face->labelName->text)));
}

// Tells how a quiet call has failed. The sheet closes, unless the fault lies not with the guild and may pass.
bool WidgetGuildMemberDetail::Settle(const state::CallOutcome& outcome) {
  constexpr int64_t FirstGameError = 100;
  const int64_t code = outcome.ErrorCode();
  // Codes below 100 are shown as a server error and leave the sheet open for another try. From 100
  // on the sheet closes with a general toast, except that the two codes named next close it
  // without one.
  if (outcome.error && code < FirstGameError) ui::SystemMsgBox::ShowServerError(*outcome.error);
  if (code >= FirstGameError && code != net::PLAYER_KICKOFF && code != net::NOT_IN_GUILD)
    ViewManager::RedMessage(Loc::Str(LOC_GUILD_OPERATION_ERROR));
  // OnTapKick has closed the sheet before it gets here, and the check on ActiveSelf keeps Close
  // from running a second time.
  if ((outcome || code >= FirstGameError) && GetObject().ActiveSelf()) Close();
  return bool(outcome);
}

engine::Routine<> WidgetGuildMemberDetail::OnTapImpeach() {
  if (!co_await ConfirmAboutHim(LOC_GUILD_LOG_IMPEACH_PROMPT)) co_return;
  // Quietly leaves the reporting of errors to Settle, which must therefore see the answer before
  // anything else is done with it.
  const auto answer = co_await guild::Ask<wire::GuildDelate>({.playerId = mData->id}).Quietly();
  if (!Settle(answer)) co_return;
  if (auto* hall = ViewManager::GetView<ViewGuild>()) hall->UpdateLeader(GameData::Player.Id);
  ViewManager::GreenMessage(Loc::Str(LOC_GUILD_LOG_IMPEACH_PROMPT_SUCCESS));
}

engine::Routine<> WidgetGuildMemberDetail::OnTapGive() {
  if (!co_await ConfirmAboutHim(LOC_GUILD_LOG_TRANSFER)) co_return;
  const auto answer = co_await guild::Ask<wire::GuildGive>({.playerId = mData->id}).Quietly();
  if (!Settle(answer)) co_return;
  if (auto* hall = ViewManager::GetView<ViewGuild>()) hall->UpdateLeader(mData->id);
  ViewManager::GreenMessage(Loc::Str(LOC_GUILD_LOG_TRANSFER_SUCCESS));
}

engine::Routine<> WidgetGuildMemberDetail::OnTapKick() {
  // The id is copied first, because the sheet closes before the question is asked. From then on
  // another row may open it and replace mData, and the wrong member would be kicked out.
  const int64_t member = mData->id;
  Close();
  if (!co_await ConfirmAboutHim(LOC_PAN_GUILD_DETAIL_ENSURE_KICK_OUT)) co_return;
  const auto answer = co_await guild::Ask<wire::GuildKickOut>({.playerId = member}).Quietly();
  if (!Settle(answer)) co_return;
  ViewManager::RedMessage(Loc::Str(LOC_PAN_GUILD_DETAIL_ALREADY_KICKED_OUT));
  if (auto* hall = ViewManager::GetView<ViewGuild>()) hall->UpdateKickMember(member);
}

engine::Routine<> WidgetGuildMemberDetail::OnTapDismiss() {
  if (!co_await ui::Confirm(Loc::Str(LOC_GUILD_PROMPT_BOX_DISSOLUTION))) co_return;
  const auto answer = co_await guild::Ask<wire::GuildDismiss>({}, guild::Forget).Quietly();
  if (Settle(answer)) guild::CloseHall(LOC_GUILD_PROMPT_DISSOLUTION);
}

engine::Routine<> WidgetGuildMemberDetail::OnTapLeave() {
  co_await state::GuildTeamData::CheckLoadData(false);  // when it fails, the ordinary question is asked
  // Looked at after the wait, since the player's place in the guild can change while the data
  // loads; there is then nothing left to ask.
  if (guild::IsBeingForcedOut()) co_return;
  // A team that is already established gets a different warning from the usual one about the
  // waiting time after leaving.
  const bool climbs = GameData::GetGuildCurrentTeamData().Established();
  if (!co_await ui::Confirm(Loc::Str(climbs ? LOC_PAN_GUILD_TEAM_LEAVE_NOTICE : LOC_GUILD_LEAVE_GUILD_CD_NOTICE)))
    co_return;
  const auto answer = co_await guild::Ask<wire::GuildLeave>({}, guild::Forget).Quietly();
  if (Settle(answer)) guild::CloseHall(LOC_GUILD_PROMPT_OUT);
}

}  // namespace features
