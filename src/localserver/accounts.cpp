/*
 * Loads the accounts once at construction, hands out references to them, and writes them back when
 * something has changed. Whoever alters an account through such a reference must call Changed(),
 * or Step and the destructor save nothing. Players and mails are encoded on their own and stored
 * as bytes inside the account's record.
 */
#include "localserver/accounts.h"

#include <nettle/memops.h>
#include <nettle/pbkdf2.h>

#include <random>

#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/guard.h"
#include "proto/accounts.sproto.h"
#include "proto/sproto.h"

namespace localserver {

using engine::Files;
using engine::Time;
using namespace QuillornSprotoType;

static constexpr std::int64_t SaveInterval = 10 * Time::TicksPerSecond;

static const std::uint8_t* Bytes(const std::string& text) { return reinterpret_cast<const std::uint8_t*>(text.data()); }

// Costs some 20 ms, so that guessing from a stolen file is slow.
static std::string KeyOf(const std::string& password, const std::string& salt) {
  std::string key(32, '\0');
  // The rounds and the key's length are not stored with the account, so changing either would make
  // every stored password fail.
  pbkdf2_hmac_sha256(password.size(), Bytes(password), 100'000, salt.size(), Bytes(salt), key.size(),
                     reinterpret_cast<std::uint8_t*>(key.data()));
  return key;
}

Accounts::Accounts(std::filesystem::path file) : mFile(std::move(file)) {
  // If loading fails halfway, the accounts read so far are dropped and the file is moved aside, so
  // the next save does not overwrite it.
  if (engine::Guard("accounts", [this] { Load(); })) return;
  mAccounts.clear();
  Files::KeepAside(mFile);
}

void Accounts::Load() {
  StoredAccounts stored;
  // Without a file `stored` stays empty and the list starts with no accounts.
  if (const auto bytes = Files::Read(mFile)) proto::Decode(*bytes, stored);
  for (const auto& from : stored.accounts) {
    Account& account = mAccounts[from->id];
    account = {.id = from->id, .salt = from->salt, .passwordKey = from->passwordKey, .player = proto::Make<Player>()};
    proto::Decode(from->player, *account.player);
    MailFetchNew::response mails;
    proto::Decode(from->mails, mails);
    account.mails = mails.mails;
    account.arenaRank = from->arenaRank;
  }
}

void Accounts::Save() {
  if (!mChanged) return;
  StoredAccounts stored;
  for (const auto& [id, account] : mAccounts) {
    StoredAccount to{.id = id, .arenaRank = account.arenaRank};
    if (!account.salt.empty()) {
      to.salt = account.salt;
      to.passwordKey = account.passwordKey;
    }
    to.player = proto::Encode(*account.player);
    to.mails = proto::Encode(MailFetchNew::response{.mails = account.mails});
    stored.accounts.push_back(proto::Make(std::move(to)));
  }
  // A failed write leaves mChanged set. The time is noted all the same, so Step tries again only
  // after another interval.
  mChanged = !Files::WriteWhole(mFile, proto::Encode(stored));
  mSavedAt = Time::DeviceTicks();
}

void Accounts::Step() {
  // The absolute difference lets a save happen even if the device's clock has been set back.
  if (mChanged && std::abs(Time::DeviceTicks() - mSavedAt) >= SaveInterval) Save();
}

Account* Accounts::Find(const std::string& id) {
  const auto found = mAccounts.find(id);
  return found != mAccounts.end() ? &found->second : nullptr;
}

Account& Accounts::Add(Account account) {
  Changed();
  // An account with the same id is replaced. References to the others stay valid, as a map does
  // not move its entries.
  return mAccounts[account.id] = std::move(account);
}

void Accounts::SetPassword(Account& account, const std::string& password) {
  // An empty password removes the old one. Being static, this cannot mark the change; the caller
  // does.
  account.salt.clear();
  account.passwordKey.clear();
  if (password.empty()) return;
  std::random_device source;
  for (int i = 0; i < 16; ++i) account.salt += char(source());
  account.passwordKey = KeyOf(password, account.salt);
}

bool Accounts::IsPassword(const Account& account, const std::string& password) {
  // An account without a password accepts only an empty one, and an account with a password never
  // does.
  if (account.salt.empty() || password.empty()) return account.salt.empty() && password.empty();
  const std::string key = KeyOf(password, account.salt);
  // The sizes are compared first because memeql_sec reads key.size() bytes from both. Its time
  // does not depend on where they differ.
  return account.passwordKey.size() == key.size() && memeql_sec(account.passwordKey.data(), key.data(), key.size());
}

}  // namespace localserver
