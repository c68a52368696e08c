/*
 * Answers the client's requests about letters, working directly on the list in the account.
 * Handlers that name a letter look it up through MailOf, so an unknown id ends in a refusal before
 * anything changes. The new-mail flag looks at the last letter alone while Fetch scans the list,
 * so the two agree as long as the highest id stands last.
 */
#include "engine/base/clock.h"
#include "localserver/calls.h"

namespace localserver {

using namespace QuillornSprotoType;

namespace {

std::shared_ptr<Mail> MailOf(const Account& account, std::int64_t id) {
  const auto mail = FindById(account.mails, id);
  if (!mail) throw Refused("This letter is gone.", net::MAIL_NOT_EXISTS);
  return mail;
}

void Synchronise(Account& account, const Synchronize::request& request, Synchronize::response& response) {
  response.serverTime = Now();
  response.timezoneOffset = engine::Time::DeviceZone(engine::Time::DeviceTicks());
  // The empty test must come first, as back() needs an element. With a last id of 9, a client that
  // knows up to 7 gets true.
  response.hasNewMail = !account.mails.empty() && account.mails.back()->id > request.maxMailId;
}

void Fetch(Account& account, const MailFetchNew::request& request, MailFetchNew::response& response) {
  for (const auto& mail : account.mails)
    if (mail->id > request.maxMailId) response.mails.push_back(mail);
}

void Read(Account& account, const MailReaded::request& request, MailReaded::response&) {
  MailOf(account, request.mailId)->readed = true;
}

void Delete(Account& account, const MailDeleted::request& request, MailDeleted::response&) {
  std::erase(account.mails, MailOf(account, request.mailId));
}

// An emptied letter is thrown away.
void Open(Account& account, const MailReceiveAttachments::request& request,
          MailReceiveAttachments::response& response) {
  Player& player = *account.player;
  const auto mail = MailOf(account, request.mailId);
  for (const auto& item : mail->attachments)
    for (const auto& reward : Gain(player, {{item->id, item->count}})) response.rewards.push_back(reward);
  // The local pointer keeps the letter alive once it has left the list, so its type can still be
  // read below.
  std::erase(account.mails, mail);
  response.type = mail->type;
  response.vipExp = 0;
  // Read after the gains, so that the client sees what the attachments raised.
  response.vip = player.vip;
  response.exp = player.exp;
  response.level = player.level;
}

}  // namespace

CallList MailCalls() {
  return {On<Synchronize>(Synchronise), On<MailFetchNew>(Fetch), On<MailReaded>(Read), On<MailDeleted>(Delete),
          On<MailReceiveAttachments>(Open)};
}

}  // namespace localserver
