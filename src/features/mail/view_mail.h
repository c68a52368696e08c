// The mailbox's screen: the list of MailMgr's mails, and on a second page one mail with its attachments.
#pragma once
#include "engine/widgets/list.h"
#include "state/wire.h"
#include "ui/controller.h"
#include "ui/items/item_slots.h"
#include "ui/view.h"

namespace features {

class WidgetMailItem : public engine::Component {
 public:
  PART(engine::Button, button);
  PART(engine::Object, newMark);
  PART(engine::Sprite, spriteIcon);
  PART(engine::Label, labelTitle, labelSender, labelDate);

  void SetInfo(const state::wire::Mail& mail);
  void SetMailReaded() { newMark->SetActive(false); }
};

class ViewMail : public ui::View {
 public:
  using Mail = std::shared_ptr<state::wire::Mail>;

  PART(engine::List, list);
  PART(engine::Object, mailList, noMail, mailContent, operations, operationsWithAttachment);
  PART(engine::Label, labelMailTitle, labelMailBody, labelSender, labelTime);
  PART(engine::ScrollView, scrollBody);
  PART(engine::Button, buttonReceive);
  std::vector<engine::Ref<engine::Button>> FIELD(buttonBack);
  std::vector<engine::Ref<ui::WidgetItemInfo>> FIELD(attachments);

  void OnStart() override;
  void OnTapMail(Mail mail, WidgetMailItem& row);
  void OnTapBack();
  engine::Routine<> OnTapReceive(int64_t id, engine::Ref<WidgetMailItem> row);

 private:
  void ShowAttachments(const state::wire::Mail& mail);
};

// An empty frame for a mailbox, and what opens it. The home base opens ViewMail instead.
class MailboxView : public ui::View {};

class MailboxController : public ui::Controller {
 public:
  void Present() override;
};

}  // namespace features
