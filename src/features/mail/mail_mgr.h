// The player's mailbox. The server sends each mail once, so the mails live on this device, in the save object "Mails":
// the mails and the highest id seen, always written together. Without the mails the id is 0 again, and the server sends
// everything anew.
#pragma once
#include "engine/scene/singleton.h"
#include "proto/quests.sproto.h"
#include "state/wire.h"

namespace features {

class MailMgr : public engine::Singleton<MailMgr> {
 public:
  using Mails = proto::Records<state::wire::Mail>;
  static constexpr std::string_view CacheKey = "__#PlayerMailsCache#__", LatestIdKey = "__#LatestMailId#__";

  std::optional<bool> HasNewMailInServer;  // none until the server has told it

  void Init();    // loads the account's mails, once for each login
  void Deinit();  // clears the mails from memory until the next login

  const Mails& GetAllMails() const { return mMailsCache.mails; }  // the newest first
  int GetNewMailsCount() const;                                   // unread, or with something to take
  bool HasUnreadMail() const;                                     // here or on the server
  int64_t CalculateMaxMailId() const;                             // the highest id of all mails that were ever here

  engine::Routine<> FetchNewMailFromServer(engine::Callback<> onComplete);  // `onComplete` also runs after a failure
  engine::Routine<> SetMailReaded(int64_t id);
  void DeleteMail(int64_t id);  // on this device only
  // Takes the time that the server has just told. TimeClock won't do: when the device's date is set right, it leaps,
  // too, and the server never sends a mail again that was dropped too early.
  void DropExpired(int64_t serverTime);

 private:
  void LoadCache();
  void SaveCache();
  void Merge(const Mails& fetched);
  void Sort();
  Mails::iterator Locate(int64_t id);

  bool mInited = false;
  state::wire::MailFetchNew::response mMailsCache;
  int64_t mLatestId = 0;
};

}  // namespace features
