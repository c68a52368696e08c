/*
 * Fills the list of mails and turns a tapped row into the page of that mail. A tap marks the mail
 * as read, fills the page and binds the receive button to that mail's id and row. Receiving asks
 * the server first and touches the list only after its answer. Start and return both end in
 * OnTapBack, which shows the list, or noMail when MailMgr holds none.
 */
#include "features/mail/view_mail.h"

#include "core/time_clock.h"
#include "data/tables/Item.h"
#include "engine/base/log.h"
#include "features/home/screens.h"
#include "features/mail/mail_mgr.h"
#include "features/rewards/view_reward_helper.h"
#include "net/errors.h"
#include "proto/quests.sproto.h"
#include "state/ask.h"
#include "ui/view_manager.h"

namespace features {

using ui::ViewManager;
namespace wire = state::wire;

COMPONENT(features::WidgetMailItem, engine::Component)
VIEW(features::ViewMail, ui::View, "View/Mail/ViewMail")
VIEW(features::MailboxView, ui::View, "View/Mail/MailboxView")

[[maybe_unused]] static const bool mailProvided =
    Screens::Provide<screen::Mail>([](const screen::Mail&) { return &ViewManager::Show<ViewMail>(); });

// Row and page both get their time here and differ only in the pattern.
static std::string SentAt(const wire::Mail& mail, std::string_view pattern) {
  using core::TimeUtility;
  return TimeUtility::Format(core::TimeClock::OnWall(TimeUtility::ClampToClientTime(mail.sendTime)), pattern);
}

void WidgetMailItem::SetInfo(const wire::Mail& mail) {
  newMark->SetActive(!mail.readed);
  // Attachments win over the read state: a read mail that has some still gets the attachment icon.
  spriteIcon->name = mail.HasAttachments() ? "icon_Mail_attachment" : mail.readed ? "icon_Mail_checked" : "icon_Mail";
  labelTitle->text = mail.subject;
  labelSender->text = mail.sender;
  labelDate->text = SentAt(mail, "%Y.%m.%d");
}

void ViewMail::OnStart() {
  for (const auto& button : buttonBack) button->click.Set(this, &ViewMail::OnTapBack);
  list->Fill<WidgetMailItem>(MailMgr::Instance().GetAllMails(), [this](WidgetMailItem& row, const Mail& mail) {
    row.SetInfo(*mail);
    // The handler holds the mail's shared pointer by value, so a tap still finds the mail whatever
    // has become of MailMgr's list.
    row.button->click.Set(this, [this, mail, &row] { OnTapMail(mail, row); });
  });
  OnTapBack();
}

void ViewMail::OnTapMail(Mail mail, WidgetMailItem& row) {
  if (!mail->readed) {
    // The routine is started on MailMgr, not on this view, and the row loses its mark without
    // waiting for it.
    MailMgr::Instance().Run(MailMgr::Instance().SetMailReaded(mail->id));
    row.SetMailReaded();
  }
  labelMailTitle->text = mail->subject;
  labelMailBody->text = mail->body;
  labelSender->text = mail->sender;
  labelTime->text = SentAt(*mail, "%Y.%m.%d, %H:%M");
  mailList->SetActive(false);
  mailContent->SetActive(true);
  scrollBody->Reset();
  operations->SetActive(!mail->HasAttachments());
  operationsWithAttachment->SetActive(mail->HasAttachments());
  ShowAttachments(*mail);
  // Bound anew for each opened mail. The id is copied and the row kept as a Ref, because the
  // handler runs after this call's arguments are gone.
  buttonReceive->click.Set(this, [this, id = +mail->id, row = engine::Ref(&row)] { return OnTapReceive(id, row); });
}

void ViewMail::ShowAttachments(const wire::Mail& mail) {
  constexpr int WithoutCounts = 1;  // a kind of mail
  // The mail shown before may have filled more slots than this one will.
  for (const auto& slot : attachments) slot->Show(false);
  auto slot = attachments.begin();
  for (const auto& item : mail.attachments) {
    // Items beyond the last slot are not shown.
    if (slot == attachments.end()) return;
    // The range is checked before the cast, since a narrowed id could match another item. An
    // unknown item uses up no slot: of a known, an unknown and a known item, the last takes the
    // second slot.
    if (!std::in_range<int>(+item->id) || !data::ItemCsvData::Data.contains(int(item->id)))
      engine::Log::Warning("Skipped the unknown item {} of a mail", item->id);
    else if (mail.type == WithoutCounts)
      (*slot++)->SetItemInfo(int(item->id));
    else
      (*slot++)->SetItemInfo(int(item->id), fmt::to_string(item->count));
  }
}

void ViewMail::OnTapBack() {
  mailList->SetActive(true);
  mailContent->SetActive(false);
  const bool empty = MailMgr::Instance().GetAllMails().empty();
  list->Show(!empty);
  noMail->SetActive(empty);
}

// The mail is dropped only after the server has given its attachments, or has said that it is gone.
engine::Routine<> ViewMail::OnTapReceive(int64_t id, engine::Ref<WidgetMailItem> row) {
  const auto answer = co_await state::Ask<wire::MailReceiveAttachments>({.mailId = id}, id);
  const bool gone = answer.ErrorCode() == net::MAIL_NOT_EXISTS;
  if (gone) MailMgr::Instance().DeleteMail(id);
  // A mail that the server no longer knows leaves the list as a received one does, but without the
  // reward popup.
  if (answer || gone) {
    row->GetObject().DestroyNow();
    list->view->Reset();
  }
  if (answer) ViewRewardHelper::ShowRewardPopup(answer.before, answer->rewards);
  if (answer || answer.error) OnTapBack();
}

void MailboxController::Present() { mView = &ViewManager::Show<MailboxView>(); }

}  // namespace features
