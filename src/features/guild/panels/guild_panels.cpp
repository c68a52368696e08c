/*
 * Runs the settings form, the log and the list of requests in the guild's hall. The form works on
 * its own copies of the choices and writes them into the shared GuildInfo only once the server has
 * accepted them, so going back discards them. Closing it runs the callback that the hall passed
 * in. Disbanding takes another way out and closes the whole hall. The log and the request list
 * open through the SetInfo they inherit and then fill their rows.
 */
#include "features/guild/panels/guild_panels.h"

#include <ranges>

#include "data/localisation.h"
#include "data/tables/Localization.h"
#include "features/guild/main/guild_errors.h"
#include "features/guild/main/guild_rules.h"
#include "features/guild/panels/guild_members.h"
#include "proto/guild.sproto.h"
#include "ui/view_manager.h"

namespace features {

using data::Loc;
using ui::ViewManager;
using namespace data::ERId;
namespace wire = state::wire;

COMPONENT(features::WidgetGuildSetting, engine::Component)
COMPONENT(features::WidgetGuildLogUnit, engine::Component)
COMPONENT(features::WidgetGuildLog, ui::WidgetPlayTween)
COMPONENT(features::WidgetGuildAccess, ui::WidgetPlayTween)

void WidgetGuildSetting::SetInfo(std::shared_ptr<wire::GuildInfo> data, engine::Callback<> closed) {
  mGuild = std::move(data);
  mClosed = std::move(closed);
  Show(true);
  picker->SetInfo(mGuild->flag);
  picker->preview->labelName->text = mGuild->name;
  // A new guild's motto is one space, which would hide the field's hint.
  const std::string& motto = mGuild->announcement;
  inputAnnouncement->SetText(motto == " " ? "" : motto);
  // Odd join types count as open: 1 is open, 0 and 2 are not. OnTapConfirm writes back only 1 or
  // 0.
  SetOpen(mGuild->joinType % 2 != 0);
  SetLevelLimit(MinLevelLimit);
  // There are just two states, so both arrows do the same and flip the current one.
  for (const auto& arrow : {buttonVerifyLeft, buttonVerifyRight}) arrow->click.Set(this, [this] { SetOpen(!mIsOpen); });
  buttonLevelLimitLeft->click.Set(this, [this] { SetLevelLimit(mLevelLimit - 1); });
  buttonLevelLimitRight->click.Set(this, [this] { SetLevelLimit(mLevelLimit + 1); });
  buttonConfirm->click.Set(this, &WidgetGuildSetting::OnTapConfirm);
  buttonDesmissedGuild->click.Set(this, &WidgetGuildSetting::OnTapDismiss);
  buttonBack->click.Set(this, &WidgetGuildSetting::Close);
}

void WidgetGuildSetting::SetOpen(bool isOpen) {
  mIsOpen = isOpen;
  labelVerifyDes->text = Loc::Str(isOpen ? LOC_GUILD_VERIGY_ALLOW : LOC_GUILD_VERIGY_NOT_ALLOW);
}

void WidgetGuildSetting::SetLevelLimit(int level) {
  // The arrows pass one step beyond the present value and rely on this clamp: at 30 the left one
  // asks for 29 and stays at 30, at 70 the right one asks for 71 and stays at 70.
  mLevelLimit = std::clamp(level, MinLevelLimit, MaxLevelLimit);
  labelLevelLimit->text = std::to_string(mLevelLimit);
}

engine::Routine<> WidgetGuildSetting::OnTapConfirm() {
  // An empty field is turned back into the stored form, one space. A guild that never had a motto
  // thus compares as unchanged when the field is left empty.
  const std::string motto = inputAnnouncement->GetText().empty() ? " " : inputAnnouncement->GetText();
  const bool changed = mGuild->announcement != motto;
  // `type` tells whether the motto is new. If it isn't, a space goes out in its place, while flag
  // and join type are sent in either case.
  const wire::GuildSet::request request{
      .type = changed, .joinType = mIsOpen ? 1 : 0, .flag = picker->Chosen(), .announcement = changed ? motto : " "};
  const auto answer = co_await guild::Ask<wire::GuildSet>(request).Expect(net::NOT_GUILD_OWNER);
  if (answer.ErrorCode() == net::NOT_GUILD_OWNER) ViewManager::RedMessage(Loc::Str(LOC_GUILD_OPERATION_ERROR));
  if (!answer) co_return;
  // The hall shares this record, so it is changed only after success and before Close, whose
  // callback may read it.
  mGuild->flag = request.flag;
  mGuild->joinType = request.joinType;
  mGuild->announcement = motto;
  Close();
}

engine::Routine<> WidgetGuildSetting::OnTapDismiss() {
  if (!co_await ui::Confirm(Loc::Str(LOC_GUILD_PROMPT_BOX_DISSOLUTION))) co_return;
  const auto answer = co_await guild::Ask<wire::GuildDismiss>({}, guild::Forget).Expect(net::NOT_GUILD_OWNER);
  if (answer.ErrorCode() == net::NOT_GUILD_OWNER) ViewManager::RedMessage(Loc::Str(LOC_GUILD_OPERATION_ERROR));
  // Close is not called here: the hall goes as a whole, and `mClosed` does not run.
  if (answer) guild::CloseHall(LOC_GUILD_PROMPT_DISSOLUTION);
}

void WidgetGuildSetting::Close() {
  Show(false);
  mClosed();
}

void WidgetGuildLog::SetInfo(const proto::Records<wire::GuildLogDateInfo>& logs) {
  // Rows are destroyed when the panel closes, so the next opening starts from an empty table.
  OnClose = {this, [this] { tabelLog->rows->DestroyChildrenNow(); }};
  SetInfo(Callback());
  tabelLog->Fill<WidgetGuildLogUnit>(logs, [](WidgetGuildLogUnit& row, const auto& day) {
    row.labelDate->text = day->date;
    row.labelDes->text = guild::LogText(*day);
  });
}

void WidgetGuildAccess::SetInfo() {
  constexpr int Rows = 5;
  SetInfo(Callback());
  gridAccess->Fill<engine::Widget>(std::views::iota(0, Rows), [](engine::Widget&, int) {});
}

}  // namespace features
