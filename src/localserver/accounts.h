// Everybody who plays on this machine. All accounts live in memory and in one file, which is replaced whole soon after
// a change and at the end. Of a password it holds only a salted key.
#pragma once
#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "proto/player.sproto.h"

namespace localserver {

struct Account {
  std::string id;
  std::string salt, passwordKey;                       // empty without a password
  std::shared_ptr<QuillornSprotoType::Player> player;  // as a login sends it
  proto::Records<QuillornSprotoType::Mail> mails;      // oldest first
  std::int64_t arenaRank = 0;                          // 0 unranked

  // Quests whose progress the client was not told yet; not kept.
  std::vector<std::shared_ptr<QuillornSprotoType::Quest>> changedMainQuests, changedDailyQuests;
};

class Accounts {
 public:
  // A damaged file is kept aside under another name.
  explicit Accounts(std::filesystem::path file);
  ~Accounts() { Save(); }
  Accounts(const Accounts&) = delete;

  Account* Find(const std::string& id);  // null when there is none
  Account& Add(Account account);
  std::int64_t Count() const { return std::ssize(mAccounts); }
  static void SetPassword(Account& account, const std::string& password);
  static bool IsPassword(const Account& account, const std::string& password);

  void Changed() { mChanged = true; }
  void Step();  // saves when it is time

 private:
  void Load();
  void Save();

  std::filesystem::path mFile;
  std::map<std::string, Account> mAccounts;  // by id
  bool mChanged = false;
  std::int64_t mSavedAt = 0;  // device ticks
};

}  // namespace localserver
